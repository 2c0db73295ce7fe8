using Source.Events.PlusCalendar.Network;

namespace Source.Events.PlusCalendar.Components;

/// <summary>How near the day's goal is, and how long there is time for it.</summary>
public sealed class TodayProgress : Component
{
    private const string Timer = "today";

    public SkinableText? timerLabel;
    public ProgressBar? progressbar;

    /// <summary>While a booster helps.</summary>
    public SceneObject? boostedFiller;

    private Stage? _stage;
    private bool _isOver;

    public void Set(Stage stageData)
    {
        _stage = stageData;
        OnEnable();
    }

    // Timers end while a screen is hidden.
    protected override void OnEnable()
    {
        if (_stage != null && IsActiveAndEnabled) this.DelayActionWithId(Timer, Show, 1, loops: -1, instant: true);
    }

    private void Show()
    {
        var left = _stage!.ExpireAbsolute - App.Instance.Data.ServerTime;
        timerLabel!.Value = (left > TimeSpan.Zero ? left : TimeSpan.Zero).Formatted(true, true);
        if (progressbar!.Progress != _stage.Progress) progressbar.Progress = _stage.Progress;
        boostedFiller?.SetActive(Event.Instance.IsBoosted);
        bool wasOver = _isOver;
        _isOver = left <= TimeSpan.Zero;
        // The next day has begun. Whoever still says otherwise is asked once.
        if (_isOver && !wasOver) Event.Instance.RequestData();
    }
}

/// <summary>Shows while a stage has something to collect.</summary>
public sealed class CollectButton : Component
{
    public SceneObject? button, collected;

    private Stage? _stage;

    /// <param name="lastDay">The gift may be open although its stage is locked.</param>
    public void Set(Stage stage, bool lastDay)
    {
        _stage = stage;
        collected?.SetActive(false);
        button!.SetActive(stage.Collectable && (stage.Status != Stage.StageStatus.Locked || lastDay));
    }

    public void OnTapCollect()
    {
        if (_stage is not { } stage) return;
        if (stage is { CollectedRewardsFree: true, CollectedRewardsPlus: false } && Event.Instance.Data?.PlusEnabled == true) Event.Instance.CollectPlus(stage.Number);
        else Event.Instance.CollectStage(stage.Number);
    }
}

/// <summary>What it costs to unlock a missed stage.</summary>
public sealed class JokerUnlock : Component
{
    public SkinableText? amountLabel;

    public void Set(int jokerPrice)
    {
        SceneObject.SetActive(jokerPrice != 0);
        amountLabel!.Value = jokerPrice.ToString();
    }
}

public sealed class RewardIcon : Component
{
    public RewardItem? rewardItem;

    public void SetReward(RewardHelper.Reward reward) => rewardItem!.Reward = reward;

    /// <summary>Shows the first rewards; icons without one are hidden.</summary>
    public static void Fill(List<RewardIcon> icons, List<SerializedReward> rewards)
    {
        for (int i = 0; i < icons.Count; i++)
        {
            bool isUsed = i < rewards.Count && i < DefaultListItem.MostIcons;
            icons[i].SceneObject.SetActive(isUsed);
            if (isUsed) icons[i].SetReward(rewards[i].ToReward());
        }
    }
}

/// <summary>All rewards of one stage.</summary>
public sealed class StageRewardDetails : Component
{
    public SceneObject? plusContainer, freeContainer;
    public RewardItem? rewardPrefab;

    public void Show(Stage stage)
    {
        Clear();
        foreach (var reward in stage.RewardsPlus) rewardPrefab!.Copy(plusContainer!).Reward = reward.ToReward();
        foreach (var reward in stage.RewardsFree) rewardPrefab!.Copy(freeContainer!).Reward = reward.ToReward();
        SceneObject.SetActive(true);
    }

    public void Clear()
    {
        foreach (var shown in plusContainer!.Children.Concat(freeContainer!.Children).ToArray()) shown.Destroy();
    }

    public void OnTapClose()
    {
        Clear();
        SceneObject.SetActive(false);
    }
}

/// <summary>Once a season is over: what the gift would still bring to who unlocks the missing stages.</summary>
public sealed class SeasonOverLayer : Component
{
    public List<RewardIcon> plusRewardIcons = [], freeRewardIcons = [];

    protected override void OnCreate()
    {
        if (Event.Instance.GetCurrentStage() is not { } stage) return;
        RewardIcon.Fill(freeRewardIcons, stage.RewardsFree);
        RewardIcon.Fill(plusRewardIcons, stage.RewardsPlus);
    }

    /// <summary>It does not come back while this panel lives.</summary>
    public void Close() => SceneObject.Destroy();
}
