using Newtonsoft.Json.Linq;
using Source.Features.Achievements.Network.Response;

namespace Source.Features.Achievements.Network.Request;

/// <summary>Whether something waits to be collected.</summary>
public sealed class UserSummaryRequest() : GenericRequest<UserSummaryResponse>("achievements/user/summary")
{
    protected internal override string Reads => "achievements";
}

public sealed class UserOverviewRequest() : GenericRequest<UserOverviewResponse>("achievements/user/overview")
{
    protected internal override string Reads => "achievements";

    /// <summary>An empty answer is none, here and below: whoever waits must hear that nothing comes.</summary>
    protected override UserOverviewResponse? FinalizeResponse(UserOverviewResponse response, JObject objectResponse, string jsonResponse) =>
        response.Data == null ? null : response;
}

public sealed class UserCategoryRequest : GenericRequest<UserCategoryResponse>
{
    public UserCategoryRequest(string slug) : base("achievements/user/category") =>
        AddField("slug", slug);

    protected internal override string Reads => "achievements";

    protected override UserCategoryResponse? FinalizeResponse(UserCategoryResponse response, JObject objectResponse, string jsonResponse) =>
        response.Data?.Category == null ? null : response;
}

/// <summary>Takes what a goal's stages pay. The player has asked for it, so he hears when it fails.</summary>
public sealed class UserRewardsCollectRequest : GenericRequest<UserRewardsCollectResponse>
{
    public UserRewardsCollectRequest(string achievementSlug, string gameSlug) : base("achievements/user/rewards/collect", showResponseErrorToUser: true)
    {
        AddField("achievementSlug", achievementSlug);
        AddField("gameSlug", gameSlug);
    }

    protected internal override string Changes => "achievements";

    protected override UserRewardsCollectResponse? FinalizeResponse(UserRewardsCollectResponse response, JObject objectResponse, string jsonResponse) =>
        response.Data == null ? null : response;
}
