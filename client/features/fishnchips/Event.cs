using Source.Network.Endpoints.Heartbeat.Response;

namespace Source.Events.FishNChips;

/// <summary>Keeps the name of an event that never comes.</summary>
public sealed class Event() : BaseEvent<Event>("fishnchips")
{
    protected override bool IsEvent(EventConfigResponseData responseData) => false;
}
