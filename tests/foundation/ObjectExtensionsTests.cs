/*
 * Checks the helpers for scene objects, boxes and vectors on small trees built inside each test.
 * The expected values come from simple layouts, so a changed rule about inactive objects, edges,
 * ties or mirrored ends shows up as a different name, count or number.
 */
using System.Numerics;
using Engine;
using Source.Utils;
using Tests.Engine;

namespace Tests.Foundation;

public class ObjectExtensionsTests : WorldTest
{
    private sealed class Mark : Component
    {
        public int Value;
    }

    [Fact]
    public void ObjectsAreFoundByNameTagAndDistance()
    {
        var canvas = new SceneObject("Canvas");
        var panel = new SceneObject("Panel", canvas);
        var button = new SceneObject("Button", panel) { Tag = "buy" };
        button.AddComponent<Mark>().Value = 7;
        var far = new SceneObject("Far", canvas);
        far.AddComponent<Mark>();
        far.Transform.LocalPosition = new Vector3(500, 0, 0);
        // Switching the panel off makes the button inactive through its parent. FindDeep still
        // finds it, whereas the search by tag needs includeInactive.
        panel.SetActive(false);

        Assert.Equal("/Canvas/Panel/Button", button.GetScenePath());
        Assert.Same(button.Transform, canvas.Transform.FindDeep("Button"));
        // Names are compared with case.
        Assert.Null(canvas.Transform.FindDeep("button"));
        // Gives the canvas a Mark of its own. It is what the search from the panel finds further
        // up, although the button below the panel has one too.
        var root = far.GetComponent<Mark>()!.CopyComponent(canvas);
        Assert.Null(root.GetComponentInChildrenWithTag<Mark>("buy"));
        Assert.Equal(7, root.GetComponentInChildrenWithTag<Mark>("buy", includeInactive: true)?.Value);
        Assert.Equal("Canvas", panel.Transform.FindNearestComponent<Mark>()?.SceneObject.Name);
        // Three marks exist, on the button, on Far and on the canvas. The one on the inactive
        // button is left out.
        Assert.Equal(2, TavoUtils.FindObjectsOfTypeInScene<Mark>(canvas.Scene).Length);
        Assert.Empty(TavoUtils.FindObjectsOfTypeInScene<Mark>(null));
    }

    [Fact]
    public void BoxesFollowTheirParentsEdges()
    {
        var parent = new SceneObject("parent");
        parent.Box.Size = new Vector2(300, 200);
        var child = new SceneObject("child", parent).Box;
        // The pivot is moved to a corner first to show that the stretched area still runs from
        // -150 to 150 and from -100 to 100.
        child.Pivot = Vector2.Zero;
        child.StretchToParent();
        Assert.Equal(new Rect(-150, -100, 300, 200), child.Rect);

        child.SetLeft(10);
        child.SetRight(20);
        child.SetTop(30);
        child.SetBottom(40);
        // The minimum offset holds left and bottom, the maximum holds right and top with the sign
        // turned. The size follows as 300 - 10 - 20 = 270 and 200 - 30 - 40 = 130.
        Assert.Equal((new Vector2(10, 40), new Vector2(-20, -30)), (child.OffsetMin, child.OffsetMax));
        Assert.Equal(new Vector2(270, 130), child.Size);
    }

    /// <summary>
    /// Signs are ignored and a tie goes to the earlier axis: (1, -2, 2) gives 1 for y, not 2 for z.
    /// A vector without length gives -1.
    /// </summary>
    [Theory]
    [InlineData(0, 0, 0, -1)]
    [InlineData(3, -3, 0, 0)]
    [InlineData(0, 0, -2, 2)]
    [InlineData(1, -2, 2, 1)]
    public void VectorsPointAlongTheirLongestAxis(float x, float y, float z, int axis) =>
        Assert.Equal(axis, new Vector3(x, y, z).GetDirectionAsInt());

    [Fact]
    public void VectorAxesAreDropped()
    {
        var vector = new Vector3(1, 2, 3);
        // ZeroAxis keeps three components, RemoveAxis closes the gap, so z moves into the second
        // place.
        Assert.Equal((new Vector3(1, 0, 3), new Vector2(1, 3)), (vector.ZeroAxis(1), vector.RemoveAxis(1)));
        Assert.Equal("axisToZero", Assert.Throws<ArgumentOutOfRangeException>(() => vector.ZeroAxis(3)).ParamName);
        Assert.Equal("axisToDiscard", Assert.Throws<ArgumentOutOfRangeException>(() => vector.RemoveAxis(-1)).ParamName);
    }

    [Fact]
    public void FansMirrorTheirEnds()
    {
        // The three vectors give turn, shift and added scale at the ends. Five cards lie at -1,
        // -0.5, 0, 0.5 and 1: the turn keeps the sign, while shift and scale use the distance from
        // the middle. Card 3 is therefore scaled by 1 + 0.5 * 0.5 = 1.25.
        var fan = new TavoUtils.FanProperties(new Vector3(0, 0, 30), new Vector3(0, -40, 0), new Vector3(0.5f));
        var items = Enumerable.Range(0, 5).Select(i => new SceneObject("card" + i).Transform).ToArray();
        for (int i = 0; i < 5; i++) TavoUtils.FanTransform(items[i], i, 5, fan);
        Assert.Equal([-30, -15, 0, 15, 30], items.Select(item => item.Rotation.Z));
        Assert.Equal(-40, items[0].LocalPosition.Y, 0.001f);
        Assert.Equal(items[0].LocalPosition, items[4].LocalPosition);
        Assert.Equal(new Vector3(1.25f), items[3].LocalScale);

        var alone = new SceneObject("alone").Transform;
        // A single card has no ends and must stay straight, unmoved and at normal size.
        TavoUtils.FanTransform(alone, 0, 1, fan);
        Assert.Equal((Vector3.Zero, Vector3.Zero, Vector3.One), (alone.LocalPosition, alone.Rotation, alone.LocalScale));
    }
}
