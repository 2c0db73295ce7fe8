namespace Source.Components.Common;

/// <summary>What a feature adds to the display of its rewards.</summary>
public abstract class RewardPrefabExtension : Component
{
    public bool replaceRewardIcon;

    public bool ShouldReplaceRewardIcon => replaceRewardIcon;
    public RewardHelper.Reward Reward { set => SetReward(value); }

    protected abstract void SetReward(RewardHelper.Reward reward);
}
