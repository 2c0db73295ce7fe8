using System.Runtime.Serialization;
using Newtonsoft.Json;
using Newtonsoft.Json.Converters;

namespace Source.Events.ChipOlymp.Network;

public sealed class GetRequest() : GenericRequest<GetResponse>("events/biggestWinner2Data");

public sealed class GetResponse : BaseResponse
{
    [JsonProperty("biggestWinnerData")] public Data? Data { get; set; }
}

/// <summary>The ladder, the highest rung first.</summary>
public sealed class Data
{
    public List<Step> Steps { get; set; } = [];

    /// <summary>In percent: how close the player is to losing a rung.</summary>
    [JsonProperty("climbProgress")] public int Progress { get; set; }

    [JsonIgnore] public Step? Current => Steps.Find(step => step.State == State.Current);
}

public sealed class Step
{
    [JsonProperty("step")] public int Number { get; set; }

    /// <summary>What a single round has to win.</summary>
    [JsonProperty("win")] public long Target { get; set; }

    /// <summary>What the rung pays.</summary>
    [JsonProperty("reward")] public long Win { get; set; }
    [JsonProperty("status"), JsonConverter(typeof(StringEnumConverter))] public State State { get; set; }
}

public enum State
{
    [EnumMember(Value = "next")] Next = 0,
    [EnumMember(Value = "active")] Current = 1,
    [EnumMember(Value = "won")] Previous = 2,
}

/// <summary>A rung was climbed.</summary>
public sealed class StageUpResponse
{
    [JsonProperty("winAmount")] public long Target { get; set; }
    [JsonProperty("nextWinAmount")] public long NextTarget { get; set; }
    [JsonProperty("rewardAmount")] public long Win { get; set; }

    /// <summary>It was the highest: a new ladder begins below.</summary>
    [JsonIgnore] public bool IsTop => NextTarget < Target;
}
