/*
 * Models the answer of a heartbeat as separate blocks, so that one request can bring the player,
 * his wheels, multipliers and subscriptions up to date. Json.NET fills the properties by name, and
 * a block that the answer lacks stays null, so readers must check each one before use. IsValid
 * rests on the player block alone. Subscriptions and multipliers keep the raw expiry number and
 * work out dates from it on each read.
 */
using Newtonsoft.Json;
using Source.Network.Endpoints.Bonuses;
using Source.Network.Endpoints.CosmeticItems;
using Source.Network.Endpoints.Heartbeat.Response;
using Source.Network.Endpoints.Inventory;

namespace Source.Network.Endpoints.Heartbeat;

/// <summary>The answer of a heartbeat. The core applies the player's part; features read their own blocks.</summary>
public sealed class HeartbeatResponse : BaseResponse
{
    /// <summary>
    /// The serializer skips this list, so it starts empty and holds only what code adds to it;
    /// having no setter, it can be filled but not replaced.
    /// </summary>
    [JsonIgnore] public List<EventConfigResponseData> Events { get; } = [];
    public UserResponseData? User { get; set; }
    public AvatarCosmeticData[]? UserCosmetics { get; set; }
    public SocketConfigsResponseData? SocketConfigs { get; set; }
    [SuppressErrorLogging] public MagicWheelBonusResponseData? MagicWheelBonus { get; set; }
    public DailyShopBonusResponseData? DailyShopBonus { get; set; }
    public JackpotWheelResponseData? JackpotV2 { get; set; }
    /// <summary>
    /// Also skipped by the serializer, so it stays null until code assigns it, even when the JSON
    /// has a block of that name.
    /// </summary>
    [JsonIgnore] public InventoryResponseData? Inventory { get; set; }
    public EventPlusLayerData? EventPlusLayer { get; set; }
    public HighrollerStatus? Highroller { get; set; }
    public SignUpReminderStatusResponseData? SignUpReminder { get; set; }

    /// <summary>What earlier reminders have promised a guest on top of the usual chips.</summary>
    public int SignUpExtra { get; set; }
    public UpdateReminderStatus? Update { get; set; }
    public PremiumResponseData? PremiumData { get; set; }
    public Multiplier? PaymentMulti { get; set; }
    public Multiplier? JokerMulti { get; set; }
    public Multiplier? FreespinsMulti { get; set; }
    public MatchThreeResponseData? MatchThree { get; set; }
    public DblSubscription? Subscriptions { get; set; }

    /// <summary>From which levels features and events are open, by name.</summary>
    public Dictionary<string, UnlockConfig>? FeatureUnlockConfig { get; set; }
    public AdvertisementConfig? Advertisements { get; set; }

    /// <summary>
    /// A missing player block, a null id and an empty id all give false. True does not promise that
    /// any other block came along.
    /// </summary>
    public bool IsValid => !string.IsNullOrEmpty(User?.Id);

    public sealed class DblSubscription
    {
        /// <summary>
        /// The key starts with dlb although the class is named Dbl; it must follow the JSON's
        /// spelling, hyphen included, or the property stays null.
        /// </summary>
        [JsonProperty("dlb-chips")] public SubscriptionData? Chips { get; set; }
        [JsonProperty("dlb-joker")] public SubscriptionData? Jokers { get; set; }
    }

    public sealed class SubscriptionData
    {
        public string? Status { get; set; }
        public string? Type { get; set; }
        public string? Platform { get; set; }
        [JsonProperty("shop_item")] public string? ShopItem { get; set; }
        [JsonProperty("user_currency")] public string? UserCurrency { get; set; }
        [JsonProperty("user_price")] public string? UserPrice { get; set; }
        [JsonProperty("pay_interval")] public string? PayInterval { get; set; }
        /// <summary>
        /// Both booking times are 0 when the JSON lacks their keys, and the two date properties
        /// then convert that 0 instead of reporting a missing time.
        /// </summary>
        [JsonProperty("book_next")] public int NextBook { get; set; }
        [JsonProperty("book_expire")] public int ExpireBook { get; set; }
        [JsonProperty("booking_interval")] public string? BookingInterval { get; set; }
        public DateTime Created { get; set; }

        public DateTime NextBookDate => UnixTime.ToDateTime(NextBook);
        public DateTime ExpireBookDate => UnixTime.ToDateTime(ExpireBook);
    }

    /// <summary>A factor that holds for a while.</summary>
    public sealed class Multiplier
    {
        /// <summary>
        /// Json.NET passes over private fields unless they carry the attribute. Other classes see
        /// the expiry only through ExpireDate and Active.
        /// </summary>
        [JsonProperty("expire")] private int _expire = 0;

        public float Value { get; set; }
        public bool HasChipsBoosterActive { get; set; }

        [JsonIgnore] public DateTime ExpireDate => UnixTime.ToDateTime(_expire);
        /// <summary>
        /// Needs both a factor above 1 and an expiry still ahead, compared anew on each read, so it
        /// can turn false without a new heartbeat. With Value 2 and _expire 1000 it is true at 999
        /// and false at 1000. A Value of 1 changes nothing and never counts, nor does an unsent
        /// one, which is 0.
        /// </summary>
        public bool Active => Value > 1 && _expire > UnixTime.CurrentTime;
    }

    /// <summary>A feature works from <see cref="UnlockLevel"/> on and counts as unlocked from <see cref="FlagLevel"/> on.</summary>
    public sealed class UnlockConfig
    {
        public int UnlockLevel { get; set; }
        public int FlagLevel { get; set; }
    }

    /// <summary>Asks the event of that type to offer its pass by itself, once.</summary>
    public sealed class EventPlusLayerData
    {
        public bool ShowOnStart { get; set; }
        public string? EventType { get; set; }
    }

    /// <summary>
    /// Percentage is taken from the answer and not worked out from Points and RequiredPoints, so
    /// nothing here makes the three agree, and a RequiredPoints of 0 divides nothing.
    /// </summary>
    public sealed class HighrollerStatus
    {
        public bool Active { get; set; }

        /// <summary>In unix seconds.</summary>
        public int? Until { get; set; }
        public int Points { get; set; }
        public int RequiredPoints { get; set; }

        /// <summary>Of the way there.</summary>
        public int Percentage { get; set; }
        public bool CanSeeLayer { get; set; }
        public bool ShowInLobby { get; set; }
        public bool ShowWelcome { get; set; }
    }

    /// <summary>The newest version ("1_2_3"), whether the player must take it, and what he gets for it.</summary>
    public sealed class UpdateReminderStatus
    {
        public string? CurrentVersion { get; set; }
        public bool Force { get; set; }
        public VersionUpgradeStatus? VersionUpgrade { get; set; }
    }

    public sealed class VersionUpgradeStatus
    {
        public UpgradeReward? Reward { get; set; }
        public bool Upgraded { get; set; }
    }

    public sealed class UpgradeReward
    {
        public int Chips { get; set; }
    }

    public sealed class AdvertisementConfig
    {
        public bool Interstitials { get; set; }
        public bool MagicWheelRefreshReduce { get; set; }
    }
}

public sealed class JackpotWheelResponseData : BaseResponse
{
    /// <summary>Tells two wheels for the same game apart.</summary>
    public string? Id { get; set; }
    public string? Type { get; set; }
    public string? JackpotSlug { get; set; }
    public string? Currency { get; set; }
    public string? JackpotStatus { get; set; }
    public long Amount { get; set; }
    public long[]? WheelValues { get; set; }
    public string? RewardType { get; set; }
    public long JackpotAmount { get; set; }
    public long BetAmount { get; set; }
    public string? GameSlug { get; set; }

    /// <summary>All that are collected with this one, itself among them.</summary>
    public string[]? Wheels { get; set; }

    /// <summary>What the others have won.</summary>
    public long OthersAmount { get; set; }

    /// <summary>
    /// The match is exact and case-sensitive: "NEW" counts, while "new", null and any other status
    /// do not.
    /// </summary>
    public bool IsCollectAble => JackpotStatus is "COLLECTABLE" or "NEW";
}

public sealed class MagicWheelBonusResponseData
{
    public DetailData? Detail { get; set; }
    public int Amount { get; set; }
    public int NextBook { get; set; }
    public int LastEarned { get; set; }
    public int WinnerField { get; set; }

    /// <summary>Filled by the wheel itself.</summary>
    [JsonIgnore] public int[] AllFields { get; set; } = new int[20];

    public sealed class DetailData
    {
        /// <summary>
        /// These keys are spelled out because Json.NET's default matching ignores case but not
        /// underscores or a prefix.
        /// </summary>
        [JsonProperty("bonusMagicwheel_amount_premium")] public int AmountPremium { get; set; }
        [JsonProperty("bonusMagicwheel_amount_premium_bonus")] public float AmountPremiumBonus { get; set; }
        [JsonProperty("bonusMagicwheel_amount_loyalty")] public float AmountLoyalty { get; set; }
        [JsonProperty("bonusMagicwheel_amount")] public float Amount { get; set; }
    }
}

public sealed class MatchThreeResponseData
{
    /// <summary>
    /// Starts as true, so only an explicit false turns it off; Active works the other way round and
    /// is false unless sent.
    /// </summary>
    public bool Inventory { get; set; } = true;
    public bool Active { get; set; }
}

public sealed class PremiumResponseData
{
    public string? Status { get; set; }
    [JsonProperty("book_next")] public int BookNextTime { get; set; }
    public string? Platform { get; set; }
}

/// <summary>Chips that the player gets for registering.</summary>
public sealed class SignUpReminderStatusResponseData
{
    public int Chips { get; set; }
}
