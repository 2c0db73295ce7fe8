/*
 * Runs the dinosaur dig for the client: it finds the game server, keeps one connection to it and
 * gathers what it tells. Activate lets ConnectService ask the backend for the address, open a
 * Service and then add the teaser. The service's events go through the Update methods into Data,
 * and SetDirty reports each change. Actions of the player go the other way as separate requests,
 * whose failures come back as ActionFailed or PurchaseRefused. Screens read Data and open the
 * popup layers from here.
 */
using Source.Events.DinoDigger.Components.GameMap;
using Source.Events.DinoDigger.Network;
using Source.Events.DinoDigger.Network.Responses;
using Source.Events.DinoDigger.Network.Socket;
using Source.Network.Endpoints.Heartbeat;
using Source.Network.Endpoints.Heartbeat.Response;

namespace Source.Events.DinoDigger;

/// <summary>A dig for bones on a map where others dig, too. How it stands is told by a socket of its own, as long as the event runs.</summary>
public sealed class Event() : BaseEvent<Event>("dinodigger", activateLevel: 1)
{
    public const string GameTeaserPath = "dinodigger/teaser/GameView Teaser", TabTeaserPath = "dinodigger/teaser/Tab Teaser";
    public const string FeatureTeaserPath = "dinodigger/teaser/EventFeature Teaser", BarTeaserPath = "dinodigger/teaser/EventBar Teaser";
    public const string RewardLayerPath = "dinodigger/Scenes/RewardsLayer", InfoLayerPath = "dinodigger/Scenes/InfoLayer", ShopLayerPath = "dinodigger/Scenes/ShopLayer";

    /// <summary>What the player wanted was not done.</summary>
    public event Action? ActionFailed, PurchaseRefused;

    /// <summary>None until the game server has told something.</summary>
    public EventData? Data { get; private set; }
    public Service? Service { get; private set; }

    // ---- its life

    protected override bool IsEvent(EventConfigResponseData responseData) => responseData is { EventType: "competitions3", SubType: "dino-digger" };

    protected override void Activate(bool addTeaserable)
    {
        // Passes false whatever the caller asked for: AddTeaser is handed to ConnectService
        // instead, which calls it only after a service has been set up.
        base.Activate(false);
        // An address ends with the session.
        Learn(() => ConnectService(AddTeaser), isOutdated: () => Service?.SocketState is null or PushState.Reconnecting);
    }

    protected override void Deactivate()
    {
        base.Deactivate();
        CloseService();
        SetDirty();
    }

    /// <summary>
    /// Deactivate may have closed the service already; CloseService does nothing the second time.
    /// </summary>
    protected override void OnDestroy() => CloseService();

    /// <summary>
    /// Before the first record Data is null, which counts as no news.
    /// </summary>
    protected override bool HasUserNotification() => Data is { HasNews: true };

    public override List<Teaser> GetGameTeaser() => CreateTeaserList(TeaserType.Game, GameTeaserPath);
    public override List<Teaser> GetFeatureTeaser() => CreateTeaserList(TeaserType.Feature, FeatureTeaserPath);
    public override List<Teaser> GetBarTeaser() => CreateTeaserList(TeaserType.Bar, BarTeaserPath);
    public override List<Teaser> GetTabTeaser() => CreateTeaserList(TeaserType.Tab, TabTeaserPath);

    // ---- the connection

    /// <summary>Asks where the game server is and connects anew.</summary>
    /// <returns>Whether the backend has told.</returns>
    public async Task<bool> ConnectService(Action? callback)
    {
        // No answer means false, and an older service stays as it is, because it is closed only
        // further down.
        if (await new InitDataRequest().RequestAsync() is not { } answer) return false;
        if (!IsActive || answer.Data?.Socket is not { Host.Length: > 0 } socket) return true; // the event may be over by now
        // The old connection goes only now that a new address is at hand, so that two services do
        // not both write into Data.
        CloseService();
        // EIO=4 and transport=websocket are the handshake of Engine.IO, the layer below Socket.IO.
        // The user's id is escaped so that a sign such as "&" cannot end the parameter early:
        // "a&b" becomes "a%26b".
        Service = new Service($"{socket.Host}{socket.Path}/?EIO=4&transport=websocket&userId={Uri.EscapeDataString(App.Instance.UserId)}");
        // All handlers are attached before Connect, so that the first messages already find them.
        Service.OnDetectorDataChanged += UpdateDetectorData;
        Service.OnLastGameDataUpdated += UpdateLastGameData;
        Service.OnGameStatusChanged += UpdateGameStatus;
        Service.OnShovelDataChanged += UpdateShovelData;
        Service.OnUserDataUpdated += UpdateUserData;
        Service.OnGameDataUpdated += UpdateGameData;
        Service.Connect(false);
        callback?.Invoke();
        return true;
    }

    private void CloseService()
    {
        Service?.Reset();
        Service?.Close();
        Service = null;
    }

    /// <summary>
    /// The type of the record picks the matching overload of EventData.UpdateData.
    /// </summary>
    public void UpdateUserData(UserData data) => Update(state => state.UpdateData(data));
    public void UpdateDetectorData(DetectorData data) => Update(state => state.UpdateData(data));
    public void UpdateShovelData(ShovelData data) => Update(state => state.UpdateData(data));
    public void UpdateGameData(GameData data) => Update(state => state.UpdateData(data));
    public void UpdateLastGameData(LastGameData data) => Update(state => state.UpdateData(data));
    public void UpdateGameStatus(GameStatus status) => Update(state => state.UpdateStatus(status));

    private void Update(Action<EventData> change)
    {
        // The first message of any kind creates Data; later ones change the same object, so a
        // reference to it stays current. SetDirty follows the change, so that whoever reacts finds
        // the new state.
        change(Data ??= new EventData());
        SetDirty();
    }

    // ---- what the player does

    public void TriggerAction(string gameAction, Tile tile)
    {
        // The coordinates come from the tile's own record; a tile that has none yet sends nothing.
        if (tile.Data is { } data) Send(new TriggerGameActionRequest(gameAction, data.X, data.Y));
    }

    /// <summary>
    /// Only a failure is handled here. A purchase that succeeds changes nothing in Data by itself.
    /// </summary>
    public void SendBuyGameItemRequest(ShopData item) => new BuyGameItemRequest(item.Id, item.Price).Request(null, _ => PurchaseRefused?.Invoke());

    private void Send(GameRequest request) => request.Request(null, _ => ActionFailed?.Invoke());

    /// <summary>
    /// The scene gets its list under the name "items"; the reward layer uses "rewards". Whoever
    /// renames a key must do so on the reading side, too.
    /// </summary>
    public void OpenShopLayer(List<ShopData> itemsData) => App.Instance.Scenes.ShowPopupScene(ShopLayerPath, new SceneParameter("items", itemsData));
    public void OpenRewardLayer(List<RewardData> rewards) => App.Instance.Scenes.ShowPopupScene(RewardLayerPath, new SceneParameter("rewards", rewards));
    public void OpenInfoLayer() => App.Instance.Scenes.ShowPopupScene(InfoLayerPath);

    /// <summary>Calls back once the player's looks are known, perhaps at once.</summary>
    public static void GetAvatar(string userId, Action<Avatar.AvatarData?> callback)
    {
        // A known avatar calls back before this method returns, another one only after loading. If
        // it is still missing then, the callback does not run at all. A caller may be gone by that
        // time and has to check for itself, as Player and GameRewardView do.
        if (AvatarDataCache.TryGet(userId, out var known)) callback(known);
        else
            AvatarDataCache.Load([userId], _ =>
            {
                if (AvatarDataCache.TryGet(userId, out var loaded)) callback(loaded);
            });
    }
}
