using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Source.Features.Clubs;

/// <summary>Something that a member said or the club has to tell. Who changes one puts the copy back.</summary>
public record struct Message()
{
    public enum MessageType { User, System }

    public enum MessageRewardStatus
    {
        Collectable,
        Collected,
        Expired,

        /// <summary>For a while.</summary>
        Blocked,
        Unauthorized,
    }

    public int messageId = 0;

    /// <summary>None for what the club itself tells, and for who wants no name there.</summary>
    public string? userId = null;
    public MessageType type = MessageType.User;
    public string? text = null;
    public bool pinned = false, isNew = false;

    [JsonProperty("slug")] private string? _slug = null;
    [JsonProperty("rewards")] private SerializedReward[]? _rewards = null;
    [JsonProperty("created")] private int _created = 0;
    [JsonProperty("rewardExpired")] private int? _rewardExpired = null;
    [JsonProperty("rewardBlocked")] private int? _rewardBlocked = null;

    /// <summary>Values for the text of what the club tells.</summary>
    public JObject? ReplaceData { get; set; } = null;
    public MessageRewardStatus? RewardStatus { get; set; } = null;

    [JsonIgnore] public readonly string? Slug => _slug?.Replace('-', '_');
    [JsonIgnore] public readonly List<RewardHelper.Reward> Rewards => [.. _rewards?.Select(reward => reward.ToReward()) ?? []];
    [JsonIgnore] public readonly DateTime Created => UnixTime.ToDateTime(_created);
    [JsonIgnore] public readonly DateTime? RewardExpired => Member.ToDate(_rewardExpired);
    [JsonIgnore] public readonly DateTime? RewardBlocked => Member.ToDate(_rewardBlocked);
}
