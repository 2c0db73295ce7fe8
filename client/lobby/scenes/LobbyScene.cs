using Engine;
using Source.Components.Scenes;
using Source.Core.SceneManagement;
using Source.Data;
using Source.Utils;
using TavoNative;

namespace Source.Features.Lobby.Scenes;

/// <summary>The screen between games.</summary>
public class LobbyScene : SceneController, ILobbyScene
{
    private const float TransitionTime = 1;

    public Box? lobbyContent;
    public SceneObject? lobbyTransitionContainer;
    public BaseSceneTransition? gameLoadingTransition;

    public Scene? Scene => SceneObject.Scene;
    public bool IsActive { get; private set; }
    public BaseSceneTransition? Transition => gameLoadingTransition;
    public SceneParameter SceneParameter { get; private set; } = [];

    public override void Initialize(SceneParameter parameter) { }

    public void RebuildGameList() { }

    public void ScrollToCategory(string category) { }

    public virtual void Activate(BaseSceneTransition? transition = null, SceneParameter? parameter = null)
    {
        SceneParameter = parameter ?? [];
        lobbyContent?.SceneObject.SetActive(true);
        Loader!.EnableChildren();
        IsActive = true;
        Log.Print("Activate Lobby Scene", "overlay");
        if (transition != null) OnTransitioningIn(transition);
    }

    public void Deactivate(Action? onComplete = null, Game? game = null)
    {
        IsActive = false;
        Log.Print("Deactivate Lobby Scene", "overlay");
        OnTransitioningOut(() =>
        {
            onComplete?.Invoke();
            Loader!.DisableChildren();
        }, game);
    }

    protected virtual void OnTransitioningIn(BaseSceneTransition transition)
    {
        gameLoadingTransition = transition;
        transition.SceneObject.SetParent(lobbyTransitionContainer, keepWorldPlace: false);
        transition.HideBackground();
        this.DelayActionWithId("curtain", () => transition.SceneObject.SetActive(false), TransitionTime);
    }

    protected virtual void OnTransitioningOut(Action onComplete, Game? game)
    {
        if (game == null || gameLoadingTransition is not { } transition)
        {
            onComplete();
            return;
        }
        this.ClearDelayedActionWithId("curtain");
        transition.Loaded += OnLoaded;
        transition.LoadRemoteAssets(game.Slug);

        void OnLoaded()
        {
            transition.Loaded -= OnLoaded;
            OnTransitionContentLoaded();
            this.DelayAction(onComplete, TransitionTime);
        }
    }

    protected virtual void OnTransitionContentLoaded()
    {
        gameLoadingTransition!.SceneObject.SetActive(true);
        gameLoadingTransition.ShowBackground();
        gameLoadingTransition.ShowGameIcon();
        lobbyContent?.SceneObject.SetActive(false);
    }
}
