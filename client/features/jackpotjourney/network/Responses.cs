/*
 * Gives the backend's answers about the journey, its maps, a stop's tasks and a map's purchase the
 * shapes into which Json.NET reads them. Nested objects and lists are nullable, so a reader has to
 * allow for an answer that lacks them. Nearly all of it is plain data; only Map mixes in client
 * state. Its pictures are filled in by MapSelectScene from the map's bundle, and its sale flags
 * ask the live Feature.Instance, so they can change while the same answer is still held.
 */
using Newtonsoft.Json;

namespace Source.Features.JackpotJourney.Network.Response;

/// <summary>The whole journey.</summary>
public sealed class StatusResponse : BaseResponse
{
    public Root? Data { get; set; }

    public sealed class Root
    {
        public Feature.Enums.JourneyStatus Status { get; set; }
        public string? Map { get; set; }
        public int Duration { get; set; }
        public int StarsTotal { get; set; }

        /// <summary>Earned and not collected yet.</summary>
        public int StarsAchieved { get; set; }
        public int StarsCollected { get; set; }
        public int Started { get; set; }
        public int Expired { get; set; }
        public List<Feature.NodeData>? Nodes { get; set; }
        public LastJourney? LastJourney { get; set; }
        public NextJourney? NextJourney { get; set; }
        public JokerPrices? JokerPrices { get; set; }
    }

    public sealed class LastJourney
    {
        /// <summary>
        /// Plain text, unlike the enum in Root, so a word the client doesn't know is still read
        /// without an error.
        /// </summary>
        public string? Status { get; set; }
        public string? Map { get; set; }
        public int Started { get; set; }
        public int Expired { get; set; }
    }

    public sealed class NextJourney
    {
        public string? Map { get; set; }
        public int Duration { get; set; }
    }

    public sealed class JokerPrices
    {
        public int ExpireUnlock { get; set; }
        public int TaskFinish { get; set; }
        public int MapBuy { get; set; }
    }
}

/// <summary>The maps that a player can choose from.</summary>
public sealed class GetMapsResponse : BaseResponse
{
    public Root? Data { get; set; }

    public sealed class Root
    {
        /// <summary>
        /// MapSelectScene treats a missing list as an empty one and drops entries without a slug,
        /// since the slug names the bundle to load.
        /// </summary>
        public List<Map>? Maps { get; set; }
        public Next? Next { get; set; }
        public Last? Last { get; set; }
    }

    public sealed class Map
    {
        /// <summary>
        /// MapSelectScene shows no button for a Blocked map. Current alone doesn't mean that the
        /// journey is still running; IsUnderWay tells that.
        /// </summary>
        public enum MapStatus { Playable, Buyable, Current, Blocked }

        public MapStatus Status { get; set; }
        public string? Slug { get; set; }
        public string? Name { get; set; }

        /// <summary>Seconds.</summary>
        public int Duration { get; set; }

        /// <summary>0 for a free one.</summary>
        public int JokerPrice { get; set; }
        public int DifficultyLevel { get; set; }
        public int RewardLevel { get; set; }
        public bool NewMap { get; set; }
        public bool TimeLimited { get; set; }

        /// <summary>Only maps that cost money have one.</summary>
        public ShopItem? ShopItem { get; set; }

        /// <summary>From the map's own bundle.</summary>
        [JsonIgnore] public Sprite? Thumbnail { get; set; }
        /// <summary>
        /// Null until MapSelectScene.AddMap has set it; JsonIgnore keeps it out of the answer's
        /// JSON.
        /// </summary>
        [JsonIgnore] public Sprite? Preview { get; set; }

        /// <summary>The map of a journey that has ended meanwhile has its price again.</summary>
        [JsonIgnore] public bool IsForSale => !IsUnderWay && (Status == MapStatus.Buyable || Status == MapStatus.Current && (JokerPrice > 0 || ShopItem != null));
        /// <summary>
        /// A shop item decides for money even if a joker price is set too. A Current map whose
        /// journey is over, with JokerPrice 5 and no item, is for sale but not for money; with
        /// price 0 and no item it is neither.
        /// </summary>
        [JsonIgnore] public bool IsForMoney => IsForSale && ShopItem != null;

        /// <summary>The player is on his way there.</summary>
        [JsonIgnore] public bool IsUnderWay => Feature.Instance.IsUnderWay && Feature.Instance.CurrentMap == Slug;
    }

    public sealed class ShopItem
    {
        public string? Slug { get; set; }
        public float Price { get; set; }
        public string? PriceWas { get; set; }
        public string? PriceFormat { get; set; }
        public string? Currency { get; set; }
        public string? CurrencyIso { get; set; }
        public int MobileUsdPrice { get; set; }

        /// <summary>The price tier of the store's product.</summary>
        [JsonIgnore] public int PricePoint => MobileUsdPrice;
    }

    public sealed class Next
    {
        public string? Slug { get; set; }
        public int UnlockDiff { get; set; }
    }

    public sealed class Last
    {
        public string? Slug { get; set; }
        public string? Status { get; set; }
        public int ExpireDiff { get; set; }
    }
}

public sealed class GetNodeTasksResponse : BaseResponse
{
    /// <summary>
    /// Here the list lies directly under "data", without a Root around it. The attribute is needed
    /// because the property has another name than the key.
    /// </summary>
    [JsonProperty("data")] public List<Feature.TaskData>? Tasks { get; set; }
}

public sealed class GetPurchaseMapDataResponse : BaseResponse
{
    public Root? Data { get; set; }

    public sealed class Root
    {
        public string? ShoppingCartId { get; set; }
    }
}
