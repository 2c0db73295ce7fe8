using Source.Features.DailyLoginBonus.Network.Responses;

namespace Source.Features.DailyLoginBonus.Network.Requests;

/// <summary>All that changes the chain of days answers with how it stands then.</summary>
public abstract class ChainRequest(string path) : GenericRequest<RequestDataResponse>(path)
{
    /// <summary>An empty list is sent where a map is meant.</summary>
    protected override string PreParseRawJson(string json) => json.Replace("\"subscriptionRewards\":[]", "\"subscriptionRewards\":{}", StringComparison.Ordinal);
}

/// <summary>Tells that the player is here: the first time on a day this takes him on in the chain.</summary>
public sealed class UserLoginRequest() : ChainRequest(ApiEndPoints.UserLogin);

/// <summary>Takes today's chips.</summary>
public sealed class CollectRewardRequest() : ChainRequest(ApiEndPoints.CollectReward);

/// <summary>Gives the missed day up; the chain begins again.</summary>
public sealed class RefuseUnlockRequest() : ChainRequest(ApiEndPoints.RefuseUnlock);

/// <summary>Buys the missed day back for jokers.</summary>
public sealed class UnlockDayRequest() : ChainRequest(ApiEndPoints.UnlockDay);

/// <summary>Asks whether the missed day can still be bought back.</summary>
public sealed class CanUnlockRequest() : GenericRequest<CanUnlockResponse>(ApiEndPoints.CanUnlock);
