namespace Source.Network.Endpoints.Heartbeat.Response;

/// <summary>One running event. The records of an unchanged event are equal; its slug does not count.</summary>
public sealed class EventConfigResponseData(string? slug, string? eventType) : IEquatable<EventConfigResponseData>
{
    public string? Slug { get; } = slug;
    public string? EventType { get; } = eventType;
    public string? SubType { get; init; }
    public long Order { get; init; }

    /// <summary>Unix seconds; the greatest number when there is no such moment.</summary>
    public int Start { get; init; }
    public int End { get; init; }
    public string? OutputDataAsJson { get; init; }
    public string? SettingsDataAsJson { get; init; }
    public string? TeaserDataAsJson { get; init; }

    public string Id => EventType + SubType;

    public bool Equals(EventConfigResponseData? other) =>
        other != null && (EventType, SubType, Order, Start, End) == (other.EventType, other.SubType, other.Order, other.Start, other.End)
        && (TeaserDataAsJson, OutputDataAsJson) == (other.TeaserDataAsJson, other.OutputDataAsJson)
        && SettingsDataAsJson == other.SettingsDataAsJson;

    public override bool Equals(object? obj) => Equals(obj as EventConfigResponseData);
    public override int GetHashCode() => HashCode.Combine(EventType, SubType, Order, Start, End);
}
