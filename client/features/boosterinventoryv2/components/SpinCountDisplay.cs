/*
 * Shows the spin count of a booster and, once it is full, fades between the count and a message
 * every few moments. UpdateSpinCount sets IsReachedMax and starts or stops the turns; OnDisable
 * stops them, and OnEnable takes them up again from that stored value. Both ways end in Show,
 * which fades one group in while the other goes out.
 */
using Source.Features.BoosterInventoryV2.Network;

namespace Source.Features.BoosterInventoryV2.Components;

/// <summary>How many spins a booster has left. A full one says so in turns with its count.</summary>
public sealed class SpinCountDisplay : Component
{
    private const string Turns = "turns";

    /// <summary>Seconds of a fade.</summary>
    public float maxAnimationSpeed = 0.9f;

    /// <summary>Says that no more spins fit in.</summary>
    public CanvasGroup? maxCg;
    public LocalizedText? spinsAmountTxt;

    private CanvasGroup? _amount;
    private bool _isTurning, _showsMax;

    public bool IsReachedMax { get; private set; }

    public bool Visibility
    {
        get => SceneObject.ActiveSelf;
        set => SceneObject.SetActive(value);
    }

    public void Initialize(BoosterData booster)
    {
        StopTurns();
        UpdateSpinCount(booster);
    }

    public void UpdateSpinCount(BoosterData? booster)
    {
        if (booster == null) return;
        IsReachedMax = booster.IsFull;
        spinsAmountTxt?.SetReplacements("amount", (booster.SpinCount ?? 0).ToString(), "", "");
        if (IsReachedMax) StartTurns();
        else StopTurns();
    }

    // Timers end while a screen is hidden.
    protected override void OnEnable()
    {
        if (IsReachedMax) StartTurns();
    }

    protected override void OnDisable() => StopTurns();

    private void StartTurns()
    {
        // Updates that find the booster still full don't restart the rhythm. A hidden display
        // starts nothing here, as OnEnable will do it.
        if (_isTurning || !IsActiveAndEnabled) return;
        _isTurning = true;
        Show(max: false, 0);
        // The period is twice the fade: with 0.9, a turn comes every 1.8 seconds, of which 0.9 are
        // fading and 0.9 are rest.
        this.DelayActionWithId(Turns, () => Show(!_showsMax, maxAnimationSpeed), 2 * maxAnimationSpeed, loops: -1);
    }

    private void StopTurns()
    {
        this.ClearDelayedActionWithId(Turns);
        _isTurning = false;
        Show(max: false, 0);
    }

    private void Show(bool max, double seconds)
    {
        _showsMax = max;
        _amount ??= spinsAmountTxt?.GetComponent<CanvasGroup>();
        Fade(maxCg, max ? 1 : 0, seconds);
        Fade(_amount, max ? 0 : 1, seconds);
    }

    private static void Fade(CanvasGroup? group, float alpha, double seconds)
    {
        if (group == null) return;
        // A fade still running would go on changing the alpha against the new value.
        Tween.KillAll(group);
        if (seconds > 0) group.FadeTo(alpha, seconds);
        else group.Alpha = alpha;
    }
}
