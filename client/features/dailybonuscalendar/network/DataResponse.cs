/*
 * Holds the calendar's state as read from the backend's JSON, with a few values worked out from it
 * at each read. InitDataRequest parses an answer into DataResponse, refuses it if the inner Data
 * is missing, and fills the talent levels by hand. CalendarActionRequest then passes that Data to
 * Event, from which the scenes and the workshop view read it. BuyTalentUpgradeResponse is the
 * exception: it brings a single talent, which is worked into the data already held.
 */
using Newtonsoft.Json;

namespace Source.Events.DailyBonusCalendar.Network;

/// <summary>The whole calendar, as every call that changes something brings it back.</summary>
public sealed class DataResponse : BaseResponse
{
    /// <summary>
    /// InitDataRequest.FinalizeResponse returns null when this or its Data is missing; the
    /// null-forgiving reads in CalendarActionRequest.HandleResponse rest on that check.
    /// </summary>
    [JsonProperty("daily-bonus-calendar")] public DailyBonusCalendarData? DailyBonusCalendar { get; set; }

    public sealed class DailyBonusCalendarData
    {
        public Data? Data { get; set; }
    }

    /// <summary>What the backend leaves out, or sends as nothing, is simply not there.</summary>
    [JsonObject(ItemNullValueHandling = NullValueHandling.Ignore)]
    public sealed class Data
    {
        /// <summary>What the workshop makes.</summary>
        public Secondary Secondary { get; set; } = new();

        /// <summary>By the names of the draws, as are the winners.</summary>
        [JsonProperty("raffleConfig")] public Dictionary<string, RaffleConfig> RaffleConfigs { get; set; } = [];
        /// <summary>
        /// An empty table arrives as a JSON list, which can't be read into a dictionary.
        /// InitDataRequest.PreParseRawJson therefore turns it into an empty object in the raw text
        /// before parsing.
        /// </summary>
        public Dictionary<string, List<Winner>> Winners { get; set; } = [];

        /// <summary>The player's own tickets.</summary>
        public List<RaffleTicket> Raffles { get; set; } = [];

        /// <summary>What doors, tickets and talents cost.</summary>
        public Collectables Collectables { get; set; } = new();
        public Calendar Calendar { get; set; } = new();
        public List<JokerExchangeConfig> JokerExchange { get; set; } = [];
        public List<Booster> Boosters { get; set; } = [];
        public List<Broadcast> Broadcasts { get; set; } = [];
        public Plus Plus { get; set; } = new();
        public Talents Talents { get; set; } = new();
    }

    /// <summary>
    /// The attribute covers the members of this class alone, so each class that wants it repeats
    /// it. Here a null sent for Rewards leaves the empty list in place, and Find can run without a
    /// null check.
    /// </summary>
    [JsonObject(ItemNullValueHandling = NullValueHandling.Ignore)]
    public sealed class Calendar
    {
        /// <summary>
        /// Unix time, and also the mark by which one calendar is told from the next: BuyDayScene
        /// closes when it changes, and CollectSecondariesRequest takes a larger value for a new
        /// calendar.
        /// </summary>
        public int End { get; set; }
        public List<DayConfig> Rewards { get; set; } = [];
        /// <summary>
        /// The anchor for GetCalendarDayDate, which adds the difference in days to the server's
        /// time: with current day 5, day 8 lies three days ahead and day 3 two days back, at the
        /// same time of day as now.
        /// </summary>
        public int CurrentDay { get; set; }

        [JsonIgnore] public DateTime EndDateTime => UnixTime.ToDateTime(End);
        /// <summary>
        /// If no entry has the current day's number, the comparison is null with true, which is
        /// false: a missing day counts as not collected.
        /// </summary>
        [JsonIgnore] public bool IsCurrentDayCollected => Rewards.Find(day => day.Day == CurrentDay)?.Bought == true;

        /// <summary>When the door of a day opens.</summary>
        public DateTime GetCalendarDayDate(int day) => App.Instance.Data.ServerTime.AddDays(day - CurrentDay);
    }

    /// <summary>One day, that is one door.</summary>
    [JsonObject(ItemNullValueHandling = NullValueHandling.Ignore)]
    public sealed class DayConfig
    {
        public enum RewardState { Open, Purchased, Locked }

        /// <summary>Its time has come.</summary>
        public bool Active { get; set; }
        public bool Bought { get; set; }
        public SerializedReward? Reward { get; set; }
        /// <summary>
        /// A null from the backend leaves this default, whose Active is false, so PlusRewardStatus
        /// then reads Locked.
        /// </summary>
        public PlusReward PlusReward { get; set; } = new();
        public int Day { get; set; }
        public bool Milestone { get; set; }
        public int MilestoneMultiplier { get; set; }

        /// <summary>Its price.</summary>
        public int Prize { get; set; }

        /// <summary>
        /// Bought is asked first, so a bought door is Purchased even when Active is false.
        /// </summary>
        [JsonIgnore] public RewardState Status => Bought ? RewardState.Purchased : Active ? RewardState.Open : RewardState.Locked;

        /// <summary>
        /// Here Active is asked first, the other way round from Status: a pass reward that is not
        /// active is Locked even when Bought is true.
        /// </summary>
        [JsonIgnore]
        public RewardState PlusRewardStatus => !PlusReward.Active ? RewardState.Locked : PlusReward.Bought ? RewardState.Purchased : RewardState.Open;

        /// <summary>
        /// The comparison is exact, capital letter included; a day without a reward gives false.
        /// </summary>
        [JsonIgnore] public bool IsTicketReward => Reward?.Type == "Raffle";
    }

    /// <summary>The second reward behind a door, for who has the pass.</summary>
    public sealed class PlusReward
    {
        public bool Active { get; set; }
        public bool Bought { get; set; }
        public PlusSerializedReward? Reward { get; set; }
        public string? Title { get; set; }
    }

    /// <summary>
    /// It can be turned into a reward itself, but when Rewards is filled, CollectPlusScene holds
    /// back those inner ones instead, and shows them unless the outer reward is a ticket.
    /// </summary>
    public sealed class PlusSerializedReward : SerializedReward
    {
        /// <summary>What was inside.</summary>
        public List<SerializedReward>? Rewards { get; set; }
    }

    /// <summary>The pass.</summary>
    [JsonObject(ItemNullValueHandling = NullValueHandling.Ignore)]
    public sealed class Plus
    {
        public bool Bought { get; set; }

        /// <summary>"first", "single" or "double".</summary>
        public string? BoughtVariant { get; set; }
        public List<ShopItem> ShopItems { get; set; } = [];
    }

    [JsonObject(ItemNullValueHandling = NullValueHandling.Ignore)]
    public sealed class ShopItem : PassOffer;

    public sealed class Collectables
    {
        /// <summary>
        /// The balance that BuyDayScene compares with a door's price. Calendar actions replace it
        /// with the whole answer, but BuyTalentUpgradeRequest subtracts the cost here itself, since
        /// its answer carries only the talent; for a price in jokers it subtracts 0.
        /// </summary>
        public int Amount { get; set; }

        /// <summary>How far the next one is, from 0 to 1.</summary>
        public float LevelProgress { get; set; }
    }

    /// <summary>Trophies gather by themselves; the client reckons how many there are by now.</summary>
    public sealed class Secondary
    {
        /// <summary>
        /// TalentsFactoryView divides by this to fill the storage, and takes 0 as an empty one to
        /// avoid the division. With 30 of 120 the part is 0.25, and of ten trophy objects the first
        /// three show, for 2.5 is rounded up.
        /// </summary>
        public int StorageMaxAmount { get; set; }
        public int StorageExpansionAmount { get; set; }
        public float AmountPerSecond { get; set; }
        public float AmountPerHour { get; set; }
        public int Amount { get; set; }
        public float Progress { get; set; }

        /// <summary>Since then they gather.</summary>
        public int CollectionBaseAt { get; set; }

        [JsonIgnore] public DateTime CollectionBaseAtDateTime => UnixTime.ToDateTime(CollectionBaseAt);
    }

    /// <summary>Jokers for the calendar's currency.</summary>
    public sealed class JokerExchangeConfig
    {
        public int Joker { get; set; }
        public int Amount { get; set; }
    }

    public sealed class Booster
    {
        public string? Name { get; set; }
        public int Jokers { get; set; }
        public int Spins { get; set; }
    }

    /// <summary>A draw of the raffle.</summary>
    [JsonObject(ItemNullValueHandling = NullValueHandling.Ignore)]
    public sealed class Broadcast
    {
        /// <summary>
        /// A draw counts as finished only with exactly this many symbols.
        /// </summary>
        private const int Symbols = 4;

        public string Slug { get; set; } = "";
        [JsonProperty("session_status")] public string? Status { get; set; }
        public int Start { get; set; }
        public int End { get; set; }
        [JsonProperty("stream_url")] public string? StreamURL { get; set; }
        public RaffleOutput? Output { get; set; }

        [JsonIgnore] public DateTime StartDateTime => UnixTime.ToDateTime(Start);

        /// <summary>
        /// Reads the first drawn string alone, one number for each character: "4071" gives 4, 0, 7,
        /// 1, and a character that is no digit becomes 0. A missing output, list or string gives an
        /// empty list. The list is built anew at each read, so keep it in a local when looping.
        /// </summary>
        [JsonIgnore]
        public List<int> Drawn => [.. (Output?.Drawn?.FirstOrDefault() ?? "").Select(symbol => char.IsAsciiDigit(symbol) ? symbol - '0' : 0)];

        /// <summary>
        /// "407" gives three numbers and is not drawn yet; five would not count either.
        /// </summary>
        [JsonIgnore] public bool IsDrawn => Drawn.Count == Symbols;
    }

    public sealed class RaffleOutput
    {
        public List<string?>? Drawn { get; set; }
    }

    [JsonObject(ItemNullValueHandling = NullValueHandling.Ignore)]
    public sealed class RaffleConfig
    {
        /// <summary>What a ticket costs.</summary>
        public int Prize { get; set; }
        public List<RaffleConfigPrize> Prizes { get; set; } = [];

        /// <summary>So many tickets a player may have for the draw; none if it doesn't matter.</summary>
        public int? MostTickets { get; set; }
    }

    public sealed class RaffleConfigPrize
    {
        public string? Slug { get; set; }
        public int Amount { get; set; }
        public long AltChips { get; set; }
        public string? Title { get; set; }
    }

    [JsonObject(ItemNullValueHandling = NullValueHandling.Ignore)]
    public sealed class RaffleTicket
    {
        public List<int> Config { get; set; } = [];
        public List<int> Matches { get; set; } = [];

        /// <summary>Chips that it has won.</summary>
        public long Prize { get; set; }
        [JsonProperty("broadcast")] public string? BroadcastSlug { get; set; }
    }

    public sealed class Winner
    {
        public Avatar.AvatarData? AvatarData { get; set; }
    }

    /// <summary>The upgrades of the workshop.</summary>
    [JsonObject(ItemNullValueHandling = NullValueHandling.Ignore)]
    public sealed class Talents
    {
        /// <summary>All levels of each talent, the first one first.</summary>
        [JsonIgnore] public Dictionary<string, List<TalentConfig>> Config { get; set; } = [];
        /// <summary>
        /// The JSON keys differ from the names here: the inner "talents" lands in Upgrades and
        /// "data" in CurrentLevels. Config is skipped by the parser and filled from "conf" in
        /// InitDataRequest.FinalizeResponse; if that fails, the error is logged, Config stays empty
        /// and the rest of the answer is still used.
        /// </summary>
        [JsonProperty("talents")] public TalentsUpgrade Upgrades { get; set; } = new();
        [JsonProperty("data")] public TalentsUpgradeLevels CurrentLevels { get; set; } = new();
    }

    [JsonObject(ItemNullValueHandling = NullValueHandling.Ignore)]
    public sealed class TalentsUpgrade
    {
        public Dictionary<string, Talent> Production { get; set; } = [];
        public Dictionary<string, Talent> Storage { get; set; } = [];
        public Dictionary<string, Talent> Collection { get; set; } = [];
    }

    public sealed class TalentsUpgradeLevels
    {
        public UpgradeLevel? StorageExpansion { get; set; }
        public UpgradeLevel? ProductionExpansion { get; set; }
        public UpgradeLevel? CollectionExpansion { get; set; }
    }

    public sealed class UpgradeLevel
    {
        public int Current { get; set; }
        public int Max { get; set; }
    }

    /// <summary>
    /// Left open because Talent adds the player's level to it. The plain form is what
    /// FinalizeResponse makes of each level under "conf", with the serializer settings of that
    /// request's path.
    /// </summary>
    [JsonObject(ItemNullValueHandling = NullValueHandling.Ignore)]
    public class TalentConfig
    {
        public RequirementConfig Requirement { get; set; } = new();
        public Effect Effect { get; set; } = new();
        public Price Price { get; set; } = new();
    }

    /// <summary>How far the player has learned it, with what the next level costs and brings.</summary>
    public sealed class Talent : TalentConfig
    {
        public int CurrentLevel { get; set; }
        public int MaxLevel { get; set; }
    }

    public sealed class RequirementConfig
    {
        [SuppressErrorLogging] public int Days { get; set; }
        [SuppressErrorLogging, JsonProperty("talent")] public string? TalentType { get; set; }
        [JsonProperty("plus-member")] public bool PlusMember { get; set; }
        [JsonProperty("gold-member")] public bool GoldMember { get; set; }
    }

    public sealed class Effect
    {
        /// <summary>
        /// Typed as object so that a string, a number or a table is read without a conversion
        /// error.
        /// </summary>
        public object? Type { get; set; }
        [SuppressErrorLogging] public int Amount { get; set; }
        [SuppressErrorLogging] public float Multiplier { get; set; }
        public object? Requirement { get; set; }
    }

    public sealed class Price
    {
        /// <summary>
        /// Decides how a talent is paid. "joker" makes BuyTalentUpgradeRequest send the wallet and
        /// the cost; otherwise the cost comes off Collectables.Amount after success. It also ends
        /// the request's path, where "dbccurrency" is written "dbc-currency".
        /// </summary>
        public string? Type { get; set; }
        public int Amount { get; set; }
    }
}

/// <summary>
/// Without the inner Data, BuyTalentUpgradeRequest.HandleResponse leaves the held calendar as it
/// was and takes no cost off.
/// </summary>
public sealed class BuyTalentUpgradeResponse : BaseResponse
{
    [JsonProperty("daily-bonus-calendar")] public Root? DailyBonusCalendar { get; set; }

    public sealed class Root
    {
        public DataResponse.Talent? Data { get; set; }
    }
}
