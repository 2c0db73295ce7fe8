using Newtonsoft.Json;

namespace Source.Features.Clubs;

/// <summary>A player as his club sees him; also what the player himself is to the clubs.</summary>
[JsonObject(ItemNullValueHandling = NullValueHandling.Ignore)]
public sealed class Member
{
    public enum UserStatus
    {
        Confirmed = 0,

        /// <summary>Has asked to join and waits.</summary>
        Requested = 1,

        /// <summary>In no club, and waits for none.</summary>
        Pending = 2,
        Refused = 3,

        /// <summary>Was removed from his club.</summary>
        Dismissed = 4,

        /// <summary>Kept away from all clubs for a while.</summary>
        Banned = 5,
    }

    public enum UserRole { Leader, Member }
    public enum OnlineStatus { Online, Offline, Away }

    public string userId = "";
    public UserStatus status = UserStatus.Pending;
    public UserRole role = UserRole.Member;

    [JsonProperty("lastActive")] private int _lastActive = 0;
    [JsonProperty("joined")] private int? _joined = null;
    [JsonProperty("bannedUntil")] private int? _bannedUntil = null;
    [JsonProperty("lastGame")] private string? _lastGame = null;

    /// <summary>His last highest bet.</summary>
    public long? LastMaxBet { get; set; }

    [JsonIgnore]
    public OnlineStatus OnlineState => (App.Instance.Data.ServerTime - LastActive).TotalSeconds < Feature.Instance.Config.userActiveOffset
        ? OnlineStatus.Online : OnlineStatus.Offline;

    [JsonIgnore] public DateTime LastActive => UnixTime.ToDateTime(_lastActive);
    [JsonIgnore] public bool LastActiveSet => _lastActive != 0;
    [JsonIgnore] public DateTime? Joined => ToDate(_joined);
    [JsonIgnore] public DateTime? BannedUntil => ToDate(_bannedUntil);
    [JsonIgnore] public Game? LastGame => App.Instance.Data.Games.GetGame(_lastGame);

    /// <summary>None while it is not known.</summary>
    [JsonIgnore] public Avatar.AvatarData? AvatarData => AvatarDataCache.TryGet(userId, out var data) ? data : null;
    [JsonIgnore] public bool IsBestContributor => Feature.Instance.Challenge?.bestContributors.Contains(userId) == true;

    internal static DateTime? ToDate(int? time) => time is { } seconds ? UnixTime.ToDateTime(seconds) : null;
}
