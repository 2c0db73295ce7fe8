/*
 * Extends the lobby with a second view, the lounge, and switches between the two. A wish to change
 * the view, from a scene parameter, a message, the home button or a lost status, goes to the
 * switch button; its Changed event leads to OnChanged, which sets _activeView and adapts side
 * menu, loading transition and games. Initialize has to subscribe before that can work. The static
 * IsAwaitedUpstairs carries a wish for the lounge over to the next activation.
 */
using Source.Components.Scenes;
using Source.Features.Highroller.Components;
using Source.Features.Lobby.Scenes;

namespace Source.Features.Highroller.Scenes;

/// <summary>What the high rollers' lobby shows.</summary>
public enum LobbyView { Lobby, Highroller }

/// <summary>The lobby with the lounge above it.</summary>
public sealed class HighrollerLobbyScene : LobbyScene
{
    /// <summary>The lift hangs above the games, and leaves through the top of the window.</summary>
    private const float LiftHere = -76, LiftAway = 80;
    private const double LiftTime = 0.5;

    public HighrollerLoungeButton? switchButton;

    /// <summary>Holds the curtain between lounge and game.</summary>
    public SceneObject? loungeTransitionContainer;
    public SceneObject? loungeContent;

    private LobbyView _activeView;

    /// <summary>The player has taken the lift in the popup that welcomes him; the game starts anew on the way.</summary>
    internal static bool IsAwaitedUpstairs { get; set; }

    private bool IsUpstairs => _activeView == LobbyView.Highroller;

    /// <summary>
    /// Follows _activeView, so it has to be read after the view is set, as OnChanged does when it
    /// moves the loading transition.
    /// </summary>
    public override SceneObject? TransitionContainer => IsUpstairs ? loungeTransitionContainer : lobbyTransitionContainer;

    public override void Initialize(SceneParameter parameter)
    {
        base.Initialize(parameter);
        switchButton!.Changed += OnChanged;
        GameList.Sign = switchButton.Box;
        Feature.Instance.KeepInformed(this, OnUpdated);
    }

    /// <summary>Who is no guest any more goes down, and the lift stays there.</summary>
    private void OnUpdated(Feature feature)
    {
        switchButton!.SceneObject.SetActive(feature.IsPlayerHighroller);
        // Goes through the button instead of setting _activeView, so that OnChanged also brings
        // back the menu and the games.
        if (IsUpstairs && !feature.IsPlayerHighroller) switchButton.SwitchView(LobbyView.Lobby);
    }

    private void OnChanged(LobbyView view)
    {
        // Decided before _activeView changes, because IsUpstairs still tells the old view here;
        // being sent to the lounge while in it stays silent.
        if (view == LobbyView.Highroller && !IsUpstairs) _ = Jukebox.PlayOneShot("highroller/sounds/enter");
        _activeView = view;
        if (IsUpstairs)
        {
            // Offers already held are kept; only an empty array causes a request.
            if (Feature.Instance.HighrollerOffers.Length == 0) Feature.Instance.RequestOffers();
            sideMenu?.DisplayHidden();
        }
        else sideMenu?.DisplayCollapsed(false);
        gameLoadingTransition?.SceneObject.SetParent(TransitionContainer, keepWorldPlace: false);
        // Nobody sees the games through the floor.
        if (IsActive) lobbyContent?.SceneObject.SetActive(!IsUpstairs);
    }

    public override void Activate(BaseSceneTransition? transition = null, SceneParameter? parameter = null)
    {
        base.Activate(transition, parameter);
        // OnChanged leaves the games alone while the scene is inactive, so a view chosen in that
        // time is caught up with here.
        if (IsUpstairs) lobbyContent?.SceneObject.SetActive(false);
        OnUpdated(Feature.Instance);
        GoTo(SceneParameter);
        // Comes after the scene's own parameter, so the lounge wins over a "view" given there. The
        // flag is dropped even if GoTo refuses, so it counts for one activation.
        if (IsAwaitedUpstairs) GoTo(new SceneParameter("view", LobbyView.Highroller));
        IsAwaitedUpstairs = false;
    }

    public override void HandleMessage(SceneParameter parameter)
    {
        base.HandleMessage(parameter);
        GoTo(parameter);
    }

    private void GoTo(SceneParameter parameter)
    {
        // Going down is open to anybody, going up needs a high roller; a parameter without "view"
        // changes nothing.
        if (parameter.TryGetValueAs("view", out LobbyView view) && (view == LobbyView.Lobby || Feature.Instance.IsPlayerHighroller)) switchButton!.SwitchView(view);
    }

    /// <summary>
    /// Upstairs the button leads down to the start of the game list; the base behaviour needs a
    /// press in the lobby itself.
    /// </summary>
    public override void OnHomeButtonClicked()
    {
        if (!IsUpstairs)
        {
            base.OnHomeButtonClicked();
            return;
        }
        switchButton!.SwitchView(LobbyView.Lobby);
        GameList.InstantlyJumpToBeginning();
    }

    protected override void OnTransitionContentLoaded()
    {
        base.OnTransitionContentLoaded();
        // The lounge stays hidden from here until OnTransitioningIn shows it.
        loungeContent!.SetActive(false);
    }

    protected override void OnTransitioningIn(BaseSceneTransition transition)
    {
        base.OnTransitioningIn(transition);
        loungeContent!.SetActive(true);
        if (IsUpstairs) sideMenu?.DisplayCollapsed(false);
        switchButton!.Box.MoveYTo(LiftHere, LiftTime);
    }

    protected override void OnTransitioningOut(Action onComplete, Game? game)
    {
        base.OnTransitioningOut(onComplete, game);
        switchButton!.Box.MoveYTo(LiftAway, LiftTime);
    }

    // ---- buttons

    public void OpenHighrollerDuel() => Feature.Instance.OpenHighrollerDuel();
    public void OpenInfoLayer() => Feature.Instance.OpenInfoLayer();
    public Task<bool> CollectGift() => Feature.Instance.CollectGift();
    public void OpenOfferSelection() => Feature.Instance.OpenOfferSelection();
}
