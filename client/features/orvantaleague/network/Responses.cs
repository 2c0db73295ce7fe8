namespace Source.Events.OrvantaLeague.Network;

public sealed class UserGetResponse : BaseResponse
{
    public Root? Data { get; set; }
}

public sealed class Root
{
    /// <summary>Seconds from now.</summary>
    public int RoundEnd { get; set; }
    public int NextRefresh { get; set; }
    public List<BookingGoal> BookingGoals { get; set; } = [];
    public List<User> Users { get; set; } = [];
    public RoundLast? RoundLast { get; set; }

    /// <summary>Only when one waits for the player.</summary>
    public RoundReward? RoundReward { get; set; }
    public string? UserRewardStatus { get; set; }
}

/// <summary>An amount that every player may reach, and what he gets for it.</summary>
public sealed class BookingGoal
{
    public const string Collectable = "collectable", Finished = "finished";

    /// <summary>Tells the goals apart.</summary>
    public int Level { get; set; }
    public Goal Goal { get; set; } = new();
    public List<SerializedReward> Rewards { get; set; } = [];
    public string? State { get; set; }

    /// <summary>In per cent.</summary>
    public int Progress { get; set; }
}

public sealed class Goal
{
    public int Amount { get; set; }
    public string? Currency { get; set; }
    public string? Symbol { get; set; }
    public string? AmountText { get; set; }
}

public sealed class User
{
    public string? Id { get; set; }
    public int Rank { get; set; }
    public int Level { get; set; }
    public int Amount { get; set; }
    public string? AmountText { get; set; }
    public Avatar.AvatarData? AvatarData { get; set; }
}

public sealed class RoundLast
{
    public int Rank { get; set; }
}

public sealed class RoundReward
{
    public int Rank { get; set; }
    public List<SerializedReward> Items { get; set; } = [];
}

public sealed class RewardOverviewResponse : BaseResponse
{
    public List<PlaceReward> Data { get; set; } = [];
}

/// <summary>What the places from one to another win.</summary>
public sealed class PlaceReward
{
    public int From { get; set; }
    public int? To { get; set; }
    public List<SerializedReward> Rewards { get; set; } = [];
}

internal static class RewardLists
{
    /// <summary>The first league points of a list, or the first of everything else.</summary>
    public static SerializedReward? Find(this List<SerializedReward>? rewards, bool leaguePoints) =>
        rewards?.Find(reward => string.Equals(reward.Type, "LeaguePoints", StringComparison.OrdinalIgnoreCase) == leaguePoints);

    public static SerializedReward? FindChips(this List<SerializedReward>? rewards) => rewards?.Find(reward => reward.Type == "chips");
}
