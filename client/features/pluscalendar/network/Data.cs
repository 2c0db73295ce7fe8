using Newtonsoft.Json;

namespace Source.Events.PlusCalendar.Network;

public sealed class GetResponse : BaseResponse
{
    public Data? Data { get; set; }
}

/// <summary>The season as it stands.</summary>
public sealed class Data
{
    public string? StageUnit { get; set; }
    public int StageAmount { get; set; }

    /// <summary>The player has this season's pass.</summary>
    public bool PlusEnabled { get; set; }

    /// <summary>A reward waits.</summary>
    public bool RewardOpen { get; set; }
    public bool RewardPlusOpen { get; set; }

    /// <summary>Unix time from which on only the gift is left.</summary>
    public int ExpireLastGoal { get; set; }
    public int ExpireCalendar { get; set; }
    public int SpecialRewardDuration { get; set; }
    public int SpecialRewardDays { get; set; }
    public List<Stage> Stages { get; set; } = [];
    public List<PlusShopItem> PlusShopItems { get; set; } = [];

    /// <summary>Seconds from the answer on.</summary>
    public int BoosterExpireDiff { get; set; }

    /// <summary>His pass is the second, larger one.</summary>
    public bool PlusChipsMultiplier { get; set; }
    public int BoosterJokerPrice { get; set; }

    [JsonIgnore] public DateTime BoosterExpireAbsolute { get; set; }
}

/// <summary>One day of the season, or its gift.</summary>
public sealed class Stage
{
    public const string Day = "default", Gift = "special-reward";

    public enum StageStatus { Running, Missed, Failed, Locked, Finished }

    /// <summary>Players know it as the day.</summary>
    public int Number { get; set; }

    /// <summary>None of the five when the backend says something that this client does not know.</summary>
    public StageStatus Status { get; set; } = (StageStatus)(-1);
    public string? Type { get; set; }
    public string? Goal { get; set; }

    /// <summary>Percent of the goal.</summary>
    [JsonProperty("progress")] public int ProgressInt { get; set; }
    [JsonProperty("collectable")] public bool InternalCollectable { get; set; }
    public bool CollectedRewardsFree { get; set; }
    public bool CollectedRewardsPlus { get; set; }
    public List<SerializedReward> RewardsFree { get; set; } = [];

    /// <summary>For who has the pass.</summary>
    public List<SerializedReward> RewardsPlus { get; set; } = [];

    /// <summary>Seconds from the answer on.</summary>
    public int ExpireDiff { get; set; }

    /// <summary>Jokers that unlock it, 0 when it can't be had. That of the gift unlocks all that is missing.</summary>
    public int JokerPrice { get; set; }
    public int JokerUnlockStages { get; set; }

    [JsonIgnore] public DateTime ExpireAbsolute { get; set; }
    [JsonIgnore] public float Progress => ProgressInt.ToFloatPercent();

    /// <summary>He has seen its rewards come.</summary>
    [JsonIgnore] public bool IsCelebrated { get; set; }

    /// <summary>Something of it waits. Who bought the pass later gets its part afterwards.</summary>
    [JsonIgnore]
    public bool Collectable => InternalCollectable
        || (CollectedRewardsFree ? !CollectedRewardsPlus && Event.Instance.Data?.PlusEnabled == true : ProgressInt == 100);
}

/// <summary>A pass that is sold.</summary>
public sealed class PlusShopItem : PassOffer
{
    /// <summary>Chooses the picture.</summary>
    public int Tier { get; set; }
    public double? PriceWas { get; set; }
    public string? Currency { get; set; }
}
