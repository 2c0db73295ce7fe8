using Newtonsoft.Json.Linq;
using Source.Core.Network.Socket;
using Source.Network.Endpoints.Heartbeat.Response;

namespace Source.Events.CommunityEvent;

/// <summary>All players fill milestones together, and each pays those who helped.</summary>
public sealed class Event() : BaseEvent<Event>("communityevent", activateLevel: 1), IMessageParser
{
    public const string LogTag = "community-event";

    private const string Matcher = "_broadcast_community-event", MainScene = "communityevent/scenes/mainscene", CollectPopup = "communityevent/scenes/collectpopup";

    /// <summary>Not all players ask for the next milestone in the same second.</summary>
    private const int FirstSecond = 5, LastSecond = 14;

    public CommunityEventDataController DataController { get; private set; } = new();

    public event Action? ProgressUpdate;

    /// <summary>Until then players can pay in; what is left of the event is there to collect.</summary>
    public override DateTime EventEndTime => DataController.IsCommunityEventActive() ? UnixTime.ToDateTime(DataController.EventEndTime()) : base.EventEndTime;

    public TimeSpan TimeUntilEnd => EventEndTime - App.Instance.Data.ServerTime is var left && left > TimeSpan.Zero ? left : TimeSpan.Zero;

    protected override bool IsEvent(EventConfigResponseData responseData) => responseData.EventType == "community-event";

    protected override void Activate(bool addTeaserable)
    {
        base.Activate(addTeaserable: false);
        DataController = new CommunityEventDataController();
        DataController.GetDataReceived += SetDirty;
        DataController.CollectDataReceived += SetDirty;
        Learn(DataController.RequestGet);
        App.Instance.Socket.AddParser(Matcher, this);
        App.Instance.Teasers.Add(this);
    }

    protected override void Deactivate()
    {
        base.Deactivate();
        App.Instance.Socket.RemoveParser(Matcher);
        // What is left is booked at the end; there is nothing to collect any more, and nothing to watch.
        App.Instance.Scenes.CloseScene(CollectPopup);
        App.Instance.Scenes.CloseScene(MainScene);
    }

    public override List<Teaser> GetRotationTeaser() => CreateTeaserList(TeaserType.Rotation, "communityevent/teaser/Rotation Teaser");

    public void ParseMessage(JObject data)
    {
        var payload = data?["payload"] as JObject;
        var news = (payload?["event"] as JValue)?.Value as string;
        Log.Print("Community Event - Socket update - " + news, LogTag);
        if (news == "milestone-finished")
        {
            DataController.Land();
            ProgressUpdate.InvokeEach();
            this.DelayAction(() =>
            {
                if (IsActive) _ = DataController.RequestGet();
            }, Random.Shared.Next(FirstSecond, LastSecond + 1));
        }
        else if (news == "progress-update")
        {
            DataController.SetProgress(payload!.Read<int>("progress") ?? 0);
            ProgressUpdate.InvokeEach();
        }
    }

    /// <summary>With fresh data. Who can't have them hears so now, not minutes later.</summary>
    public async void ShowMainView()
    {
        Log.Print("Event/ShowMainView - RequestGet", LogTag);
        var isStillHere = Conductor.Here();
        bool isKnown = await DataController.RequestGet();
        if (!isStillHere()) return;
        if (isKnown) ShowMainScene();
        else App.Instance.ShowError(App.Instance.Localization.GetTranslatedText("communityevent.no_answer"), null, "");
    }

    public void ShowMainScene()
    {
        Log.Print("Event - ShowMainScene", LogTag);
        if (App.Instance.Scenes.DoesSceneExist(MainScene)) App.Instance.Scenes.ShowOverlayScene(MainScene, null, _ => OfferReward());
        else Log.Error("community-event - mainscene has no file to load!", LogTag);
    }

    /// <summary>The balloon may be past the island that pays, and the tap on the sign meant its reward.</summary>
    private void OfferReward()
    {
        if (DataController.HasCollectableReward()) OpenCollectPopup();
    }

    public void ShowCollectView()
    {
        if (!App.Instance.Scenes.DoesSceneExist(CollectPopup))
        {
            Log.Error("community-event - collectpopup has no file to load!", LogTag);
            return;
        }
        // Who watches the landing gets it there.
        App.Instance.Scenes.Conductor.Suggest(Unasked.Gift, CollectPopup, isWanted: () => DataController.HasCollectableReward(),
            over: App.Instance.Scenes.CurrentOverlayScene as CommunityEventScene);
    }

    /// <summary>The player has tapped on what waits.</summary>
    public void OpenCollectPopup() => App.Instance.Scenes.ShowPopupScene(CollectPopup);

    protected override bool HasUserNotification() => DataController.HasCollectableReward();

    /// <summary>"12 000 Chips".</summary>
    internal static string Describe(SerializedReward? reward) => reward?.ToReward() is { } shown ? $"{shown.AmountText} {shown.Name}" : " ";
}
