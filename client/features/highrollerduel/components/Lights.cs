/*
 * Steers three beams in two modes: resting on an aim for the side that leads, or swinging.
 * LightsController picks the mode and sets Swing and Fading on each DuelLight, which then moves
 * and flickers by itself. Its methods may be called each frame, because a repeated direction or an
 * unchanged switch does nothing. Clear hides the beams and forgets the direction, so that the next
 * PointAt starts anew.
 */
using System.Numerics;

namespace Source.Events.HighrollerDuel.Components;

/// <summary>Three beams over the ring. In the last minute they follow whoever is ahead; in the one before they swing.</summary>
public sealed class LightsController : Component
{
    /// <summary>Left while the player is ahead.</summary>
    public enum Direction { Unset, Left, Right }

    private const double TurnTime = 1;

    /// <summary>
    /// In the order of Lights: left, middle, right. The right beam is the bright one here;
    /// RightAims is the mirror image, with the order reversed and the signs of X and Turn changed.
    /// </summary>
    private static readonly Aim[] LeftAims = [new(20.64f, -13.8f, 0.2f), new(37.7f, -16.6f, 0.2f), new(68, -20, 1)];
    private static readonly Aim[] RightAims = [new(-68, 20, 1), new(-37.7f, 16.6f, 0.2f), new(-20.64f, 13.8f, 0.2f)];

    public DuelLight? left, middle, right;

    private Direction _direction;

    /// <param name="Turn">In degrees.</param>
    private readonly record struct Aim(float X, float Turn, float Alpha);

    private DuelLight[] Lights => [left!, middle!, right!];

    public bool Visibility
    {
        get => SceneObject.ActiveSelf;
        set => SceneObject.SetActive(value);
    }

    public void Clear()
    {
        _direction = Direction.Unset;
        Visibility = false;
        foreach (var light in Lights) (light.Swing, light.Fading) = (false, false);
    }

    public void PointAt(Direction direction)
    {
        if (direction == _direction) return;
        _direction = direction;
        Visibility = true;
        // Swing has to end first, or OnFrame would overwrite the rotation that is animated here.
        // The aim's alpha goes to the Image while the flicker uses the CanvasGroup, so the two
        // don't disturb each other.
        foreach (var (light, aim) in Lights.Zip(direction == Direction.Left ? LeftAims : RightAims))
        {
            (light.Swing, light.Fading) = (false, true);
            light.Box.MoveXTo(aim.X, TurnTime);
            light.Transform.RotateTo(new Vector3(0, 0, aim.Turn), TurnTime);
            light.GetComponent<Image>()!.FadeTo(aim.Alpha, TurnTime);
        }
    }

    public void PlaySwingAnimation()
    {
        // Forgetting the direction lets a later PointAt take effect, even towards the side it had
        // before.
        _direction = Direction.Unset;
        Visibility = true;
        foreach (var light in Lights) (light.Fading, light.Swing) = (true, true);
    }
}

/// <summary>One beam: it flickers, and may swing.</summary>
[Requires(typeof(CanvasGroup))]
public sealed class DuelLight : Component
{
    private const float Dimmest = 0.3f, Brightest = 0.7f;

    public float startX;

    /// <summary>How far it swings to each side, in degrees, and how fast.</summary>
    public float swingForce = 18, swingSpeed = 1, swingFrequency = 0.5f;

    private float _elapsedTime;

    private CanvasGroup Group => field ??= GetComponent<CanvasGroup>()!;

    /// <summary>
    /// Either way the old tween ends and the beam is fully lit again. Depth and delay are random
    /// for each beam, so that they don't flicker in step.
    /// </summary>
    public bool Fading
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            Tween.KillAll(Group);
            Group.Alpha = 1;
            if (value) Group.FadeTo(Dimmest + (Brightest - Dimmest) * Random.Shared.NextSingle(), 1).SetDelay(Random.Shared.NextDouble()).SetLoops(-1, LoopKind.Yoyo);
        }
    }

    public bool Swing
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            // PointAt may have moved the beam sideways, so it returns to its own place before it
            // swings.
            if (value) Box.AnchoredPosition = Box.AnchoredPosition with { X = startX };
        }
    }

    protected override void OnFrame()
    {
        if (!Swing) return;
        _elapsedTime += (float)Time.Delta;
        // Runs smoothly from 0 to 1 and back. With speed 1 and frequency 0.5 the beam is at -18
        // degrees at 0 seconds, upright at 1, at +18 at 2 and back at 4.
        float part = (1 - MathF.Cos(_elapsedTime * swingSpeed * MathF.PI * swingFrequency)) * 0.5f;
        Transform.LocalRotation = new Vector3(0, 0, float.Lerp(-swingForce, swingForce, part));
    }
}
