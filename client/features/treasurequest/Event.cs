/*
 * Keeps the player's game state and carries the board's requests to the backend. Activation hooks
 * up the socket parser and asks for the state. From then on each request goes through Send, which
 * queues it, stores the answer in Data and marks the event dirty. Pushes take the other path,
 * through Merge, and change the same Data in place. Screens read Data, await the requests and open
 * one another from here.
 */
using Newtonsoft.Json.Linq;
using Source.Events.TreasureQuest.Components.Rewards;
using Source.Events.TreasureQuest.Network;
using Source.Network.Endpoints.Heartbeat.Response;

namespace Source.Events.TreasureQuest;

/// <summary>A board in the jungle: throws of two dice, earned by playing, lead to one treasure after the other.</summary>
public sealed class Event() : BaseEvent<Event>("treasurequest", activateLevel: 1)
{
    public const string TabTeaserPath = "treasurequest/teaser/Tab Teaser", GameTeaserPath = "treasurequest/ingame/GameView Teaser";
    public const string BarTeaserPath = "treasurequest/teaser/featureteaser/EventBar Teaser", FeatureTeaserPath = "treasurequest/teaser/featureteaser/EventFeature Teaser";
    public const string GameScenePath = "treasurequest/Scenes/GameScene", InfoLayerPath = "treasurequest/Scenes/InfoLayer", NoDiceLayerPath = "treasurequest/Scenes/NoDiceLayer",
        BuyDiceLayerPath = "treasurequest/Scenes/BuyDiceLayer", RewardLayer = "treasurequest/Scenes/RewardLayer", FinalRewardLayer = "treasurequest/Scenes/FinalRewardLayer",
        NextStageLayer = "treasurequest/Scenes/NextStageLayer";
    public const string SocketMatcher = "_user_board-game2";

    private readonly RequestQueue _requests = new();
    private TreasureQuestSocketParser? _parser;

    /// <summary>Each answer replaces it; pushes change it. None until the backend has told.</summary>
    public DataResponse? Data { get; private set; }

    // ---- its life

    protected override bool IsEvent(EventConfigResponseData responseData) => responseData.EventType == "board-game";

    protected override void Activate(bool addTeaserable)
    {
        base.Activate(addTeaserable);
        if (_parser == null)
        {
            _parser = new TreasureQuestSocketParser();
            App.Instance.Socket.AddParser(SocketMatcher, _parser);
        }
        // Taken off before it is put on, so that a repeated activation leaves one subscription;
        // otherwise a single push would be merged several times.
        _parser.OnReceived -= Merge;
        _parser.OnReceived += Merge;
        Learn(() => SendGetGameInfoRequest());
    }

    protected override void Deactivate()
    {
        base.Deactivate();
        // Only the subscription ends. The parser stays in its field and with the socket, so the
        // next activation reuses it and adds no second one.
        _parser?.OnReceived -= Merge;
        SetDirty();
    }

    private void Merge(JObject news)
    {
        // A push may come before the first answer. It then fills a blank state, in which Stage is
        // 0 and the rewards are null until an answer replaces it.
        Data ??= new DataResponse();
        Data.UpdateData(news);
        SetDirty();
    }

    /// <summary>
    /// While Data is null neither pattern matches. No throws at a progress of 100 gives true, no
    /// throws at 99.5 gives false.
    /// </summary>
    protected override bool HasUserNotification() => Data is { AmountThrows: > 0 } or { Progress: >= 100 };

    public override List<Teaser> GetFeatureTeaser() => CreateTeaserList(TeaserType.Feature, FeatureTeaserPath);
    public override List<Teaser> GetBarTeaser() => CreateTeaserList(TeaserType.Bar, BarTeaserPath);
    public override List<Teaser> GetTabTeaser() => CreateTeaserList(TeaserType.Tab, TabTeaserPath);
    public override List<Teaser> GetGameTeaser() => CreateTeaserList(TeaserType.Game, GameTeaserPath);

    // ---- playing: false when the backend did not do it

    /// <param name="callback">What the player is waiting for; so he also hears when it fails.</param>
    public async Task<bool> SendGetGameInfoRequest(Action? callback = null)
    {
        // Without a callback, as when Activate asks, the request gets tellsErrors as false,
        // because nobody is waiting for it.
        bool isKnown = await Send(new GetLatestGameInfoRequest(tellsErrors: callback != null));
        if (isKnown) callback?.Invoke();
        return isKnown;
    }

    public Task<bool> SendRunPendingGameRequest() => Send(new RunPendingGameRequest());
    public Task<bool> SendDiceRollRequest() => Send(new DiceRollRequest());
    public Task<bool> SendDiceBuyRequest() => Send(new DiceBuyRequest());
    public Task<bool> SendCollectDiceRewardsRequest() => Send(new CollectDiceRewardsRequest());
    public Task<bool> SendCollectFieldRewardRequest() => Send(new CollectFieldRewardRequest());
    public Task<bool> SendCollectFinalRewardRequest() => Send(new CollectFinalRewardRequest());

    private Task<bool> Send(TreasureQuestRequest request) => _requests.Run(async () =>
    {
        // IsActive is read after the wait, since the event may end meanwhile; such an answer is
        // dropped and Data stays as it was.
        if (await request.RequestAsync() is not { Data: { } answer } || !IsActive) return false; // failed, or the event is over
        answer.ModifiedBy = request.Source;
        Data = answer;
        SetDirty();
        return true;
    });

    // ---- screens

    /// <summary>The board opens once it is known how the game stands.</summary>
    public void EnterBoard()
    {
        // Taken before the request and asked after it, so that a late answer does not open the
        // board over another screen.
        var isStillHere = Conductor.Here();
        _ = SendGetGameInfoRequest(() =>
        {
            if (isStillHere()) OpenGameScene();
        });
    }

    public void OpenGameScene() => App.Instance.Scenes.ShowOverlayScene(GameScenePath);
    public void OpenInfoLayer() => App.Instance.Scenes.ShowPopupScene(InfoLayerPath);
    public void OpenNoDiceLayer() => App.Instance.Scenes.ShowPopupScene(NoDiceLayerPath);
    public void OpenBuyDiceLayer() => App.Instance.Scenes.ShowPopupScene(BuyDiceLayerPath);
    public void OpenFinalRewardLayer() => App.Instance.Scenes.ShowPopupScene(FinalRewardLayer);
    public void OpenNextStageLayer() => App.Instance.Scenes.ShowPopupScene(NextStageLayer);

    /// <summary>
    /// RewardLayer reads both values under these same keys, and closes at once when the list is
    /// missing or empty.
    /// </summary>
    public void OpenRewardLayer(RewardType type, IEnumerable<SerializedReward> rewards) =>
        App.Instance.Scenes.ShowPopupScene(RewardLayer, new SceneParameter("rewards", rewards.Together().ConvertAll(reward => reward.ToReward())) { ["type"] = type });
}
