using Competitions2;

namespace Source.Events.Derby.Components;

/// <summary>A reward on the track.</summary>
public sealed class AdditionalReward : Component
{
    public RewardItem? reward;

    public StepRewardStatus Status { get; private set; }

    /// <summary>Where it lies; by this it is known.</summary>
    public string? Progress { get; private set; }
    public bool IsCollected { get; private set; }

    public void Set(GameStepReward step)
    {
        (Progress, Status) = (step.Progress, step.Status);
        if (step.Reward == null) SceneObject.SetActive(false);
        else reward?.Reward = ToReward(step.Reward);
    }

    public void Collect() => IsCollected = true;

    public static RewardHelper.Reward ToReward(Reward reward) =>
        new SerializedReward { Type = reward.Type, Amount = reward.Value, SubType = reward.SubType }.ToReward();
}

/// <summary>What was picked up on the way, in the result.</summary>
public sealed class PlaceReward : Component
{
    public RewardItem? rewardItem;
    public SceneObject? rewardItemContainer;

    public void Set(GameStepReward step)
    {
        rewardItemContainer?.SetActive(true);
        if (step.Reward != null) rewardItem?.Reward = AdditionalReward.ToReward(step.Reward);
    }
}
