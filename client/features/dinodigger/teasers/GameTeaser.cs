/*
 * Shows the state of the dig in a side panel by switching between inactive, pending, playing and
 * reward views. Every change comes through UpdateTeaser, which Activate calls once and the event
 * calls again with its news; it picks the view from the status and then hands the current data to
 * the map and the header. A finished game leaves a mark that makes the next playing update start
 * on a fresh map.
 */
using Source.Components.SwitchView;
using Source.Events.DinoDigger.Components;
using Source.Events.DinoDigger.Components.GameMap;
using Source.Events.DinoDigger.Network.Responses;

namespace Source.Events.DinoDigger.Teasers;

/// <summary>The panel's views; their objects have the same names.</summary>
public enum GameViews
{
    /// <summary>
    /// The value before any view has been opened. It differs from every real view, so the first
    /// OpenView always switches.
    /// </summary>
    Unset = 0,
    InactiveView = 1,
    PendingView = 2,
    PlayingView = 3,
    RewardView = 4,
}

/// <summary>The dig beside a running game: what it is about, the map, and in the end what it has brought.</summary>
public sealed class GameTeaser : DefaultGameTeaser
{
    public SwitchViewManager? switchViewManager;
    public GameInactiveView? inactiveView;
    public GameRewardView? rewardView;
    public MapController? mapController;
    public GameHeader? gameHeader;
    public Jukebox? jukebox;

    /// <summary>Says that something was not done.</summary>
    public Popup? trouble;

    /// <summary>Says how many shovels there are to buy.</summary>
    public Popup? soldOut;

    private GameViews _currentView;
    private EventData? _eventData;
    /// <summary>
    /// Set when the results of a game are shown and cleared by the next playing update, so the map
    /// is renewed once per game and not with each piece of news.
    /// </summary>
    private bool _isNewGame;

    protected override void OnCreate()
    {
        base.OnCreate();
        SoundController.Initialize(jukebox);
        inactiveView!.Initialize();
        mapController!.Initialize();
        rewardView!.Initialize();
        if (Event.Instance is not { } dig) return;
        dig.KeepInformed(this, UpdateTeaser);
        dig.ActionFailed += OnActionFailed;
        dig.PurchaseRefused += OnPurchaseRefused;
    }

    public override void Activate()
    {
        base.Activate();
        _ = Event.Instance.ConnectService(null);
        UpdateTeaser(Event.Instance);
    }

    public void UpdateTeaser(Event inEvent)
    {
        if (IsClosing) return;
        if (!inEvent.IsActive)
        {
            Close();
            return;
        }
        // Without data the panel stays as it is; a later update fills it.
        if (inEvent.Data is not { } data) return;
        _eventData = data;
        // Digs begin by themselves: whoever has no eye for this one need not wait for its end with what he has won.
        App.Instance.Scenes.Conductor.Follow(this, data.Status == GameStatus.Playing);
        gameHeader!.Visibility = data.Status == GameStatus.Playing;
        switch (data.Status)
        {
            case GameStatus.Inactive:
                OpenView(GameViews.InactiveView);
                break;
            case GameStatus.Pending:
                OpenView(GameViews.PendingView);
                break;
            case GameStatus.Playing:
                UpdateGamePlay(data);
                break;
            case GameStatus.GameQuit or GameStatus.RewardOpen:
                UpdateLastGameData(data.LastGameData);
                break;
            case GameStatus.RewardCollected:
                // Only a player who already has the rewards on screen sees them marked as
                // collected.
                if (_currentView == GameViews.RewardView) rewardView!.ShowCollected();
                else OpenView(GameViews.InactiveView); // collected before the player looked
                break;
        }
        mapController!.ShowDetectors(data.DetectorData);
        gameHeader.UpdateView(data.ShovelData);
        gameHeader.UpdateView(data.UserData);
        gameHeader.UpdateView(data.GameData);
    }

    private void OpenView(GameViews nextView)
    {
        // Updates repeat the same status often; stopping here keeps the view from being activated
        // again and the intro sound from being repeated. That sound belongs to the step from
        // pending to playing, so joining a game already under way is silent.
        if (nextView == _currentView) return;
        if (_currentView == GameViews.PendingView && nextView == GameViews.PlayingView) SoundController.Play(SfxList.intro);
        _currentView = nextView;
        // The enum member's name is the lookup key, so renaming a member means renaming its scene
        // object too.
        switchViewManager!.ActivateViewByName(nextView.ToString());
    }

    private void UpdateGamePlay(EventData data)
    {
        OpenView(GameViews.PlayingView);
        if (_isNewGame)
        {
            _isNewGame = false;
            // Empties the list held by the event's own data, before UpdateTeaser passes it to
            // ShowDetectors; otherwise finds from the previous game would be drawn on the new map.
            data.DetectorData?.Tiles?.Clear();
            mapController!.NewGame();
        }
        mapController!.UpdateView(data.GameData);
    }

    private void UpdateLastGameData(LastGameData? lastGameData)
    {
        // With no results yet, the current view stays and no new game is marked.
        if (lastGameData == null) return;
        _isNewGame = true;
        rewardView!.UpdateView(lastGameData);
        OpenView(GameViews.RewardView);
    }

    private void OnActionFailed() => trouble?.PopUp();
    private void OnPurchaseRefused() => soldOut?.PopUp();

    public void OnTapInfo() => Event.Instance.OpenInfoLayer();

    public void OnTapShop()
    {
        if (_eventData?.GameData?.Shop is { Count: > 0 } shop) Event.Instance.OpenShopLayer(shop);
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        // Takes back what UpdateTeaser may have reported, since a teaser destroyed in mid-game
        // gets no further update to do so.
        App.Instance?.Scenes.Conductor.Follow(this, isRunning: false);
        if (Event.Instance is not { } dig) return;
        dig.ActionFailed -= OnActionFailed;
        dig.PurchaseRefused -= OnPurchaseRefused;
    }
}
