/*
 * Holds the shapes into which the server's loyalty JSON is read: the details of all levels, the
 * player's own standing, the monthly offer, and the layers for offers and gifts. JsonProperty
 * gives the key wherever it differs from the property's name by more than case. The classes carry
 * data and check nothing, so whoever reads them has to allow for absent values. The one
 * calculation is OrvantaBenefit, which AllDetailsRequest uses to complete the level details.
 */
using Newtonsoft.Json;

namespace Source.Features.Loyalty.Network.Response;

/// <summary>All levels, the lowest first.</summary>
public sealed class AllDetailsResponse : BaseResponse
{
    /// <summary>
    /// The order matters, because AllDetailsRequest takes an entry's position, counted from 0, as
    /// its level. Null if the answer has no such list.
    /// </summary>
    public List<LoyaltyLevelDetails>? LoyaltyData { get; set; }

    public sealed class LoyaltyLevelDetails
    {
        public string? Name { get; set; }

        /// <summary>From so many on a player has this level.</summary>
        public int Points { get; set; }

        // Parts of one: 0.15 for 15 %.
        [JsonProperty("bonus_level_hourly_dlb")] public float BonusLevelHourly { get; set; }
        [JsonProperty("bonus_purchase")] public float BonusPurchase { get; set; }
        [JsonProperty("bonus_loyalty_points")] public float BonusLoyaltyPoints { get; set; }
        /// <summary>
        /// Whatever the server sends here is replaced by AllDetailsRequest with
        /// LoyaltyResponseData.OrvantaBenefit. Entry 8 gets 1, which is 100 %, and so does any
        /// entry after it.
        /// </summary>
        [JsonProperty("bonus_personal_jackpot")] public float BonusPersonalJackpot { get; set; }
        /// <summary>
        /// A flag that is absent from the JSON stays false and so looks like a benefit that the
        /// level doesn't bring.
        /// </summary>
        [JsonProperty("special_slots")] public bool SpecialSlots { get; set; }
        [JsonProperty("special_jackpots")] public bool SpecialJackpots { get; set; }
        [JsonProperty("phone_service")] public bool PhoneService { get; set; }
        [JsonProperty("monthly_surprise")] public bool MonthlySurprise { get; set; }
        [JsonProperty("status_drop")] public bool StatusDrop { get; set; }
        [JsonProperty("status_drop_threshold")] public int StatusDropThreshold { get; set; }
    }
}

/// <summary>How the player stands.</summary>
public sealed class LoyaltyResponseData
{
    /// <summary>By how much the player's own jackpot grows faster, for each level.</summary>
    public static readonly float[] OrvantaBenefits = [0, 0.05f, 0.15f, 0.25f, 0.35f, 0.45f, 0.6f, 0.75f, 1];

    public string? Name { get; set; }
    public int Points { get; set; }
    [JsonProperty("bonus_level_hourly_dlb")] public float BonusLevelHourlyDlb { get; set; }
    [JsonProperty("bonus_purchase")] public float BonusPurchase { get; set; }
    /// <summary>
    /// There is no property for the personal jackpot here: that bonus comes from OrvantaBenefits,
    /// by level.
    /// </summary>
    [JsonProperty("bonus_loyalty_points")] public float BonusLoyaltyPoints { get; set; }
    [JsonProperty("special_slots")] public bool SpecialSlots { get; set; }
    [JsonProperty("special_jackpots")] public bool SpecialJackpots { get; set; }
    [JsonProperty("phone_service")] public bool PhoneService { get; set; }
    [JsonProperty("monthly_surprise")] public bool MonthlySurprise { get; set; }
    [JsonProperty("status_drop")] public bool StatusDrop { get; set; }
    [JsonProperty("status_drop_threshold")] public float StatusDropThreshold { get; set; }
    [JsonProperty("special_shop_item")] public string? SpecialShopItem { get; set; }
    public int CurrentPoints { get; set; }
    public int MonthlyPoints { get; set; }
    /// <summary>
    /// OrvantaBenefit accepts any number as a level: 12 is read as 8 and gives 1, and -3 is read as
    /// 0 and gives 0.
    /// </summary>
    public int Level { get; set; }
    public bool MonthlyGoalReached { get; set; }
    public int MonthlyGoalPoints { get; set; }
    public int MonthlyGoalPosition { get; set; }
    public bool MonthlyGoalShow { get; set; }

    /// <summary>A level that is new to this version has at least the last one's.</summary>
    public static float OrvantaBenefit(int level) => OrvantaBenefits[Math.Clamp(level, 0, OrvantaBenefits.Length - 1)];
}

/// <summary>What is offered this month.</summary>
public sealed class LoyaltyOfferResponseData
{
    /// <summary>Its digits are the price in cents.</summary>
    public string? Slug { get; set; }
    public float Price { get; set; }
    public string? Currency { get; set; }
    public string? PriceFormat { get; set; }
    /// <summary>
    /// Null when the answer has no goods, unlike the lists in the layer classes, which start out
    /// empty.
    /// </summary>
    public List<SerializedReward>? Goods { get; set; }
}

/// <summary>Something that the programme has to tell the player.</summary>
public class LoyaltyLayerResponseData
{
    /// <summary>
    /// Nothing in these classes ties a type to a subclass, so the code that reads the JSON has to
    /// choose the class that fits.
    /// </summary>
    public string? Type { get; set; }
}

/// <summary>An offer with what it has to do with the player's level.</summary>
public sealed class LoyaltyLayersOfferResponseData : LoyaltyLayerResponseData
{
    public DataClass? Data { get; set; }

    public sealed class DataClass
    {
        /// <summary>
        /// A public field, which Json.NET fills as it does a property. It stays an empty list if
        /// the key is absent.
        /// </summary>
        public List<SerializedReward> Goods = [];

        public string? Slug { get; set; }
        /// <summary>
        /// An absent number stays 0 and can't be told from a real 0.
        /// </summary>
        public int MissingPoints { get; set; }
        public int CollectedPoints { get; set; }
        public int CurrentLevel { get; set; }
        public int NewLevel { get; set; }
    }
}

/// <summary>The monthly gift.</summary>
public sealed class LoyaltyGiftResponseData : LoyaltyLayerResponseData
{
    /// <summary>
    /// Data and its Details can both be null, so check each on the way to Items.
    /// </summary>
    public DataClass? Data { get; set; }

    public sealed class DataClass
    {
        public int Level { get; set; }
        public string? Subtype { get; set; }
        public int CollectedPoints { get; set; }
        public int Countdown { get; set; }
        public DetailClass? Details { get; set; }
    }

    public sealed class DetailClass
    {
        /// <summary>
        /// Without a setter Json.NET adds to the list made here, so Items is never null, though it
        /// may be empty.
        /// </summary>
        public List<SerializedReward> Items { get; } = [];
    }
}
