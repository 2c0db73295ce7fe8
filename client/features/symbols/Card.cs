/*
 * Holds a card's settings as read from JSON and resolves its chapter, game and the player's copy
 * by slug at each reading, so no links need repair when the album is replaced.
 */
using System.Runtime.Serialization;
using Newtonsoft.Json;
using Newtonsoft.Json.Converters;

namespace Source.Features.Symbols;

/// <summary>A card that can be found; it stands for a game.</summary>
public sealed class Card
{
    [JsonConverter(typeof(StringEnumConverter))]
    public enum CardType
    {
        /// <summary>
        /// Read and written as "collection-card". Being the first value, it also applies when the
        /// JSON names no type.
        /// </summary>
        [EnumMember(Value = "collection-card")] CollectionCard,
        QuickWinCard,
    }

    public int orderBy;
    public string slug = "";
    public int rarity;
    public CardType type;
    public string gameSlug = "";
    [JsonProperty("assetSlug")] private string? OwnAsset { get; set; }
    [JsonProperty("chapter")] private string? ChapterSlug { get; set; }

    /// <summary>
    /// Slug "lion" without an asset of its own leads to collection/symbols/lion.png.
    /// </summary>
    [JsonIgnore] public string AssetSlug => string.IsNullOrEmpty(OwnAsset) ? slug : OwnAsset;
    [JsonIgnore] public string SymbolUrl => $"collection/symbols/{AssetSlug}.png";
    [JsonIgnore] public UserCard? UserCard => Feature.Instance.GetUserCard(slug);
    [JsonIgnore] public Chapter? Chapter => Feature.Instance.GetChapter(ChapterSlug);
    [JsonIgnore] public Game? Game => App.Instance.Data.Games.GetGame(gameSlug);
}
