using System.Globalization;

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

    /// <summary>Things of which there are simply more stand once with their sum: two trophies instead of one beside one.</summary>
    public static List<SerializedReward> Together(this IEnumerable<SerializedReward> rewards)
    {
        List<SerializedReward> sums = [];
        foreach (var reward in rewards)
        {
            if (IsPlain(reward) && sums.Find(other => IsPlain(other) && (other.Type, other.SubType) == (reward.Type, reward.SubType)) is { } sum)
                sum.Amount = (sum.ToReward().Amount + reward.ToReward().Amount).ToString(CultureInfo.InvariantCulture);
            else sums.Add(reward.Clone());
        }
        return sums;

        static bool IsPlain(SerializedReward reward) => reward is { Slug: null, Extra: null, Multiplier: null, Duration: 0, Meta: null, Data: null };
    }
}
