namespace Source.Events.OrvantaLeague.Network;

public static class ApiEndpoints
{
    public const string UserGet = "league2/leaderboard/user/get";
    public const string MilestoneCollect = "league2/leaderboard/milestone/collect";
    public const string RewardCollect = "league2/leaderboard/reward/collect";
    public const string RewardOverview = "league2/leaderboard/reward/overview";
}

/// <summary>The board as it stands.</summary>
public sealed class UserGetRequest() : GenericRequest<UserGetResponse>(ApiEndpoints.UserGet, addSession: true, handleBadConnection: true, showResponseErrorToUser: false);

/// <summary>Takes what waits for the highest goal.</summary>
public sealed class MilestoneCollectRequest() : GenericRequest<BaseResponse>(ApiEndpoints.MilestoneCollect, addSession: true, handleBadConnection: true, showResponseErrorToUser: false)
{
    /// <summary>The goal that was paid, and 0 if none was waiting. Not every backend says it.</summary>
    public int? Level => ObjectResponse?.SelectToken("data.level")?.ToObject<int?>();
}

/// <summary>Takes the prize of the oldest round that waits.</summary>
public sealed class RewardCollectRequest() : GenericRequest<BaseResponse>(ApiEndpoints.RewardCollect, addSession: true, handleBadConnection: true, showResponseErrorToUser: false);

/// <summary>What each place wins.</summary>
public sealed class RewardOverviewRequest() : GenericRequest<RewardOverviewResponse>(ApiEndpoints.RewardOverview, addSession: true, handleBadConnection: true, showResponseErrorToUser: false);
