namespace Source.Network.Endpoints.Offers;

/// <summary>Tells the backend that a moment for an offer has come; it may open one.</summary>
public sealed class OffersTriggerRequest : GenericRequest<BaseResponse>
{
    public OffersTriggerRequest(string? slug, bool globalDelay, string? triggerZone, string? triggerAction, string? source)
        : base(ApiEndpoints.OffersTrigger)
    {
        AddField("slug", slug);
        AddField("globalDelay", globalDelay);
        AddField("triggerZone", triggerZone);
        AddField("triggerAction", triggerAction);
        AddField("source", source);
    }
}
