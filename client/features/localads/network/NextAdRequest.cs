namespace Source.Features.LocalAds.Network;

/// <summary>Asks which clip comes next. Who waits for a video hears quickly that there is none.</summary>
public sealed class NextAdRequest() : GenericRequest<NextAdResponse>("ads/next", handleBadConnection: false);

public sealed class NextAdResponse : BaseResponse
{
    /// <summary>The game that it shows.</summary>
    public string Clip { get; set; } = "";
}
