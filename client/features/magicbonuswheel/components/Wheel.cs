namespace Source.Features.MagicBonusWheel.Components;

/// <summary>Twenty fields under the moon. It turns to the one that has already won.</summary>
public sealed class Wheel : PrizeWheel
{
    private const double SnapTime = 0.3, QuickSnapTime = 0.05;

    /// <summary>Appears where the logo was.</summary>
    public SceneObject? prize;
    public TweenAnimation? logoExitAnim;

    private bool _isComplete;

    protected override float DegreesToNextField => -18;

    public override void Setup(int winningField, IReadOnlyList<long> fieldPrizes)
    {
        base.Setup(winningField, fieldPrizes);
        _isComplete = false;
        Spinner.LocalRotation = Spinner.LocalRotation with { Z = 180 - 18 * winningField };
    }

    public void Spin()
    {
        if (IsSpinning || _isComplete) return;
        Jukebox?.PlayTrack("Spin");
        // It hardly ever stops in the very middle of a field.
        float miss = Random.Shared.NextSingle() * 17.99f - 9;
        Turn(180 + miss, () => Snap(SnapTime, Complete));
    }

    /// <summary>For who can't wait.</summary>
    public void QuickSnap()
    {
        if (!_isComplete) Snap(QuickSnapTime, Complete);
    }

    private void Complete()
    {
        _isComplete = true;
        Fields[WinningField].Highlight();
        Jukebox?.PlayTrack("Win");
        prize?.SetActive(true);
        logoExitAnim?.Tween?.Play();
        onSpinComplete.Invoke();
    }
}
