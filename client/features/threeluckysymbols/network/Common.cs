/*
 * Describes a card as the backend sends it: its state, its nine places, the order in which they
 * were uncovered and the bonus. The answers to get, reveal and collect carry it, and Feature, the
 * scene and its components read it. IsWhole has to hold before places are looked up through
 * Revealed, since it checks the indices and the contents behind them.
 */
using System.Runtime.Serialization;
using Newtonsoft.Json;

namespace Source.Features.ThreeLuckySymbols.Network.Response;

/// <summary>What the answers about cards have in common.</summary>
public static class Common
{
    /// <summary>
    /// The values run in the order of play, one step for each uncovered place; the third uncovering
    /// leads to Collectable.
    /// </summary>
    public enum State
    {
        [EnumMember(Value = "NEW")] New = 0,
        [EnumMember(Value = "REVEAL1")] Reveal1 = 1,
        [EnumMember(Value = "REVEAL2")] Reveal2 = 2,
        [EnumMember(Value = "COLLECTABLE")] Collectable = 3,
        [EnumMember(Value = "COLLECTED")] Collected = 4,
    }

    public enum SymbolType
    {
        /// <summary>
        /// Has no name on the wire; it stands for a place whose Item is empty.
        /// </summary>
        NotSet = 0,
        [EnumMember(Value = "symbol-horseshoe")] Horseshoe = 1,
        [EnumMember(Value = "symbol-cloverleaf")] Clover = 2,
        [EnumMember(Value = "symbol-tripple-seven")] Seven = 3,
    }

    /// <summary>A card.</summary>
    public sealed class Data
    {
        [JsonProperty("status")] public State State { get; set; }
        /// <summary>
        /// The position in this list is the number of the place, which Revealed holds and
        /// RevealRequest sends.
        /// </summary>
        [JsonProperty("fields")] public List<Tile> Tiles { get; set; } = [];

        /// <summary>The places in the order in which the player uncovered them.</summary>
        public List<int> Revealed { get; set; } = [];

        /// <summary>Won by three alike; 0 without them.</summary>
        [JsonProperty("firstPriceChips")] public long TripleBonus { get; set; }
        public string? Type { get; set; }

        /// <summary>What three alike would pay.</summary>
        [JsonProperty("key")] public TripleSymbolBonusInfo? TripleSymbolBonusInfo { get; set; }

        /// <summary>Whether it can be shown and played.</summary>
        public bool IsWhole => Tiles.Count == 9 && Revealed.TrueForAll(place => place is >= 0 and < 9 && Tiles[place].IsKnown)
            && (State != State.Collectable || Tiles.TrueForAll(tile => tile.IsKnown));

        /// <summary>
        /// Adds up only what the player uncovered: 100, 200 and 300 without a bonus make 600,
        /// whatever the other six places hold.
        /// </summary>
        public long Total => Revealed.Sum(place => Tiles[place].Chips) + TripleBonus;
    }

    public sealed class Tile
    {
        /// <summary>Empty while the place is secret.</summary>
        public string Item { get; set; } = "";
        [SuppressErrorLogging] public long Chips { get; set; }

        public SymbolType SymbolType => Item == "" ? SymbolType.NotSet : TavoUtils.GetValueFromEnumMember<SymbolType>(Item);
        /// <summary>
        /// Needs both a symbol and chips, so a place with a symbol but 0 chips counts as unknown
        /// and keeps the card from being whole.
        /// </summary>
        public bool IsKnown => Chips != 0 && SymbolType != SymbolType.NotSet;
    }

    public sealed class TripleSymbolBonusInfo
    {
        [JsonProperty("symbol-horseshoe")] public long Horseshoe { get; set; }
        [JsonProperty("symbol-cloverleaf")] public long Clover { get; set; }
        [JsonProperty("symbol-tripple-seven")] public long Seven { get; set; }
    }
}
