/*
 * Carries the player's data as Json.NET reads it by name, with no logic of its own. The nullable
 * numbers, such as Level and JackpotJoker, tell a value that was not sent (null) from a real 0.
 * NextLevel, Created and the flags cannot: unsent, they read as 0 or false, so a partial answer
 * looks like a real one there.
 */
using Newtonsoft.Json;
using Source.Network.Endpoints.User;

namespace Source.Network.Endpoints.Heartbeat.Response;

/// <summary>The player as the backend describes him, in heartbeats and in the answers of account requests.</summary>
public sealed class UserResponseData
{
    public string? Id { get; set; }
    public string? Name { get; set; }
    public string? Email { get; set; }
    public Wallet? Wallet { get; set; }
    public int Newsletter { get; set; }
    public string? Locale { get; set; }
    public string? Status { get; set; }
    public long Created { get; set; }
    public int? Level { get; set; }
    public int NextLevel { get; set; }
    public float? LevelProgress { get; set; }
    public bool MaxLevel { get; set; }
    public string? Avatar { get; set; }
    public int? JackpotJoker { get; set; }
    public string? GeoCountry { get; set; }
    public LevelUpData? LevelUp { get; set; }
    public int? PurgeDate { get; set; }
    public bool IsFbUser { get; set; }
    public bool IsPayUser { get; set; }
    public bool IsSsoUser { get; set; }
    public string? FreshDeskRecoveryId { get; set; }
    public string? Gender { get; set; }
    /// <summary>
    /// Filled from the key casinoActive; a key named casino would not reach it.
    /// </summary>
    [JsonProperty("casinoActive")] public string? Casino { get; set; }
    public string? Affiliate { get; set; }
    public string? CoBrand { get; set; }
    public string? UserGroup { get; set; }
    [SuppressErrorLogging] public int SupportBlock { get; set; }

    public sealed class LevelUpData
    {
        public RewardHelper.LevelUpRewardParams[]? Cards { get; set; }
    }
}
