/*
 * Holds one picture in two forms: the constructor builds it from scene objects, and BareCalls
 * returns an action that draws it on a Skia canvas. Places, sizes, colours and label texts come
 * from the same small functions for both, so a change of layout belongs there, or the two pictures
 * drift apart. Positions count from the centre of a 1280 by 720 screen with y upwards, and the
 * bare side converts them to canvas coordinates. Moves governs both forms, since the action asks
 * the emitter whether it is enabled.
 */
using System.Numerics;
using Engine;
using SkiaSharp;
using Tests.Drawing;

namespace Benchmarks;

/// <summary>A busy screen of a casino, once as objects of the engine and once as bare calls of the drawing library.</summary>
internal sealed class ReferenceScreen
{
    public const int Tiles = 200, Labels = 40, Masks = 8, Particles = 1000;
    private const int Columns = 20, Art = 128, Spark = 32;
    /// <summary>
    /// The distance from tile to tile; the pictures are 6 smaller each way, 52 by 56.
    /// </summary>
    private const float TileWidth = 58, TileHeight = 62;
    private static readonly Color Night = new(0.05f, 0.03f, 0.13f);

    private readonly Sprite[] _art = new Sprite[Tiles];
    /// <summary>
    /// Same pixels as the sprite with the same index, kept for the bare calls.
    /// </summary>
    private readonly SKImage[] _images = new SKImage[Tiles];
    private readonly Sprite _spark;
    private readonly SKImage _sparkImage;
    private readonly ParticleEmitter _emitter;
    private readonly byte[] _font;

    public ReferenceScreen()
    {
        _font = Fonts.Read();
        // Comes before the labels are made, so that they find this font as the default.
        FontFace.Default = FontFace.Load("Label", _font);
        for (int i = 0; i < Tiles; i++) (_art[i], _images[i]) = Paint(Art, i);
        (_spark, _sparkImage) = Paint(Spark, 9);
        var root = new SceneObject("Screen");
        root.AddComponent<Canvas>();
        for (int i = 0; i < Tiles; i++) Add<Image>(root, TilePlace(i), new Vector2(TileWidth - 6, TileHeight - 6)).Sprite = _art[i];
        var parent = root;
        var center = Vector2.Zero;
        for (int i = 0; i < Masks; i++)
        {
            // Each mask is a child of the one before, so its place is given relative to that one's
            // centre: mask 2 gets (12, -8) - (6, -4) = (6, -4).
            parent = Add<Mask>(parent, MaskPlace(i) - center, MaskSize(i)).SceneObject;
            parent.GetComponent<Mask>()!.CornerRadius = 24;
            center = MaskPlace(i);
            Add<Image>(parent, Vector2.Zero, MaskSize(i)).Color = MaskColor(i);
            var turned = Add<Image>(parent, Vector2.Zero, new Vector2(60, 60));
            turned.Sprite = _art[i];
            turned.Transform.LocalRotation = new Vector3(0, 0, 30);
        }
        for (int i = 0; i < Labels; i++)
        {
            var label = Add<Text>(root, LabelPlace(i), new Vector2(120, 24));
            (label.Value, label.FontSize) = (LabelText(i), 16);
        }
        _emitter = Add<ParticleEmitter>(root, new Vector2(0, -340), new Vector2(1200, 10));
        // All particles come in one burst and live far longer than a measurement lasts, so their
        // number stays at 1000.
        _emitter.Sprite = _spark;
        (_emitter.Burst, _emitter.LifeMin, _emitter.LifeMax) = (Particles, 1e6f, 1e6f);
        (_emitter.SpeedMin, _emitter.SpeedMax, _emitter.Spread, _emitter.Additive) = (5, 60, 60, true);
        _emitter.Play();
    }

    /// <summary>The particles are the one part that moves.</summary>
    public bool Moves
    {
        set => _emitter.Enabled = value;
    }

    public MemoryWindow Window { get; } = new(1280, 720);

    private static T Add<T>(SceneObject parent, Vector2 place, Vector2 size) where T : Component, new()
    {
        var thing = new SceneObject(typeof(T).Name, parent);
        (thing.Box.AnchoredPosition, thing.Box.Size) = (place, size);
        return thing.AddComponent<T>();
    }

    /// <summary>
    /// The row comes from a whole-number division: tile 45 is in column 5 of row 2, at (-261, 186).
    /// </summary>
    private static Vector2 TilePlace(int i) => new((i % Columns - 9.5f) * TileWidth, 310 - i / Columns * TileHeight);
    private static Vector2 LabelPlace(int i) => new((i % 8 - 3.5f) * 150, 280 - i / 8 * 120);
    /// <summary>
    /// The separators follow the current culture, which does no harm to the comparison as both
    /// forms call this.
    /// </summary>
    private static string LabelText(int i) => $"{(i + 1) * 7_654_321:N0}";
    private static Vector2 MaskPlace(int i) => new(i * 6, -i * 4);
    /// <summary>
    /// The last of the eight is 140 by 104, still large enough for the turned picture in it. From
    /// index 11 on the size would be negative.
    /// </summary>
    private static Vector2 MaskSize(int i) => new(420 - i * 40, 300 - i * 28);
    private static Color MaskColor(int i) => new(0.2f + i * 0.08f, 0.1f, 0.5f, 0.6f);

    private static (Sprite, SKImage) Paint(int size, int seed)
    {
        using var surface = SKSurface.Create(new SKImageInfo(size, size, SKColorType.Bgra8888, SKAlphaType.Premul));
        // The seed picks the hue: 8 gives 376 % 360 = 16. As 47 and 360 share no factor, the 200
        // tiles all get different hues.
        using var light = SKShader.CreateRadialGradient(new SKPoint(size / 2f, size / 2f), size / 2f,
            [SKColor.FromHsl(seed * 47 % 360, 80, 70), SKColor.FromHsl(seed * 47 % 360, 80, 30, 120)], SKShaderTileMode.Clamp);
        using var paint = new SKPaint { Shader = light, IsAntialias = true };
        surface.Canvas.DrawRoundRect(new SKRect(0, 0, size, size), size / 8f, size / 8f, paint);
        var image = surface.Snapshot();
        using var pixels = image.PeekPixels();
        var texture = Texture.Create(size, size);
        texture.Update(pixels.GetPixelSpan(), pixels.RowBytes);
        return (new Sprite("art", texture), image);
    }

    /// <summary>The same picture as a plain program would draw it: prepared once, one call for each thing.</summary>
    public Action<SKCanvas> BareCalls()
    {
        // From here to the returned action everything is prepared once, so fonts, text shapes and
        // paints do not count as drawing time.
        using var data = SKData.CreateCopy(_font);
        var typeface = SKTypeface.FromData(data)!;
        var font = new SKFont(typeface, 16) { Subpixel = true, Hinting = SKFontHinting.None, Edging = SKFontEdging.Antialias };
        // Skia's ascent is negative, so this is the middle of a line as seen from its baseline:
        // -15 and 4 would give -5.5, and subtracting it later sets the baseline 5.5 lower, which
        // centres the text.
        float middle = (font.Metrics.Ascent + font.Metrics.Descent) / 2;
        var labels = Enumerable.Range(0, Labels).Select(i => SKTextBlob.Create(LabelText(i), font, SKPoint.Empty)!).ToArray();
        var widths = Enumerable.Range(0, Labels).Select(i => font.MeasureText(LabelText(i))).ToArray();
        var sampling = new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Nearest);
        var plain = new SKPaint();
        var smooth = new SKPaint { IsAntialias = true, Color = SKColors.White };
        var add = new SKPaint { BlendMode = SKBlendMode.Plus };
        // The radius has to equal the CornerRadius of the masks in the constructor.
        var corners = Enumerable.Range(0, Masks).Select(i => new SKRoundRect(Around(MaskPlace(i), MaskSize(i)), 24)).ToArray();
        var sources = Enumerable.Repeat(new SKRect(0, 0, Spark, Spark), Particles).ToArray();
        var places = new SKRotationScaleMatrix[Particles];
        var colors = new SKColor[Particles];
        // A fixed seed gives the same sparks in each run.
        var random = new Random(1);
        var sparks = new (Vector2 Place, Vector2 Speed)[Particles];
        // The loop variable is a reference, so the assignment fills the array. The sparks start in
        // the emitter's area, 1200 wide and 10 high around y = 700 on the canvas, and rise with
        // negative speeds.
        foreach (ref var spark in sparks.AsSpan())
            spark = (new Vector2(40 + random.Next(1200), 695 + random.Next(10)), new Vector2(random.Next(-30, 30), -5 - random.Next(50)));
        return canvas =>
        {
            canvas.Clear(Fill(Night));
            for (int i = 0; i < Tiles; i++)
                canvas.DrawImage(_images[i], Around(TilePlace(i), new Vector2(TileWidth - 6, TileHeight - 6)), sampling, plain);
            for (int i = 0; i < Masks; i++)
            {
                // This state stays open until all masks are drawn, so each clip also cuts the
                // following ones, as nested masks do.
                canvas.Save();
                canvas.ClipRoundRect(corners[i], SKClipOperation.Intersect, true);
                smooth.Color = Fill(MaskColor(i));
                canvas.DrawRect(corners[i].Rect, smooth);
                canvas.Save();
                // 30 degrees in the engine are -30 here, because y points down on the canvas.
                canvas.RotateDegrees(-30, corners[i].Rect.MidX, corners[i].Rect.MidY);
                canvas.DrawImage(_images[i], Around(MaskPlace(i), new Vector2(60, 60)), sampling, plain);
                // Takes back the turn alone; the clip stays for the next mask.
                canvas.Restore();
            }
            // One for each state left open above. Without them the labels would be clipped and the
            // states would pile up from frame to frame.
            for (int i = 0; i < Masks; i++) canvas.Restore();
            // The masks have left their colour in this shared paint.
            smooth.Color = SKColors.White;
            for (int i = 0; i < Labels; i++)
            {
                var place = LabelPlace(i);
                canvas.DrawText(labels[i], 640 + place.X - widths[i] / 2, 360 - place.Y - middle, smooth);
            }
            // With the emitter off the sparks neither move nor get drawn, so a still picture can
            // be compared.
            for (int i = 0; i < sparks.Length && _emitter.Enabled; i++)
            {
                ref var spark = ref sparks[i];
                // Speeds are per second, one call stands for a sixtieth: -30 moves a spark by half
                // a pixel.
                spark.Place += spark.Speed / 60;
                // Half size and no turn, held at the middle of the picture: 32 pixels become 16 on
                // the canvas.
                places[i] = SKRotationScaleMatrix.Create(0.5f, 0, spark.Place.X, spark.Place.Y, Spark / 2f, Spark / 2f);
                colors[i] = SKColors.White;
            }
            if (!_emitter.Enabled) return;
            // White modulates to the unchanged picture, and the paint adds it to what lies below,
            // like the additive emitter.
            canvas.DrawAtlas(_sparkImage, sources, places, colors, SKBlendMode.Modulate, new SKSamplingOptions(SKFilterMode.Linear), add);
        };
    }

    /// <summary>
    /// From the middle of a thing to its upper left corner on the canvas: a 60 by 60 picture at (0,
    /// 0) starts at (610, 330).
    /// </summary>
    private static SKRect Around(Vector2 place, Vector2 size) =>
        SKRect.Create(640 + place.X - size.X / 2, 360 - place.Y - size.Y / 2, size.X, size.Y);

    /// <summary>
    /// The cast cuts off fractions, so adding a half rounds to the nearest: 0.05 * 255 = 12.75
    /// becomes 13. Channels must lie between 0 and 1 to fit a byte.
    /// </summary>
    private static SKColor Fill(Color c) => new((byte)(c.R * 255 + 0.5f), (byte)(c.G * 255 + 0.5f), (byte)(c.B * 255 + 0.5f), (byte)(c.A * 255 + 0.5f));
}
