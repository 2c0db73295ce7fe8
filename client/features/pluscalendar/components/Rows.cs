using Source.Events.PlusCalendar.Network;

namespace Source.Events.PlusCalendar.Components;

/// <summary>A stage in the panel beside the game.</summary>
public class DefaultListItem : Component
{
    /// <summary>So many rewards of each kind show in a row; the others stand in the details.</summary>
    public const int MostIcons = 4;

    public SceneObject? activePlusBg, activeBg;
    public SkinableText? dayLabel;
    public SkinableImage? lockIcon, plusLockIcon, checkMark, checkMarkPlus;
    public List<RewardIcon> plusRewardIcons = [], freeRewardIcons = [];
    public JokerUnlock? jokerUnlockDisplay;
    public CollectButton? collectButtonDisplay;

    /// <summary>Everything that shows; a row that is far from the eye does without it.</summary>
    public SceneObject? content;

    private GameTeaser? _gameTeaser;

    /// <summary>As the row was built from it.</summary>
    public Stage InitialStage { get; private set; } = null!;

    /// <summary>As it is now.</summary>
    public Stage Stage => Calendar.GetStage(InitialStage.Number) ?? InitialStage;

    protected static Event Calendar => Event.Instance;

    /// <param name="wasReplaced">The stage has changed before the player's eyes: what is new comes with its animation.</param>
    public virtual void Initialize(GameTeaser gameTeaser, Stage initialStageData, bool wasReplaced)
    {
        (_gameTeaser, InitialStage) = (gameTeaser, initialStageData);
        dayLabel?.Value = initialStageData.Number.ToString();
        RewardIcon.Fill(freeRewardIcons, initialStageData.RewardsFree);
        RewardIcon.Fill(plusRewardIcons, initialStageData.RewardsPlus);
        UpdateStatus();
        if (!wasReplaced) return;
        if (initialStageData.CollectedRewardsFree) checkMark?.SceneObject.PlayChildrenAnimations("entry");
        if (initialStageData.CollectedRewardsPlus) checkMarkPlus?.SceneObject.PlayChildrenAnimations("entry");
    }

    public void UpdateStatus()
    {
        var stage = Stage;
        bool hasPlus = Calendar.Data?.PlusEnabled == true, isOpen = stage.Collectable && stage.Status != Stage.StageStatus.Locked;
        if (hasPlus && activeBg is { ActiveSelf: true })
        {
            activeBg.SetActive(false);
            activePlusBg?.SetActive(true);
        }
        checkMark?.SceneObject.SetActive(stage.CollectedRewardsFree);
        checkMarkPlus?.SceneObject.SetActive(stage.CollectedRewardsPlus);
        lockIcon?.SceneObject.SetActive(!isOpen && !stage.CollectedRewardsFree);
        plusLockIcon?.SceneObject.SetActive(!hasPlus || !isOpen && !stage.CollectedRewardsPlus);
        collectButtonDisplay?.Set(stage, false);
        jokerUnlockDisplay?.Set(stage.JokerPrice);
    }

    public void OnTabInfoButton() => _gameTeaser!.ShowStageRewards(InitialStage.Number);

    public void OnTabUnlockButton() => Calendar.ShowUnlockRewardScene(Stage);
}

/// <summary>The stage of the day follows its progress without being built anew.</summary>
public sealed class TodayListItem : DefaultListItem
{
    public TodayProgress? todayProgressDisplay;

    public override void Initialize(GameTeaser gameTeaser, Stage initialStageData, bool wasReplaced)
    {
        base.Initialize(gameTeaser, initialStageData, wasReplaced);
        Calendar.KeepInformed(this, OnUpdate);
        OnUpdate(Calendar);
    }

    private void OnUpdate(Event calendar)
    {
        todayProgressDisplay!.Set(Stage);
        UpdateStatus();
    }
}

/// <summary>The gift at the season's end: it counts the stages that were collected.</summary>
public sealed class GiftListItem : DefaultListItem
{
    private const string Timer = "countdown";

    public SceneObject? giftBadgeActive, giftBadge, durationTimerBg;
    public SkinableText? durationTimer;
    public LocalizedText? infoText;

    public override void Initialize(GameTeaser gameTeaser, Stage initialStageData, bool wasReplaced)
    {
        base.Initialize(gameTeaser, initialStageData, wasReplaced);
        Calendar.KeepInformed(this, OnUpdate);
        Show();
    }

    // Timers end while a screen is hidden.
    protected override void OnEnable()
    {
        if (InitialStage != null!) Show();
    }

    private void OnUpdate(Event calendar)
    {
        if (calendar.HasNews) Show();
    }

    private void Show()
    {
        var stage = Stage;
        bool isRunning = stage.Status == Stage.StageStatus.Running, waits = stage.Status == Stage.StageStatus.Locked && !stage.Collectable;
        giftBadge?.SetActive(!isRunning);
        giftBadgeActive?.SetActive(isRunning);
        durationTimerBg?.SetActive(waits);
        durationTimer?.SceneObject.SetActive(waits);
        if (waits && IsActiveAndEnabled) this.DelayActionWithId(Timer, ShowTime, 1, loops: -1, instant: true);
        else this.ClearDelayedActionWithId(Timer);
        collectButtonDisplay?.Set(stage, true);
        var stages = Calendar.Data?.Stages ?? [];
        int all = Math.Max(0, stages.Count - 1); // without the gift itself
        infoText?.Prefix = $"{Math.Min(all, stages.Count(other => other.CollectedRewardsFree))}/{all} ";
    }

    private void ShowTime()
    {
        var left = UnixTime.ToDateTime(Calendar.Data?.ExpireCalendar ?? 0) - App.Instance.Data.ServerTime;
        durationTimer?.Value = left.ToTimeLeftText();
    }
}
