using System.Runtime.Serialization;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Newtonsoft.Json.Serialization;

namespace Source.Network.Endpoints.Inventory;

/// <summary>The player's items by name: an object, several objects or a plain value each.</summary>
public sealed class InventoryResponseData
{
    [JsonProperty(NullValueHandling = NullValueHandling.Ignore)] public Dictionary<string, JToken> Active { get; set; } = [];
    [JsonProperty(NullValueHandling = NullValueHandling.Ignore)] public Dictionary<string, JToken> Available { get; set; } = [];

    // The backend writes an empty block as an empty array.
    [OnError]
    internal void OnError(StreamingContext context, ErrorContext error) => error.Handled = true;
}
