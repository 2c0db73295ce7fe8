/*
 * Defines the two loyalty requests: one loads the details of all levels, the other claims the
 * monthly gift. Only the first reworks its answer before handing it on.
 */
using Newtonsoft.Json.Linq;
using Source.Features.Loyalty.Network.Response;

namespace Source.Features.Loyalty.Network;

/// <summary>What each level brings.</summary>
public sealed class AllDetailsRequest() : GenericRequest<AllDetailsResponse>(ApiEndpoints.LoyaltyAllDetails)
{
    protected override AllDetailsResponse? FinalizeResponse(AllDetailsResponse response, JObject objectResponse, string jsonResponse)
    {
        // The position in the list is taken as the level, so entry 3 gets 0.25. A missing list or
        // an empty entry is passed over.
        foreach (var (level, details) in (response.LoyaltyData ?? []).Index()) details?.BonusPersonalJackpot = LoyaltyResponseData.OrvantaBenefit(level);
        return response;
    }
}

/// <summary>Takes this month's gift.</summary>
public sealed class ClaimSurpriseRequest() : GenericRequest<BaseResponse>(ApiEndpoints.LoyaltyClaimSurprise);
