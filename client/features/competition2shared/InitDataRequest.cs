using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Source.Events.Competition2Shared.Endpoints;

/// <summary>Asks whether the races are shown to this player, and how his ladder of rewards stands.</summary>
public sealed class InitDataRequest() : GenericRequest<InitDataResponse>("competitions2/initial")
{
    protected internal override string Reads => "competitions2";
}

[JsonObject(ItemNullValueHandling = NullValueHandling.Ignore)]
public sealed class InitDataResponse : BaseResponse
{
    public bool Visible { get; set; }
    public Configuration Config { get; set; } = new();

    /// <summary>Races in which the player has begun and not seen the end.</summary>
    public List<string> Waiting { get; set; } = [];

    [JsonObject(ItemNullValueHandling = NullValueHandling.Ignore)]
    public sealed class Configuration
    {
        public List<LevelReward> Rewards { get; set; } = [];
        public List<JObject> AdditionalRewards { get; set; } = [];
        public bool TrackedOnlyGui { get; set; }
    }

    /// <summary>A step of the ladder.</summary>
    public sealed class LevelReward
    {
        public int Level { get; set; }

        /// <summary>How many it takes in all.</summary>
        public int Flags { get; set; }
        public string? State { get; set; }
        public SerializedReward? Reward { get; set; }

        public bool IsCollectable => State == "reward-collectable";
        public bool IsCollected => State == "reward-collected";
    }
}
