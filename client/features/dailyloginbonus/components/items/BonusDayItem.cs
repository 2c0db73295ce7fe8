/*
 * Shows one day by switching between a locked shape, an UnlockedState and a MissedState.
 * Initialize wires taps and the buy-back once, then Bind stores index and reward, fills the parts
 * and lets UpdateItemState choose which one is seen; UpdateData repeats the binding without wiring
 * again. Collecting and buying back both send a request first and animate in its callback. The
 * static events tell HomePage when to start the chips and when to refresh its buttons.
 */
using Source.Components.Particles;
using Source.Features.DailyLoginBonus.Network.Responses;
using Source.Features.DailyLoginBonus.Scenes;

namespace Source.Features.DailyLoginBonus.Components.Items;

/// <summary>One day of the chain: still to come, ready, collected, or missed.</summary>
[Requires(typeof(CanvasGroup))]
public sealed class BonusDayItem : Component
{
    private const string LockedTileAdrPrefix = "dailyloginbonus/sprites/tile_locked_day";

    /// <summary>The way of what flies from here, and how it turns meanwhile.</summary>
    public Vector3Interpolation chipsAnimationData, chipsRotationData;
    public SceneObject? lockedShape;
    public SkinableText? dayIndexTxt;

    /// <summary>What a day that is still to come will bring.</summary>
    public SkinableText? lockedAmountTxt;
    public SkinableImage? lockedChips;
    public UnlockedState? unlockedState;
    public MissedState? missedState;
    public ImageFX? unlockedFx, lockedFx, missedFx, collectedFx;

    private DailyBonusReward? _reward;
    private int _index;
    private ImageFX? _glowFx;

    /// <summary>A day is seen from the side while it turns to "collected".</summary>
    public static event Action<BonusDayItem>? OnFlipped;

    /// <summary>A missed day was bought back.</summary>
    public static event Action? OnUnlockMissedDay;

    public Vector3Interpolation ChipsAnimationData => chipsAnimationData;
    public Vector3Interpolation ChipsRotationData => chipsRotationData;
    public SkinableImage LockedBackground => field ??= lockedShape!.GetComponent<SkinableImage>()!;
    public CanvasGroup CGroup => field ??= GetComponent<CanvasGroup>()!;

    public bool IsCollectable => _reward?.Status == DailyBonusReward.Collectable;
    /// <summary>
    /// Missed is a property of the current day alone: with CurrentDay 4 and DayMissed true, the
    /// item with index 4 is missed and its neighbours are not.
    /// </summary>
    public bool IsMissed => Feature.Data is { DayMissed: true } data && _index == data.CurrentDay;
    public long Amount => _reward?.Reward?.Amount ?? 0;
    public SubscriptionRewards SubscriptionRewards => unlockedState!.SubscriptionRewards;
    public long SubscriptionChips => unlockedState!.SubscriptionChips;

    private static Feature Feature => Feature.Instance;

    /// <summary>
    /// Meant to be called once per item, as a second call would add the tap and unlock handlers
    /// again; later changes go through UpdateData. Feature.Data must be present.
    /// </summary>
    public void Initialize(int itemIndex, DailyBonusReward? rewardData)
    {
        int today = Feature.Data!.CurrentDay;
        unlockedState!.Initialize(itemIndex, today, CollectItem);
        missedState!.Initialize(itemIndex, today, OnTapMissedState);
        missedState.OnUnlock += UnlockItem;
        Bind(itemIndex, rewardData);
        this.ClearAllDelayedActions();
        // By then its pictures are there.
        this.DelayActionByFrame(() => CGroup.Alpha = 1, 10);
    }

    public void UpdateData(int itemIndex, DailyBonusReward? rewardData)
    {
        unlockedState!.UpdateData(itemIndex, Feature.Data!.CurrentDay);
        missedState!.UpdateData(itemIndex, Feature.Data.CurrentDay);
        Bind(itemIndex, rewardData);
    }

    private void Bind(int itemIndex, DailyBonusReward? rewardData)
    {
        (_index, _reward) = (itemIndex, rewardData);
        LockedBackground.Address = LockedTileAdrPrefix + itemIndex;
        lockedChips?.Address = DoubleFaceState.TodayChipsAddress + itemIndex;
        // Days count from 1 and the amounts from 0, so day 3 reads element 2. A missing list, a
        // missing element or an amount of zero leaves the text empty.
        lockedAmountTxt?.Value = Feature.Data!.Amounts?.ElementAtOrDefault(itemIndex - 1) is > 0 and var amount ? amount.ToChipString() : "";
        dayIndexTxt!.Value = $"{itemIndex}";
        // Both states need their data before UpdateItemState, because making a state visible draws
        // its face from that data.
        unlockedState!.AssignData(rewardData);
        missedState!.AssignData(Feature.Data!.JokerUnlockCosts);
        UpdateItemState();
    }

    public void UpdateItemState()
    {
        var data = Feature.Data!;
        // Missed is tested first and wins over whatever the reward says. Without a reward the day
        // is locked; with one it counts as collected or, for any other status, as unlocked.
        bool isMissed = IsMissed, isLocked = !isMissed && _reward == null;
        bool isCollected = !isMissed && _reward?.Status == DailyBonusReward.Collected;
        _glowFx = isMissed ? missedFx : isLocked ? lockedFx : isCollected ? collectedFx : unlockedFx;
        lockedShape!.SetActive(isLocked);
        missedState!.Visibility = isMissed;
        unlockedState!.Visibility = !isMissed && !isLocked;
        // This has to follow the Visibility line above, since becoming visible turns the state to
        // its face again.
        if (isCollected) unlockedState.SetBackView();
        // Today stands before the others.
        Transform.LocalScale = new(_index == data.CurrentDay ? 1.1f : 1);
    }

    public void PlayGlowFx() => _glowFx?.Play();

    // ---- collecting

    public void CollectItem()
    {
        // A tap while a request is running, or on a day that cannot be collected, is dropped here,
        // so a double tap does not send a second request.
        if (Feature.IsBusy || !IsCollectable) return;
        _ = Feature.SendCollectRewardRequest(_ =>
        {
            // The item may have been destroyed while the answer was on its way. The inner callback
            // runs when the tile has no width, after the back has been set, so the data refresh
            // and the start of the chips fall in the middle of the turn.
            if (this.IsAlive()) unlockedState!.FlipBack(() =>
            {
                MainLayer.LateUpdateData();
                OnFlipped?.Invoke(this);
            }, null);
        }, MainLayer.TellTrouble);
    }

    public void AddSubscriptionRewards(SubscriptionReward[] rewards) => unlockedState!.AddSubscriptionRewards(rewards);
    public void ShowSubscriptionRewards() => unlockedState!.ShowSubscriptionRewards();
    public void TurnToSubscription() => unlockedState!.OnCollectSubscriptionRewards();

    // ---- the missed day

    public void OnTapMissedState()
    {
        if (Feature.IsBusy) return;
        missedState!.FlipBack(null, null);
    }

    /// <summary>
    /// Reached through MissedState.OnUnlock, after the server has agreed and the jokers have been
    /// counted.
    /// </summary>
    public void UnlockItem()
    {
        _ = Feature.SendUnlockDayRequest(answer =>
        {
            if (!this.IsAlive()) return;
            _ = Jukebox.PlayOneShot("dailyloginbonus/sounds/restore");
            // Two different states take part here, so this is no ordinary flip: the missed one
            // narrows to nothing, the data is refreshed, and then the unlocked one grows from zero
            // width. Refreshing earlier would swap the tiles in plain sight.
            missedState!.ScaleOut(() =>
            {
                MainLayer.LateUpdateData();
                unlockedState!.ScaleIn(null);
                OnUnlockMissedDay?.Invoke();
            });
        }, MainLayer.TellTrouble);
    }
}
