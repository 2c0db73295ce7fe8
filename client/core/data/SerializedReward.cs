using System.Runtime.Serialization;
using Newtonsoft.Json;
using Newtonsoft.Json.Serialization;

namespace Source.Data;

/// <summary>A reward as the backend describes it. Displays work on a <see cref="Clone"/>.</summary>
public class SerializedReward
{
    public string? Slug { get; set; }
    public string? Extra { get; set; }

    /// <summary>A factor as text: "2", "1.5", "1-5", "x3".</summary>
    public string? Multiplier { get; set; }

    /// <summary>Seconds that the reward lasts; 0 for one that does not end.</summary>
    public int Duration { get; set; }
    public string? Type { get; set; }
    public RewardMetaData? Meta { get; set; }
    public string? Data { get; set; }
    public string? Amount { get; set; }
    public string? AmountText { get; set; }
    public string? SubType { get; set; }
    public string? Value { get; set; }
    public string? InventoryItem { get; set; }
    public string? Currency { get; set; }
    public int Lifetime { get; set; }
    public string? Theme { get; set; }

    /// <summary>The type as first received; set by the client before it renames the type.</summary>
    public string? OriginType { get; set; }

    public SerializedReward Clone() => JsonConvert.DeserializeObject<SerializedReward>(JsonConvert.SerializeObject(this))!;

    // A malformed reward keeps what could be read and never fails the answer around it.
    [OnError]
    internal void OnError(StreamingContext context, ErrorContext error) => error.Handled = true;

    public sealed class RewardMetaData
    {
        public float Multiplier { get; set; }
        public string? AmountText { get; set; }
    }
}
