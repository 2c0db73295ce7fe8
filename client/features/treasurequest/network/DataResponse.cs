using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Source.Core.Network.Socket;

namespace Source.Events.TreasureQuest.Network;

public sealed class RequestDataResponse : BaseResponse
{
    public DataResponse? Data { get; set; }
}

public enum GameStatus { Closed = 0, Pending = 1, Collectable = 2, Running = 3, Expired = 4 }

/// <summary>Where a state came from.</summary>
public enum ModifiedBy { GetInfo = 0, RunPending = 1, DiceRoll = 2, DiceBuy = 3, CollectDiceRewards = 4, CollectFieldReward = 5, CollectFinalReward = 6, Socket = 7 }

/// <summary>The player's game on the board.</summary>
public sealed class DataResponse
{
    private const int LastStage = 3;

    private int _stage;

    [JsonProperty("status")] public string? StatusString { get; set; }

    [JsonIgnore]
    public GameStatus Status => StatusString switch
    {
        "closed" => GameStatus.Closed,
        "pending" => GameStatus.Pending,
        "collectable" => GameStatus.Collectable,
        "expired" => GameStatus.Expired,
        _ => GameStatus.Running,
    };

    /// <summary>Per cent of the way to the next throw.</summary>
    public float Progress { get; set; }
    public int FieldPosition { get; set; }

    /// <summary>The treasure that the player is after; there are four.</summary>
    public int Stage { get => _stage; set => _stage = Math.Min(value, LastStage); }
    public int AmountThrows { get; set; }
    public int JokerThrowCosts { get; set; }

    /// <summary>All fields that the last throw led over, in order.</summary>
    public List<FieldPosition>? Movement { get; set; }
    public RollDiceData? RolledDices { get; set; }

    /// <summary>Of the last throw, until they are collected.</summary>
    public List<SerializedReward>? DiceRewards { get; set; }
    public SerializedReward? FieldReward { get; set; }

    /// <summary>What is in the treasure: chips, then three more.</summary>
    public List<SerializedReward>? FinalRewards { get; set; }

    /// <summary>Its last change.</summary>
    [JsonIgnore] public ModifiedBy ModifiedBy { get; set; }

    /// <summary>News come while the player plays elsewhere, and hold only what has changed.</summary>
    public void UpdateData(JObject news)
    {
        if (news["status"] is JValue { Value: string { Length: > 0 } status }) StatusString = status;
        Progress = news.Read<float>("progress") ?? Progress;
        FieldPosition = news.Read<int>("fieldPosition") ?? FieldPosition;
        AmountThrows = news.Read<int>("amountThrows") ?? AmountThrows;
        ModifiedBy = ModifiedBy.Socket;
    }
}

public sealed class FieldPosition
{
    public int NewFieldPosition { get; set; }
}

public sealed class RollDiceData
{
    public DiceData? Dice1 { get; set; }
    public DiceData? Dice2 { get; set; }
}

public sealed class DiceData
{
    /// <summary>The pips; 0 when it shows a reward.</summary>
    public int Number { get; set; }
    public SerializedReward? Reward { get; set; }
}
