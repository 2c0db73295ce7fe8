/*
 * Replays draw entries from back to front onto a Skia canvas, limited to one region. The public
 * Draw sets clip and background, skips what lies outside, and hands the rest to the private Draw,
 * which places each matrix and then paints, opens a clip or closes one. Every opening needs its
 * Close, since the pair balances the canvas saves. Paints and the last matrix are remembered
 * between steps.
 */
using System.Numerics;
using SkiaSharp;

namespace Engine;

/// <summary>Draws a list on a surface. Each thread has its own, because it keeps the tools between calls.</summary>
internal sealed class Brush : IDisposable
{
    /// <summary>Equal to nothing, so that the next entry sets its own.</summary>
    private static readonly Matrix3x2 Unknown = new(float.NaN, 0, 0, 0, 0, 0);

    private readonly SKPaint _fill = new() { IsAntialias = true };
    private readonly SKPaint _picture = new();
    private readonly SKPaint _shape = new() { BlendMode = SKBlendMode.DstIn };
    private readonly SKPaint _glow = new() { BlendMode = SKBlendMode.Plus };
    private readonly SKRoundRect _roundRect = new();
    private Matrix3x2 _matrix;
    private float _reduce = 1;
    /// <summary>
    /// This, _alpha and _soft repeat what _picture holds, so that DrawPicture touches the paint
    /// only on a change; they start with the values of a new SKPaint.
    /// </summary>
    private SKColorFilter? _filter;
    private byte _alpha = 255;
    private bool _soft;

    /// <param name="region">The part of the window to draw, in its pixels.</param>
    /// <param name="reduce">Below 1 for a smaller, quicker picture.</param>
    public void Draw(SKCanvas canvas, ReadOnlySpan<DrawEntry> entries, SKRectI region, SKColor background, float reduce = 1)
    {
        canvas.Save();
        _reduce = reduce;
        _matrix = Unknown;
        Place(canvas, Matrix3x2.Identity);
        // Reduce scales the region too: at 0.5, columns 0 to 800 become 0 to 400 of the canvas.
        // Clear then fills only this clip.
        canvas.ClipRect(region);
        canvas.Clear(background);
        for (int i = 0; i < entries.Length; i++)
        {
            ref readonly var entry = ref entries[i];
            if (entry.Kind != DrawKind.Close && !entry.Bounds.IntersectsWith(region))
            {
                // An opening's End is the index of its Close. Jumping there, with i++ stepping
                // past it, drops the whole group, so no Close is met whose opening did not save.
                if (entry.Kind >= DrawKind.ClipRect) i = entry.End;
                continue;
            }
            Draw(canvas, entries, entry);
        }
        canvas.Restore();
    }

    private void Draw(SKCanvas canvas, ReadOnlySpan<DrawEntry> entries, in DrawEntry entry)
    {
        switch (entry.Kind)
        {
            case DrawKind.Rect:
                Place(canvas, entry.Matrix);
                _fill.Color = entry.Color;
                canvas.DrawRect(entry.Target, _fill);
                break;
            case DrawKind.Picture:
                Place(canvas, entry.Matrix);
                DrawPicture(canvas, entry);
                break;
            case DrawKind.Shader:
                Place(canvas, entry.Matrix);
                _glow.Shader = (SKShader)entry.Content!;
                canvas.DrawRect(entry.Target, _glow);
                _glow.Shader = null;
                break;
            case DrawKind.Particles:
                Place(canvas, entry.Matrix);
                ((ParticleBatch)entry.Content!).Draw(canvas);
                break;
            case DrawKind.ClipRect:
                canvas.Save();
                Place(canvas, entry.Matrix);
                canvas.ClipRect(entry.Target, antialias: true);
                break;
            case DrawKind.ClipRoundRect:
                canvas.Save();
                Place(canvas, entry.Matrix);
                _roundRect.SetRect(entry.Target, entry.Radius, entry.Radius);
                canvas.ClipRoundRect(_roundRect, antialias: true);
                break;
            case DrawKind.ClipShape:
                canvas.Save();
                Place(canvas, entry.Matrix);
                canvas.ClipRect(entry.Target, antialias: true);
                // The contents gather in a layer of their own; without it the mask drawn at Close
                // would also cut what was painted earlier.
                canvas.SaveLayer(null);
                break;
            case DrawKind.Close:
                ref readonly var opening = ref entries[entry.End];
                if (opening.Kind == DrawKind.ClipShape)
                {
                    Place(canvas, opening.Matrix);
                    // DstIn scales the layer by the mask's alpha. The next Restore merges the
                    // layer, the one after it lifts the clip.
                    canvas.DrawImage((SKImage)opening.Content!, opening.Source, opening.Target, Skia.Reduced, _shape);
                    canvas.Restore();
                }
                canvas.Restore();
                // Restore brought back an older matrix than the one remembered, so the next Place
                // must set its own.
                _matrix = Unknown;
                break;
        }
    }

    private void DrawPicture(SKCanvas canvas, in DrawEntry entry)
    {
        if (_alpha != entry.Color.Alpha) _picture.Color = SKColors.White.WithAlpha(_alpha = entry.Color.Alpha);
        if (_filter != entry.Filter) _picture.ColorFilter = _filter = entry.Filter;
        var image = (SKImage)entry.Content!;
        bool sameSize = entry.Source.Width == entry.Target.Width && entry.Source.Height == entry.Target.Height && entry.Matrix.IsIdentity;
        // At full scale and with no matrix, 100 by 20 pixels drawn at the same size take Exact at
        // left 10, top 5, but Smooth at left 10.5; drawn at 50 by 10 they take Reduced.
        var sampling = _reduce != 1 ? Skia.Smooth : !sameSize ? Skia.Reduced : IsWhole(entry.Target.Left) && IsWhole(entry.Target.Top) ? Skia.Exact : Skia.Smooth;
        // Turned pictures and those between two pixels need soft edges.
        bool soft = !entry.Matrix.IsIdentity;
        if (_soft != soft) _picture.IsAntialias = _soft = soft;
        canvas.DrawImage(image, entry.Source, entry.Target, sampling, _picture);
    }

    private static bool IsWhole(float place) => place == MathF.Floor(place);

    private void Place(SKCanvas canvas, in Matrix3x2 matrix)
    {
        if (_matrix == matrix) return;
        _matrix = matrix;
        // The factor applies to the translation as well: a shift of 100 at 0.5 becomes 50.
        canvas.SetMatrix((_reduce == 1 ? matrix : matrix * _reduce).ToSkia());
    }

    public void Dispose()
    {
        _fill.Dispose();
        _picture.Dispose();
        _shape.Dispose();
        _glow.Dispose();
        _roundRect.Dispose();
    }
}
