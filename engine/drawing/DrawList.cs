using System.Numerics;
using System.Runtime.InteropServices;
using SkiaSharp;

namespace Engine;

internal enum DrawKind : byte
{
    Rect, Picture, Shader, Particles,

    /// <summary>Opens an area that cuts what follows, up to the entry's End.</summary>
    ClipRect, ClipRoundRect, ClipShape,

    /// <summary>Closes the last open area.</summary>
    Close,
}

/// <summary>One thing to draw, as a plain value: two equal ones look equal, whichever frame they belong to.</summary>
internal struct DrawEntry
{
    public DrawKind Kind;
    public Matrix3x2 Matrix;
    public SKRect Source, Target;
    public float Radius;

    /// <summary>For pictures only its alpha counts.</summary>
    public SKColor Color;
    public object? Content;
    public SKColorFilter? Filter;

    /// <summary>Counts changes inside the content.</summary>
    public int Version;
    public int End;

    /// <summary>The pixels it can touch.</summary>
    public SKRectI Bounds;

    public readonly bool LooksLike(in DrawEntry other) =>
        Kind == other.Kind && Bounds == other.Bounds && ReferenceEquals(Content, other.Content) && Version == other.Version
        && Color == other.Color && ReferenceEquals(Filter, other.Filter) && Target == other.Target && Source == other.Source
        && Matrix == other.Matrix && Radius == other.Radius;
}

/// <summary>Everything that one frame draws, from back to front.</summary>
internal sealed class DrawList
{
    private readonly List<DrawEntry> _entries = [];

    public ReadOnlySpan<DrawEntry> Entries => CollectionsMarshal.AsSpan(_entries);

    public int Count => _entries.Count;

    public void Add(in DrawEntry entry) => _entries.Add(entry);

    public ref DrawEntry this[int index] => ref CollectionsMarshal.AsSpan(_entries)[index];

    public void Clear() => _entries.Clear();

    public void CutTo(int count) => CollectionsMarshal.SetCount(_entries, count);

    public void CopyFrom(DrawList other)
    {
        _entries.Clear();
        _entries.AddRange(other.Entries);
    }

    public bool LooksLike(DrawList other)
    {
        ReadOnlySpan<DrawEntry> mine = Entries, others = other.Entries;
        if (mine.Length != others.Length) return false;
        for (int i = 0; i < mine.Length; i++)
            if (!mine[i].LooksLike(others[i])) return false;
        return true;
    }

    /// <summary>Marks all pixels that can differ between this list and the one drawn before.</summary>
    public void MarkChanges(DrawList before, Damage damage)
    {
        ReadOnlySpan<DrawEntry> now = Entries, old = before.Entries;
        if (now.Length == old.Length)
        {
            for (int i = 0; i < now.Length; i++)
            {
                if (now[i].LooksLike(old[i])) continue;
                damage.Mark(now[i].Bounds);
                damage.Mark(old[i].Bounds);
            }
            return;
        }
        // Something came or went: equal beginnings and ends stay, the rest between them is drawn anew.
        int start = 0, shorter = Math.Min(now.Length, old.Length);
        while (start < shorter && now[start].LooksLike(old[start])) start++;
        int end = 0;
        while (end < shorter - start && now[^(end + 1)].LooksLike(old[^(end + 1)])) end++;
        foreach (ref readonly var entry in now[start..^end]) damage.Mark(entry.Bounds);
        foreach (ref readonly var entry in old[start..^end]) damage.Mark(entry.Bounds);
    }
}

/// <summary>The part of the window that must be drawn anew: for each band of rows a stretch from left to right.</summary>
internal sealed class Damage
{
    private (int Left, int Right)[] _bands = [];
    private int _width, _height, _bandHeight = 1;

    public int BandCount => _bands.Length;

    public void Reset(int width, int height, int bands)
    {
        (_width, _height) = (width, height);
        _bandHeight = Math.Max(1, (height + bands - 1) / bands);
        int count = (height + _bandHeight - 1) / _bandHeight;
        if (_bands.Length != count) _bands = new (int, int)[count];
        Array.Fill(_bands, (int.MaxValue, 0));
    }

    public void Mark(SKRectI area)
    {
        int left = Math.Max(area.Left, 0), right = Math.Min(area.Right, _width);
        int top = Math.Max(area.Top, 0), bottom = Math.Min(area.Bottom, _height);
        if (left >= right || top >= bottom) return;
        for (int i = top / _bandHeight; i <= (bottom - 1) / _bandHeight; i++)
        {
            ref var band = ref _bands[i];
            band = (Math.Min(band.Left, left), Math.Max(band.Right, right));
        }
    }

    public void MarkAll() => Mark(new SKRectI(0, 0, _width, _height));

    public bool IsEmpty
    {
        get
        {
            foreach (var (left, right) in _bands)
                if (left < right) return false;
            return true;
        }
    }

    public int Pixels
    {
        get
        {
            int columns = 0;
            foreach (var (left, right) in _bands) columns += Math.Max(0, right - left);
            return columns * _bandHeight;
        }
    }

    /// <summary>What is to be drawn in a band; empty when nothing changed there.</summary>
    public SKRectI this[int band]
    {
        get
        {
            var (left, right) = _bands[band];
            if (left >= right) return SKRectI.Empty;
            return new SKRectI(left, band * _bandHeight, right, Math.Min((band + 1) * _bandHeight, _height));
        }
    }
}
