/*
 * Moves a target along a Line by passing the point at the eased progress to its setter.
 */
using System.Numerics;

namespace Engine;

/// <summary>Moves along a smooth line through points at an even speed.</summary>
internal sealed class PathTween(object target, Func<object, Vector3> get, Action<object, Vector3> set, Vector3[] points) : Tween
{
    private Line _line = null!;

    public static PathTween Along(
        object target, Func<object, Vector3> get, Action<object, Vector3> set, Vector3[] points, double seconds) =>
        TweenList.Add(new PathTween(target, get, set, points) { Target = target, Duration = seconds });

    /// <summary>
    /// Reads the start at the first step, not at creation, so a delayed tween leaves from where the
    /// target then stands.
    /// </summary>
    private protected override void Capture() => _line = new Line([get(target), .. points]);

    private protected override void Apply(float progress) => set(target, _line.At(progress));
}
