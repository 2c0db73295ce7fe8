using System.Numerics;

namespace Engine;

/// <summary>A smooth line through points that can be read at any x. Beyond its ends it keeps their height.</summary>
public sealed class Curve
{
    private readonly Vector2[] _points;
    private readonly float[] _slopes;
    private readonly Ease? _ease;

    public Curve(Ease ease) => (_ease, _points, _slopes) = (ease, [], []);

    public Curve(params Vector2[] points)
    {
        if (points.Length == 0) throw new ArgumentException("A curve needs at least one point.", nameof(points));
        _points = [.. points.OrderBy(p => p.X)];
        _slopes = new float[_points.Length];
        float Rise(int i) => _points[i + 1].X == _points[i].X ? 0 : (_points[i + 1].Y - _points[i].Y) / (_points[i + 1].X - _points[i].X);
        for (int i = 0; i < _points.Length; i++)
        {
            if (_points.Length == 1) break;
            if (i == 0 || i == _points.Length - 1) _slopes[i] = Rise(i == 0 ? 0 : i - 1);
            else
            {
                // Level at every peak and valley, so that the line never leaves the range of its points.
                float before = Rise(i - 1), after = Rise(i);
                _slopes[i] = before * after <= 0 ? 0 : 2 * before * after / (before + after);
            }
        }
    }

    public static implicit operator Curve(Ease ease) => new(ease);

    public float At(float x)
    {
        if (_ease is { } ease) return ease.At(Math.Clamp(x, 0, 1));
        if (x <= _points[0].X) return _points[0].Y;
        if (x >= _points[^1].X) return _points[^1].Y;
        int i = 1;
        while (x > _points[i].X) i++;
        var (from, to) = (_points[i - 1], _points[i]);
        float width = to.X - from.X, t = (x - from.X) / width, rest = 1 - t;
        return from.Y * (1 + 2 * t) * rest * rest + to.Y * t * t * (3 - 2 * t)
            + width * (_slopes[i - 1] * t * rest * rest - _slopes[i] * t * t * rest);
    }
}
