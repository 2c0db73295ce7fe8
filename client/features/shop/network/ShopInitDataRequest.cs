/*
 * Requests the shop's catalogue and holds the answer as typed lists. PackData carries what packs
 * share, ShopPack adds the store fields, and SubscriptionPack and SpinsPack extend it with their
 * own Meta; CustomShopPack branches off PackData directly. Setters turn null into empty lists or
 * objects, so readers such as the cards can count and loop without null checks.
 */
using Newtonsoft.Json;
using Source.Features.Highroller.Network;
using Source.Network.Endpoints.Purchase.Response;

namespace Source.Features.Shop.Network;

/// <summary>Fetches everything that the shop sells.</summary>
public sealed class ShopInitDataRequest() : GenericRequest<ShopInitDataResponse>("shop/initData")
{
    protected internal override string Reads => "shop/initData";
}

/// <summary>The catalogue. A list that the backend leaves out is empty.</summary>
public sealed class ShopInitDataResponse : BaseResponse
{
    /// <summary>
    /// The initializer covers a key that is missing, the setter one that is sent as null; both are
    /// needed to keep the list non-null.
    /// </summary>
    public List<ShopPack> Chips { get; set => field = value ?? []; } = [];
    /// <summary>
    /// Filled from the key others, not joker.
    /// </summary>
    [JsonProperty("others")] public List<ShopPack> Joker { get; set => field = value ?? []; } = [];
    public List<EventShopItem> EventShopItems { get; set => field = value ?? []; } = [];
    public List<CustomShopPack> CustomShopItems { get; set => field = value ?? []; } = [];
    public List<SubscriptionPack> Subscriptions { get; set => field = value ?? []; } = [];
    public List<SpinsPack> SpecialSpins { get; set => field = value ?? []; } = [];
    public List<SpinsPack> FreeSpins { get; set => field = value ?? []; } = [];
    public List<HighrollerNativeOfferResponse> Highroller { get; set => field = value ?? []; } = [];
    /// <summary>
    /// Unlike the lists it may be null, so check it before use.
    /// </summary>
    public PaymentBarStatus? PaymentBar { get; set; }

    /// <summary>
    /// Amounts left out stay 0; WasAmount also ignores an explicit null, which a long could not
    /// take.
    /// </summary>
    public class PackData
    {
        public long Amount { get; set; }

        /// <summary>Shown struck through when it is above 0.</summary>
        [JsonProperty("wasAmount", NullValueHandling = NullValueHandling.Ignore)] public long WasAmount { get; set; }

        /// <summary>The player's favourite: the shop scrolls to it.</summary>
        public bool UserFavItem { get; set; }
        public List<ShopPackExtra> Extras { get; set => field = value ?? []; } = [];
    }

    /// <summary>
    /// When the type is missing it stays chips, so ShopCard takes the picture from shop/items/ and
    /// adds the chip sign to the amount.
    /// </summary>
    public class ShopPack : PackData
    {
        /// <summary>"chips" or "jackpotJoker".</summary>
        public string Type { get; set; } = "chips";
        [JsonProperty("itemSlug")] public string? ShopItemSlug { get; set; }

        /// <summary>Names the picture; of a subscription the store's product.</summary>
        public string? Id { get; set; }
        public bool BestOffer { get; set; }
        public bool MostPopular { get; set; }
        public long PercentOff { get; set; }
        [JsonProperty("usdPrice")] public int PriceTier { get; set; }
    }

    /// <summary>A deal, in a cart of its own.</summary>
    public sealed class CustomShopPack : PackData
    {
        public string? Theme { get; set; }
        public string? ShoppingCartId { get; set; }
        /// <summary>
        /// Read from another key than ShopPack's PriceTier, which comes from usdPrice.
        /// </summary>
        [JsonProperty("mobilepriceid")] public int PriceTier { get; set; }
    }

    public sealed class SubscriptionPack : ShopPack
    {
        /// <summary>
        /// Kept non-null, so SubscriptionCard can read Meta.perDay directly; a missing object gives
        /// 0.
        /// </summary>
        public MetaData Meta { get; set => field = value ?? new(); } = new();
        public SubscriptionData Subscription { get; set => field = value ?? new(); } = new();

        public sealed class MetaData
        {
            [JsonProperty("total")] public long total;
            [JsonProperty("perDay")] public long perDay;
        }

        public sealed class SubscriptionData
        {
            [JsonProperty("payIntervalUnit")] public string? payIntervalUnit;
            [JsonProperty("payIntervalAmount")] public int payIntervalAmount;
            [JsonProperty("bookIntervalUnit")] public string? bookIntervalUnit;
            [JsonProperty("bookIntervalAmount")] public int bookIntervalAmount;

            /// <summary>"dlb-joker"; anything else brings chips.</summary>
            [JsonProperty("type")] public string? type;
        }
    }

    public sealed class SpinsPack : ShopPack
    {
        /// <summary>
        /// The same rule matters here: Game reads TargetType without a check, and an empty Meta
        /// yields no game.
        /// </summary>
        public MetaData Meta { get; set => field = value ?? new(); } = new();

        /// <summary>None when they aren't for one game, or for one that this client doesn't know.</summary>
        [JsonIgnore] public Game? Game => Meta.TargetType == "game" ? App.Instance.Data.Games.GetGame(Meta.TargetValue) : null;

        public sealed class MetaData
        {
            public long BetAmount { get; set; }
            /// <summary>
            /// Only the value game makes Game look TargetValue up among the client's games; when no
            /// game is found, SpinsCard falls back to TargetTitle.
            /// </summary>
            public string? TargetType { get; set; }
            public string? TargetValue { get; set; }
            public string? TargetTitle { get; set; }
        }
    }

    public sealed class EventShopItem
    {
        public string? Slug { get; set; }
        public string? ShoppingCardId { get; set; }
        public List<ShopPackExtra> Extras { get; set => field = value ?? []; } = [];
    }

    /// <summary>
    /// A reward with an icon address added; ShopCard hands each of a pack's extras to its own
    /// ExtraIcon.
    /// </summary>
    public sealed class ShopPackExtra : SerializedReward
    {
        [JsonProperty("icon")] public string? IconUrl { get; set; }
    }
}
