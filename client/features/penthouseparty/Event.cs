/*
 * Brings the backend's account of the party into the one EventData that the components read. News
 * comes in two ways, as answers to the requests that Send runs and as socket messages that
 * ParseMessage reads; both end in Data.Apply and SetDirty. Activate registers the parser and asks
 * for the first state, and Deactivate takes the parser away. The request methods return null on
 * success, otherwise the key of a text for the player.
 */
using Newtonsoft.Json.Linq;
using Source.Core.Network.Socket;
using Source.Events.PenthouseParty.Network;
using Source.Network.Endpoints.Heartbeat.Response;

namespace Source.Events.PenthouseParty;

/// <summary>The lift to the penthouse: a target within some rounds on every floor, and each time the choice between the reward and a larger one.</summary>
public sealed class Event() : BaseEvent<Event>(NameOfEvent, activateLevel: 1), IMessageParser
{
    public const string NameOfEvent = "penthouse-party", LogTag = NameOfEvent, SocketMessageParserKey = "suite_user_penthouse-party";
    public const string InfoLayerPath = "penthouseparty/scenes/infolayer";

    /// <summary>The text for a choice that the backend did not take.</summary>
    public const string Refused = "penthouseparty.refused";

    private readonly RequestQueue _requests = new();

    public EventData Data { get; } = new();

    // ---- its life

    protected override bool IsEvent(EventConfigResponseData config) => config.EventType == NameOfEvent;

    protected override void Activate(bool addTeaserable)
    {
        base.Activate(addTeaserable);
        App.Instance.Socket.AddParser(SocketMessageParserKey, this);
        // The parser is registered before the request goes out, so that a message pushed meanwhile
        // finds it. The function given to Learn yields true only when the state was taken.
        Learn(async () => await SendInitRequest() == null);
    }

    protected override void Deactivate()
    {
        base.Deactivate();
        App.Instance.Socket.RemoveParser(SocketMessageParserKey);
        SetDirty();
    }

    protected override bool HasUserNotification() => Data.IsLevelReached;

    public override List<Teaser> GetGameTeaser() => CreateTeaserList(TeaserType.Game, "penthouseparty/prefabs/gameteaser");
    public override List<Teaser> GetBigTeaser() => CreateTeaserList(TeaserType.Big, "penthouseparty/teaser/bigteaser/bigteaser");
    public override List<Teaser> GetFeatureTeaser() => CreateTeaserList(TeaserType.Feature, "penthouseparty/teaser/featureteaser/eventfeature teaser");
    public override List<Teaser> GetBarTeaser() => CreateTeaserList(TeaserType.Bar, "penthouseparty/teaser/featureteaser/eventbar teaser");
    public override List<Teaser> GetTabTeaser() => CreateTeaserList(TeaserType.Tab, "penthouseparty/teaser/tabteaser/tabteaser");

    // ---- playing: what is told to the player when the backend did not do it, else nothing

    public Task<string?> SendInitRequest() => Send(new InitRequest(), ModifiedBy.Init);
    public Task<string?> SendProceedRequest() => Send(new ProceedRequest(), ModifiedBy.Proceed);

    public async Task<string?> SendCollectRequest()
    {
        var problem = await Send(new CollectRequest(), ModifiedBy.Collect);
        // Apply copies the old Level to CollectedAtLevel before it takes the new one, so this
        // names the floor that was paid out.
        if (problem == null) Log.Print($"collected at level: {Data.CollectedAtLevel}", LogTag);
        return problem;
    }

    public void ParseMessage(JObject message)
    {
        // A message whose status Floor.State does not know is dropped whole, whatever else it
        // names. A known one may be partial: status "progress" with spinCurrent 7 sets Attempts to
        // 7 and leaves an unnamed Level as it was.
        if (message["payload"] is not JObject payload || payload.ToObject<Floor>() is not { State: { } state } floor) return;
        Data.Apply(floor, state);
        SetDirty();
    }

    /// <summary>
    /// The cause tells GameTeaser which move to show; the status inside an answer counts only for
    /// Init.
    /// </summary>
    private Task<string?> Send(PartyRequest request, ModifiedBy cause) => _requests.Run(async () =>
    {
        var answer = await request.RequestAsync();
        // The party may have ended during the wait; then the answer is dropped and Data stays as
        // it was.
        if (!IsActive) return "penthouseparty.over";
        // PartyRequest.Refused is the status code 403, while the plain Refused is the text key by
        // which LevelCompleted decides to ask for the state again.
        if (answer?.Data is not { } floor) return request.Error is { ErrorStatusCode: PartyRequest.Refused } ? Refused : "error.no_answer";
        Data.Apply(floor, cause);
        SetDirty();
        return null;
    });
}
