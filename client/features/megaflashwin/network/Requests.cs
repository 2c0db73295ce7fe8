/*
 * Fetches the event's state and buys unlocks. All requests share one way back: an answer without
 * Data becomes null, any other goes to Event.SetData, so a purchase also refreshes prices and
 * unlocked games.
 */
using Newtonsoft.Json.Linq;

namespace Source.Events.MegaFlashWin.Network;

/// <summary>Every request is answered with the whole state.</summary>
public abstract class FlashWinRequest(string path, bool addSession) : GenericRequest<GetResponse>(path, addSession)
{
    protected override GetResponse? FinalizeResponse(GetResponse response, JObject objectResponse, string jsonResponse) => response.Data == null ? null : response;
    protected override void HandleResponse(GetResponse response) => Event.Instance.SetData(response.Data!);
}

public sealed class GetRequest() : FlashWinRequest("flash-wins/event/get", addSession: true);

public abstract class UnlockRequest : FlashWinRequest
{
    private const int Refused = 403;

    /// <summary>
    /// Added in the shared constructor, so it holds for both unlock requests but not for
    /// GetRequest.
    /// </summary>
    protected UnlockRequest(string path, bool addSession) : base(path, addSession) => NotTraceableInternalErrorCodes.Add(Refused);

    public enum UnlockPeriod
    {
        Day = 0,
        Week = 1,
    }

    public enum PaymentType
    {
        Chips = 0,
        Joker = 1,
    }
}

public sealed class UnlockSlotRequest : UnlockRequest
{
    public UnlockSlotRequest(Data.Game game, UnlockPeriod unlockPeriod, PaymentType paymentType) : base("flash-wins/event/unlock/slot", addSession: true)
    {
        AddField("slug", game.Slug);
        // The member's name is sent, not its number: Week goes out as "week". Renaming a member of
        // either enum therefore changes what the backend receives.
        AddField("unlockPeriod", unlockPeriod.ToString().ToLowerInvariant());
        AddField("paymentType", paymentType.ToString().ToLowerInvariant());
    }
}

public sealed class UnlockBundleRequest : UnlockRequest
{
    public UnlockBundleRequest(PaymentType paymentType) : base("flash-wins/event/unlock/bundle", addSession: true) =>
        AddField("paymentType", paymentType.ToString().ToLowerInvariant());
}
