using Newtonsoft.Json;

namespace Source.Core.Network.Request;

/// <summary>The envelope around every answer: whether the backend did what it was asked to do.</summary>
public sealed class MapiResponse
{
    [JsonProperty("status")] public int StatusCode { get; set; }
    public bool R { get; set; }
    public List<ErrorData>? Errors { get; set; }
    public ErrorData? Error { get; set; }

    public sealed class ErrorData
    {
        public int Code { get; set; }
        public string? Message { get; set; }
    }
}
