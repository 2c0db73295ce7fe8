/*
 * Runs a prize reel from the tap to the shown reward. Init or Begin starts FillAsync, which
 * empties the reel and fills it with random prizes. Draw locks the button, gets the drawn prize
 * from the feature, waits for the filling, adds the prize as the last one and starts SpinRoutine.
 * The routine scrolls down to it, shows it and unlocks the button. _filling and _finalReward carry
 * the state between these steps.
 */
using Source.Features.Symbols.Network.Request;
using Source.Features.Symbols.Scenes;

namespace Source.Features.Symbols.Components;

/// <summary>A machine with one reel of prizes. The backend draws; the reel stops at what it drew.</summary>
public sealed class QuickWinSlot : Component
{
    private static readonly Color Dark = new(0.5f, 0.5f, 0.5f, 1);

    /// <summary>So many prizes pass by before the one that is won.</summary>
    public int symbolCount = 20;

    /// <summary>Seconds.</summary>
    public int spinTime = 6;
    public Ease slotEasing = Ease.OutCubic;
    public Jukebox? jukebox;
    public ScrollView? scrollView;
    public CanvasGroup? reel;
    public RewardSpawner? rewardSpawner;
    public DefaultButton? spinButton;
    public SceneObject? cardAnimation, hat, rewardDisplayPosition;
    public TweenAnimation? quickWinCardTween;
    public Image? slotLights;
    public SkinableText? spinsLeft;
    public Listeners onSpinPressed = new(), onSpinComplete = new(), onSpinFailed = new();

    /// <summary>
    /// Begin sets it off once at most, as it is not put back to null; filling the reel again takes
    /// a call of Init.
    /// </summary>
    private Task? _filling;
    /// <summary>
    /// The reward at the end of the reel, set before the spin starts.
    /// </summary>
    private RewardPrefab? _finalReward;
    private Tween? _flash;

    protected override void OnCreate()
    {
        spinButton?.Clicked += Draw;
        cardAnimation?.SetActive(false);
        Feature.Instance.KeepInformed(this, Show);
        Show(Feature.Instance);
    }

    private void Show(Feature feature) => spinsLeft?.Value = feature.WaitingSpins.ToCountText();

    /// <summary>None before the reel has stopped.</summary>
    public RewardHelper.Reward? Prize => _finalReward?.Reward;

    /// <summary>Puts prizes on the reel.</summary>
    public void Init() => _filling = FillAsync();

    /// <summary>The same for the first time; a quick tap on the spin button may have done so before.</summary>
    public void Begin()
    {
        if (_filling == null) Init();
    }

    private async Task FillAsync()
    {
        var options = (await new QuickWinInitRequest().RequestAsync())?.Rewards;
        // The machine may have been closed while the request ran.
        if (!this.IsAlive()) return;
        // Also without new ones: the last prize is collected, and must not lie over the next.
        CleanUp();
        reel!.Alpha = 0;
        // Null or empty options add nothing, so the reel then holds just the prize that Draw
        // appends.
        for (int i = 0; i < symbolCount && options is { Count: > 0 }; i++) rewardSpawner!.SpawnReward(options.Random());
        reel.FadeTo(1, 1);
    }

    public async void Draw()
    {
        if (spinButton is { Interactable: false }) return;
        // Blocks a second draw while this one runs. GiveUp or the end of SpinRoutine releases it.
        spinButton?.Interactable = false;
        onSpinPressed.Invoke();
        // A prize that was drawn earlier needs no spin left, so 0 spins refuse the draw just when
        // there is none.
        if (Feature.Instance.DrawnPrize == null && Feature.Instance.QuickWinAmount <= 0)
        {
            GiveUp();
            Feature.Tell(SymbolsErrorScene.ErrorType.Locked, "symbols.info_quickwin_no_spins_title", "symbols.info_quickwin_no_spins_desc");
            return;
        }
        // Starts the filling if nobody has, so that there is a task to await below; it runs
        // alongside the draw request.
        Begin();
        // One that was drawn and not collected is shown once more.
        if (Feature.Instance.DrawnPrize == null) await new QuickWinDrawRequest().RequestAsync();
        await _filling!;    // it empties the reel first
        if (!this.IsAlive()) return;
        // The prize is read from the feature, not from the answer to the request, so a failed draw
        // shows up here as null.
        if (Feature.Instance.DrawnPrize?.Reward is not { } prize)
        {
            GiveUp();
            Feature.TellFailure();
            return;
        }
        // Must follow the filling: CleanUp would destroy the prize, and prizes spawned later would
        // push it away from the end where the reel stops.
        SetReward(prize.ToReward());
        Spin();
    }

    private void GiveUp()
    {
        spinButton?.Interactable = true;
        onSpinFailed.Invoke();
    }

    public void Spin() => StartRoutine(SpinRoutine());

    /// <summary>
    /// Spins without a request or a spin count, and stops at the last prize already on the reel. On
    /// an empty reel no reward is shown.
    /// </summary>
    public void FakeSpin()
    {
        _finalReward = rewardSpawner?.SpawnedRewards.LastOrDefault();
        Spin();
    }

    public void SetReward(RewardHelper.Reward reward) => _finalReward = rewardSpawner!.SpawnReward(reward);

    /// <summary>
    /// With a spinTime of 6 the prize appears after 2 + 6 = 8 seconds, and the button is free half
    /// a second later.
    /// </summary>
    private IEnumerator<Wait> SpinRoutine()
    {
        jukebox?.PlayTrack("Spin Music");
        cardAnimation?.SetActive(true);
        yield return Wait.Seconds(2);
        scrollView!.ScrollToBottom(spinTime, slotEasing);
        jukebox?.PlayTrack("Spin");
        // As long as the scrolling, so that the win does not show before the reel stands.
        yield return Wait.Seconds(spinTime);
        quickWinCardTween?.Tween?.Restart();
        jukebox?.PlayTrack("Win");
        jukebox?.FadeOut("Spin");
        jukebox?.StopTrack("Spin Music");
        PlayHatAnimation();
        (_finalReward as SymbolsReward)?.ShowToUser(rewardDisplayPosition!);
        // Blinks without end; CleanUp has to stop it.
        _flash = slotLights?.ColorTo(Dark, 0.2).SetLoops(-1, LoopKind.Yoyo).Keep();
        reel!.FadeTo(0, 0.2);
        onSpinComplete.Invoke();
        yield return Wait.Seconds(0.5);
        spinButton?.Interactable = true;
    }

    public void CleanUp()
    {
        // Rewinding before the kill gives the lights their first colour back; a kill alone would
        // leave them half dark.
        _flash?.Rewind();
        _flash?.Kill();
        _flash = null;
        StopHatAnimation();
        cardAnimation?.SetActive(false);
        rewardSpawner!.DestroyRewards();
        // A duration of 0 puts the reel back at its start at once, ready for the next scroll down.
        scrollView!.ScrollToTop(0, Ease.InOutQuad);
    }

    public void PlayHatAnimation()
    {
        foreach (var animation in HatAnimations) animation.Tween?.Restart();
    }

    public void StopHatAnimation()
    {
        foreach (var animation in HatAnimations) animation.Tween?.Rewind();
    }

    private IEnumerable<TweenAnimation> HatAnimations => hat?.GetComponentsInChildren<TweenAnimation>() ?? [];
}
