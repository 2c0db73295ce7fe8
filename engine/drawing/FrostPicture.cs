using SkiaSharp;

namespace Engine;

/// <summary>A blurred copy of all that was drawn so far. It is made anew only when something of that changed.</summary>
internal sealed class FrostPicture : IDisposable
{
    /// <summary>What is blurred anyway is drawn small: a sixteenth of the pixels, and a quarter of the blur.</summary>
    private const int Reduction = 4;

    /// <summary>Seconds between two copies of something that moves: behind frost nobody sees every frame.</summary>
    private const double Pause = 0.1;

    private readonly DrawList _behind = new();
    private readonly Brush _brush = new();
    private SKSurface? _surface;
    private (int Width, int Height, float Blur, SKColor Background) _state;
    private double _madeAt;

    public SKImage? Image { get; private set; }

    /// <param name="blur">In pixels of the window.</param>
    /// <param name="exact">Shows what is behind at this very moment.</param>
    public void Refresh(DrawList list, int width, int height, float blur, SKColor background, bool exact)
    {
        var state = (width, height, blur, background);
        if (Image != null && state == _state)
        {
            if (list.LooksLike(_behind)) return;
            if (!exact && Time.UnscaledNow - _madeAt < Pause)
            {
                Redraw.Request();
                return;
            }
        }
        _madeAt = Time.UnscaledNow;
        _behind.CopyFrom(list);
        var info = new SKImageInfo((width + Reduction - 1) / Reduction, (height + Reduction - 1) / Reduction, SKColorType.Bgra8888, SKAlphaType.Opaque);
        if (_surface == null || (_state.Width, _state.Height) != (width, height))
        {
            _surface?.Dispose();
            _surface = SKSurface.Create(info);
        }
        _state = state;
        _brush.Draw(_surface.Canvas, list.Entries, new SKRectI(0, 0, width, height), background, 1f / Reduction);
        using var sharp = _surface.Snapshot();
        using var filter = SKImageFilter.CreateBlur(blur / Reduction, blur / Reduction, SKShaderTileMode.Clamp);
        using var paint = new SKPaint { ImageFilter = filter };
        using var target = SKSurface.Create(info);
        target.Canvas.DrawImage(sharp, 0, 0, Skia.Exact, paint);
        Image?.Dispose();
        Image = target.Snapshot();
    }

    public void Dispose()
    {
        Image?.Dispose();
        Image = null;
        _surface?.Dispose();
        _surface = null;
        _behind.Clear();
        _brush.Dispose();
    }
}
