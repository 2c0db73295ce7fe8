using Source.Components.Scenes;
using Source.Features.Lobby.Components;
using Source.Features.TutorialStory;

namespace Source.Features.Lobby.Scenes;

/// <summary>The lobby: one of the two screens that are never closed. It makes way for a game and comes back afterwards.</summary>
public class LobbyScene : SceneController, ILobbyScene
{
    private const double SlideTime = 1;
    // The top bar's buttons throw shadows below it.
    private const float TopBarHidden = 100, BottomBarHidden = -114, TeasersHidden = -300;
    private const string HideTimer = "hide transition", ExitTimer = "exit";

    public Box? topBarPhone, topBarTablet, bottomBar;

    /// <summary>The strip of turning teasers.</summary>
    public Box? teaserRotation;
    public Box? lobbyContent;
    public GameList? gameList;
    public SideMenu? sideMenu;

    /// <summary>Shows a newcomer where the features are.</summary>
    public ObjectTutorial? featureBarTutorial;

    /// <summary>Holds the curtain between lobby and game while the lobby has it.</summary>
    public SceneObject? lobbyTransitionContainer;
    public BaseSceneTransition? gameLoadingTransition;

    private Box? _topBar;

    /// <summary>The player may come back while the lobby still makes way: then it stays.</summary>
    private int _exit;

    public SceneParameter SceneParameter { get; private set; } = [];
    public bool IsActive { get; private set; }
    public GameList GameList => gameList!;
    public SideMenu? SideMenu => sideMenu;
    public Scene? Scene => SceneObject.Scene;
    public BaseSceneTransition? Transition => gameLoadingTransition;
    public virtual SceneObject? TransitionContainer => lobbyTransitionContainer;

    public override void Initialize(SceneParameter parameter) { }

    /// <summary>A hidden lobby builds its list when it is shown again.</summary>
    public virtual void RebuildGameList()
    {
        if (IsActive) GameList.RebuildGameList();
    }

    public virtual void ScrollToCategory(string category) => GameList.ScrollToCategory(category, 1);

    public virtual void OnHomeButtonClicked()
    {
        // In this order: each category that folds up wants to be looked at.
        GameList.CollapseAllCategories();
        GameList.ScrollToBeginning();
    }

    public virtual void Activate(BaseSceneTransition? transition = null, SceneParameter? parameter = null)
    {
        _exit++;
        this.ClearDelayedActionWithId(ExitTimer);
        SceneParameter = parameter ?? [];
        lobbyContent?.SceneObject.SetActive(true);
        Loader?.EnableChildren();
        IsActive = true;
        sideMenu?.DisplayCollapsed(false);
        Log.Print("Activate Lobby Scene", ScenesManager.LogTag);
        if (transition != null) OnTransitioningIn(transition);
        (_topBar, var other) = Device.IsPhoneAspectRatio ? (topBarPhone, topBarTablet) : (topBarTablet, topBarPhone);
        // In this order: one bar may serve as both.
        other?.SceneObject.SetActive(false);
        _topBar?.SceneObject.SetActive(true);
        teaserRotation?.MoveXTo(0, SlideTime);
        _topBar?.MoveYTo(0, SlideTime).From(TopBarHidden);
        bottomBar?.MoveYTo(0, SlideTime).From(BottomBarHidden).OnComplete(() => featureBarTutorial?.Play());
        GameList.RebuildGameList();
        // The next game finds its browser started.
        this.DelayAction(WebPage.GetReady, 2 * SlideTime);
    }

    protected virtual void OnTransitioningIn(BaseSceneTransition transition)
    {
        gameLoadingTransition = transition;
        transition.SceneObject.SetParent(TransitionContainer, keepWorldPlace: false);
        transition.HideBackground();
        // Who comes home before the game was there still has its icon before him.
        transition.HideGameIcon();
        this.DelayActionWithId(HideTimer, () => transition.SceneObject.SetActive(false), SlideTime);
    }

    public virtual void Deactivate(Action? onComplete = null, Game? game = null)
    {
        IsActive = false;
        _exit++;
        sideMenu?.DisplayHidden();
        Log.Print("Deactivate Lobby Scene", ScenesManager.LogTag);
        OnTransitioningOut(() =>
        {
            onComplete?.Invoke();
            Loader?.DisableChildren();
        }, game);
    }

    protected virtual void OnTransitioningOut(Action onComplete, Game? game)
    {
        if (game == null || gameLoadingTransition is not { } transition)
        {
            onComplete();
            return;
        }
        // The curtain of the last game may still be on its way out, or the lobby on its way to another game: neither must take this one's picture along.
        this.ClearDelayedActionWithId(HideTimer);
        this.ClearDelayedActionWithId(ExitTimer);
        int exit = _exit;
        transition.LoadRemoteAssets(game.Slug, () =>
        {
            if (exit != _exit) return;
            OnTransitionContentLoaded();
            this.DelayActionWithId(ExitTimer, onComplete, SlideTime);
        });
    }

    /// <summary>The game's pictures are there: the lobby makes way.</summary>
    protected virtual void OnTransitionContentLoaded()
    {
        gameLoadingTransition!.Show();
        _topBar?.MoveYTo(TopBarHidden, SlideTime);
        bottomBar?.MoveYTo(BottomBarHidden, SlideTime);
        lobbyContent?.SceneObject.SetActive(false);
        teaserRotation?.MoveXTo(TeasersHidden, SlideTime);
    }
}
