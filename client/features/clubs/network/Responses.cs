/*
 * Gives the shapes into which Json.NET reads the backend's answers about clubs. Each response
 * class holds its content under the JSON key "data", either directly or in a nested Root where the
 * content has named parts. A nullable property may be null and must be checked before use. The
 * arrays that start as [] keep that value when the backend sends null, because their class ignores
 * null values.
 */
using Newtonsoft.Json;

namespace Source.Features.Clubs.Network.Response;

/// <summary>Everything about the player and his club.</summary>
public sealed class ClubGetResponse : BaseResponse
{
    public Root? Data { get; set; }

    public sealed class Root
    {
        public ClubsConfig? Config { get; set; }

        /// <summary>The player himself.</summary>
        public Member? User { get; set; }
        public Club? Club { get; set; }
        /// <summary>
        /// This Root has no null handling of its own, so an explicit null, like a missing key,
        /// leaves the array null and not empty.
        /// </summary>
        public Member[]? Users { get; set; }
        public Message[]? Messages { get; set; }
        public ClubChallenge? Challenge { get; set; }
        public ClubRank[]? RankPath { get; set; }
        public Jackpot? Jackpot { get; set; }
    }
}

public sealed class GetClubInfoResponse : BaseResponse
{
    public Club? Data { get; set; }
}

public sealed class GetClubOptionsResponse : BaseResponse
{
    public Root? Data { get; set; }

    /// <summary>
    /// This covers Root alone: "logos": null leaves an empty array, but "data": null still means
    /// that there is no Root.
    /// </summary>
    [JsonObject(ItemNullValueHandling = NullValueHandling.Ignore)]
    public sealed class Root
    {
        public string[] Logos { get; set; } = [];
        public string[] Locales { get; set; } = [];
    }
}

[JsonObject(ItemNullValueHandling = NullValueHandling.Ignore)]
public sealed class SearchClubResponse : BaseResponse
{
    /// <summary>
    /// The property is not named after its key, so the key must be given; otherwise the clubs found
    /// would not be read.
    /// </summary>
    [JsonProperty("data")] public Club[] Clubs { get; set; } = [];
}

public sealed class MemberResponse : BaseResponse
{
    public Member? Data { get; set; }
}

[JsonObject(ItemNullValueHandling = NullValueHandling.Ignore)]
public sealed class MessagesResponse : BaseResponse
{
    public Message[] Data { get; set; } = [];
}

public sealed class NestedMessagesResponse : BaseResponse
{
    public Root? Data { get; set; }

    [JsonObject(ItemNullValueHandling = NullValueHandling.Ignore)]
    public sealed class Root
    {
        public Message[] Messages { get; set; } = [];
    }
}

public sealed class MessageResponse : BaseResponse
{
    public Message? Data { get; set; }
}

public sealed class CollectTaskRewardResponse : BaseResponse
{
    public Task? Data { get; set; }
}

public sealed class VaultResponse : BaseResponse
{
    public Vault? Data { get; set; }
}

public sealed class CollectJackpotResponse : BaseResponse
{
    /// <summary>
    /// The jackpot lies at data.jackpot here, while in JackpotHistoryResponse it is data itself.
    /// </summary>
    public Root? Data { get; set; }

    public sealed class Root
    {
        public Jackpot? Jackpot { get; set; }
    }
}

public sealed class JackpotHistoryResponse : BaseResponse
{
    public Jackpot? Data { get; set; }
}
