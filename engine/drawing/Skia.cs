using System.Numerics;
using System.Runtime.CompilerServices;
using SkiaSharp;

namespace Engine;

/// <summary>Small bridges between the engine's values and the drawing library's.</summary>
internal static class Skia
{
    public static readonly SKSamplingOptions
        Exact = new(SKFilterMode.Nearest, SKMipmapMode.None),
        Smooth = new(SKFilterMode.Linear, SKMipmapMode.None),
        // Blending two reduced pictures looks hardly better and takes six times as long.
        Reduced = new(SKFilterMode.Linear, SKMipmapMode.Nearest);

    static Skia()
    {
        SystemMemory.GiveBackLargeBlocks();
        // Without this call drawing in memory stays on an old instruction set and takes 2.5 times as long.
        SKGraphics.Init();
        SKGraphics.SetResourceCacheTotalByteLimit(64 << 20);
    }

    /// <summary>Must have run before anything is drawn.</summary>
    public static void Prepare() => RuntimeHelpers.RunClassConstructor(typeof(Skia).TypeHandle);

    /// <summary>The drawing library looks through the system's fonts before its first line. On any thread, while the window opens.</summary>
    public static void WarmUp()
    {
        Prepare();
        using var paint = new SKPaint();
    }

    public static SKColor ToSkia(this Color color) => new(Byte(color.R), Byte(color.G), Byte(color.B), Byte(color.A));

    public static SKMatrix ToSkia(this in Matrix3x2 m) => new(m.M11, m.M21, m.M31, m.M12, m.M22, m.M32, 0, 0, 1);

    /// <summary>The engine's y points up, the drawing library's down.</summary>
    public static SKRect ToSkia(this Rect rect) => new(rect.X, -rect.Max.Y, rect.Max.X, -rect.Y);

    /// <summary>A rectangle that already counts pixels from the top.</summary>
    public static SKRect Pixels(Rect rect) => new(rect.X, rect.Y, rect.Max.X, rect.Max.Y);

    /// <summary>Whether a picture becomes so much smaller that the library first makes reduced copies of it.</summary>
    public static bool IsReducedFar(Vector2 from, Vector2 to) => to.X < from.X * 0.71f || to.Y < from.Y * 0.71f;

    /// <summary>
    /// Draws a part of a picture. What is reduced far is cut out first: the library would reduce the whole sheet for one small piece of it,
    /// which takes longer than all else that a new screen draws.
    /// </summary>
    public static void DrawPart(this SKCanvas canvas, SKImage image, Rect part, SKRect target, SKPaint? paint = null)
    {
        var source = Pixels(part);
        var seen = canvas.TotalMatrix.MapRect(target);
        if (part.Size == new Vector2(image.Width, image.Height) || !IsReducedFar(part.Size, new Vector2(seen.Width, seen.Height)))
        {
            canvas.DrawImage(image, source, target, Reduced, paint);
            return;
        }
        using var piece = image.Subset(SKRectI.Round(source));
        canvas.DrawImage(piece, new SKRect(0, 0, piece.Width, piece.Height), target, Reduced, paint);
    }

    /// <summary>What brings one rectangle onto another.</summary>
    public static SKMatrix Fit(SKRect source, SKRect target)
    {
        float x = target.Width / source.Width, y = target.Height / source.Height;
        return SKMatrix.CreateScaleTranslation(x, y, target.Left - source.Left * x, target.Top - source.Top * y);
    }

    public static SKImageInfo PictureOf(int width, int height) => new(width, height, SKColorType.Bgra8888, SKAlphaType.Premul);

    private static byte Byte(float part) => (byte)(Math.Clamp(part, 0, 1) * 255 + 0.5f);
}
