/*
 * Turns a draw list into pixels, either in the window's own memory or through OpenGL. For each
 * frame the presenter calls TryOpen first and gives up when it returns false; then it cuts the
 * damage by Bands, calls Draw and has the target show the result. In memory, the workers of a crew
 * draw bands of rows, each with its own brush and canvas. With OpenGL, one brush draws the whole
 * window and the context is flushed.
 */
using SkiaSharp;

namespace Engine;

/// <summary>What a draw list is drawn on.</summary>
internal abstract class Surface : IDisposable
{
    /// <summary>Into how many bands of rows the work is cut.</summary>
    public abstract int Bands { get; }

    /// <summary>Whether the last frame stays, so that only changes need drawing.</summary>
    public abstract bool KeepsPicture { get; }

    /// <summary>Makes ready for a frame. A new surface holds nothing yet.</summary>
    public abstract bool TryOpen(PresentTarget target, out bool isNew);

    public abstract void Draw(DrawList list, Damage damage, SKColor background);

    public abstract void Dispose();
}

/// <summary>The window's pixels in memory, drawn in bands on all cores.</summary>
internal sealed class MemorySurface : Surface
{
    private readonly Crew _crew;
    private readonly Action<int, int> _drawBand;
    private readonly Brush[] _brushes;
    private readonly SKSurface?[] _surfaces;
    private (nint Pixels, int BytesPerRow, int Width, int Height) _memory;
    private DrawList _list = new();
    private Damage _damage = new();
    private SKColor _background;

    public MemorySurface(Crew crew)
    {
        Skia.Prepare();
        _crew = crew;
        _drawBand = DrawBand;
        _brushes = Enumerable.Range(0, crew.Size).Select(_ => new Brush()).ToArray();
        _surfaces = new SKSurface?[crew.Size];
        // A single worker gets the picture in one piece; otherwise there are three bands for each
        // worker, so a crew of 4 cuts it into 12.
        Bands = crew.Size == 1 ? 1 : crew.Size * 3;
    }

    public override int Bands { get; }

    public override bool KeepsPicture => true;

    public override bool TryOpen(PresentTarget target, out bool isNew)
    {
        isNew = false;
        if (!target.TryGetPixels(out nint pixels, out int bytesPerRow)) return false;
        var (width, height) = (target.Width, target.Height);
        var memory = (pixels, bytesPerRow, width, height);
        // A moved block, another row length or another size all count as new, and the presenter
        // then has everything drawn. At the first call the remembered tuple is still all zero, so
        // real memory differs from it.
        isNew = memory != _memory;
        if (!isNew) return true;
        _memory = memory;
        // Every worker has its own view of the same pixels, so that no two share a canvas.
        for (int i = 0; i < _surfaces.Length; i++)
        {
            _surfaces[i]?.Dispose();
            // The surface writes straight into the target's memory without owning it, so that
            // memory has to stay valid for as long as TryOpen finds it unchanged.
            _surfaces[i] = SKSurface.Create(new SKImageInfo(width, height, SKColorType.Bgra8888, SKAlphaType.Opaque), pixels, bytesPerRow);
        }
        return true;
    }

    public override void Draw(DrawList list, Damage damage, SKColor background)
    {
        (_list, _damage, _background) = (list, damage, background);
        // DrawBand is told only the numbers of worker and band, so the fields must be filled
        // before the crew starts.
        _crew.Run(_drawBand, damage.BandCount, damage.Pixels);
    }

    private void DrawBand(int worker, int band)
    {
        var region = _damage[band];
        if (!region.IsEmpty) _brushes[worker].Draw(_surfaces[worker]!.Canvas, _list.Entries, region, _background);
    }

    public override void Dispose()
    {
        foreach (var surface in _surfaces) surface?.Dispose();
        foreach (var brush in _brushes) brush.Dispose();
    }
}

/// <summary>The graphics card. It shows whole frames, so nothing of the last one is kept.</summary>
internal sealed class GlSurface : Surface
{
    private const int Rgba8 = 0x8058;
    private readonly GRGlInterface _functions;
    private readonly GRContext _context;
    private readonly Brush _brush = new();
    private GRBackendRenderTarget? _window;
    private SKSurface? _surface;
    private int _width, _height;

    public GlSurface(Func<string, nint> functions)
    {
        Skia.Prepare();
        _functions = GRGlInterface.CreateOpenGl(name => functions(name))
            ?? throw new NotSupportedException("The graphics card offers no usable OpenGL.");
        _context = GRContext.CreateGl(_functions) ?? throw new NotSupportedException("The graphics card offers no usable OpenGL.");
        _context.SetResourceCacheLimit(256 << 20);
        WarmUp.Run(_context);
    }

    public override int Bands => 1;

    public override bool KeepsPicture => false;

    public override bool TryOpen(PresentTarget target, out bool isNew)
    {
        isNew = _surface == null || (_width, _height) != (target.Width, target.Height);
        if (!isNew) return true;
        _surface?.Dispose();
        _window?.Dispose();
        (_width, _height) = (target.Width, target.Height);
        _window = new GRBackendRenderTarget(_width, _height, 0, 8, new GRGlFramebufferInfo(0, Rgba8));
        _surface = SKSurface.Create(_context, _window, GRSurfaceOrigin.BottomLeft, SKColorType.Rgba8888);
        // After a failure the field is null, which makes the next TryOpen build everything again.
        return _surface != null;
    }

    public override void Draw(DrawList list, Damage damage, SKColor background)
    {
        // The damage is passed over: KeepsPicture is false, so the presenter has marked all of it
        // anyway.
        _brush.Draw(_surface!.Canvas, list.Entries, new SKRectI(0, 0, _width, _height), background);
        _context.Flush();
    }

    /// <summary>
    /// What was made from the context goes before it, and the context before the functions it
    /// calls.
    /// </summary>
    public override void Dispose()
    {
        _surface?.Dispose();
        _window?.Dispose();
        _brush.Dispose();
        _context.Dispose();
        _functions.Dispose();
    }
}
