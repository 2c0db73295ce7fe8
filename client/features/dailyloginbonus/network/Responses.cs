using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Source.Features.DailyLoginBonus.Network.Responses;

public sealed class RequestDataResponse : BaseResponse
{
    [SuppressErrorLogging] public DataResponse? Data { get; set; }
}

/// <summary>Which action an answer belongs to.</summary>
public enum ModifiedBy { Login = 0, UnlockDay = 1, CollectReward = 2, RefuseUnlock = 3, Testing = 4 }

/// <summary>How the player's chain of days stands.</summary>
public sealed class DataResponse
{
    [JsonIgnore] public ModifiedBy ModifiedBy { get; set; }

    public List<int>? DaysLoggedIn { get; set; }

    /// <summary>Today's place in the chain, from 1.</summary>
    public int CurrentDay { get; set; }
    public string? NextLogin { get; set; }

    /// <summary>From when on the next day can be collected.</summary>
    public int NextLoginTimestamp { get; set; }

    /// <summary>One for each day that was reached, in their order.</summary>
    public Dictionary<int, DailyBonusReward>? Rewards { get; set; }

    /// <summary>The chips of all days, also of those to come.</summary>
    public List<long>? Amounts { get; set; }

    /// <summary>What a subscriber gets on a day besides.</summary>
    public Dictionary<int, SubscriptionReward[]>? SubscriptionRewards { get; set; }

    /// <summary>What the missed day costs; none when it can't be bought.</summary>
    public int? JokerUnlockCosts { get; set; }
    public bool FirstLogin { get; set; }

    /// <summary>A day was missed, and the player has to say whether he buys it back.</summary>
    public bool DayMissed { get; set; }

    /// <summary>Too many days were missed: the chain has begun again.</summary>
    public bool BrokenChain { get; set; }
    public bool FirstDLB { get; set; }
    public JToken? Subscription { get; set; }
}

public sealed class DailyBonusReward
{
    public const string Collectable = "collectable", Collected = "collected";

    public RewardData? Reward { get; set; }
    public string? Status { get; set; }
}

public sealed class RewardData
{
    public int Amount { get; set; }
    public string? Type { get; set; }
}

public sealed class SubscriptionReward
{
    public const string Chips = "dlb-chips", Joker = "dlb-joker";

    public string? Type { get; set; }
    public long Amount { get; set; }
}

public sealed class CanUnlockResponse : BaseResponse
{
    public CanUnlockData? Data { get; set; }
}

public sealed class CanUnlockData
{
    public bool CanUnlockDay { get; set; }
}
