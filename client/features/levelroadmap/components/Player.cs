/*
 * Bobs the figure inside the token, while RoadmapList moves the token itself, so that hopping and
 * floating do not write to the same box.
 */
using System.Numerics;

namespace Source.Features.LevelRoadmap.Components;

/// <summary>The player's token.</summary>
public sealed class Player : Component
{
    /// <summary>Floats on its place.</summary>
    public Box? figure;

    protected override void OnCreate() => Log.Print("[Player] created", "roadmap");

    protected override void OnStart()
    {
        Log.Print("[Player] started", "roadmap");
        FloatingAnimation();
    }

    /// <summary>
    /// Swings between the place at the time of the call and 10 below it.
    /// </summary>
    public void FloatingAnimation() => figure!.MoveTo(figure!.AnchoredPosition - new Vector2(0, 10), 1).SetEase(Ease.InOutQuad).SetLoops(-1, LoopKind.Yoyo);
}
