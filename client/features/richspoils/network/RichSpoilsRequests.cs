namespace Source.Events.RichSpoils.Network;

/// <summary>Every request of the deal is answered with its whole state.</summary>
public abstract class RichSpoilsRequest(string path, ModifiedBy source, bool tellsErrors = false)
    : GenericRequest<RequestDataResponse>("deal-or-no-deal/" + path, showResponseErrorToUser: tellsErrors)
{
    public ModifiedBy Source { get; } = source;
}

public sealed class UserInitRequest(bool tellsErrors) : RichSpoilsRequest("userInit", ModifiedBy.Init, tellsErrors);

/// <summary>Makes a suitcase the player's own.</summary>
public sealed class SetLockedRequest : RichSpoilsRequest
{
    public SetLockedRequest(string indexValue) : base("setLocked", ModifiedBy.SetLocked) => AddField("index", indexValue);
}

/// <summary>Opens a suitcase.</summary>
public sealed class SetPickedRequest : RichSpoilsRequest
{
    public SetPickedRequest(string valueIndex) : base("setPicked", ModifiedBy.SetPicked) => AddField("index", valueIndex);
}

public sealed class TakeOfferRequest() : RichSpoilsRequest("takeOffer", ModifiedBy.TakeOffer);

public sealed class RejectOfferRequest() : RichSpoilsRequest("rejectOffer", ModifiedBy.RejectOffer);

/// <summary>Books the chips that the player has won.</summary>
public sealed class ClaimRequest() : RichSpoilsRequest("claim", ModifiedBy.Claim);
