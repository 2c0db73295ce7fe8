using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Source.Core.Network.Request;

/// <summary>The envelope around every answer: whether the backend did what it was asked to do.</summary>
public sealed class MapiResponse
{
    [JsonProperty("status")] public int StatusCode { get; set; }
    public bool R { get; set; }
    public List<ErrorData>? Errors { get; set; }
    public ErrorData? Error { get; set; }

    /// <summary>Whether the rest of the answer tells what was asked for.</summary>
    public bool IsSuccess => StatusCode == 200 || R && StatusCode != RequestError.Maintenance;

    /// <summary>Takes only its own members, for the rest of an answer may be long.</summary>
    public static MapiResponse Read(JObject answer)
    {
        var own = new JObject();
        foreach (var key in (string[])["status", "r", "errors", "error"])
            if (answer.GetValue(key, StringComparison.OrdinalIgnoreCase) is { } value) own[key] = value;
        return own.ToObject<MapiResponse>(JsonSerializer.CreateDefault())!;
    }

    public sealed class ErrorData
    {
        public int Code { get; set; }
        public string? Message { get; set; }
    }
}
