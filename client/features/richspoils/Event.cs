using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Source.Events.RichSpoils.Network;
using Source.Events.RichSpoils.Network.Socket;
using Source.Network.Endpoints.Heartbeat.Response;

namespace Source.Events.RichSpoils;

/// <summary>Suitcases are earned by playing. With all of them the player locks one, opens the others, and haggles with a banker over his own.</summary>
public sealed class Event() : BaseEvent<Event>("richspoils", activateLevel: 1)
{
    public const string RichSpoilsSocketMatcher = "suite_user_deal-or-no-deal";
    public const string FeatureTeaserPath = "richspoils/teaser/EventFeature Teaser", BarTeaserPath = "richspoils/teaser/Bar Teaser";
    public const string TabTeaserPath = "richspoils/teaser/Tab Teaser", GameTeaserPath = "richspoils/ingame/Game Teaser";
    public const string GameScenePath = "richspoils/Scenes/GameScene", InfoScenePath = "richspoils/Scenes/InfoScene";

    private static readonly JsonSerializerSettings Replaced = new() { ObjectCreationHandling = ObjectCreationHandling.Replace };

    private readonly RequestQueue _requests = new();
    private RichSpoilsParser? _parser;

    /// <summary>Each answer replaces it. None until the backend has told.</summary>
    public DataResponse? Data { get; private set; }

    /// <summary>How the player's own suitcase looked when he locked it: the screen deals out the others anew each time.</summary>
    public string OwnLeather { get; set; } = "ruby";

    // ---- its life

    protected override bool IsEvent(EventConfigResponseData responseData) => responseData.EventType == "DEAL-OR-NO-DEAL";

    protected override void Activate(bool addTeaserable)
    {
        base.Activate(addTeaserable);
        if (_parser == null)
        {
            _parser = new RichSpoilsParser();
            App.Instance.Socket.AddParser(RichSpoilsSocketMatcher, _parser);
        }
        _parser.OnReceived -= UpdateFromNews;
        _parser.OnReceived += UpdateFromNews;
        Learn(() => SendUserInitRequest());
    }

    protected override void Deactivate()
    {
        base.Deactivate();
        _parser?.OnReceived -= UpdateFromNews;
        SetDirty();
    }

    /// <summary>News hold the whole state, too. Should something be missing, it stays as it was.</summary>
    private void UpdateFromNews(JObject news)
    {
        var data = Data ?? new DataResponse();
        JsonConvert.PopulateObject(news.ToString(), data, Replaced);
        UpdateEventData(data, ModifiedBy.Socket);
    }

    private void UpdateEventData(DataResponse? inData, ModifiedBy inModifyBy)
    {
        if (inData == null) return;
        inData.ModifiedBy = inModifyBy;
        Data = inData;
        SetDirty();
    }

    protected override bool HasUserNotification() => Data is { IsFull: true };

    public override List<Teaser> GetFeatureTeaser() => CreateTeaserList(TeaserType.Feature, FeatureTeaserPath);
    public override List<Teaser> GetBarTeaser() => CreateTeaserList(TeaserType.Bar, BarTeaserPath);
    public override List<Teaser> GetTabTeaser() => CreateTeaserList(TeaserType.Tab, TabTeaserPath);
    public override List<Teaser> GetGameTeaser() => CreateTeaserList(TeaserType.Game, GameTeaserPath);

    // ---- playing: false when the backend did not do it

    /// <param name="onComplete">What the player is waiting for; so he also hears when it fails.</param>
    public async Task<bool> SendUserInitRequest(Action? onComplete = null)
    {
        bool isKnown = await Send(new UserInitRequest(tellsErrors: onComplete != null));
        if (isKnown) onComplete?.Invoke();
        return isKnown;
    }

    public Task<bool> SendSetLockedRequest(string valueIndex) => Send(new SetLockedRequest(valueIndex));
    public Task<bool> SendSetPickedRequest(string valueIndex) => Send(new SetPickedRequest(valueIndex));
    public Task<bool> SendTakeOfferRequest() => Send(new TakeOfferRequest());
    public Task<bool> SendRejectOfferRequest() => Send(new RejectOfferRequest());
    public Task<bool> SendClaimRequest() => Send(new ClaimRequest());

    private Task<bool> Send(RichSpoilsRequest request) => _requests.Run(async () =>
    {
        if (await request.RequestAsync() is not { } answer || !IsActive) return false; // failed, or the event is over
        UpdateEventData(answer.Dond, request.Source);
        return true;
    });

    // ---- screens

    public void OpenInfoScene() => App.Instance.Scenes.ShowOverlayScene(InfoScenePath);

    /// <summary>Once it is known how the game stands.</summary>
    public void OpenGameScene()
    {
        var isStillHere = Conductor.Here();
        _ = SendUserInitRequest(() =>
        {
            if (isStillHere()) App.Instance.Scenes.ShowOverlayScene(GameScenePath);
        });
    }
}
