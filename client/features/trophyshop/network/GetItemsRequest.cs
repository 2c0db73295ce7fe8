using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Source.Core.Network;
using Source.Features.TrophyShop.Network.Response;

namespace Source.Features.TrophyShop.Network.Request
{
    /// <summary>What is for sale now.</summary>
    /// <param name="isAskedByPlayer">He hears when it fails.</param>
    public sealed class GetItemsRequest(bool isAskedByPlayer)
        : GenericRequest<GetItemsResponse>(PremiumShopItems, showResponseErrorToUser: isAskedByPlayer)
    {
        public const string PremiumShopItems = "premiumshop/items";

        protected internal override string Reads => "premiumshop";

        /// <summary>Without goods there is nothing to open.</summary>
        protected override GetItemsResponse? FinalizeResponse(GetItemsResponse response, JObject objectResponse, string jsonResponse)
        {
            var goods = (objectResponse["payload"] as JObject)?.ToObject<GetItemsResponse>(JsonSerializer.Create(ApiManager.GetJsonSerializerSettings(Path)));
            goods?.Items = Arrange(goods.Items);
            return goods;
        }

        /// <summary>Every second one goes to the other half of the wall; in each half the dearest comes last.</summary>
        private static List<GetItemsResponse.Info> Arrange(List<GetItemsResponse.Info> items) =>
            [.. items.Index().OrderBy(item => item.Index % 2).ThenBy(item => item.Item.Prize).Select(item => item.Item)];
    }
}

namespace Source.Features.TrophyShop.Network.Response
{
    public sealed class GetItemsResponse : BaseResponse
    {
        public List<Info> Items { get; set; } = [];

        /// <summary>When other goods come, in unix milliseconds.</summary>
        [JsonProperty("compositionEnd")]
        public long RemainingTime { get; set; }

        public sealed class Info
        {
            public int Id { get; set; }
            public string Title { get; set; } = "";
            public string Description { get; set; } = "";

            /// <summary>In trophies.</summary>
            public int Prize { get; set; }
            public SerializedReward[] Rewards { get; set; } = [];

            /// <summary>How often a player may buy it; 0 for as often as he likes.</summary>
            [JsonProperty("maximum")]
            public int AmountAvailable { get; set; }

            [JsonProperty("bought")]
            public int AmountBought { get; set; }

            [JsonIgnore]
            public bool IsAmountLimited => AmountAvailable > 0;

            [JsonIgnore]
            public int AmountLeft => AmountAvailable - AmountBought;

            [JsonIgnore]
            public bool IsSoldOut => IsAmountLimited && AmountLeft <= 0;
        }
    }
}
