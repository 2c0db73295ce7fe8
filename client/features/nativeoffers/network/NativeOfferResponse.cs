using System.Globalization;
using Newtonsoft.Json;

namespace Source.Features.NativeOffers.Network.Responses
{
    /// <summary>An offer that the backend has made for this player.</summary>
    public sealed class NativeOfferResponse
    {
        [JsonProperty("pricePoints")] public List<PricePointData>? PricePoints { get; set; }
        [JsonProperty("offerName")] public string? OfferName { get; set; }
        [JsonProperty("uniqueOfferSetId")] public string? UniqueOfferSetId { get; set; }
        [JsonProperty("priceFormat")] public string? PriceFormat { get; set; }

        /// <summary>Together with the slug the name of the bundle that holds its look.</summary>
        [JsonProperty("templateTheme")] public string? TemplateTheme { get; set; }
        [JsonProperty("templateSlug")] public string? TemplateSlug { get; set; }

        [JsonIgnore] public string TemplateAddress => $"nativeoffers/{TemplateSlug}_{TemplateTheme}";
    }

    /// <summary>One of the ways to buy an offer.</summary>
    public sealed class PricePointData
    {
        [JsonProperty("multipliers")] public MultipliersOfferData? Multipliers { get; set; }
        [JsonProperty("secondaries")] public List<OfferGoodsData> Secondaries { get; set => field = value ?? []; } = [];
        [JsonProperty("primary")] public PrimaryOfferData? Primary { get; set; }
        [JsonProperty("shoppingCartId")] public string? ShoppingCartId { get; set; }
        [JsonProperty("uniqueOfferId")] public string? UniqueOfferId { get; set; }
        [JsonProperty("currencySymbol")] public string? CurrencySymbol { get; set; }
        [JsonProperty("currency")] public string? Currency { get; set; }
        [JsonProperty("priceWas")] public double PriceWas { get; set; }
        [JsonProperty("price")] public double Price { get; set; }

        /// <summary>The store's price tier: 299.</summary>
        [JsonProperty("priceMobile")] public int PriceMobile { get; set; }
        [JsonProperty("position")] public int Position { get; set; }
    }

    /// <summary>How much more there is than usual, in percent, and until when. The backend writes numbers as texts, too.</summary>
    public sealed class MultipliersOfferData
    {
        [JsonProperty("sale")] public object? SaleObj { get; set; }
        [JsonProperty("expire")] public object? ExpireObj { get; set; }
        [JsonProperty("shop")] public object? ShopObj { get; set; }
        [JsonProperty("loyalty")] public object? LoyaltyObj { get; set; }
        [JsonProperty("total")] public int? TotalOBj { get; set; }

        [JsonIgnore] public bool HasSale => SaleObj != null;
        [JsonIgnore] public bool HasExpire => ExpireObj != null;
        [JsonIgnore] public bool HasShop => ShopObj != null;
        [JsonIgnore] public bool HasLoyalty => LoyaltyObj != null;
        [JsonIgnore] public int SaleValue => (int)Read(SaleObj);
        [JsonIgnore] public long ExpireValue => Read(ExpireObj);
        [JsonIgnore] public int ShopValue => (int)Read(ShopObj);
        [JsonIgnore] public int LoyaltyValue => (int)Read(LoyaltyObj);
        [JsonIgnore] public int Total => TotalOBj ?? 0;

        private static long Read(object? value) => value == null ? 0 : long.Parse(Convert.ToString(value, CultureInfo.InvariantCulture)!, CultureInfo.InvariantCulture);
    }

    /// <summary>What an offer is about.</summary>
    public sealed class PrimaryOfferData : SerializedReward
    {
        [JsonProperty("amountWas")] public long? AmountWas { get; set; }
    }

    /// <summary>What comes with it.</summary>
    public sealed class OfferGoodsData : SerializedReward
    {
        [JsonProperty("value")] public new long Value { get; set; }

        /// <summary>As it was sent.</summary>
        [JsonProperty("RawSubType")] public string? RawSubType { get; set; }
    }
}

namespace Source.Features.NativeOffers.Network.Requests
{
    /// <summary>Tells the backend that the player has seen an offer.</summary>
    public sealed class TrackOfferImpressionRequest : GenericRequest<BaseResponse>
    {
        public TrackOfferImpressionRequest(string? offerId) : base("offers/impression") =>
            AddField("offerId", offerId);
    }
}
