/*
 * Draws images, panels, frost and particles, and compares the colours at chosen points, counted
 * from the middle of the screen, with what arithmetic predicts. Frame makes a small sprite in two
 * colours, so a colour tells which part of it landed at a point, and Show puts it on an image of
 * 120x60. A test sets properties, runs Frames and then looks. Where motion or an earlier picture
 * matters, several frames run on purpose.
 */
using System.Numerics;
using Engine;

namespace Tests.Drawing;

public class ImageTests : PictureTest
{
    private static readonly Color Red = new(1, 0, 0), Green = new(0, 1, 0), Blue = new(0, 0, 1);

    /// <summary>12x12 pixels: a frame 4 wide in one colour round a middle in another; clear corners on request.</summary>
    private static Sprite Frame(Color frame, Color middle, bool clearCorners = false)
    {
        var texture = Texture.Create(12, 12);
        var pixels = new byte[12 * 12 * 4];
        for (int i = 0; i < 144; i++)
        {
            // The remainder is the column and the quotient the row: pixel 17 is column 5 in row 1,
            // so it belongs to the upper frame.
            bool left = i % 12 is < 4 or > 7, top = i / 12 is < 4 or > 7;
            var color = left || top ? frame : middle;
            // Skipped pixels stay zero in all four bytes and are therefore transparent.
            if (left && top && clearCorners) continue;
            (pixels[i * 4], pixels[i * 4 + 1], pixels[i * 4 + 2], pixels[i * 4 + 3]) = ((byte)(color.B * 255), (byte)(color.G * 255), (byte)(color.R * 255), 255);
        }
        // The bytes run blue, green, red, alpha, and a row takes 12 * 4 = 48 of them.
        texture.Update(pixels, 48);
        return new Sprite("frame", texture, new Rect(0, 0, 12, 12), 1, new Edges(4, 4, 4, 4));
    }

    private Image Show(Sprite sprite, ImageMode mode)
    {
        var image = Add<Image>(Root, 0, 0, 120, 60);
        (image.Sprite, image.Mode) = (sprite, mode);
        return image;
    }

    [Fact]
    public void ModesStretchDifferently()
    {
        // Simple stretches everything tenfold across, so the red frame reaches from -60 to -20 and
        // covers -30.
        var image = Show(Frame(Red, Green), ImageMode.Simple);
        Frames(1);
        AssertSeen(Red, -30, 0);
        AssertSeen(Green, 0, 0);

        // Sliced keeps the frame 4 wide, so red ends at -56 and green already shows at -50.
        image.Mode = ImageMode.Sliced;
        Frames(1);
        AssertSeen(Red, -58, 0);
        AssertSeen(Green, -50, 0);
        AssertSeen(Green, 50, 24);

        (image.Mode, image.FillAmount) = (ImageMode.Filled, 0.25f);
        Frames(1);
        AssertSeen(Green, -40, 0);
        AssertSeen(Color.Black, -20, 0);

        (image.Mode, image.KeepAspect) = (ImageMode.Simple, true);
        Frames(1);
        AssertSeen(Red, -25, 0);
        AssertSeen(Color.Black, -35, 0);

        image.Sprite = null;
        image.Box.Size = new Vector2(0, 60);
        Frames(1);
        AssertSeen(Color.Black, 0, 0);

        image.Sprite = Frame(Red, Green);
        image.SetNativeSize();
        Assert.Equal(new Vector2(12, 12), image.Box.Size);
    }

    [Fact]
    public void ColoursMultiplyAndStayTheSameOverTime()
    {
        // Yellow times this colour is 0.5, 1, 0, and half of that over black is 0.25, 0.5, 0.
        // White gives 0.25, 0.5, 0.5 in the same way.
        Show(Frame(new Color(1, 1, 0), Color.White), ImageMode.Simple).Color = new Color(0.5f, 1, 1, 0.5f);
        for (int i = 0; i < 6; i++)
        {
            // An unchanged scene is not drawn again by itself. Forcing it shows that
            // half-transparent colours do not pile up on the picture before.
            Redraw.Request();
            Frames(1);
            AssertSeen(new Color(0.25f, 0.5f, 0), -50, 0);
            AssertSeen(new Color(0.25f, 0.5f, 0.5f), 0, 0);
        }
    }

    [Fact]
    public void AnImageCanBeTheShapeOfAMask()
    {
        var image = Show(Frame(Red, Red, clearCorners: true), ImageMode.Sliced);
        // The image only lends its shape here; its red must not be seen.
        image.SceneObject.AddComponent<Mask>().ShowGraphic = false;
        Panel(image.SceneObject, 0, 0, 500, 500, Blue);
        Frames(1);
        AssertSeen(Blue, 0, 0);
        AssertSeen(Blue, 0, 28);
        // Sliced corners stay 4 wide, so 58, 28 lies in the clear corner from 56 to 60 and 26 to
        // 30, while 0, 28 lies in the solid edge.
        AssertSeen(Color.Black, 58, 28);
        AssertSeen(Color.Black, 70, 0);
    }

    [Fact]
    public void MaterialsChangeTheColours()
    {
        var image = Show(Frame(Red, Green), ImageMode.Simple);
        // Gives the image a new material with these values, draws one frame and returns the colour
        // in the middle, which is plain green without an effect. Green has no blue, so blue in the
        // result comes from the shader.
        Color With(string shader, params (string Name, float Value)[] values)
        {
            image.Material = new Material(shader);
            foreach (var (name, value) in values) image.Material.SetFloat(name, value);
            Frames(1);
            return Seen(0, 0);
        }
        var grey = With("Tavo/2DGreyscale", ("_GreyscaleAmount", 1));
        Assert.True(Math.Abs(grey.R - grey.G) < 0.01 && Math.Abs(grey.B - grey.G) < 0.01 && grey.G is > 0.5f and < 0.7f);
        Assert.Equal(Green, With("Tavo/2DGreyscale", ("_GreyscaleAmount", 0)));
        Assert.True(With("Tavo/2DGlow", ("_GlowIntensity", 1)).B > 0.2f);
        Assert.True(With("Tavo/2DGlowSoftMaskEnabled", ("_GlowIntensity", 1)).B > 0.2f);
        // At position 0.5 the shine crosses the middle; at 0 and 1 it is away from it and the
        // green stays untouched.
        Assert.True(With("Tavo/2DShine", ("_ShineIntensity", 1), ("_ShinePosition", 0.5f)).B > 0.3f);
        Assert.Equal(Green, With("Tavo/2DShine", ("_ShineIntensity", 1), ("_ShinePosition", 0)));
        Assert.Equal(Green, With("Tavo/2DShine", ("_ShineIntensity", 1), ("_ShinePosition", 1)));
    }

    [Fact]
    public void WhatSwellsUpFromNothingKeepsItsShape()
    {
        var panel = Panel(Root, 0, 0, 200, 200, Red);
        panel.CornerRadius = 60;
        // The first frame draws the panel only 4 wide, and nothing of that coarse shape may remain
        // at full size. There the corner's centre is at -40, 40 with radius 60: -60, 90 is about
        // 54 away and inside, -93, 93 about 75 and outside.
        foreach (var scale in new[] { 0.02f, 0.5f, 1 })
        {
            panel.Transform.LocalScale = new Vector3(scale);
            Frames(1);
        }
        AssertSeen(Red, -60, 90);
        AssertSeen(Color.Black, -93, 93);
    }

    [Fact]
    public void FrostBlursWhatLiesBehindAndFollowsIt()
    {
        var panel = Panel(Root, -320, 0, 640, 720, Red);
        var frost = Add<Frost>(Root, 0, 0, 1280, 720);
        // Added after the frost and so in front of it, which is why it stays sharp.
        Panel(Root, 300, 0, 20, 20, Green);
        Frames(1);
        AssertSeen(Red, -60, 0);
        AssertSeen(Color.Black, 60, 0);
        AssertSeen(Green, 300, 0);
        // The red panel ends at 0, so red at 4 can only come from the blur, which no longer
        // reaches 60.
        Assert.InRange(Seen(4, 0).R, 0.1f, 0.5f);
        Assert.Equal(2, Display.DrawnThings);

        panel.Color = Blue;
        // The blurred picture gets a few frames to follow the new colour.
        Frames(8);
        AssertSeen(Blue, -60, 0);
        frost.Color = Color.White.WithAlpha(0.5f);
        Frames(1);
        // Behind the frost it is black at this point, so half its strength gives half the range
        // used for red above.
        Assert.InRange(Seen(4, 0).B, 0.05f, 0.25f);
        Assert.Equal(3, Display.DrawnThings);
    }

    [Fact]
    public void FrostKeepsToItsMaskAndTurnsWithItsObject()
    {
        Panel(Root, -320, 0, 640, 720, Red);
        var frame = Add<Mask>(Root, 0, 0, 200, 200);
        frame.CornerRadius = 20;
        Panel(frame.SceneObject, 50, 0, 100, 200, Blue);
        // A square with sides of 200 / √2, turned by 45 degrees, is a diamond 200 across that just
        // touches the mask's edges.
        var frost = Add<Frost>(frame.SceneObject, 0, 0, 200 / MathF.Sqrt(2), 200 / MathF.Sqrt(2));
        frost.Transform.LocalRotation = new(0, 0, 45);
        Frames(1);
        // Only its own diamond is blurred, with what stands in the mask behind it.
        Assert.InRange(Seen(2, 0).B, 0.4f, 0.8f);
        Assert.InRange(Seen(-2, 0).B, 0.2f, 0.6f);
        // Here the distances across and down add up to 120, more than the diamond's 100, so this
        // point is in the mask but not blurred.
        AssertSeen(Red, -40, 80);
        AssertSeen(Blue, 40, 80);
        AssertSeen(Color.Black, 110, 0);
    }

    [Fact]
    public void WhatGrowsStaysSharpOnItsWay()
    {
        var panel = Panel(Root, 0, 0, 400, 400, Red);
        (panel.OutlineWidth, panel.OutlineColor) = (20, Green);
        // The panel grows in small steps, and a picture kept from a smaller scale would put the
        // outline elsewhere. At full size it fills 180 to 200 from the middle, so 187 is green and
        // 160 red.
        for (float scale = 0.02f; scale < 1; scale += 0.07f)
        {
            panel.Transform.LocalScale = new(scale, scale, 1);
            Frames(1);
        }
        AssertSeen(Green, 187, 0);
        AssertSeen(Red, 160, 0);
    }

    [Fact]
    public void SlowThingsGlideBetweenPixelsFastAndRestingOnesLieOnThem()
    {
        var panel = Panel(Root, 0, 0, 100, 100, Red);
        (panel.OutlineWidth, panel.OutlineColor) = (10, Green);
        Frames(1);
        // The outline's inner edge comes into the middle of a pixel, far away, and only a little further.
        foreach (var (x, red) in new[] { (2.5f, 0.5f), (22.3f, 1), (24.8f, 0.2f) })
        {
            panel.Box.AnchoredPosition = new(x, 0);
            Frames(1);
            Assert.Equal(red, Seen(MathF.Floor(x) - 40, 0).R, 0.03f);
        }
        // One frame without movement counts as resting, and the panel settles from 24.8 to 25,
        // with its inner edge exactly at -15.
        Frames(1);
        AssertSeen(Green, -16, 0);
        AssertSeen(Red, -15, 0);
    }

    [Fact]
    public void ATextureShowsItsLatestPixels()
    {
        var raw = Add<RawImage>(Root, 0, 0, 100, 100);
        raw.Texture = Texture.Create(1, 1);
        raw.Texture.Update([0, 0, 255, 255], 4);
        Frames(1);
        AssertSeen(Red, 0, 0);
        // The same texture object is filled again, so the image must notice new pixels without
        // being given a new texture.
        raw.Texture.Update([255, 0, 0, 255], 4);
        Frames(1);
        AssertSeen(Blue, 0, 0);
        // The image still refers to the disposed texture and must draw nothing, without failing.
        raw.Texture.Dispose();
        Frames(1);
        AssertSeen(Color.Black, 0, 0);
    }

    [Fact]
    public void AFileWithoutAWindowIsTheSameEveryTimeAndCanBeReadBack()
    {
        var panel = Panel(Root, 0, 0, 300, 200, Green);
        panel.Style = new PanelStyle { CornerRadius = 20, ShadowColor = Red, ShadowBlur = 30, GradientColor = Blue };
        string path = Path.GetTempFileName();
        try
        {
            Display.RenderToPng(path, 640, 360);
            byte[] first = File.ReadAllBytes(path);
            // Frames run between the two files, so the equality shows that neither passing time
            // nor the window's own drawing gets into them.
            Frames(5);
            Display.RenderToPng(path, 640, 360);
            Assert.Equal(first, File.ReadAllBytes(path));

            var read = Texture.Decode(first);
            Assert.Equal((640, 360), (read!.Width, read.Height));
            // The second argument limits the number of pixels; one fewer than the picture has is
            // enough for null.
            Assert.Null(Texture.Decode(first, 640 * 360 - 1));
            Assert.Null(Texture.Decode("no picture"u8));
            // A picture cut off after three quarters of its bytes is still accepted, unlike data
            // that is no picture.
            Assert.NotNull(Texture.Decode(first.AsSpan(0, first.Length * 3 / 4)));
        }
        finally
        {
            File.Delete(path);
        }
    }

    [Fact]
    public void ParticlesFlyAndEnd()
    {
        var emitter = Add<ParticleEmitter>(Root, 0, 0, 0, 0);
        emitter.Sprite = Frame(Red, Red);
        (emitter.Spread, emitter.Direction, emitter.LifeMin, emitter.LifeMax, emitter.ColorEnd) = (0, 0, 1, 1, Color.White);
        (emitter.Rate, emitter.Duration) = (10, 0.5f);
        emitter.Emit(1);
        Frames(30);
        AssertSeen(Red, 50, 0);
        AssertSeen(Color.Black, 70, 0);
        // One particle is emitted by hand and about five by the rate, 10 a second for half a
        // second.
        Assert.InRange(emitter.Count, 5, 6);
        Frames(70);
        // The last particle is born by 0.5 seconds and lives for one, so after 1.5 seconds none is
        // left and the emitter has stopped.
        Assert.Equal((0, false), (emitter.Count, emitter.IsPlaying));
        AssertSeen(Color.Black, 50, 0);

        // Its picture may still be on its way.
        emitter.Sprite = new Sprite("late", Texture.Create(4, 4));
        emitter.Emit(1);
        Frames(1);
    }
}
