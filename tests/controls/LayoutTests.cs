/*
 * Checks where layout groups, fitters and followers put boxes and how often they do so. A test
 * builds a tree with Parent and Child, adds layout components, lets Frames run the layout, and
 * compares the text from Places or the sizes that a Watcher collected. Changes to sizes or
 * settings take effect in the next frame, so a Frames call stands between a change and its check.
 */
using System.Numerics;
using Engine;
using Tests.Engine;

namespace Tests.Controls;

public class LayoutTests : WorldTest
{
    /// <summary>
    /// The pivot in the upper left corner keeps that corner in place when a fitter changes the
    /// size, so places counted from it stay comparable.
    /// </summary>
    private static Box Parent(float width, float height)
    {
        var box = new SceneObject("parent").Box;
        box.Pivot = new Vector2(0, 1);
        box.Size = new Vector2(width, height);
        return box;
    }

    private static Box Child(Box parent, float width = 50, float height = 20)
    {
        var box = new SceneObject("child", parent.SceneObject).Box;
        box.Size = new Vector2(width, height);
        return box;
    }

    /// <summary>"left,top widthxheight" of every child, counted from the parent's upper left corner.</summary>
    private static string Places(Box parent) => string.Join("  ", parent.SceneObject.Children.Select(child =>
    {
        var box = child.Box;
        // The way through world space takes in the child's anchors, pivot and scale. Y grows
        // upwards here, so the distance from the top is the negated Y; subtracting from 0 turns a
        // corner at 0 into plain 0 instead of negative zero.
        var corner = parent.ToLocal(box.ToWorld(new Vector2(box.Rect.Min.X, box.Rect.Max.Y)));
        return FormattableString.Invariant($"{corner.X:0.#},{0 - corner.Y:0.#} {box.Size.X:0.#}x{box.Size.Y:0.#}");
    }));

    [Theory]
    [InlineData("own sizes", "10,5 50x20  65,5 30x20")]
    [InlineData("centred", "107.5,40 50x20  162.5,40 30x20")]
    [InlineData("reversed", "45,5 50x20  10,5 30x20")]
    [InlineData("expanded", "10,5 142.5x90  157.5,5 132.5x90")]
    [InlineData("flexible", "10,5 50x90  65,5 225x90")]
    [InlineData("too narrow", "10,5 30x90  45,5 30x90")]
    public void ARowPlacesItsChildren(string setting, string places)
    {
        // The padding leaves 280 of 300 for the row. Centred, 50 + 5 + 30 = 85 leaves 195, so the
        // row starts at 10 + 97.5 = 107.5. Reversed, the second child comes first and the other
        // follows at 10 + 30 + 5 = 45.
        var parent = Parent(setting == "too narrow" ? 85 : 300, 100);
        var group = parent.SceneObject.AddComponent<HorizontalLayoutGroup>();
        (group.Padding, group.Spacing) = (new Edges(10, 5, 10, 5), 5);
        Child(parent);
        var second = Child(parent, 30);
        if (setting == "centred") group.ChildAlignment = TextAnchor.MiddleCenter;
        group.Reverse = setting == "reversed";
        if (setting is "expanded" or "flexible" or "too narrow")
        {
            // With controlled sizes the preferred widths 50 and 40 plus spacing need 95 of 280.
            // Expanded, the 185 left over are halved: 142.5 and 132.5. Flexible, the second child
            // takes them whole: 225. Too narrow, 65 lie halfway between the least need of 35 and
            // the preferred 95, so both children end halfway between their limits, at 30.
            group.ControlWidth = group.ControlHeight = group.ExpandHeight = true;
            group.ExpandWidth = setting == "expanded";
            foreach (var child in parent.SceneObject.Children)
            {
                var element = child.AddComponent<LayoutElement>();
                (element.MinWidth, element.PreferredWidth) = (child == second.SceneObject ? 20 : 10, child == second.SceneObject ? 40 : 50);
                if (setting == "flexible" && child == second.SceneObject) element.FlexibleWidth = 1;
            }
        }
        Frames(1);
        Assert.Equal(places, Places(parent));
    }

    [Theory]
    [InlineData(GridCorner.UpperLeft, GridAxis.Horizontal, GridConstraint.Flexible, "0,0 40x30  50,0 40x30  0,40 40x30")]
    [InlineData(GridCorner.LowerRight, GridAxis.Horizontal, GridConstraint.FixedColumnCount, "50,40 40x30  0,40 40x30  50,0 40x30")]
    [InlineData(GridCorner.UpperLeft, GridAxis.Vertical, GridConstraint.FixedRowCount, "0,0 40x30  0,40 40x30  50,0 40x30")]
    public void AGridFillsLineByLine(GridCorner corner, GridAxis axis, GridConstraint constraint, string places)
    {
        // Two cells of 40 with a gap of 10 take 90 of the 95, so a third one starts a new line.
        // The start corner changes the order in which cells are filled, while the block itself
        // stays at the upper left.
        var parent = Parent(95, 200);
        var grid = parent.SceneObject.AddComponent<GridLayoutGroup>();
        (grid.CellSize, grid.Spacing, grid.StartCorner, grid.StartAxis, grid.Constraint) = (new Vector2(40, 30), new Vector2(10, 10), corner, axis, constraint);
        for (int i = 0; i < 3; i++) Child(parent);
        Frames(1);
        Assert.Equal(places, Places(parent));
    }

    [Fact]
    public void AFittedListGrowsWithItsNestedContentInTheSameFrame()
    {
        // The height of 10 is soon replaced: the row needs 70 for its child, and with the gap of
        // 10 and the other's 20 the list becomes 100.
        var list = Parent(200, 10);
        var column = list.SceneObject.AddComponent<VerticalLayoutGroup>();
        (column.Spacing, column.ControlHeight) = (10, true);
        list.SceneObject.AddComponent<ContentSizeFitter>().Vertical = FitMode.PreferredSize;
        var row = Child(list, 200);
        row.SceneObject.AddComponent<HorizontalLayoutGroup>();
        Child(row, 50, 70);
        var other = Child(list, 200);
        other.SceneObject.AddComponent<LayoutElement>().PreferredHeight = 20;
        Frames(1);
        Assert.Equal(100, list.Size.Y);

        // The tallest child counts in a row, so the list needs 90 + 10 + 20 = 120.
        Child(row, 50, 90);
        Frames(1);
        Assert.Equal(120, list.Size.Y);
        // A hidden child gives up its gap as well as its height, which leaves 90.
        other.SceneObject.SetActive(false);
        Frames(1);
        Assert.Equal(90, list.Size.Y);
    }

    [Fact]
    public void NeighboursMakeRoomForAChildThatFitsItselfToItsContent()
    {
        var row = Parent(300, 20);
        row.SceneObject.AddComponent<HorizontalLayoutGroup>().Spacing = 5;
        var badge = Child(row);
        badge.SceneObject.AddComponent<HorizontalLayoutGroup>();
        badge.SceneObject.AddComponent<ContentSizeFitter>().Horizontal = FitMode.PreferredSize;
        var label = Child(badge, 70);
        Child(row, 30);
        Frames(1);
        Assert.Equal("0,0 70x20  75,0 30x20", Places(row));
        // The change starts two levels down: the label widens the badge to 90, and the badge moves
        // its neighbour to 90 + 5 = 95, within one frame.
        label.Size = new Vector2(90, 20);
        Frames(1);
        Assert.Equal("0,0 90x20  95,0 30x20", Places(row));
    }

    /// <summary>
    /// Keeps the size at each call of the resize hook, so that both the number of calls and their
    /// values can be checked.
    /// </summary>
    private sealed class Watcher : Component
    {
        public readonly List<Vector2> Sizes = [];
        protected override void OnBoxResized() => Sizes.Add(Box.Size);
    }

    [Fact]
    public void AStretchedChildHearsOfItsNewSizeOnceAndAStillPictureIsNotLaidOut()
    {
        var parent = Parent(200, 100);
        parent.SceneObject.AddComponent<VerticalLayoutGroup>();
        var child = Child(parent);
        var inner = Child(child);
        (inner.AnchorMin, inner.AnchorMax, inner.SizeDelta) = (Vector2.Zero, Vector2.One, Vector2.Zero);
        var watcher = inner.SceneObject.AddComponent<Watcher>();
        // The second frame would show a repeated call as an extra entry.
        Frames(2);
        child.Size = new Vector2(80, 40);
        Frames(2);
        Assert.Equal([new Vector2(50, 20), new Vector2(80, 40)], watcher.Sizes);

        long before = Layout.RebuildCount;
        // Scaling changes the picture but not the layout, so the count of rebuilds must stand
        // still.
        child.LocalScale = new Vector3(2);
        Frames(5);
        Assert.Equal(before, Layout.RebuildCount);
    }

    [Fact]
    public void HooksGoOnAfterManyOthersLeft()
    {
        var parent = Parent(200, 100);
        var watchers = Enumerable.Range(0, 60).Select(_ => Child(parent).SceneObject.AddComponent<Watcher>()).ToArray();
        Frames(1);
        // Two of three watchers go, 40 of 60, which leaves gaps all through the row of hooks. The
        // 20 that stay must still hear of their second size.
        foreach (var watcher in watchers.Where((_, i) => i % 3 != 0)) watcher.SceneObject.Destroy();
        Frames(1);
        foreach (var watcher in watchers.Where(w => w.IsAlive())) watcher.Box.Size = new Vector2(10, 10);
        Frames(1);
        Assert.All(watchers, watcher => Assert.Equal(watcher.IsAlive() ? 2 : 1, watcher.Sizes.Count));
    }

    [Fact]
    public void AspectRatioIsKeptInsideTheParent()
    {
        var parent = Parent(200, 100);
        var child = Child(parent);
        var fitter = child.SceneObject.AddComponent<AspectRatioFitter>();
        (fitter.AspectMode, fitter.AspectRatio) = (AspectMode.FitInParent, 0.5f);
        Frames(1);
        Assert.Equal("75,0 50x100", Places(parent));
        parent.Size = new Vector2(20, 100);
        Frames(1);
        Assert.Equal("0,30 20x40", Places(parent));
        // To cover 20x100 the child needs the full height, so it is 50 wide and sticks out by 15
        // on both sides.
        fitter.AspectMode = AspectMode.EnvelopeParent;
        Frames(1);
        Assert.Equal("-15,0 50x100", Places(parent));
    }

    private sealed class Follower : ILayoutFollower
    {
        public readonly List<string> Calls = [];
        public void Rebuild(LayoutStage stage) => Calls.Add(stage.ToString());
        public void LayoutComplete() => Calls.Add("complete");
    }

    [Fact]
    public void ARegisteredFollowerIsCalledInStagesForOneStep()
    {
        // It registers once and three frames pass, yet the calls come in a single round: a
        // follower that wants another one has to register again.
        var follower = new Follower();
        Layout.Register(follower);
        Frames(3);
        Assert.Equal(["BeforeLayout", "Layout", "AfterLayout", "complete"], follower.Calls);
    }
}
