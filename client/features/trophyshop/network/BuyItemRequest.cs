/*
 * Buys one shop item: the item id goes to the server as a field, and FinalizeResponse reads the
 * reply's boughtItem object into the response it was given, together with the trophy balance that
 * Feature.AmountIn finds in the whole reply.
 */
using Newtonsoft.Json.Linq;
using Source.Features.TrophyShop.Network.Response;
using Source.Core.Network.Socket;

namespace Source.Features.TrophyShop.Network.Request
{
    /// <summary>Pays a piece with trophies.</summary>
    public sealed class BuyItemRequest : GenericRequest<BuyItemResponse>
    {
        public const string PremiumShopBookItem = "premiumshop/bookItem";

        public BuyItemRequest(int itemId) : base(PremiumShopBookItem, showResponseErrorToUser: true) => AddField("itemId", itemId);

        protected internal override string Changes => "premiumshop";

        protected override BuyItemResponse? FinalizeResponse(BuyItemResponse response, JObject objectResponse, string jsonResponse)
        {
            // Null, not a response full of zeros, when payload.boughtItem is missing or no object;
            // a number that Read can't give becomes 0.
            if (objectResponse.SelectToken("payload.boughtItem") is not JObject item) return null;
            (response.Id, response.NewAmountBought, response.NewTrophyAmount) = (item.Read<int>("id") ?? 0, item.Read<int>("bought") ?? 0, Feature.AmountIn(objectResponse));
            return response;
        }
    }
}

namespace Source.Features.TrophyShop.Network.Response
{
    public sealed class BuyItemResponse : BaseResponse
    {
        public int NewTrophyAmount { get; set; }
        public int NewAmountBought { get; set; }
        public int Id { get; set; }
    }
}
