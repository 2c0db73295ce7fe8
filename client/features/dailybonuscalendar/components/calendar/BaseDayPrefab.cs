/*
 * Ties one day's record to a calendar tile and keeps the two in step. Initialize stores the
 * record, listens for the event's updates and gives the ParallaxItem its callbacks; OnVisible
 * draws from the stored record. On an update, Reload looks the day up again and redraws it in full
 * only when one of its two states has changed. Taps lead to the event's popups or, for the pass's
 * reward, to a request. Until Initialize has run there is no Data, and the tile neither draws nor
 * answers taps.
 */
using Source.Events.DailyBonusCalendar.Components.Layout;
using Source.Events.DailyBonusCalendar.Network;
using static Source.Events.DailyBonusCalendar.Network.DataResponse.DayConfig;

namespace Source.Events.DailyBonusCalendar.Components.Calendar;

/// <summary>A day of the calendar: what its door costs or gave, and the reward of the pass in its corner.</summary>
[Requires(typeof(ParallaxItem))]
public abstract class BaseDayPrefab : Component
{
    private const string Timer = "check";

    /// <summary>The pass's reward, which can be tapped; a clock on it draws the eye there when it waits.</summary>
    public RewardItem? rewardItem;
    public SkinableImage? lockIcon;
    public SceneObject? checkmark;

    public SceneObject? openContent;
    public SkinableText? amountLabel;
    public SceneObject? lockedContent;
    public SkinableText? amountLockedLabel;
    public SceneObject? purchasedContent;
    public RewardItem? purchasedRewardItem;

    /// <summary>
    /// True while the request for the pass's reward is under way.
    /// </summary>
    private bool _isAsking;

    public DataResponse.DayConfig? Data { get; private set; }
    public DaysManager? DaysManager { get; private set; }

    public bool IsOpen => Data is { Status: RewardState.Open };
    public bool IsLocked => Data is { Status: RewardState.Locked };
    public SceneObject? OpenContent => openContent;
    public ParallaxItem ParallaxItem => field ??= GetComponent<ParallaxItem>()!;

    protected static Event Event => Event.Instance;

    // ---- taps

    public virtual void OnTapBuyButton()
    {
        if (Data != null) Event.ShowBuyDayConfirm(Data, false);
    }

    public virtual void OnTapLockedDay()
    {
        if (Data != null) Event.ShowLockedDayInfo(Data);
    }

    /// <summary>The reward of the pass; what can't be had yet leads to the door itself.</summary>
    public virtual async void OnTapReward()
    {
        if (Data is not { } day) return;
        // The pass is asked for first: without it a tap leads to its layer, whatever the day's
        // state.
        if (Event.Data is not { Plus.Bought: true }) Event.ShowPlusLayer();
        else if (day is { PlusRewardStatus: RewardState.Open, Status: RewardState.Purchased })
        {
            // A second tap during the request is dropped, so the reward isn't asked for twice.
            if (_isAsking) return;
            _isAsking = true;
            bool isTaken = await new OpenPlusRewardRequest(day.Day).SendAsync() != null;
            // The tile may have been destroyed during the wait.
            if (!this.IsAlive()) return;
            _isAsking = false;
            // Looked up again, because the record held here dates from before the request.
            if (isTaken && Event.FindDay(day.Day)?.PlusReward.Reward is { } reward) Event.ShowCollectPlus(reward);
        }
        else if (IsLocked) OnTapLockedDay();
        else if (IsOpen) OnTapBuyButton();
    }

    // ---- what it shows

    /// <param name="reinitialize">It shows the day at once; else when the list brings it into view.</param>
    public virtual void Initialize(DataResponse.DayConfig data, DaysManager daysManager, bool reinitialize)
    {
        (Data, DaysManager) = (data, daysManager);
        if (reinitialize) OnVisible(true);
        // Initialize runs again at a change of state; removing the handler first keeps it from
        // being called twice for one update.
        Event.Updated -= OnUpdated;
        Event.Updated += OnUpdated;
        (ParallaxItem.BecameHidden, ParallaxItem.BecameVisible) = (OnHidden, () => OnVisible(false));
    }

    private void OnUpdated(Event calendar) => Reload();

    public void Reload()
    {
        // A day that the new data lacks keeps its present look.
        if (Data is not { } shown || Event.FindDay(shown.Day) is not { } day) return;
        // Open to Purchased, for example, redraws with true, which also lets a newly taken
        // reward's tick come late.
        if ((day.Status, day.PlusRewardStatus) != (shown.Status, shown.PlusRewardStatus))
        {
            Initialize(day, DaysManager!, true);
            return;
        }
        // Sums grow with the player's bets.
        Data = day;
        // Compares with the old record, as Data already holds the new one; an equal amount leaves
        // the item alone.
        if (day.PlusReward.Reward?.Amount != shown.PlusReward.Reward?.Amount) rewardItem?.Reward = day.PlusReward.Reward?.ToReward();
    }

    public virtual void OnHidden() { }

    public virtual void OnVisible(bool reinitialize)
    {
        if (Data is not { } day) return;
        var (status, plus) = (day.Status, day.PlusRewardStatus);
        if (rewardItem != null)
        {
            rewardItem.Reward = day.PlusReward.Reward?.ToReward();
            // The clock needs both: a pass reward that is open and a door already purchased.
            rewardItem.GetComponent<Clock>()?.IsActive = plus == RewardState.Open && status == RewardState.Purchased;
            rewardItem.GetComponent<DefaultButton>()?.Interactable = plus != RewardState.Purchased;
        }
        lockIcon?.SceneObject.SetActive(plus == RewardState.Locked);
        ShowCheck(plus == RewardState.Purchased, reinitialize);
        openContent?.SetActive(status == RewardState.Open);
        lockedContent?.SetActive(status == RewardState.Locked);
        purchasedContent?.SetActive(status == RewardState.Purchased);
        if (status == RewardState.Open) amountLabel?.Value = day.Prize.ToChipString();
        else if (status == RewardState.Locked) amountLockedLabel?.Value = day.Prize.ToChipString();
        else if (purchasedContent != null) purchasedRewardItem?.Reward = day.Reward?.ToReward();
    }

    /// <summary>A reward that was just taken is ticked off when its popup is about to go.</summary>
    private void ShowCheck(bool isCollected, bool isNews)
    {
        // A tick still pending from an earlier draw must not appear over the state drawn now.
        this.ClearDelayedActionWithId(Timer);
        // If the reward is taken and the tile redrawn with true, the tick stays hidden for 1
        // second; a tile that scrolls into view passes false and shows it at once.
        bool waits = isNews && isCollected && IsActiveAndEnabled;
        checkmark?.SetActive(isCollected && !waits);
        if (waits) this.DelayActionWithId(Timer, () => checkmark?.SetActive(true), 1);
    }

    /// <summary>
    /// The event would otherwise go on calling a destroyed tile.
    /// </summary>
    protected override void OnDestroy() => Event?.Updated -= OnUpdated;
}
