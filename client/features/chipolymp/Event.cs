/*
 * Follows the player on the ladder while the event is active, from two sources.
 * SendGetLadderDataRequest loads the whole ladder into Data on demand; between loads, two socket
 * messages, whose parsers live from Activate to Deactivate, report steps up, steps down and
 * progress. Both sources write Target, but the messages leave Data as it was, so a view has to
 * load again to see the new steps. Target is set before the step events are raised, so their
 * handlers may read it.
 */
using Newtonsoft.Json.Linq;
using Source.Core.Network.Socket;
using Source.Events.ChipOlymp.Components;
using Source.Events.ChipOlymp.Network;
using Source.Network.Endpoints.Heartbeat.Response;

namespace Source.Events.ChipOlymp;

/// <summary>The ladder up to the gods: large single wins lead up and pay, too many rounds without one lead down.</summary>
public sealed class Event() : BaseEvent<Event>("chipolymp", activateLevel: 1)
{
    public const string EVENT_TYPE = "biggest-winner2", LadderPath = "chipolymp/scenes/chipolymp", InfoPath = "chipolymp/scenes/infolayer";
    private const string LogTag = "chipolymp", StageUpKey = "suite_user_newBiggestWin2", StageDownKey = "suite_user_biggest-winner-climb-down";

    /// <summary>
    /// Having a listener also decides what the player sees: with none, OnStageUp shows a
    /// StepNotification, so a handler left behind would suppress it.
    /// </summary>
    public event Action<StageUpResponse>? StageUpTriggered;
    public event Action? StageDownTriggered;

    /// <summary>In percent: at 100 the player loses a rung.</summary>
    public event Action<float>? StageDownProgressUpdated;

    /// <summary>As last loaded.</summary>
    public Network.Data? Data { get; private set; }
    public StageUpResponse? StageUpData { get; private set; }

    /// <summary>What a single round has to win now.</summary>
    public long Target { get; private set; }

    // ---- its life

    protected override bool IsEvent(EventConfigResponseData config) => config.EventType == EVENT_TYPE;

    protected override void Activate(bool addTeaserable)
    {
        base.Activate(addTeaserable);
        App.Instance.Socket.AddParser(StageUpKey, new Parser(OnStageUp));
        App.Instance.Socket.AddParser(StageDownKey, new Parser(OnStageDown));
        SetDirty();
    }

    protected override void Deactivate()
    {
        base.Deactivate();
        App.Instance.Socket.RemoveParser(StageUpKey);
        App.Instance.Socket.RemoveParser(StageDownKey);
        SetDirty();
    }

    public override List<Teaser> GetTabTeaser() => CreateTeaserList(TeaserType.Tab, "chipolymp/teaser/tab teaser");
    public override List<Teaser> GetGameTeaser() => CreateTeaserList(TeaserType.Game, "chipolymp/prefabs/gameteaser");
    public override List<Teaser> GetFeatureTeaser() => CreateTeaserList(TeaserType.Feature, "chipolymp/teaser/eventfeature teaser");
    public override List<Teaser> GetBarTeaser() => CreateTeaserList(TeaserType.Bar, "chipolymp/teaser/eventbar teaser");

    // ---- the ladder

    /// <summary>False when it did not come; then the last one stays.</summary>
    public async Task<bool> SendGetLadderDataRequest()
    {
        // IsActive is asked after the wait, since the event may end meanwhile. An answer without
        // steps counts as failed too.
        if (await new GetRequest().RequestAsync() is not { Data: { Steps: not null } data } || !IsActive) return false;
        Log.Print("Ladder data received", LogTag);
        Data = data;
        // Zero when no step is marked as the current one.
        Target = data.Current?.Target ?? 0;
        return true;
    }

    private void OnStageUp(JObject payload)
    {
        Log.Print("Stage up data received", LogTag);
        StageUpData = payload.ToObject<StageUpResponse>()!;
        Target = StageUpData.NextTarget;
        if (StageUpTriggered is { } showing) showing(StageUpData);
        else App.Instance.Notifications.ShowNotification(new StepNotification(StageUpData));
    }

    /// <summary>
    /// A message without a type is dropped whole, and one without winAmount keeps the Target. Type
    /// "progress" with a climbDown of 40 only reports 40 percent; any other type raises
    /// StageDownTriggered first, then the progress if climbDown came along.
    /// </summary>
    private void OnStageDown(JObject payload)
    {
        if (payload.ReadText("type") is not { } type) return;
        Target = payload.Read<long>("winAmount") ?? Target;
        if (type != "progress")
        {
            Log.Print("Stage down triggered", LogTag);
            StageDownTriggered?.Invoke();
        }
        if (payload.Read<float>("climbDown") is { } percent) StageDownProgressUpdated?.Invoke(percent);
    }

    /// <summary>
    /// Drops a message whose payload is missing or no object, so the handlers can read theirs
    /// without a check.
    /// </summary>
    private sealed class Parser(Action<JObject> read) : IMessageParser
    {
        public void ParseMessage(JObject message)
        {
            if (message["payload"] is JObject payload) read(payload);
        }
    }
}
