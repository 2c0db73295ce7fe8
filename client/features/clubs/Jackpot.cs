using Newtonsoft.Json;

namespace Source.Features.Clubs;

/// <summary>The club's own jackpot: when it falls every member who played for it gets his share.</summary>
public sealed class Jackpot
{
    public long amount;

    /// <summary>The lowest bet that takes part.</summary>
    public long minBetAmount;
    public Payout? payout;

    /// <summary>None unless a share waits for the player.</summary>
    public OpenWin? openWin;

    /// <summary>How many have fallen already.</summary>
    public int historyLength;
    public bool active;
    public int minUserLevel, lobbyIncrement;

    [JsonProperty("game")] private string? _game = null;
    [JsonProperty("blockedUntil")] private int? _blockedUntil = null;

    [JsonIgnore] public Game? Game => App.Instance.Data.Games.GetGame(_game);

    /// <summary>After it has fallen it rests for a while.</summary>
    [JsonIgnore] public DateTime? BlockedUntil => Member.ToDate(_blockedUntil);
    [JsonIgnore] public long MyShare => payout?.UserShares.Find(share => share.userId == App.Instance.Data.User.Id)?.chipAmount ?? 0;

    [JsonObject(ItemNullValueHandling = NullValueHandling.Ignore)]
    public sealed class Payout
    {
        public long winnerBonus;

        [JsonProperty("userShares")] private List<UserShare> _userShares = [];

        /// <summary>Who hit it comes first, then the largest shares.</summary>
        [JsonIgnore]
        public List<UserShare> UserShares =>
            [.. _userShares.OrderByDescending(share => share.Winner switch { true => 2, false => 1, null => 0 }).ThenByDescending(share => share.chipAmount)];
    }

    [JsonObject(ItemNullValueHandling = NullValueHandling.Ignore)]
    public sealed class UserShare
    {
        public string userId = "";
        public long chipAmount;
        public bool? Winner { get; set; }
    }

    [JsonObject(ItemNullValueHandling = NullValueHandling.Ignore)]
    public sealed class OpenWin
    {
        /// <summary>His id.</summary>
        public string winner = "";
        public SerializedReward[] rewards = [];
    }
}
