using Source.Events.CommunityEvent.Network.Model;

namespace Source.Events.CommunityEvent.Network;

public sealed class GetRequest() : GenericRequest<GetResponse>("community-event/event/get")
{
    protected internal override string Reads => "community-event";
}

public sealed class ParticipateRequest : GenericRequest<GetResponse>
{
    public ParticipateRequest(int payIn) : base("community-event/event/participate") => AddField("payIn", payIn);

    protected internal override string Changes => "community-event";
}

public sealed class CollectRequest : GenericRequest<CollectResponse>
{
    public CollectRequest(int milestone) : base("community-event/event/reward/collect") => AddField("milestone", milestone);

    protected internal override string Changes => "community-event";
}
