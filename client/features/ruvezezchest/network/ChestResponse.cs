/*
 * Gives the JSON of the backend its shape, for the answers to requests as well as for the payload
 * of socket messages. Each sender fills only some branches, so the objects, lists and texts are
 * nullable and readers must check them. Numbers and flags that are left out keep their defaults, 0
 * and false.
 */
using Newtonsoft.Json;

namespace Source.Features.RuvezezsChest.Network.Response;

/// <summary>What all requests of the chest are answered with, each with its part of it.</summary>
public sealed class ChestResponse : BaseResponse
{
    public TreasureHuntData? TreasureHunt { get; set; }
    /// <summary>
    /// Filled when the chest turns red and in socket messages; the other answers carry their user
    /// inside TreasureHunt.
    /// </summary>
    public UserObj? User { get; set; }

    public sealed class TreasureHuntData
    {
        public UserObj? User { get; set; }
        public ChestSequence? ChestSequence { get; set; }
        public JokerPrices? JokerPrices { get; set; }
        /// <summary>
        /// Read after a claim, when it holds what the player has won.
        /// </summary>
        public SerializedReward[]? Rewards { get; set; }
        public UpgradeData? RealMoneyUpgrade { get; set; }
    }

    public sealed class UserObj
    {
        public Chest? Chest { get; set; }
    }

    public sealed class Chest
    {
        public int Id { get; set; }

        /// <summary>Per cent.</summary>
        public float Progress { get; set; }
        public int State { get; set; }

        /// <summary>Its skin: 0 normal, 1 red, 2 gold.</summary>
        public int IsUpgraded { get; set; }
        public int LockedUntil { get; set; }
        public int CanChangeTaskAfter { get; set; }
        /// <summary>
        /// Null when the answer names no tasks, which is not the same as an empty list.
        /// </summary>
        public List<Task>? Tasks { get; set; }
    }

    public sealed class Task
    {
        public int Id { get; set; }
        public string? Type { get; set; }

        /// <summary>Per cent.</summary>
        public float Progress { get; set; }

        /// <summary>0 while it runs.</summary>
        public int State { get; set; }
        public bool IsGoldenSlotUsable { get; set; }
        public Options? Options { get; set; }
    }

    public sealed class Options
    {
        public long Amount { get; set; }
        public bool SingleWin { get; set; }
        public string? GameSlug { get; set; }
        /// <summary>
        /// The attribute ties the property to the key minBet, whatever naming the serializer uses
        /// elsewhere.
        /// </summary>
        [JsonProperty("minBet")] public int MinBet { get; set; }

        /// <summary>Of a special win.</summary>
        public string? Type { get; set; }
        public string? SymbolName { get; set; }
    }

    public sealed class ChestSequence
    {
        public bool Finished { get; set; }
        public int Step { get; set; }
    }

    public sealed class JokerPrices
    {
        public int TaskReroll { get; set; }
        public int ChestClaim { get; set; }
    }

    public sealed class UpgradeData
    {
        /// <summary>
        /// Decides about the golden offer: it is hidden when this is null.
        /// </summary>
        public UpgradePrice? Price { get; set; }
        public string? ShopItem { get; set; }
    }

    public sealed class UpgradePrice
    {
        public double Price { get; set; }
        public string? CurrencySymbol { get; set; }
        public string? Currency { get; set; }
        public string? PriceFormat { get; set; }
        /// <summary>
        /// Nullable, so that a missing earlier price can be told from one of 0.
        /// </summary>
        public double? WasPrice { get; set; }
        /// <summary>
        /// The whole number that the buy button is given, together with ShopItem.
        /// </summary>
        public int PriceCents { get; set; }
    }
}
