using System.Numerics;
using SkiaSharp;

namespace Engine;

/// <summary>What a graphic looks like at the window's real scale, drawn once and kept while it looks the same.</summary>
internal abstract class BakedPicture
{
    /// <summary>Seconds that a picture stays which nobody sees, and those from one look for such pictures to the next.</summary>
    private const double Patience = 10, Pause = 1;

    /// <summary>256 MB. What is larger, as a text with a giant size in its tags, is cut.</summary>
    private const int MostPixels = 1 << 26;

    /// <summary>What is stretched further than this looks wrong even while it moves.</summary>
    private const float MaxStretch = 1.25f;

    /// <summary>Pixels from one frame to the next. The eye of who follows it smears it over as many, so half a pixel more or less is not seen.</summary>
    private const float Fast = 8;

    private static readonly List<BakedPicture> Kept = [];
    private static int _frame;
    private static double _now, _nextClearing;

    /// <summary>Counts the frames that were drawn.</summary>
    public static int Frame => _frame;

    private SharedPicture? _shared;
    private Vector2 _asked, _corner = new(float.NaN);
    private double _lastUse;
    private float _window;

    public SKImage? Image => _shared?.Image;

    /// <summary>Pixels for each local unit when it was drawn.</summary>
    public Vector2 Scale { get; private set; }

    /// <summary>From the local origin to the picture's upper left corner, in its own pixels.</summary>
    public Vector2 Offset => _shared?.Offset ?? default;

    /// <summary>All that it can touch, in local units with y down.</summary>
    public abstract SKRect Area { get; }

    /// <summary>Makes the picture fit. While its scale changes from frame to frame the old one is stretched; false then.</summary>
    public bool Refresh(Vector2 scale, bool exact)
    {
        _lastUse = _now;
        if (Image != null && Scale == scale) return true;
        bool steady = exact || Image == null || _asked == scale;
        bool isWindowNew = _window != Display.Scale;
        (_asked, _window) = (scale, Display.Scale);
        if (steady) Renew(scale);
        // Something swells up from nearly nothing: drawn with room to grow, it lasts for some frames. A window that grew has its size at once.
        else if (!isWindowNew && (scale.X > Scale.X * MaxStretch || scale.Y > Scale.Y * MaxStretch)) Renew(scale * 2);
        return steady;
    }

    private void Renew(Vector2 scale)
    {
        Drop();
        Scale = scale;
        _shared = SharedPicture.Take((LookKey, scale), () => (Bake(scale, out var offset), offset));
        if (_shared != null) Kept.Add(this);
    }

    /// <summary>Whether it moved by parts of pixels since the last frame, and slowly enough for them to count: between pixels it costs twice as much.</summary>
    public bool Glides(Vector2 corner)
    {
        var moved = corner - _corner;
        _corner = corner;
        if (moved.LengthSquared() >= Fast * Fast) return false;
        return MathF.Abs(moved.X - MathF.Round(moved.X)) > 0.01f || MathF.Abs(moved.Y - MathF.Round(moved.Y)) > 0.01f;
    }

    /// <summary>It looks different now.</summary>
    protected void Drop()
    {
        if (_shared == null) return;
        _shared.GiveBack();
        _shared = null;
        Kept.Remove(this);
    }

    /// <summary>Nobody will ask for it again: the next clearing takes it.</summary>
    public void Leave() => _lastUse = double.NegativeInfinity;

    /// <summary>Equal for pictures that look the same at the same scale.</summary>
    protected abstract object LookKey { get; }

    protected abstract SKImage? Bake(Vector2 scale, out Vector2 offset);

    /// <summary>Ends a frame: pictures that were not seen for long give their memory back.</summary>
    public static void NextFrame()
    {
        _frame++;
        _now = Time.SinceStart;
        if (_now < _nextClearing) return;
        _nextClearing = _now + Pause;
        for (int i = Kept.Count - 1; i >= 0; i--)
            if (_now - Kept[i]._lastUse > Patience) Kept[i].Drop();
    }

    /// <summary>A picture of this size. It is painted before the frame is drawn.</summary>
    protected static SKImage Order(int width, int height, Action<SKCanvas> paint)
    {
        width = Math.Clamp(width, 1, MostPixels);
        height = Math.Clamp(height, 1, MostPixels / width);
        return PaintOrders.Add(width, height, paint);
    }
}
