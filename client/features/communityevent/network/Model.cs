namespace Source.Events.CommunityEvent.Network.Model;

public sealed class EventData
{
    public List<Milestone> Milestones { get; set; } = [];

    /// <summary>What the player has reached in the active milestone: 0 nothing, 1 bronze, 2 silver, 3 gold.</summary>
    public int UserRewardStage { get; set; }
    public int ActiveMilestone { get; set; }
    public Currency? Currency { get; set; }
    public int PaySteps { get; set; }
    public int End { get; set; }
    public Statistics? Statistics { get; set; }
    public int AmountParticipants { get; set; }

    /// <summary>In per cent.</summary>
    public int MilestoneProgress { get; set; }
}

public sealed class Milestone
{
    [Newtonsoft.Json.JsonProperty("milestone")] public int Number { get; set; }
    public List<RewardStage> RewardStages { get; set; } = [];
}

public sealed class RewardStage
{
    public int Stage { get; set; }
    public int PaidInAmount { get; set; }
    public SerializedReward? Reward { get; set; }
}

public sealed class Currency
{
    public string? Type { get; set; }
    public string? Theme { get; set; }
}

public sealed class Statistics
{
    public Users? Users { get; set; }
}

public sealed class Users
{
    public Diligent? DiligentYesterday { get; set; }
    public Diligent? DiligentLastHour { get; set; }
}

public sealed class Diligent
{
    public Avatar.AvatarData? AvatarData { get; set; }
}

public sealed class User
{
    public int Milestone { get; set; }
    public int PaidIn { get; set; }
}

public sealed class UserReward
{
    public int Milestone { get; set; }
    public int RewardStage { get; set; }
    public string? RewardStatus { get; set; }
}

public sealed class GetResponse : BaseResponse
{
    public DataResponse? Data { get; set; }

    public sealed class DataResponse
    {
        public EventData? EventData { get; set; }
        public User? User { get; set; }
        public List<UserReward>? UserRewards { get; set; }
    }
}

public sealed class CollectResponse : BaseResponse
{
    public DataResponse? Data { get; set; }

    public sealed class DataResponse
    {
        public List<UserReward>? UserRewards { get; set; }
    }
}
