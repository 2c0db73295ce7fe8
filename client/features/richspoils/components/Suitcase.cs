using System.Numerics;

namespace Source.Events.RichSpoils.Components;

/// <summary>The pile: its suitcases in the order in which they come.</summary>
public sealed class SuitcasesHandler : Component
{
    private List<Suitcase> Suitcases => field ??= SceneObject.GetComponentsInChildren<Suitcase>(includeInactive: true);

    /// <param name="isNew">The last one has just been won, and is seen to fall.</param>
    public void Show(int amount, bool isNew)
    {
        foreach (var (i, suitcase) in Suitcases.Index())
        {
            suitcase.SceneObject.SetActive(i < amount);
            if (isNew && i == amount - 1) suitcase.Fall();
        }
    }
}

/// <summary>A suitcase of the pile.</summary>
public sealed class Suitcase : Component
{
    private const float StartYPos = 330;
    private const double FallingSpeed = 0.7;

    public ImageFX? flashFx;

    public void Fall()
    {
        var place = Box.AnchoredPosition;
        Box.AnchoredPosition = place with { Y = StartYPos };
        Box.MoveTo(place, FallingSpeed).SetEase(Ease.OutBounce).OnComplete(flashFx!.Play);
    }
}

/// <summary>Lies behind a suitcase, and swings against the lamp.</summary>
public sealed class SuitcaseShadow : Component
{
    /// <summary>Where it lies at either end of the lamp's swing.</summary>
    public Vector2 rangePosition;

    protected override void OnFrame() => Box.AnchoredPosition = Box.AnchoredPosition with { X = float.Lerp(rangePosition.X, rangePosition.Y, Lamp.ReversedTime) };
}

/// <summary>Swings above the pile.</summary>
public sealed class Lamp : Component
{
    /// <summary>Degrees, and seconds for there and back.</summary>
    private const float SwingForce = 5, SwingTime = 5;

    /// <summary>Moves in a second: a game runs beside it, and shows no more than that either.</summary>
    private const double Steps = 30;

    private static float _currentTime;
    private double _elapsedTime;

    /// <summary>From 1 to 0, while the lamp swings to the other side.</summary>
    public static float ReversedTime => 1 - _currentTime;

    protected override void OnFrame()
    {
        _elapsedTime += Time.Delta;
        double step = Math.Floor(_elapsedTime * Steps) / Steps;
        _currentTime = (1 - (float)Math.Cos(step * 2 * Math.PI / SwingTime)) / 2;
        Transform.LocalRotation = new Vector3(0, 0, float.Lerp(-SwingForce, SwingForce, _currentTime));
    }
}
