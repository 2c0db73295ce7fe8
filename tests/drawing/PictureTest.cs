/*
 * Points the engine's Display at a black window in memory and puts a canvas under Root. A test
 * adds components with Add or Panel, runs frames, then reads pixels with Seen or AssertSeen.
 */
using System.Numerics;
using Engine;
using Tests.Engine;

namespace Tests.Drawing;

/// <summary>A window of 1280x720 in which places are interface units from its middle.</summary>
public abstract class PictureTest : WorldTest
{
    internal MemoryWindow Window { get; } = new(1280, 720);
    protected SceneObject Root { get; }

    protected PictureTest()
    {
        Display.DrawingThreads = 1;
        Display.Background = Color.Black;
        Display.PresentTo(Window);
        Root = new SceneObject("Screen");
        Root.AddComponent<Canvas>();
    }

    protected static T Add<T>(SceneObject parent, float x, float y, float width, float height) where T : Component, new()
    {
        var thing = new SceneObject(typeof(T).Name, parent);
        (thing.Box.AnchoredPosition, thing.Box.Size) = (new Vector2(x, y), new Vector2(width, height));
        return thing.AddComponent<T>();
    }

    protected static Image Panel(SceneObject parent, float x, float y, float width, float height, Color color)
    {
        var image = Add<Image>(parent, x, y, width, height);
        image.Color = color;
        return image;
    }

    /// <summary>
    /// The middle is pixel 640, 360, so Seen(-640, -360) reads the lower left corner.
    /// </summary>
    protected Color Seen(float x, float y) => Window.At(new Vector2(640 + x, 360 + y));

    protected void AssertSeen(Color expected, float x, float y)
    {
        var seen = Seen(x, y);
        // The channel that is furthest off decides; 0.02 allows about 5 of 255 steps.
        float off = Math.Max(Math.Abs(seen.R - expected.R), Math.Max(Math.Abs(seen.G - expected.G), Math.Abs(seen.B - expected.B)));
        Assert.True(off < 0.02f, $"At {x}, {y} expected {expected}, saw {seen}.");
    }

    public override void Dispose()
    {
        // The display has to let go of the window before its memory is freed, or a later frame
        // could draw into freed memory.
        base.Dispose();
        Display.PresentTo(null);
        Display.DrawingThreads = null;
        Window.Dispose();
    }
}
