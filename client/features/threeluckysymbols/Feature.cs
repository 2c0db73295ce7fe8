/*
 * Holds the player's current card and decides when to ask the backend for one, when to show it and
 * when to look for the next. It is either waiting, with handlers on heartbeats and on the
 * inventory, or has stopped waiting because Init has sent a request. The answer lands in Data, and
 * a card that can be played is opened at once or suggested to the conductor. The scene then plays
 * it through SendRevealRequest and SendCollectRequest, which put the backend's newer card into
 * Data. When the card scene is removed, OnSceneRemoved starts the waiting again, at once or after
 * a rest.
 */
using Source.Data.Inventory;
using Source.Features.ThreeLuckySymbols.Network.Request;
using Source.Features.ThreeLuckySymbols.Network.Response;
using Source.Network.Endpoints.Heartbeat;

namespace Source.Features.ThreeLuckySymbols;

/// <summary>A scratch card. It comes by itself when the player has one, and waits for the next one afterwards.</summary>
public sealed class Feature() : BaseFeature<Feature>("threeluckysymbols", activateLevel: 1)
{
    public const string DefaultScenePath = "threeluckysymbols/scenes/threeluckysymbolsscene",
        JokerScenePath = "threeluckysymbolsjoker/scenes/threeluckysymbolsjokerscene",
        PrizesScenePath = "threeluckysymbols/scenes/threeluckyprizesscene", InvalidScenePath = "", InventoryItemType = "match-three-card";

    private const string LogTag = "match3", Rest = "rest";
    private const double TimeToRest = 600;

    private readonly RequestQueue _reveals = new();
    /// <summary>
    /// _isWaiting is true exactly while the two handlers of Wait are subscribed. _isAskedByPlayer
    /// is kept here because it is needed only when the answer to Init arrives.
    /// </summary>
    private bool _isWaiting, _isAskedByPlayer;

    /// <summary>None until the first answer.</summary>
    public Common.Data? Data { get; private set; }

    private static DataManager Manager => App.Instance.Data;

    /// <summary>Whether the last heartbeat or the inventory names a card.</summary>
    private static bool HasCard => Manager.CurrentHeartbeat?.Response?.MatchThree?.Active == true
        || Manager.User.Inventory.Available.Any(item => item.Type == InventoryItemType);

    // ---- waiting for a card

    protected override Task InitializeAsync()
    {
        App.Instance.Scenes.SceneRemoved += OnSceneRemoved;
        if (HasCard) Init();
        else Wait();
        AddTeaser();
        return Task.CompletedTask;
    }

    public override List<Teaser> GetFeatureTeaser() => CreateTeaserList(TeaserType.Feature, "threeluckysymbols/teaser/Feature Teaser");

    protected override bool HasUserNotification() => IsCardWaiting;

    private void Wait()
    {
        // Wait is reached from several places, and a second subscription would make one heartbeat
        // call Init twice.
        if (_isWaiting) return;
        _isWaiting = true;
        Manager.HeartbeatReceived += OnHeartBeatReceived;
        Manager.User.Inventory.ItemAdded += OnInventoryItemAdded;
    }

    private void StopWaiting()
    {
        // Also runs when nothing is subscribed, as after a purchase during the rest; removing a
        // handler that is not there does nothing in C#.
        _isWaiting = false;
        Manager.HeartbeatReceived -= OnHeartBeatReceived;
        Manager.User.Inventory.ItemAdded -= OnInventoryItemAdded;
    }

    public void OnHeartBeatReceived(HeartbeatRequest request)
    {
        if (HasCard) Init();
    }

    public void OnInventoryItemAdded(InventoryItem item)
    {
        if (item.Type == InventoryItemType) Init();
    }

    // ---- the card

    /// <summary>Asks for the card and shows it.</summary>
    /// <param name="isAskedByPlayer">He has just bought it: it opens at once.</param>
    public void Init(bool isAskedByPlayer = false)
    {
        _isAskedByPlayer = isAskedByPlayer;
        // Must come before the request: a heartbeat that arrives while the answer is pending would
        // otherwise ask again. If the request fails, Wait subscribes anew, and the next heartbeat
        // that names a card tries once more.
        StopWaiting();
        new InitRequest().Request(OnInitRequestSuccess, _ => Wait());
    }

    public void OnInitRequestSuccess(DefaultResponse response)
    {
        Data = response.Data;
        SetDirty();
        // True both for no card and for a collected one; otherwise card is set and still to be
        // played.
        if (Data is not { State: not Common.State.Collected } card)
        {
            Wait();
            return;
        }
        // Nobody waits any more: a card that cannot be shown must not come back with each heartbeat.
        if (!card.IsWhole) Log.Error("The card is incomplete", LogTag);
        else if (card.Type == "prizes") Log.Error("Match3 - PrizesScenePath not implemented yet!", LogTag);
        else if (card.Type is not ("joker" or "chips")) Log.Error("Match3 - InvalidScenePath not implemented yet! Type: " + card.Type, LogTag);
        else if (_isAskedByPlayer) App.Instance.Scenes.ShowOverlayScene(CardPath);
        else App.Instance.Scenes.Conductor.Suggest(Unasked.Gift, CardPath, isWanted: () => IsCardWaiting, type: ScenesManager.SceneType.Overlay);
    }

    /// <summary>
    /// The one test for a playable card, shared by the notification, by the conductor's suggestion
    /// and by OpenCard, which leads to the shop when it fails.
    /// </summary>
    private bool IsCardWaiting => Data is { IsWhole: true, Type: "joker" or "chips", State: not Common.State.Collected };
    private string CardPath => Data?.Type == "joker" ? JokerScenePath : DefaultScenePath;

    public void OpenCard() => App.Instance.Scenes.ShowOverlayScene(IsCardWaiting ? CardPath : Scenes.BuyScene.Address);

    /// <summary>The next card may be there already. One that the player left unfinished comes back later, not at once.</summary>
    public void OnSceneRemoved(string scenePath)
    {
        if (!scenePath.Equals(DefaultScenePath, StringComparison.OrdinalIgnoreCase) && !scenePath.Equals(JokerScenePath, StringComparison.OrdinalIgnoreCase)) return;
        // Missing data counts as unfinished too, since null differs from Collected. The action has
        // an id so that a card finished in the meantime can cancel the rest below.
        if (Data?.State != Common.State.Collected)
        {
            this.DelayActionWithId(Rest, Wait, TimeToRest);
            return;
        }
        this.ClearDelayedActionWithId(Rest);
        Wait();
        App.Instance.Session.Reload(false);
    }

    // ---- playing

    /// <summary>Quick taps are taken one after the other, and those that come too late not at all.</summary>
    public async void SendRevealRequest(int tileIndex, Action<int> successCallback, Action errorCallback) => await _reveals.Run(async () =>
    {
        // Checked inside the queue and not at the tap, so it sees the Data that the reveal before
        // it left behind. Two quick taps on place 4 send one request: the second finds 4 in
        // Revealed and ends without a callback.
        if (Data is { State: Common.State.Collectable or Common.State.Collected } || Data?.Revealed.Contains(tileIndex) == true) return false;
        if (await new RevealRequest(tileIndex).RequestAsync() is not { Data: { IsWhole: true } card }) return false;
        Data = card;
        bool isRevealed = card.Revealed.Contains(tileIndex);
        if (isRevealed) successCallback(tileIndex);
        else
        {
            Log.Error("Requested tile not in reveal response", LogTag);
            errorCallback();
        }
        return isRevealed;
    });

    public async void SendCollectRequest(Action<bool> successCallback)
    {
        var answer = await new CollectRequest().RequestAsync();
        // The callback learns only whether an answer came. Data changes only for a whole card in
        // state Collected, and that state is what OnSceneRemoved looks for.
        if (answer?.Data is { IsWhole: true, State: Common.State.Collected } card) Data = card;
        successCallback(answer != null);
    }

    public override void HandleReward(ref string key, SerializedReward serializedReward)
    {
        foreach (var from in (string[])["matchthreechips", "matchthree_chips", "match_three_chips", "match_three", "matchthree", "matchthreecard"])
            RewardHelper.RemapKey(ref key, from, "matchthree_blue");
    }
}
