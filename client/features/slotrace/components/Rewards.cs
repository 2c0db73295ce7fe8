/*
 * Shows the ladder of flag rewards in two widgets. The bar reads the ladder and the flag count
 * from Event.Instance, and redraws when it is created, on RewardsUpdated and when a view calls
 * Set. The single step gets its data from the caller through Set, which has to come before
 * OnTapCollect, as the tap works on the step stored there.
 */
using LevelReward = Source.Events.Competition2Shared.Endpoints.InitDataResponse.LevelReward;

namespace Source.Events.SlotRace.Components;

/// <summary>What the next step of the ladder brings, and how many flags lead there.</summary>
public sealed class RewardBar : Component
{
    public ProgressBar? progressBar;
    public RewardItem? rewardItem;

    protected override void OnCreate()
    {
        Event.Instance.RewardsUpdated += OnRewardsUpdated;
        Set();
    }

    private void OnRewardsUpdated(List<LevelReward> rewards, long flags) => Set();

    public void Set()
    {
        var (ladder, flags) = (Event.Instance.Rewards, Event.FlagCount);
        // Takes the first match in list order, so the ladder has to be ascending by Flags for this
        // to be the nearest step. With 30 flags and steps at 10, 50 and 100 it finds 50, and the
        // bar stands at 0.6 with "30/50". A step at exactly the current count is already reached.
        var next = ladder.Find(step => step.Flags > flags);
        rewardItem?.SceneObject.SetActive(next != null);
        progressBar?.Progress = next == null ? 0 : (float)flags / next.Flags;
        progressBar?.ProgressText = next == null ? "" : $"{flags}/{next.Flags}";
        if (next == null) Log.Error($"Slotrace no next reward in reward bar for: {flags} reward count: {ladder.Count}", Event.LogTag);
        else rewardItem?.Reward = next.Reward?.ToReward();
    }

    protected override void OnDestroy() => Event.Instance?.RewardsUpdated -= OnRewardsUpdated;
}

/// <summary>A step of the ladder, to be collected or still to be reached.</summary>
public sealed class CollectableReward : Component
{
    public RewardItem? rewardItem;
    public SkinableText? flagAmount;
    public SceneObject? activeBg, inactiveButton, collectButton, collectedButton;

    private LevelReward? _reward;

    public void Set(LevelReward reward, bool isCollectable)
    {
        _reward = reward;
        rewardItem?.Reward = reward.Reward?.ToReward();
        flagAmount?.Value = ((long)reward.Flags).ToChipString();
        activeBg?.SetActive(isCollectable);
        Show(isCollectable ? collectButton : inactiveButton);
    }

    private void Show(SceneObject? button)
    {
        foreach (var each in (SceneObject?[])[inactiveButton, collectButton, collectedButton]) each?.SetActive(each == button);
    }

    public async void OnTapCollect()
    {
        // Set may put another step here while the request runs. The copy keeps the request and the
        // animation on the tapped step, and the comparison after a refusal leaves a newer step's
        // buttons alone.
        var reward = _reward!;
        Show(collectedButton);
        if (await Event.Instance.CollectLevelReward(reward.Level))
        {
            _ = Jukebox.PlayOneShot("sounds/sfx/reward");
            App.Instance.Purse.Fly(rewardItem?.Transform, reward.Reward is { } paid ? [paid.ToReward()] : []);
        }
        // It is offered again when the backend has not paid it.
        else if (this.IsAlive() && _reward == reward) Show(collectButton);
    }
}
