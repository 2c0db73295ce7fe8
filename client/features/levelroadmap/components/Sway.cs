/*
 * Swings a picture about its upright axis and lets it sink and rise for as long as it is enabled.
 * OnCreate notes its place, OnEnable starts both endless tweens from there, and OnDisable ends
 * them.
 */
using System.Numerics;

namespace Source.Features.LevelRoadmap.Components;

/// <summary>Turns a little from side to side and bobs, each picture in its own time.</summary>
public sealed class Sway : Component
{
    private const float Turn = 20, Sink = 10;
    private const double Time = 2;

    private Vector2 _place;
    private Tween? _turning, _sinking;

    protected override void OnCreate() => _place = Box.AnchoredPosition;

    protected override void OnEnable()
    {
        Transform.LocalRotation = Vector3.Zero;
        // Kill may stop a tween halfway; without this return to the noted place, the picture would
        // start again from wherever it was left.
        Box.AnchoredPosition = _place;
        _turning = new Sequence()
            .Append(Transform.RotateTo(new Vector3(0, -Turn, 0), Time).SetEase(Ease.InOutQuad))
            .Append(Transform.RotateTo(new Vector3(0, Turn, 0), Time).SetEase(Ease.InOutQuad))
            .SetLoops(-1, LoopKind.Yoyo).SetDelay(Random.Shared.NextDouble() * Time);
        _sinking = Box.MoveTo(_place - new Vector2(0, Sink), Time).SetEase(Ease.InOutQuad).SetLoops(-1, LoopKind.Yoyo).SetDelay(Random.Shared.NextDouble() * Time);
    }

    protected override void OnDisable()
    {
        _turning?.Kill();
        _sinking?.Kill();
    }
}
