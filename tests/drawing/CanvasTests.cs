/*
 * Builds small scenes and checks that what is seen and what the pointer hits agree, through
 * canvases, cameras, groups and masks. PictureTest supplies the scene and the helpers; a change
 * shows only after Frames has run. AssertSeen counts from the middle of the screen, while HitTest
 * takes screen pixels, so 0, 0 there is 640, 360 here. The last test changes a scene at random and
 * compares the picture drawn in parts with one drawn anew.
 */
using System.Numerics;
using Engine;

namespace Tests.Drawing;

public class CanvasTests : PictureTest
{
    private static readonly Color Red = new(1, 0, 0), Green = new(0, 1, 0), Blue = new(0, 0, 1);

    /// <summary>
    /// The panels share one size and place, so the colour alone tells which canvas is in front.
    /// OwnOrder makes SortingOrder count even for a canvas inside another one.
    /// </summary>
    private static Canvas Over(int order, Color color, SceneObject? parent = null)
    {
        var thing = new SceneObject("Canvas", parent);
        var canvas = thing.AddComponent<Canvas>();
        (canvas.SortingOrder, canvas.OwnOrder) = (order, true);
        Panel(thing, 0, 0, 100, 100, color);
        return canvas;
    }

    private void AssertFront(Color color)
    {
        Frames(1);
        AssertSeen(color, 0, 0);
        var hits = new List<Graphic>();
        Display.HitTest(new Vector2(640, 360), hits);
        // The list begins with the frontmost graphic, which must be the one whose colour was seen.
        Assert.Equal(color, hits[0].Color);
    }

    [Fact]
    public void TheSameOrderDecidesWhatIsSeenAndWhatIsHit()
    {
        var popup = Over(50, Red);
        var screen = Over(1, Green);
        AssertFront(Red);

        var nested = Over(60, Blue, screen.SceneObject);
        AssertFront(Blue);
        // Without an order of its own the nested canvas goes with its parent at 1, behind the
        // popup at 50, and its 60 no longer counts.
        nested.OwnOrder = false;
        AssertFront(Red);
        popup.Enabled = false;
        AssertFront(Blue);
        nested.Enabled = false;
        AssertFront(Green);
        // Disabling a canvas hides its content but leaves its object active.
        Assert.True(nested.SceneObject.ActiveInHierarchy);
    }

    [Fact]
    public void AHiddenCameraTakesItsCanvasesWithIt()
    {
        var camera = new SceneObject("Camera").AddComponent<Camera>();
        var popup = Over(5, Red);
        // Blue gets no camera of its own; it must vanish with the camera of the canvas around it.
        Over(7, Blue, popup.SceneObject);
        Over(1, Green);
        popup.Camera = camera;
        AssertFront(Blue);
        camera.SceneObject.SetActive(false);
        AssertFront(Green);
    }

    [Fact]
    public void BetweenTwoScreensTheLastPictureStays()
    {
        var screen = Over(1, Red);
        AssertFront(Red);
        screen.SceneObject.Destroy();
        // No canvas is left now, and the picture must stay red and not turn black.
        Frames(2);
        AssertSeen(Red, 0, 0);
        Over(1, Green);
        AssertFront(Green);
    }

    [Fact]
    public void CamerasOfTheSameOrderLieAsTheyAreStacked()
    {
        Camera low = new SceneObject("Low").AddComponent<Camera>(), high = new SceneObject("High").AddComponent<Camera>();
        // Both canvases have order 1 and the green one is made later, so only the stacking of
        // their cameras can bring red to the front.
        low.Overlays.Add(high);
        var front = Over(1, Red);
        var back = Over(1, Green);
        (front.Camera, back.Camera) = (high, low);
        AssertFront(Red);
    }

    [Fact]
    public void PlacesInTheWorldAndOnTheScreenBelongTogether()
    {
        var camera = new SceneObject("Camera").AddComponent<Camera>();
        camera.Transform.LocalPosition = new Vector3(500, 0, 0);
        Display.Resize(2560, 1440);
        // At 2560x1440 one unit is two pixels: 510 lies 10 units right of the camera, so 1280 + 10
        // * 2 = 1300. The root keeps its 1280x720 units.
        Assert.Equal(new Vector2(1300, 720), camera.WorldToScreen(new Vector2(510, 0)));
        Assert.Equal(new Vector2(510, 0), camera.ScreenToWorld(new Vector2(1300, 720)));
        Assert.Equal(new Vector2(1280, 720), Root.Box.Size);
        // A wider window keeps the height of 720 units and gains width, so 1600x720 pixels are as
        // many units.
        Display.Resize(1600, 720);
        Assert.Equal(new Vector2(1600, 720), Root.Box.Size);
    }

    [Fact]
    public void GroupsFadeAndLetThePointerThrough()
    {
        Panel(Root, 0, 0, 100, 100, Green);
        var outer = Add<CanvasGroup>(Root, 0, 0, 100, 100);
        var inner = Add<CanvasGroup>(outer.SceneObject, 0, 0, 100, 100);
        Panel(inner.SceneObject, 0, 0, 100, 100, Red);
        (outer.Alpha, inner.Alpha) = (0.5f, 0.5f);
        Frames(1);
        // Nested groups multiply: 0.5 * 0.5 leaves a quarter of red over three quarters of green.
        AssertSeen(new Color(0.25f, 0.75f, 0), 0, 0);

        var hits = new List<Graphic>();
        outer.Alpha = 0;
        Display.HitTest(new Vector2(640, 360), hits);
        // What is faded out completely can still be hit; only BlocksInput lets the pointer
        // through, and it does so for the inner group too.
        Assert.Equal([Red, Green], hits.Select(h => h.Color));
        outer.BlocksInput = false;
        // The list is handed in again with its old hits, so HitTest has to empty it first.
        Display.HitTest(new Vector2(640, 360), hits);
        Assert.Equal([Green], hits.Select(h => h.Color));

        // Squeezed to no width, the new panel lies in front but has no area to hit.
        Panel(Root, 0, 0, 100, 100, Red).Transform.LocalScale = new(0, 1, 1);
        Display.HitTest(new Vector2(640, 360), hits);
        Assert.Equal([Green], hits.Select(h => h.Color));
    }

    [Fact]
    public void MasksCutWhatIsSeenAndHit()
    {
        var outer = Add<Mask>(Root, 0, 0, 200, 100);
        // The outer mask spans -100 to 100 across and -50 to 50 down, the inner one -50 to 150 and
        // -100 to 100. What is left is -50 to 100 by -50 to 50. The inner mask's round corners lie
        // beyond that, so 90, 48 is still red.
        var inner = Add<Mask>(outer.SceneObject, 50, 0, 200, 200);
        inner.CornerRadius = 40;
        Panel(inner.SceneObject, 0, 0, 1000, 1000, Red);
        Frames(1);
        AssertSeen(Red, 90, 0);
        AssertSeen(Red, 90, 48);
        AssertSeen(Color.Black, 110, 0);
        AssertSeen(Color.Black, -60, 0);
        AssertSeen(Color.Black, 0, 60);

        var hits = new List<Graphic>();
        Display.HitTest(new Vector2(640 + 90, 360), hits);
        Assert.Single(hits);
        Display.HitTest(new Vector2(640 + 110, 360), hits);
        Assert.Empty(hits);
    }

    [Fact]
    public void OnlyWhatChangedIsDrawnAndTheRestStaysRight()
    {
        // The fixed seed makes a failure repeatable; adding or reordering calls to random changes
        // the whole sequence.
        var random = new Random(5);
        FontFace.Default ??= FontFace.Load("Test", Fonts.Read());
        var things = new List<SceneObject>();
        void Change()
        {
            var thing = things.Count == 0 ? null : things[random.Next(things.Count)];
            // With nothing there yet only adding is possible. The other cases need a thing, and
            // recolouring needs a Graphic, which holds because only texts and panels enter the
            // list.
            switch (thing == null ? 0 : random.Next(6))
            {
                case 0:
                    float x = random.Next(-500, 500), y = random.Next(-300, 300);
                    var parent = random.Next(3) == 0 && thing != null ? thing : Root;
                    if (random.Next(3) == 0)
                    {
                        var text = Add<Text>(parent, x, y, 200, 40);
                        text.Value = random.Next().ToString();
                        things.Add(text.SceneObject);
                        break;
                    }
                    var image = Panel(parent, x, y, 100, 80, new Color(random.NextSingle(), random.NextSingle(), random.NextSingle()));
                    if (random.Next(2) == 0) image.Style = new PanelStyle { CornerRadius = 20, ShadowColor = Color.White, ShadowBlur = 20 };
                    if (random.Next(4) == 0) image.SceneObject.AddComponent<Mask>();
                    things.Add(image.SceneObject);
                    break;
                case 1: thing!.Box.AnchoredPosition += new Vector2(random.Next(-30, 30), random.Next(-30, 30)); break;
                case 2: thing!.SetActive(!thing.ActiveSelf); break;
                case 3: thing!.GetComponent<Graphic>()!.Color = new Color(random.NextSingle(), 1, 0); break;
                case 4: thing!.SiblingIndex = 0; break;
                case 5: thing!.Transform.LocalRotation = new Vector3(0, 0, random.Next(90)); break;
            }
        }
        for (int i = 0; i < 40; i++)
        {
            for (int j = random.Next(4); j >= 0; j--) Change();
            // What grows or turns is sharp a frame later.
            Frames(4);
            // Copied, because the next frames draw into the window's pixels again.
            var inParts = Window.Pixels.ToArray();
            // Asks for the whole picture anew, which serves as the measure for the one put
            // together from parts.
            Display.ShowAgain();
            Frames(1);
            AssertAlike(inParts, Window.Pixels);
        }

        int shown = Window.Shown;
        Frames(10);
        // When nothing changes, no further picture may be shown, however many frames run.
        Assert.Equal(shown, Window.Shown);
    }

    /// <summary>The soft edge of something turned may differ in a few pixels when it is drawn in parts.</summary>
    private static void AssertAlike(ReadOnlySpan<byte> a, ReadOnlySpan<byte> b)
    {
        // Counts single bytes, not pixels, so one pixel can add several. Differences up to 40 are
        // ignored, and 30 larger ones are allowed.
        int off = 0;
        for (int i = 0; i < a.Length; i++)
            if (Math.Abs(a[i] - b[i]) > 40) off++;
        Assert.InRange(off, 0, 30);
    }
}
