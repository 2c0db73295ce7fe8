using SkiaSharp;

namespace Engine;

/// <summary>
/// Pictures that this frame needs and nobody has painted yet. A new screen brings hundreds at once, so their memory is there immediately and
/// all threads fill it together, before the first of them is seen.
/// </summary>
internal static class PaintOrders
{
    /// <summary>Pixels that one thread paints at a time: else all would wait for the one with the frame of a popup.</summary>
    private const int Portion = 64_000;

    private readonly record struct Order(SKBitmap Pixels, Action<SKCanvas> Paint);

    private static readonly List<Order> Orders = [];

    /// <summary>Some rows of an order.</summary>
    private static readonly List<(Order Order, SKRectI Part)> Portions = [];

    /// <param name="paint">
    /// Runs on any thread while the main thread waits, and several times at once for a large picture. It draws only what the main thread
    /// has read and arranged.
    /// </param>
    public static SKImage Add(int width, int height, Action<SKCanvas> paint)
    {
        var pixels = new SKBitmap(Skia.PictureOf(width, height));
        // Else the picture would be a copy of what is there now.
        pixels.SetImmutable();
        Orders.Add(new Order(pixels, paint));
        return SKImage.FromBitmap(pixels);
    }

    /// <summary>Whoever looks into a picture that was ordered needs this first.</summary>
    /// <param name="crew">Nobody, and the caller does it alone.</param>
    public static void Finish(Crew? crew)
    {
        if (Orders.Count == 0) return;
        long all = 0;
        foreach (var order in Orders)
        {
            int width = order.Pixels.Width, height = order.Pixels.Height, rows = crew is { Size: > 1 } ? Math.Max(1, Portion / width) : height;
            all += (long)width * height;
            for (int top = 0; top < height; top += rows) Portions.Add((order, new SKRectI(0, top, width, Math.Min(height, top + rows))));
        }
        if (crew != null) crew.Run(Paint, Portions.Count, all);
        else
            for (int i = 0; i < Portions.Count; i++) Paint(0, i);
        foreach (var order in Orders) order.Pixels.Dispose();
        Orders.Clear();
        Portions.Clear();
    }

    private static void Paint(int worker, int number)
    {
        var ((pixels, paint), part) = Portions[number];
        using var surface = SKSurface.Create(pixels.Info, pixels.GetPixels(), pixels.RowBytes);
        surface.Canvas.ClipRect(part);
        surface.Canvas.Clear();
        try
        {
            paint(surface.Canvas);
        }
        catch (Exception e)
        {
            // All the others are still worth seeing.
            LogConsole.Error(e);
        }
    }
}
