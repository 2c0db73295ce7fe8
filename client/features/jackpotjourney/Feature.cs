using Source.Core.Payment;
using Source.Features.JackpotJourney.Network.Request;
using Source.Features.JackpotJourney.Network.Response;
using Source.Features.JackpotJourney.Network.Socket;
using static Source.Features.JackpotJourney.Feature.Enums;

namespace Source.Features.JackpotJourney;

/// <summary>A journey over a map: each stop is a game with small tasks, and at the end waits a treasure. The backend decides how far the player is.</summary>
public sealed partial class Feature() : BaseFeature<Feature>("jackpotjourney", activateLevel: 1)
{
    public const string Help = "jackpotjourney/scenes/JackpotJourneyHelp", Treasure = "jackpotjourney/scenes/JackpotJourneyTreasure",
        MapSelection = "jackpotjourney/scenes/JourneyMapSelection", NewStart = "jackpotjourney/scenes/JackpotJourneyNewStart";

    private const string Matcher = "_user_journey3", Timer = "time";

    private readonly RequestQueue _requests = new();
    private JourneyStatus _status = JourneyStatus.Locked;
    private DateTime _expireDateTime;

    private bool _isChoosing;

    /// <summary>The map that is being paid for.</summary>
    private GetMapsResponse.Map? _ordered;

    public JackpotJourneyParser? SocketParser { get; private set; }

    /// <summary>None before the first journey.</summary>
    public string? CurrentMap { get; private set; }
    public List<NodeData> Nodes { get; private set; } = [];
    public int StarsTotal { get; private set; }
    public int StarsCollected { get; private set; }

    /// <summary>Earned and not collected yet.</summary>
    public int StarsCollectable { get; private set; }

    /// <summary>Jokers that finish a task at once.</summary>
    public int FinishTaskPrice { get; private set; }

    /// <summary>All stars collected open the treasure. Nothing is complete before there is a journey.</summary>
    public JourneyStatus Status =>
        _status != JourneyStatus.Finished && StarsTotal > 0 && Nodes.Count > 0 && StarsTotal == StarsCollected ? JourneyStatus.Collectable : _status;

    /// <summary>Who has earned all stars may take his time; anybody else's journey is over, though the backend has not said so yet.</summary>
    private bool HasRunOut => _status == JourneyStatus.Running && TimeLeft < TimeSpan.Zero && StarsCollected + StarsCollectable < StarsTotal;

    public bool IsUnderWay => Status is JourneyStatus.Running or JourneyStatus.Collectable;
    public TimeSpan TimeLeft => _expireDateTime - App.Instance.Data.ServerTime;
    public bool RewardsCollectable => IsUnderWay && StarsCollectable > 0;
    public NodeData? FinalNode => Nodes.Find(node => node.Type == NodeType.RewardFinal);

    /// <summary>The farthest game with something to do; when all is done, simply the farthest.</summary>
    public Game? LatestGameTask
    {
        get
        {
            var games = Nodes.FindAll(node => node is { Type: NodeType.Game, Game.IsValid: true });
            return (games.FindAll(node => node is { status: NodeStatus.Running, TasksFinished: false }).MaxBy(node => node.index) ?? games.MaxBy(node => node.index))?.Game;
        }
    }

    // ---- its life

    protected override Task InitializeAsync()
    {
        SocketParser = new JackpotJourneyParser();
        App.Instance.Socket.AddParser(Matcher, SocketParser);
        SocketParser.TaskAchieved += TaskAchieved;
        App.Instance.Payment.Success += OnPaid;
        App.Instance.Payment.Ended += _ => _ordered = null;
        Learn(() => RefreshJourneyData(null), isOutdated: () => HasRunOut, isInWords: true, isPushed: true);
        return Task.CompletedTask;
    }

    protected override bool HasUserNotification() => RewardsCollectable || Status == JourneyStatus.Collectable;

    public override List<Teaser> GetRotationTeaser() => CreateTeaserList(TeaserType.Rotation, "jackpotjourney/teaser/Journey Rotation Teaser");
    public override List<Teaser> GetFeatureTeaser() => CreateTeaserList(TeaserType.Feature, "jackpotjourney/teaser/Feature Teaser");
    public override List<Teaser> GetBarTeaser() => CreateTeaserList(TeaserType.Bar, "jackpotjourney/teaser/Journey Bar Teaser");
    public override List<Teaser> GetTabTeaser() => CreateTeaserList(TeaserType.Tab, "jackpotjourney/teaser/Tab Teaser", condition: () => IsUnlocked);
    public override List<Teaser> GetGameTeaser() => CreateTeaserList(TeaserType.Game, "jackpotjourney/teaser/JourneyGameViewTeaser", condition: () => IsUnlocked);

    /// <summary>Asks how the journey stands. One question follows the other: an older answer must not take back a newer one.</summary>
    /// <param name="callback">Called in any case.</param>
    /// <returns>Whether the backend has told.</returns>
    public static async Task<bool> RefreshJourneyData(Action<Feature>? callback)
    {
        var journey = Instance;
        var answer = await journey._requests.Run(() => new StatusRequest().RequestAsync());
        if (journey.IsAlive()) callback?.Invoke(journey);
        return answer != null;
    }

    public void SetStatusData(StatusResponse response)
    {
        if (response.Data is not { } data) return;
        CurrentMap = data.Map;
        _status = data.Status;
        (StarsTotal, StarsCollected, StarsCollectable) = (data.StarsTotal, data.StarsCollected, data.StarsAchieved);
        FinishTaskPrice = data.JokerPrices?.TaskFinish ?? 0;
        _expireDateTime = UnixTime.ToDateTime(data.Expired);
        FollowTime();
        Nodes = data.Nodes ?? [];
        SetDirty();
        AddTeaser();
    }

    /// <summary>When the time is over the backend says, once, what became of the journey.</summary>
    private void FollowTime()
    {
        this.ClearDelayedActionWithId(Timer);
        if (TimeLeft <= TimeSpan.Zero) return;
        this.DelayActionWithId(Timer, () =>
        {
            // Its clock may be a little behind.
            if (TimeLeft > TimeSpan.FromSeconds(-1)) return;
            this.ClearDelayedActionWithId(Timer);
            _ = RefreshJourneyData(null);
        }, 1, loops: -1);
    }

    private void TaskAchieved(int taskId) => _ = RefreshJourneyData(null);

    // ---- where the player goes on

    public void OpenJourneyMap()
    {
        if (!App.Instance.Scenes.LetIn(this)) return;
        var isStillHere = Conductor.Here();
        new GetMapsRequest().Request(answer =>
        {
            if (isStillHere()) EnterJourney(answer);
        }, _ =>
        {
            // The selection says that there are no maps, and asks again.
            if (isStillHere()) ShowMapSelection(null);
        });
    }

    private void EnterJourney(GetMapsResponse answer)
    {
        if (answer.Data?.Maps is not { } maps) Log.Error("JourneyFeature OpenJourneyMap - mapResponse.Data.Maps is not set!");
        else if (maps.Count == 1 && IsUnderWay) ContinueJourney();
        else ShowMapSelection(new SceneParameter("mapsList", answer));
    }

    public void ShowMapSelection(SceneParameter? parameters)
    {
        if (IsActive) App.Instance.Scenes.ShowOverlayScene(MapSelection, parameters);
    }

    public void CloseMapSelectScene()
    {
        App.Instance.Scenes.CloseScene(NewStart);
        App.Instance.Scenes.CloseScene(MapSelection);
    }

    public void ContinueJourney()
    {
        if (!IsActive) App.Instance.Scenes.ShowPopupScene(Help);
        else if (Status == JourneyStatus.Collectable) App.Instance.Scenes.ShowPopupScene(Treasure);
        else if (Status == JourneyStatus.Running) Play(LatestGameTask);
        else ShowMapSelection(null);
    }

    /// <summary>Starts the game with the journey beside it. One that runs already only needs the journey.</summary>
    public void Play(Game? game)
    {
        var scenes = App.Instance.Scenes;
        if (game == null) return;
        if (!scenes.IsPlaySceneActive || scenes.PlayScene is not { } running || running.Game != game)
        {
            App.Instance.Data.Games.PlayGame(game, this);
            return;
        }
        running.ShowGameTeaser(this);
        CloseMapSelectScene();
    }

    // ---- beginning a journey

    /// <returns>Whether the player is on his way.</returns>
    public async Task<bool> ActivateMap(string mapSlug, int jokerPrice)
    {
        // A second tap may come while the screen is closing.
        if (IsUnderWay && CurrentMap == mapSlug) return false;
        if (jokerPrice != 0 && App.Instance.Data.User.TryJokerBailout(jokerPrice, () => { }))
        {
            App.Instance.Scenes.CloseScene(NewStart);
            return false;
        }
        if (_isChoosing) return false;
        _isChoosing = true;
        var isStillHere = Conductor.Here();
        bool hasBegun = await new SelectMapRequest(mapSlug, jokerPrice).RequestAsync() != null;
        await RefreshJourneyData(null);
        _isChoosing = false;
        if (hasBegun && isStillHere()) Depart();
        return hasBegun;
    }

    public void PurchaseMap(GetMapsResponse.Map? selectedMap)
    {
        if (selectedMap is not { Slug: { } slug, ShopItem: { } item })
        {
            Log.Error("PurchaseMap param selectedMap is null");
            return;
        }
        if (App.Instance.Payment.IsPurchasing) return;
        _ordered = selectedMap;
        _ = CartPurchase.BuyAsync(new GetPurchaseMapDataRequest(slug), answer =>
        {
            if (answer.Data?.ShoppingCartId is { Length: > 0 } cart) return cart;
            Log.Error("PurchaseMap response ShoppingCartId ist not set Slug:" + slug);
            return null;
        }, item.PricePoint, null, "Nobody sells maps for ");
    }

    /// <summary>Other purchases change nothing here. One from before a restart brings its map, but must not pull the player away from what he does.</summary>
    private async void OnPaid(StoreProduct product)
    {
        bool isOwn = _ordered != null && product.Definition.Id == StoreHelper.GetProductIdentifier(_ordered.ShopItem!.PricePoint, true);
        var map = _ordered?.Slug;
        await RefreshJourneyData(null);
        if (isOwn && this.IsAlive() && IsUnderWay && CurrentMap == map) Depart();
    }

    private void Depart()
    {
        CloseMapSelectScene();
        Play(LatestGameTask);
    }

    // ---- collecting: false when the backend did not do it

    /// <param name="from">Where a present flies from.</param>
    public static async Task<bool> CollectNode(int nodeIndex, Transform? from = null)
    {
        if (await new NodeCollectRequest(nodeIndex).RequestAsync() == null) return false;
        // The treasure has a screen of its own, from which it flies.
        if (Instance.Nodes.Find(node => node.index == nodeIndex) is { Type: NodeType.RewardMilestone, status: NodeStatus.Running } present)
        {
            // It flies once, however often he taps before the map is new.
            present.status = NodeStatus.Finished;
            App.Instance.Purse.Fly(from, present.Rewards);
        }
        _ = RefreshJourneyData(null);
        return true;
    }

    public Task<bool> CollectFinalReward() => FinalNode is { } last ? CollectNode(last.index) : Task.FromResult(false);

    /// <summary>The answer holds the whole journey, so it waits for its turn.</summary>
    public Task<bool> CollectTask(int nodeIndex, int taskId) =>
        _requests.Run(async () => await new TaskCollectRequest(nodeIndex, taskId).RequestAsync() != null);
}
