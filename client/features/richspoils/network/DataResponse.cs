using System.Globalization;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Source.Events.RichSpoils.Network;

public sealed class RequestDataResponse : BaseResponse
{
    public DataResponse? Dond { get; set; }
}

/// <summary>Suitcases are collected; they are opened; the banker offers something; the chips can be claimed.</summary>
public enum GameStatus { Running = 0, Collectable = 1, Offer = 2, Finished = 3 }

public enum SuitcaseStatus { Pickable = 0, Picked = 1, UserChoose = 2 }

/// <summary>Where a state came from.</summary>
public enum ModifiedBy { StartUp = 0, Init = 1, SetPicked = 2, SetLocked = 3, TakeOffer = 4, RejectOffer = 5, Claim = 6, Socket = 7 }

/// <summary>How the player's deal stands.</summary>
public sealed class DataResponse
{
    /// <summary>Chips, or false while the banker offers nothing.</summary>
    [JsonProperty("offer")] public JToken? OfferObject { get; set; }
    [JsonProperty("status")] public string? StatusString { get; set; }

    /// <summary>The state of each suitcase, by its index.</summary>
    public Dictionary<string, int>? Values { get; set; }

    /// <summary>The chips in each suitcase.</summary>
    public List<long>? Rewards { get; set; }
    [JsonIgnore] public ModifiedBy ModifiedBy { get; set; }

    /// <summary>Of the collection, from 0 to 1.</summary>
    public float Progress { get; set; }

    /// <summary>The banker comes no more after this one.</summary>
    public bool FinalOffer { get; set; }

    /// <summary>Suitcases collected so far.</summary>
    public int Amount { get; set; }

    /// <summary>Suitcases still to open in this round.</summary>
    public int Needed { get; set; }
    public int Round { get; set; }

    /// <summary>Suitcases of the whole game.</summary>
    public int Max { get; set; }

    /// <summary>What the player has won.</summary>
    public long Chips { get; set; }

    [JsonIgnore]
    public GameStatus Status => StatusString switch
    {
        "collectable" => GameStatus.Collectable,
        "offer" => GameStatus.Offer,
        "finished" => GameStatus.Finished,
        _ => GameStatus.Running,
    };

    [JsonIgnore] public bool IsOffer => OfferObject is not { Type: JTokenType.Boolean };
    [JsonIgnore] public long OfferValue => OfferObject is { Type: JTokenType.Integer } offer ? (long)offer : 0;
    [JsonIgnore] public bool IsFull => Max > 0 && Amount == Max;

    /// <summary>The index of the player's own suitcase; none before he has locked one.</summary>
    [JsonIgnore]
    public int? Locked => Values?.FirstOrDefault(value => value.Value == (int)SuitcaseStatus.UserChoose).Key is { } key
        && int.TryParse(key, CultureInfo.InvariantCulture, out int index) ? index : null;

    /// <summary>One that the backend doesn't name can't be opened.</summary>
    public SuitcaseStatus StatusOf(int index) => (SuitcaseStatus)(Values?.GetValueOrDefault($"{index}", (int)SuitcaseStatus.Picked) ?? (int)SuitcaseStatus.Picked);
}
