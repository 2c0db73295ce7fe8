/*
 * Moves the token, either at once or by a timed hop; FieldsController waits stepDuration after
 * each hop.
 */
using System.Numerics;

namespace Source.Events.TreasureQuest.Components.Map.Fields;

/// <summary>The token.</summary>
public sealed class Player : Component
{
    private Tween? _jump;

    public Figure? figure;

    /// <summary>Seconds; as long as the clip "jump".</summary>
    public double stepDuration = 0.36;
    public Ease jumpEase = Ease.InOutSine;

    public void SetPosition(Vector2 target)
    {
        // A hop still under way would go on moving the token away from the place set here.
        _jump?.Kill();
        Box.AnchoredPosition = target;
    }

    public void JumpTo(Vector2 target)
    {
        _jump?.Kill();
        _jump = Box.MoveTo(target, stepDuration).SetEase(jumpEase);
        figure!.Play("jump");
    }
}
