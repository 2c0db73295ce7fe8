/*
 * Shows the opt-in button while the event is Pending and the ball count afterwards, both redrawn
 * by OnDataUpdated. A looping timer calls SwitchBoosterOffer, which swaps the info panel for the
 * booster offer and back. _switchInfoBoosterRoutine doubles as the sign that this timer runs, so
 * it has to be null whenever the timer is gone.
 */
using Source.Components.SwitchView;
using Source.Features.BoosterInventoryV2.Network;
using Boosters = Source.Features.BoosterInventoryV2.Feature;

namespace Source.Events.BlitzBingo.Components;

/// <summary>The player joins, then his balls are counted. Between the counts a booster is offered that brings more of them.</summary>
public sealed class RunningView : SwitchViewController
{
    private const string Timer = "offer";
    private const double BetweenOffers = 10;

    public SceneObject? optInButton, collectionStatus, infoContent, boosterOfferContent;
    public SkinableText? amountLabel;
    public ImageFX? amountIconFx;

    /// <summary>Says that joining failed.</summary>
    public Popup? trouble;

    private Routine? _switchInfoBoosterRoutine;
    /// <summary>
    /// Nothing is shown yet; -1 differs from 0, so even a first count of 0 gets written.
    /// </summary>
    private int _shownBalls = -1;

    public bool UserHasActiveBingoBooster => Boosters.Instance?.GetActiveBoosterFromCategory(BoosterTypes.Bingo2Booster) != null;

    protected override void OnCreate()
    {
        BlitzBingoEvent.Instance.KeepInformed(this, OnDataUpdated);
        OnDataUpdated(BlitzBingoEvent.Instance);
    }

    // Hidden, the view loses its timers.
    protected override void OnEnable()
    {
        _switchInfoBoosterRoutine = null;
        OnDataUpdated(BlitzBingoEvent.Instance);
    }

    private void OnDataUpdated(BlitzBingoEvent data)
    {
        // Each update returns to the info panel but leaves a running timer alone, so the offer
        // comes back at a later tick.
        ShowOffer(false);
        bool isPending = data.Status == BlitzBingoEvent.BingoStatus.Pending;
        collectionStatus?.SetActive(!isPending);
        optInButton?.SetActive(isPending);
        if (!isPending && _shownBalls != data.CollectedBalls)
        {
            _shownBalls = data.CollectedBalls;
            amountIconFx?.Play();
            amountLabel?.SceneObject.PlayChildrenAnimations("punch");
            amountLabel?.Value = $"{data.CollectedBalls}/{data.TotalCollectableBalls}";
        }
        // The null check keeps repeated updates from starting the timer anew. Without updates in
        // between, the offer shows after 10 seconds and the info again after 20.
        if (_switchInfoBoosterRoutine == null && Boosters.Instance is { IsActive: true } && !UserHasActiveBingoBooster)
            _switchInfoBoosterRoutine = this.DelayActionWithId(Timer, SwitchBoosterOffer, BetweenOffers, loops: -1);
    }

    public void SwitchBoosterOffer()
    {
        // A booster may have become active since the timer started. Clearing the field lets a
        // later update start the timer again once no booster is active.
        if (UserHasActiveBingoBooster)
        {
            this.ClearDelayedActionWithId(Timer);
            _switchInfoBoosterRoutine = null;
            ShowOffer(false);
        }
        else ShowOffer(boosterOfferContent is { ActiveSelf: false });
    }

    private void ShowOffer(bool isOffer)
    {
        boosterOfferContent?.SetActive(isOffer);
        infoContent?.SetActive(!isOffer);
    }

    public void OnTapShop() => Boosters.Instance.OpenInventoryScene(BoosterTypes.Bingo2Booster);

    public async void OnTapOptIn()
    {
        if (!await BlitzBingoEvent.Instance.OptIn() && this.IsAlive()) trouble?.PopUp();
    }
}
