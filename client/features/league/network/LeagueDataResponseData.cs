/*
 * Turns the league part of a heartbeat into typed data. Read is the way in: it checks the
 * essential fields first and builds the object only when they are all there, so a caller gets
 * either a usable result or null. ReadInfo serves both the current and the previous season's
 * standing.
 */
using Newtonsoft.Json.Linq;
using Source.Core.Network.Socket;

namespace Source.Features.League.Network;

/// <summary>What a heartbeat says about the player's place in the league.</summary>
public sealed class LeagueDataResponseData
{
    /// <summary>
    /// The private init leaves Read as the place where these are set; the nested objects themselves
    /// stay changeable.
    /// </summary>
    public LeagueInfo User { get; private init; } = new();
    public Season SeasonCurrent { get; private init; } = new();

    /// <summary>Only after the player's first season.</summary>
    public LeagueInfo? SeasonPrevious { get; private init; }

    public sealed class LeagueInfo
    {
        public int Division { get; set; }
        public int Rank { get; set; }
        public int Score { get; set; }
        public string? Status { get; set; }
        public long Reward { get; set; }
        public bool Collected { get; set; }
    }

    public sealed class Season
    {
        public string? Slug { get; set; }

        /// <summary>Unix seconds, as the end.</summary>
        public long Started { get; set; }
        public long Ended { get; set; }
    }

    /// <summary>None when the essential is missing: then all stays as it was.</summary>
    internal static LeagueDataResponseData? Read(JObject? league)
    {
        // A user without a division makes the whole result null, whereas a previous season without
        // one only leaves SeasonPrevious null.
        if (league?["user"] is not JObject user || ReadInfo(user) is not { } info) return null;
        if (league["seasonCurrent"] is not JObject season || season.Read<long>("started") is not { } started || season.Read<long>("ended") is not { } ended) return null;
        return new LeagueDataResponseData
        {
            User = info,
            SeasonCurrent = new Season { Slug = season["slug"]?.ToString(), Started = started, Ended = ended },
            SeasonPrevious = league["seasonPrevious"] is JObject previous ? ReadInfo(previous) : null,
        };
    }

    /// <summary>
    /// Only the division is essential. From a user with nothing but division 5 comes rank 0, score
    /// 0, reward 0 and not collected.
    /// </summary>
    private static LeagueInfo? ReadInfo(JObject info) => info.Read<int>("division") is not { } division ? null : new LeagueInfo
    {
        Division = division,
        Rank = info.Read<int>("rank") ?? 0,
        Score = info.Read<int>("score") ?? 0,
        Status = info["status"]?.ToString(),
        Reward = info.Read<long>("reward") ?? 0,
        Collected = info.Read<bool>("collected") ?? false,
    };
}
