namespace Engine;

/// <summary>
/// Two sides that turn as one. Which one is seen follows from how the card lies in the world, whoever turns it and whatever it lies in.
/// </summary>
public sealed class Card : Component
{
    private const double TurnSeconds = 0.4;

    private Tween? _turn;

    /// <summary>Children of the card. The back is written like the front: as it looks when it is seen.</summary>
    public SceneObject? Front, Back;

    [Authored]
    public bool FaceUp
    {
        get => MathF.Cos(Transform.LocalRotation.Y * MathF.PI / 180) >= 0;
        set
        {
            _turn?.Kill();
            Transform.LocalRotation = Transform.LocalRotation with { Y = value ? 0 : 180 };
        }
    }

    /// <summary>Turns the card over. It may be moved, and put below another parent, meanwhile.</summary>
    public Tween Turn() => Turn(TurnSeconds);

    public Tween Turn(double seconds) => Turn(!FaceUp, seconds);

    public Tween Turn(bool faceUp, double seconds = TurnSeconds)
    {
        _turn?.Kill();
        return _turn = ValueTween<float, Mixing>.To(Transform, static t => ((Transform)t).LocalRotation.Y,
            static (t, y) => ((Transform)t).LocalRotation = ((Transform)t).LocalRotation with { Y = y }, faceUp ? 0 : 180, seconds).SetEase(Ease.InOutSine);
    }

    /// <summary>The side that lies away from whoever looks.</summary>
    internal SceneObject? HiddenSide => Transform.WorldMatrix.GetDeterminant() >= 0 ? Back : Front;

    protected override void OnCreate()
    {
        // Seen through the card it would read from right to left.
        if (Back.IsAlive()) Back.Transform.LocalRotation = Back.Transform.LocalRotation with { Y = 180 };
    }
}
