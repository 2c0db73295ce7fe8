using Source.Features.LevelRoadmap.Network.Response;

namespace Source.Features.LevelRoadmap.Network.Request;

/// <summary>All that waits on the road.</summary>
public sealed class GetRequest() : GenericRequest<GetResponse>("road-to-rivaz/get", addSession: true, handleBadConnection: true, showResponseErrorToUser: false);

/// <summary>Takes the reward of a level.</summary>
public sealed class CollectRequest : GenericRequest<CollectResponse>
{
    public CollectRequest(int milestoneLevel) : base("road-to-rivaz/collect", addSession: true, handleBadConnection: true, showResponseErrorToUser: false) =>
        AddField("milestoneLevel", milestoneLevel);
}
