/*
 * Describes a jackpot as plain data filled by the serializer, shared by GameListGame and
 * PlaySessionData, so a change of a field affects both answers. The joker and jumbo parts share
 * their spin counters through JackpotExtraData and differ only in the type of their Config.
 */
using Newtonsoft.Json;

namespace Source.Network.Endpoints.Games;

/// <summary>A jackpot of a game, as the game list and the play answer send it.</summary>
public sealed class JackpotConfig
{
    public bool Active { get; set; }
    public string? Currency { get; set; }
    public string? Style { get; set; }
    public string? Slug { get; set; }
    /// <summary>
    /// PlaySessionData.HasJokerJackpot compares this with "joker", in lower case, and looks only at
    /// the first jackpot of the session.
    /// </summary>
    public string? Type { get; set; }
    public long Amount { get; set; }
    public int MinBetAmount { get; set; }
    public int MinUserLevel { get; set; }
    public int LobbyIncrement { get; set; }
    public string? Game { get; set; }
    public float Progress { get; set; }
    public JokerData? Joker { get; set; }
    public JumboData? Jumbo { get; set; }
    /// <summary>
    /// Carries an amount of its own beside the Amount above; nothing here keeps the two in step.
    /// </summary>
    public AmountDataConfig? AmountData { get; set; }

    /// <summary>Spins that play for the jackpot.</summary>
    public abstract class JackpotExtraData
    {
        /// <summary>
        /// The underscore in the JSON key keeps it from matching the property name, so the
        /// attribute is needed to fill this; the same holds for the remaining spins.
        /// </summary>
        [JsonProperty("total_spins")] public int TotalSpins { get; set; }
        [JsonProperty("remaining_spins")] public int RemainingSpins { get; set; }
        public bool Activated { get; set; }
        public bool Expired { get; set; }
        /// <summary>
        /// Read from the key "game" inside the joker or jumbo object, apart from the Game of the
        /// jackpot itself.
        /// </summary>
        [JsonProperty("game")] public string? GameSlug { get; set; }
    }

    public sealed class JokerData : JackpotExtraData
    {
        public JokerDataConfig? Config { get; set; }
    }

    public sealed class JokerDataConfig
    {
        public int Spins { get; set; }
        public int Cost { get; set; }
    }

    public sealed class JumboData : JackpotExtraData
    {
        public JumboConfig? Config { get; set; }
    }

    public sealed class JumboConfig
    {
        public int Spins { get; set; }
        public ShopItem? ShopItem { get; set; }
    }

    /// <summary>What the player buys to get jumbo spins.</summary>
    public sealed class ShopItem
    {
        public string? Slug { get; set; }
        public double Price { get; set; }
        public string? PriceFormat { get; set; }
        public string? Currency { get; set; }
        public string? CurrencyIso { get; set; }
        public int MobileUsdPrice { get; set; }
    }

    public sealed class AmountDataConfig
    {
        public string? Type { get; set; }
        public string? Unit { get; set; }
        public long Amount { get; set; }
    }
}
