using System.Numerics;

namespace Engine;

/// <summary>Moves along a smooth line through points at an even speed.</summary>
internal sealed class PathTween(object target, Func<object, Vector3> get, Action<object, Vector3> set, Vector3[] points) : Tween
{
    private const int StepsPerSegment = 10;

    private readonly Vector3[] _line = new Vector3[points.Length * StepsPerSegment + 1];
    private readonly float[] _lengths = new float[points.Length * StepsPerSegment + 1];

    public static PathTween Along(
        object target, Func<object, Vector3> get, Action<object, Vector3> set, Vector3[] points, double seconds) =>
        TweenList.Add(new PathTween(target, get, set, points) { Target = target, Duration = seconds });

    private protected override void Capture()
    {
        Vector3[] through = [get(target), .. points];
        // The line begins and ends as if it came from and went on to the mirrored neighbour.
        Vector3 At(int i) => i < 0 ? 2 * through[0] - through[1] : i < through.Length ? through[i] : 2 * through[^1] - through[^2];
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

    private protected override void Apply(float progress)
    {
        float length = progress * _lengths[^1];
        int next = Array.BinarySearch(_lengths, length);
        next = Math.Clamp(next < 0 ? ~next : next, 1, _line.Length - 1);
        float step = _lengths[next] - _lengths[next - 1];
        set(target, step == 0 ? _line[next] : Vector3.Lerp(_line[next - 1], _line[next], (length - _lengths[next - 1]) / step));
    }
}
