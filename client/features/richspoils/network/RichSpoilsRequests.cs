/*
 * Defines the backend calls of the deal, each a small class that ties a path to a ModifiedBy value
 * through RichSpoilsRequest. Event runs them through its queue and stamps the returned state with
 * Source, which tells what caused it. Only locking and picking send a field.
 */
namespace Source.Events.RichSpoils.Network;

public static class EndPoints
{
    public const string UserInit = "deal-or-no-deal/userInit", SetLocked = "deal-or-no-deal/setLocked", SetPicked = "deal-or-no-deal/setPicked",
        TakeOffer = "deal-or-no-deal/takeOffer", RejectOffer = "deal-or-no-deal/rejectOffer", Claim = "deal-or-no-deal/claim";
}

/// <summary>Every request of the deal is answered with its whole state.</summary>
public abstract class RichSpoilsRequest(string path, ModifiedBy source, bool tellsErrors = false)
    : GenericRequest<RequestDataResponse>(path, showResponseErrorToUser: tellsErrors)
{
    public ModifiedBy Source { get; } = source;
}

/// <summary>
/// Event passes true only when something waits for the answer; the other requests keep the default
/// false.
/// </summary>
public sealed class UserInitRequest(bool tellsErrors) : RichSpoilsRequest(EndPoints.UserInit, ModifiedBy.Init, tellsErrors);

/// <summary>Makes a suitcase the player's own.</summary>
public sealed class SetLockedRequest : RichSpoilsRequest
{
    /// <summary>
    /// The suitcase's TargetIndex as text, such as "4", which is also how the state's Values are
    /// keyed.
    /// </summary>
    public SetLockedRequest(string indexValue) : base(EndPoints.SetLocked, ModifiedBy.SetLocked) => AddField("index", indexValue);
}

/// <summary>Opens a suitcase.</summary>
public sealed class SetPickedRequest : RichSpoilsRequest
{
    public SetPickedRequest(string valueIndex) : base(EndPoints.SetPicked, ModifiedBy.SetPicked) => AddField("index", valueIndex);
}

public sealed class TakeOfferRequest() : RichSpoilsRequest(EndPoints.TakeOffer, ModifiedBy.TakeOffer);

public sealed class RejectOfferRequest() : RichSpoilsRequest(EndPoints.RejectOffer, ModifiedBy.RejectOffer);

/// <summary>Books the chips that the player has won.</summary>
public sealed class ClaimRequest() : RichSpoilsRequest(EndPoints.Claim, ModifiedBy.Claim);
