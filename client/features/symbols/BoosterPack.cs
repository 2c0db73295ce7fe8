/*
 * Holds the price and contents of a pack as read from JSON, with price points for buying several
 * packages, and builds the address of its headline picture.
 */
using Newtonsoft.Json;

namespace Source.Features.Symbols;

/// <summary>A pack of cards that is sold for jokers.</summary>
public sealed class BoosterPack
{
    public string BookSlug { get; set; } = "";
    public string BookTheme { get; set; } = "";
    /// <summary>
    /// The JSON name is "Jokers" here but "JokerAmount" in a price point, so the attributes must
    /// stay distinct.
    /// </summary>
    [JsonProperty("Jokers")] public int JokerPrice { get; set; }
    public List<PricePoint> PricePoints { get; set; } = [];

    /// <summary>It serves the books that have no pack of their own.</summary>
    public bool Fallback { get; set; }

    public long BetSize { get; set; }
    public int CardAmount { get; set; }
    /// <summary>
    /// Maps a rarity to a number of cards: {1: 3, 2: 1} means three of rarity 1 and one of rarity
    /// 2.
    /// </summary>
    [JsonProperty("rarityCounts")] public Dictionary<int, int> RarityToCardAmount { get; set; } = [];

    [JsonIgnore] public string HeadlineUrl => GetHeadlineUrl(BookTheme);

    /// <summary>
    /// Lowered independently of the device's language: "Winter" gives headline_winter_en.png.
    /// </summary>
    public static string GetHeadlineUrl(string theme) => $"collection/headers/headline_{theme.ToLowerInvariant()}_en.png";

    public sealed class PricePoint
    {
        [JsonProperty("JokerAmount")] public int JokerPrice { get; set; }
        public int PackageAmount { get; set; }
        public int CardAmountTotal { get; set; }
        public int CardAmountPerPackage { get; set; }
        [JsonProperty("rarityCounts")] public Dictionary<int, int> RarityToCardAmount { get; set; } = [];
    }
}
