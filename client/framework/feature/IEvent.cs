using Newtonsoft.Json.Linq;

namespace Source.Core.Feature;

/// <summary>What others know of a timed event.</summary>
public interface IEvent
{
    /// <summary>None while the backend does not run the event.</summary>
    string? EventSlug { get; }
    string? EventType { get; }

    /// <summary>What the backend says about the event's state.</summary>
    JObject OutputData { get; }
    DateTime EventEndTime { get; }
}
