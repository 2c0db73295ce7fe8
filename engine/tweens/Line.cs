using System.Numerics;

namespace Engine;

/// <summary>A smooth line through points that can be read at any part of its length.</summary>
internal sealed class Line
{
    private const int StepsPerSegment = 10;

    private readonly Vector3[] _line;
    private readonly float[] _lengths;

    public Line(Vector3[] through, bool closed = false)
    {
        if (through.Length == 0) through = [default];
        int count = through.Length, segments = closed ? count : count - 1;
        // An open line begins and ends as if it came from and went on to the mirrored neighbour.
        Vector3 At(int i) => closed ? through[(i + count) % count]
            : i < 0 ? 2 * through[0] - through[1] : i < count ? through[i] : 2 * through[^1] - through[^2];
        _line = new Vector3[segments * StepsPerSegment + 1];
        _lengths = new float[_line.Length];
        _line[0] = through[0];
        for (int step = 1; step < _line.Length; step++)
        {
            int i = (step - 1) / StepsPerSegment;
            float t = (step - i * StepsPerSegment) / (float)StepsPerSegment;
            var (a, b, c, d) = (At(i - 1), At(i), At(i + 1), At(i + 2));
            _line[step] = t == 1 ? c
                : (2 * b + (c - a) * t + (2 * a - 5 * b + 4 * c - d) * (t * t) + (3 * b - a - 3 * c + d) * (t * t * t)) / 2;
            _lengths[step] = _lengths[step - 1] + Vector3.Distance(_line[step - 1], _line[step]);
        }
    }

    public float Length => _lengths[^1];

    /// <param name="part">From 0 to 1; what lies outside goes on straight.</param>
    public Vector3 At(float part)
    {
        if (_line.Length == 1) return _line[0];
        float length = part * Length;
        int next = Array.BinarySearch(_lengths, length);
        next = Math.Clamp(next < 0 ? ~next : next, 1, _line.Length - 1);
        float step = _lengths[next] - _lengths[next - 1];
        return step == 0 ? _line[next] : Vector3.Lerp(_line[next - 1], _line[next], (length - _lengths[next - 1]) / step);
    }
}
