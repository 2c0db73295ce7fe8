using Source.Features.LevelRoadmap.Network.Response;

namespace Source.Features.LevelRoadmap.Network.Request;

/// <summary>All that waits on the road.</summary>
public sealed class GetRequest() : GenericRequest<GetResponse>("road-to-rivaz/get")
{
    protected internal override string Reads => "road-to-rivaz";
}

/// <summary>Takes the reward of a level.</summary>
public sealed class CollectRequest : GenericRequest<CollectResponse>
{
    public CollectRequest(int milestoneLevel) : base("road-to-rivaz/collect") =>
        AddField("milestoneLevel", milestoneLevel);

    protected internal override string Changes => "road-to-rivaz";
}
