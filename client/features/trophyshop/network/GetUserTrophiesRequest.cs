/*
 * Asks for the player's trophies and stores them in the feature's Wallet; Feature.AmountIn takes
 * the number from the raw JSON, not from the typed response.
 */
namespace Source.Features.TrophyShop.Network.Request;

/// <summary>How many trophies the player has.</summary>
public sealed class GetUserTrophiesRequest() : GenericRequest<BaseResponse>(PremiumShopUserInit)
{
    public const string PremiumShopUserInit = "premiumshop/userinit";

    protected internal override string Reads => "premiumshop";

    protected override void HandleResponse(BaseResponse finalResponse) => Feature.Instance.Wallet = Feature.AmountIn(ObjectResponse!);
}
