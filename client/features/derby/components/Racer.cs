using System.Numerics;
using Source.Events.Competition2Shared.Components;

namespace Source.Events.Derby.Components;

/// <summary>A horse with its player in the saddle.</summary>
public sealed class Racer() : Runner(Acceleration, MaxSpeed)
{
    public const float Acceleration = 0.001f, MaxSpeed = 0.22f;

    /// <summary>Beside each other the horses are this far apart.</summary>
    private const float LaneWidth = 11;

    /// <summary>It gallops on for a moment after it stands.</summary>
    private const double GallopTime = 0.25;

    /// <summary>As which it is drawn.</summary>
    public RaceTrack.RaceColor color;
    public SkinableSpriteSheetAnimator? horseAnimation;

    /// <summary>Turns the horse along the track; the player's picture stays upright.</summary>
    public Transform? horseAnimationPivot;

    private double _restsAt;

    public RaceTrack.RaceColor Color => color;

    public override void Move(float seconds)
    {
        base.Move(seconds);
        if (Speed > 0) AnimateHorse(GallopTime);
        else if (Time.Now >= _restsAt) StopAnimation();
    }

    protected override void PutOnTrack()
    {
        float angle = Path.AngleAt(Progress), side = ((int)color - 1.5f) * LaneWidth;
        var (sin, cos) = MathF.SinCos(angle * MathF.PI / 180);
        Box.AnchoredPosition = Path.PointAt(Progress) + new Vector2(-sin, cos) * side;
        horseAnimationPivot?.LocalRotation = new(0, 0, angle);
    }

    public void AnimateHorse(double seconds)
    {
        _restsAt = Time.Now + seconds;
        if (horseAnimation is { IsPlaying: false }) horseAnimation.Animate();
    }

    public void StopAnimation()
    {
        if (horseAnimation is { IsPlaying: true }) horseAnimation.StopAnimation(true);
    }
}
