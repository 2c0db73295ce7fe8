using Newtonsoft.Json;

namespace Source.Events.PenthouseParty.Network;

/// <summary>Every request of the party is answered with the floor on which the player is then.</summary>
public abstract class PartyRequest : GenericRequest<FloorResponse>
{
    /// <summary>The party is over, or the choice was made before.</summary>
    public const int Refused = 403;

    protected PartyRequest(string what) : base("penthouse-party/" + what) =>
        NotTraceableInternalErrorCodes.Add(Refused);

    /// <summary>Backends may write an empty object as an empty list.</summary>
    protected override string PreParseRawJson(string json) => json.Replace("\"data\":[]", "\"data\":{}");
}

public sealed class InitRequest() : PartyRequest("userData");

/// <summary>Takes the floor's reward.</summary>
public sealed class CollectRequest() : PartyRequest("collect");

/// <summary>Puts it at stake for the next floor's.</summary>
public sealed class ProceedRequest() : PartyRequest("playOn");

public sealed class FloorResponse : BaseResponse
{
    public Floor? Data { get; set; }
}

/// <summary>A floor as answers and pushed messages tell of it. Messages name only what has changed.</summary>
public sealed class Floor
{
    public string? Status { get; set; }
    public int? Level { get; set; }
    [JsonProperty("failedLevel")] public int? FailedAtLevel { get; set; }
    [JsonProperty("spinBase")] public int? MaxAttempts { get; set; }
    [JsonProperty("spinCurrent")] public int? Attempts { get; set; }
    [JsonProperty("winTarget")] public long? Target { get; set; }
    [JsonProperty("rewardChips")] public long? TargetReward { get; set; }
    [JsonProperty("nextRewardChips")] public long? NextTargetReward { get; set; }
    [JsonProperty("winCurrent")] public long? AbsoluteChipsWonOverAllAttempts { get; set; }
    [JsonProperty("progress")] public int? RelativeChipsWonOverAllAttempts { get; set; }

    /// <summary>None for a status that this client does not know.</summary>
    [JsonIgnore] public ModifiedBy? State => Status switch
    {
        "progress" => ModifiedBy.Progress,
        "next-level-play-request" => ModifiedBy.LevelSuccess,
        "level-failed" => ModifiedBy.LevelFailed,
        _ => null,
    };
}
