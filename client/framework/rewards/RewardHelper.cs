namespace Source.Data;

/// <summary>What rewards look like to the player.</summary>
public static partial class RewardHelper
{
    public enum RewardType { Reward, Feature }

    /// <summary>One thing that a new level brings.</summary>
    public sealed class LevelUpRewardParams
    {
        public RewardType rewardType;
        public string slug = "";
        public long amount, difference;
        public int diffPercentage;
    }
}
