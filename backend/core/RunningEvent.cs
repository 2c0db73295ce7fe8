using System.Text.Json.Nodes;

namespace Backend.Core;

/// <summary>Something that runs for a time, as the heartbeat names it.</summary>
/// <param name="Type">By this the client's event knows its entry.</param>
/// <param name="State">What its screens need. Clients begin the event anew when it changes, so it holds points in time, not seconds left.</param>
public sealed record RunningEvent(string Type, DateTimeOffset Start, DateTimeOffset End, object State)
{
    public string SubType { get; init; } = "";

    /// <summary>Its own name, where type and sub-type don't make one.</summary>
    public string? Slug { get; init; }

    internal string Key => Slug ?? Type + SubType;

    /// <summary>Smaller ones come first where the client shows several.</summary>
    public int Order { get; init; } = 1;
    public object Settings { get; init; } = new { };

    /// <summary>Switches single kinds of teasers off: new { barteaser = false }.</summary>
    public object Teasers { get; init; } = new { };

    internal JsonNode? ToJson() => Json.ToNode(new
    {
        slug = Key,
        order = Order,
        event_type = Type,
        sub_type = SubType,
        start = Start.ToUnixTimeSeconds(),
        end = End.ToUnixTimeSeconds(),
        outputData = State,
        settings = Settings,
        mobileTeasers = Teasers,
    });
}
