namespace Source.Features.Orvanta.Network;

/// <summary>Takes the prize of a finished drawing.</summary>
public sealed class CollectRequest() : PayoutRequest(ApiEndpoints.OrvantaCollectChips);

/// <summary>Takes what there is without a prize.</summary>
public sealed class CollectSolatiumRequest() : PayoutRequest(ApiEndpoints.OrvantaCollectSolatium);

public abstract class PayoutRequest(string path) : GenericRequest<BaseResponse>(path)
{
    protected internal override string Changes => ApiEndpoints.OrvantaGet;

    /// <summary>The next set has begun.</summary>
    protected override void HandleResponse(BaseResponse finalResponse) => new GetRequest().Request();
}
