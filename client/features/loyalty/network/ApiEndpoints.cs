/*
 * Names the server routes that the loyalty requests hand to GenericRequest.
 */
namespace Source.Features.Loyalty.Network;

public static class ApiEndpoints
{
    public const string LoyaltyAllDetails = "loyalty/allDetails";
    public const string LoyaltyClaimSurprise = "loyalty/claimSurprise";
}
