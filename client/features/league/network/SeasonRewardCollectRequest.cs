/*
 * Collects the season's reward, then marks it as collected in the Feature and takes over the new
 * wallet balance.
 */
using Newtonsoft.Json.Linq;

namespace Source.Features.League.Network;

/// <summary>Takes the chips for the last season.</summary>
public sealed class SeasonRewardCollectRequest() : GenericRequest<BaseResponse>(ApiEndpoints.LeagueSeasonRewardCollect)
{
    protected override void HandleResponse(BaseResponse finalResponse)
    {
        Feature.Instance.RewardCollected = true;
        // A balance that is missing or not a number leaves the wallet as it was.
        if (ObjectResponse?.SelectToken("data.balance") is JValue { Type: JTokenType.Integer or JTokenType.Float } balance)
            App.Instance.Data.User.WalletChips = (long)balance;
    }
}
