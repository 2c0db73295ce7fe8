/*
 * Plays the clips of a small chest and checks the pose of its parts, the moments it tells, how
 * waiting callers are answered, and its variants and copies. The constructor loads the chest from
 * text through the static SceneFiles.Source and collects moments and ends in `_told`, in the order
 * they come; Dispose clears that source again. Tests mostly advance by quarter seconds and read
 * the lid through Lid, whose rest pose is (3, 4) with a turn of 10.
 */
using System.Numerics;
using Engine;
using Tests.Drawing;
using Tests.Scenes;

namespace Tests.Figures;

public class FigureTests : PictureTest
{
    /// <summary>
    /// Clip values are offsets from the rest pose. In "open" the lid waits half a second, rises
    /// until 1 and turns over the full 2 seconds. It ends at 4 + 2 * 32 = 68 with a turn of 10 - 90
    /// = -80, since minus y is upwards here and turns are clockwise.
    /// </summary>
    private const string Chest = """
        <template>
          <box size="256">
            <Figure>
              <clip name="shake" seconds="1" loop="true"><move part="lid" turn="0 20" /></clip>
              <clip name="open" seconds="2">
                <move part="lid" y="0 -32" from="0.5" to="1" />
                <move part="lid" turn="0 90" />
                <move part="light" show="0 1" fade="0.5" />
                <event name="click" at="0.5" /><event name="stop" at="2" />
              </clip>
            </Figure>
            <box name="body"><box name="lid" pos="3 4" turn="10" /></box>
            <box name="light" active="false" />
          </box>
        </template>
        """;

    private readonly Figure _figure;
    private readonly List<string> _told = [];

    public FigureTests()
    {
        // Must be set before Instantiate, which finds "test/chest" through it.
        SceneFiles.Source = new TextSource(("test/chest", Chest));
        _figure = SceneFiles.Instantiate("test/chest", Root).GetComponent<Figure>()!;
        _figure.Reached.Add(_told.Add);
        _figure.Ended.Add(name => _told.Add("end of " + name));
    }

    public override void Dispose()
    {
        // The source is static and would otherwise still be there for the next test.
        SceneFiles.Source = null;
        base.Dispose();
    }

    private static (Vector2 Place, float Turn) Lid(Figure figure)
    {
        // Rounded to whole units and degrees, so that poses can be compared exactly.
        var lid = figure.SceneObject.Find("body/lid")!.Box;
        return (Vector2.Round(lid.AnchoredPosition), MathF.Round(lid.LocalRotation.Z));
    }

    [Fact]
    public void AClipMovesPartsTellsItsMomentsAndStaysAtItsEnd()
    {
        int ends = 0;
        _figure.Play("open", then: () => ends++);
        Frames(3, 0.25);
        // Half of 32 on a grid of 128, in a figure twice as large; the turn is clockwise.
        Assert.Equal((new Vector2(3, 4 + 32), -2f), (Lid(_figure).Place, MathF.Round(Lid(_figure).Turn + 90 * (1 - MathF.Cos(0.375f * MathF.PI)) / 2 - 12)));
        Assert.Equal(["click"], _told);
        Assert.False(_figure.SceneObject.Find("light")!.ActiveSelf);
        // Now at 2.75 seconds, past the end: the pose stays, and the last moment is told before
        // the end of the clip.
        Frames(8, 0.25);
        Assert.Equal((new Vector2(3, 68), -80f), Lid(_figure));
        Assert.Equal(["click", "stop", "end of open"], _told);
        Assert.Equal((1, false, true, 0.5f), (ends, _figure.IsPlaying, _figure.SceneObject.Find("light")!.ActiveSelf,
            _figure.SceneObject.Find("light")!.GetComponent<CanvasGroup>()!.Alpha));

        int drawn = Window.Shown;
        Frames(5);
        // A finished figure gives no reason to draw: five more frames leave the window's count as
        // it was.
        Assert.Equal(drawn, Window.Shown);
        _figure.Rest();
        Assert.Equal((new Vector2(3, 4), 10f, false, ""), (Lid(_figure).Place, Lid(_figure).Turn, _figure.SceneObject.Find("light")!.ActiveSelf, _figure.Plays));
    }

    [Fact]
    public void TheNextClipTakesOverSoftlyAndWhoeverWaitedHearsOfIt()
    {
        var outcomes = new List<bool>();
        // Not awaited by the test, which must go on running frames; the outcome is true when the
        // clip came to its end.
        async void Open(string clip) => outcomes.Add(await _figure.PlayAsync(clip));
        Open("open");
        Frames(6, 0.25);
        // After 1.5 seconds the lid is fully raised, at 68.
        var before = Lid(_figure);
        _figure.Play("shake");
        Frames(1, 0.01);
        // "shake" does not lift the lid, yet after a hundredth of a second it is still near its
        // old height: the clips are blended.
        Assert.Equal(before.Place.Y, Lid(_figure).Place.Y, 3f);
        Frames(30, 1 / 60.0);
        // At 0.51 seconds the loop has its full swing, 10 - 20 = -10, so the far value falls in
        // the middle of a round.
        Assert.Equal((new Vector2(3, 4), -10f), Lid(_figure));
        Assert.Equal([false], outcomes);

        _figure.Speed = 0;
        Frames(20);
        Assert.Equal(-10, Lid(_figure).Turn);
        // An unknown clip is answered with false at once, without a frame, and the running one
        // goes on.
        Open("opne");
        Assert.Equal([false, false], outcomes);
        Assert.Equal("shake", _figure.Plays);

        _figure.Speed = 1;
        // Starting another clip from within Ended must not spoil the answer for the one that has
        // just ended.
        _figure.Ended.Add(name => _figure.Play("shake"));
        Open("open");
        Frames(10, 0.25);
        Assert.Equal([false, false, true], outcomes);
    }

    [Fact]
    public void UnseenItKeepsTimeButMovesNothing()
    {
        // Far off the screen. The clip's 2 seconds still pass within ten quarter-second frames,
        // and its callback comes.
        _figure.Box.AnchoredPosition = new Vector2(2000, 0);
        bool done = false;
        _figure.Play("open", then: () => done = true);
        Frames(10, 0.25);
        Assert.Equal((true, new Vector2(3, 4)), (done, Lid(_figure).Place));
        _figure.Box.AnchoredPosition = Vector2.Zero;
        // One frame in view is enough to bring the parts to where the clip has got.
        Frames(1);
        Assert.Equal((new Vector2(3, 68), -80f), Lid(_figure));
    }

    private sealed class Wardrobe : IContentSource
    {
        public string? ReadText(string address) => null;
        /// <summary>
        /// Has a picture for the lid and none for the body.
        /// </summary>
        public object? LoadAsset(string address, Type type) => address is "boxes/6/lid" ? new Sprite(address, Texture.Create(1, 1)) : null;
    }

    [Fact]
    public void AVariantOnlySwapsPictures()
    {
        SceneFiles.Source = new Wardrobe();
        var lid = _figure.SceneObject.Find("body/lid")!.AddComponent<Image>();
        var body = _figure.SceneObject.Find("body")!.AddComponent<Image>();
        (lid.Sprite, body.Sprite) = (new Sprite("boxes/2/lid", Texture.Create(1, 1)), new Sprite("boxes/2/body", Texture.Create(1, 1)));
        _ = _figure.DressAsync("Boxes/6");
        Frames(2);
        // The sprite's last name is looked up under the new folder, in lower case. Where that
        // finds nothing, the old picture stays.
        Assert.Equal(("boxes/6/lid", "boxes/2/body"), (lid.Sprite.Name, body.Sprite.Name));
    }

    [Fact]
    public void ACopyOfAFigureInMotionRestsLikeTheFirst()
    {
        _figure.Play("open");
        Frames(5, 0.25);
        var copy = _figure.Copy(Root);
        Assert.Equal("open", copy.Plays);
        // The copy was made at 1.25 seconds, but it rests in the original rest pose and not in the
        // one it was copied in, and the first figure is left as it is.
        copy.Rest();
        Assert.Equal((new Vector2(3, 4), 10f), Lid(copy));
        Assert.NotEqual(Lid(copy), Lid(_figure));
    }
}
