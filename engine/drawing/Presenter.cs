using SkiaSharp;

namespace Engine;

/// <summary>Brings the world into the window, and draws only what differs from the frame before.</summary>
internal sealed class Presenter
{
    private Painter _painter = new();
    private Crew? _crew;
    private readonly Damage _damage = new();
    private DrawList _now = new(), _before = new();
    private PresentTarget? _target;
    private Surface? _surface;
    private (int Width, int Height, SKColor Background) _last;

    /// <summary>Seconds between two pictures while something loads: its steps come far quicker than frames that anybody sees.</summary>
    private const double PauseInHurry = 0.03;
    private double _drawnAt;

    public int DrawnFrames { get; private set; }
    public int DrawnThings { get; private set; }

    public PresentTarget? Target
    {
        get => _target;
        set
        {
            _surface?.Dispose();
            _crew?.Dispose();
            _target = value;
            _crew = value == null ? null : new Crew(Display.DrawingThreads ?? Math.Clamp(Environment.ProcessorCount, 1, 16));
            _painter = new Painter { Crew = _crew };
            _surface = value == null ? null : value.GlFunctions is { } functions ? new GlSurface(functions) : new MemorySurface(_crew!);
            ShowAgain();
        }
    }

    /// <summary>What the window showed is lost: the next frame is drawn whole, changed or not.</summary>
    public void ShowAgain()
    {
        _last = default;
        Redraw.Request();
    }

    /// <summary>Takes over the window's size, early enough for this frame's layout.</summary>
    public void FollowWindow()
    {
        if (_target != null && (_target.Width != Display.PixelWidth || _target.Height != Display.PixelHeight))
            Display.Resize(_target.Width, _target.Height);
    }

    public void Present()
    {
        if (_target is not { IsSeen: true } || _surface == null) return;
        if (!Redraw.IsNeeded) return;
        // Between two screens there may be nothing to see: the last picture stays instead of a black flash.
        if (DrawnFrames > 0 && !Display.ShownCanvases.Exists(static canvas => canvas.SceneObject.GetComponentInChildren<Graphic>() != null)) return;
        if (Loop.IsInHurry && DrawnFrames > 0 && Time.SinceStart - _drawnAt < PauseInHurry) return;
        // The window may have none for a moment while it changes its size; the wish to draw stays.
        if (!_surface.TryOpen(_target, out bool isNew)) return;
        Redraw.Done();
        _drawnAt = Time.SinceStart;
        int width = Display.PixelWidth, height = Display.PixelHeight;
        (_now, _before) = (_before, _now);
        Record(_painter, _now, width, height);
        _damage.Reset(width, height, _surface.Bands);
        var state = (width, height, Display.Background.ToSkia());
        if (isNew || state != _last) _damage.MarkAll();
        else _now.MarkChanges(_before, _damage);
        _last = state;
        if (!_damage.IsEmpty)
        {
            if (!_surface.KeepsPicture) _damage.MarkAll();
            _surface.Draw(_now, _damage, state.Item3);
            _target.Show();
            DrawnFrames++;
            DrawnThings = _now.Count;
        }
        BakedPicture.NextFrame();
        if (_painter.IsSettling) Redraw.Request();
    }

    private static void Record(Painter painter, DrawList list, int width, int height)
    {
        list.Clear();
        painter.Begin(list, width, height);
        foreach (var canvas in Display.ShownCanvases)
        {
            painter.LookAt(canvas.Center, Display.Scale, width, height);
            CanvasWalk.Draw(canvas, painter);
        }
        PaintOrders.Finish(painter.Crew);
    }

    /// <summary>One pass in one piece, so that the same world gives the same file.</summary>
    public static void SavePng(string path)
    {
        int width = Display.PixelWidth, height = Display.PixelHeight;
        var list = new DrawList();
        Record(new Painter { Exact = true }, list, width, height);
        using var surface = SKSurface.Create(Skia.PictureOf(width, height));
        using var brush = new Brush();
        brush.Draw(surface.Canvas, list.Entries, new SKRectI(0, 0, width, height), Display.Background.ToSkia());
        using var image = surface.Snapshot();
        using var data = image.Encode(SKEncodedImageFormat.Png, 100);
        using var file = File.Create(path);
        data.SaveTo(file);
    }
}
