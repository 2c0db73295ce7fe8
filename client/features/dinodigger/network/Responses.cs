using System.Numerics;
using System.Runtime.Serialization;
using Newtonsoft.Json;
using Newtonsoft.Json.Converters;

namespace Source.Events.DinoDigger.Network.Responses;

/// <summary>How a dig stands.</summary>
public enum GameStatus
{
    Inactive = 0,

    /// <summary>It begins in a moment.</summary>
    Pending = 1,
    Playing = 2,

    /// <summary>It is over; when there is something to collect, it is <see cref="RewardOpen"/>.</summary>
    GameQuit = 3,
    RewardOpen = 4,
    RewardCollected = 5,
}

public sealed class GameData
{
    public List<ShopData>? Shop { get; set; }
    public AutoCloseData? AutoClose { get; set; }
    public StageData? Stages { get; set; }

    /// <summary>What the player has dug up on all maps so far. It is paid when the dig is over.</summary>
    public List<RewardData>? Found { get; set; }
}

/// <summary>Something that the digger's shop sells for jokers.</summary>
public sealed class ShopData
{
    public const string Shovel = "dino-digger-shovel";

    public string? Id { get; set; }

    /// <summary>A shovel, or else a detector.</summary>
    public string? Type { get; set; }
    public int Amount { get; set; }
    public int Price { get; set; }
}

/// <summary>How many seconds the dig still has.</summary>
public sealed class AutoCloseData
{
    public bool Hint { get; set; }
    public int Offset { get; set; }
}

public sealed class StageData
{
    public List<List<TileData>>? Map { get; set; }
    public bool Finished { get; set; }

    /// <summary>Counted from 1.</summary>
    public int Current { get; set; }
    public int Total { get; set; }

    [JsonIgnore] public IEnumerable<TileData> Tiles => (Map ?? []).SelectMany(static row => row);
}

[JsonConverter(typeof(StringEnumConverter))]
public enum TileStatus
{
    [EnumMember(Value = "hidden")] Hidden = 0,
    [EnumMember(Value = "dig")] Dig = 1,
    [EnumMember(Value = "open")] Open = 2,
}

/// <summary>A square of the map, as far as the player may know it.</summary>
public sealed class TileData
{
    public TileStatus Status { get; set; }
    public RewardData? Reward { get; set; }

    /// <summary>Who digs there, or has dug.</summary>
    public string? UserId { get; set; }

    /// <summary>The bone that lies there and which part of it. Its id begins with the number of its parts.</summary>
    public string? Shape { get; set; }
    public string? Part { get; set; }

    /// <summary>Here somebody held his detector.</summary>
    public bool Center { get; set; }
    public int X { get; set; }
    public int Y { get; set; }

    [JsonIgnore] public Vector2 Coordinate => new(X, Y);
    [JsonIgnore] public bool IsEmpty => string.IsNullOrEmpty(Shape) || string.IsNullOrEmpty(Part);
    [JsonIgnore] public int BonesCount => Shape is [>= '0' and <= '9' and var count, ..] ? count - '0' : 0;
}

public sealed class LastGameData
{
    public int Rank { get; set; }
    public int Score { get; set; }
    public List<RewardData>? Rewards { get; set; }
    public LastGameStatsData? Stats { get; set; }

    [JsonIgnore] public bool HasReward => Rewards is { Count: > 0 };
}

public sealed class LastGameStatsData
{
    public int DigUps { get; set; }
    public int DigUpHits { get; set; }
    public int DigUpFail { get; set; }
}

/// <summary>What the player has bought.</summary>
public sealed class UserData
{
    [JsonProperty("xRayAmount")] public int DetectorAmount { get; set; }
    public int MedicalPackAmount { get; set; }
    public int ShovelAmount { get; set; }
}

public sealed class GameUserData
{
    [JsonProperty("xRay")] public DetectorData? Detector { get; set; }
    public ShovelData? Shovel { get; set; }
}

/// <summary>The shovels that the player has earned by playing.</summary>
public sealed class ShovelData
{
    /// <summary>In percent, towards the next one.</summary>
    public int Progress { get; set; }
    public int Amount { get; set; }
    public int Max { get; set; }
}

/// <summary>What the player's detectors have found.</summary>
public sealed class DetectorData
{
    public List<TileData>? Tiles { get; set; }
    public int Stage { get; set; }
}

public sealed class RewardData : SerializedReward;
