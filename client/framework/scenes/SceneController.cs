namespace Source.Core.SceneManagement;

/// <summary>The logic of one screen: takes its parameters, runs it, and closes it with its exit animations.</summary>
public abstract class SceneController : Component
{
    /// <summary>Whether the screens below stay visible while this one is open as a popup or as an overlay.</summary>
    public bool popupModeSeeThrough = true;
    public bool overlayModeSeeThrough;

    private SceneLoader? _loader;
    private bool _closeWithHistory = true;

    public bool CanSeeThroughInPopupMode => popupModeSeeThrough;
    public bool CanSeeThroughInOverlayMode => overlayModeSeeThrough;

    public bool IsClosing { get; private set; }

    /// <summary>This screen is about to take the place of another overlay, which is still closing.</summary>
    public bool SceneSwapInProgress { get; set; }

    public SceneLoader? Loader => _loader ??= SceneObject.GetComponentInParent<SceneLoader>(includeInactive: true);
    public Camera? Camera => Loader?.camera;
    public Canvas? Canvas => Loader?.canvas;
    public string Name => SceneObject.Scene?.Name ?? "";

    public virtual void CloseSceneAndGoBack() => CloseScene();

    /// <summary>The scene manager wants this screen closed. Screens act here first (save, stop timers), then call the base.</summary>
    protected virtual void OnRequestCloseScene()
    {
        if (IsClosing) return;
        IsClosing = true;
        // A hidden screen can run no routine and has nothing to animate.
        if (StartRoutine(Leave()) == null) DestroyScene();
    }

    /// <summary>An exit that fails must not keep the player on the screen.</summary>
    private IEnumerator<Wait> Leave()
    {
        using var exit = CloseRoutine();
        while (true)
        {
            try
            {
                if (!exit.MoveNext()) break;
            }
            catch (Exception e)
            {
                Log.Error(e, this, ScenesManager.LogTag);
                DestroyScene();
                break;
            }
            yield return exit.Current;
        }
    }

    private const double TimeToSee = 0.5;

    /// <summary>For a screen that comes up by itself, or between two quick clicks: the first taps were meant for what lay there before.</summary>
    public void LetPlayerSee()
    {
        var content = SceneObject.GetComponent<CanvasGroup>() ?? SceneObject.AddComponent<CanvasGroup>();
        content.Interactable = false;
        this.DelayAction(() => content.Interactable = true, TimeToSee);
    }

    /// <summary>For a screen that leads to what the backend runs for a time: it closes when that ends.</summary>
    protected void CloseWith(IFeature? running)
    {
        if (running is not { IsActive: true }) return;
        this.DelayActionWithId("ends", () =>
        {
            if (!running.IsActive) CloseScene();
        }, 1, loops: -1);
    }

    public virtual void HandleMessage(SceneParameter parameter) { }

    /// <summary>Plays the exit and ends in <see cref="DestroyScene"/>.</summary>
    protected virtual IEnumerator<Wait> CloseRoutine()
    {
        var playing = new List<Tween>();
        foreach (var animation in SceneObject.Scene!.FindAll<TweenAnimation>().Where(a => a.Id == "exit"))
        {
            if (animation.Tween is not { } tween)
            {
                Log.Warning($"[Close Scene] Did you forget to set AutoKill to false for the exit animation on {animation.SceneObject.Name}?");
                continue;
            }
            playing.Add(tween);
            if (tween.IsComplete) tween.PlayBackwards();
            else tween.Play();
        }
        while (playing.Exists(t => t.IsPlaying)) yield return Wait.Frame;
        DestroyScene();
    }

    protected override void OnDestroy()
    {
        if (App.Instance is { } app) app.Scenes.SceneCloseRequested -= OnCloseRequested;
    }

    public abstract void Initialize(SceneParameter parameter);

    public void InitializeInternal(SceneParameter? parameter)
    {
        App.Instance.Scenes.SceneCloseRequested += OnCloseRequested;
        Initialize(parameter ?? []);
    }

    public void OnCloseRequested(Scene closingScene)
    {
        if (closingScene != SceneObject.Scene) return;
        App.Instance.Scenes.SceneCloseRequested -= OnCloseRequested;
        try
        {
            OnRequestCloseScene();
        }
        catch (Exception e)
        {
            Log.Error(e, this, ScenesManager.LogTag);
            DestroyScene();
        }
    }

    public void CloseScene() => App.Instance.Scenes.CloseScene(this, _closeWithHistory);

    /// <summary>Closes this screen for good: an overlay does not bring back the one before it.</summary>
    public void CloseSceneWithoutHistory()
    {
        _closeWithHistory = false;
        CloseScene();
    }

    public void DestroyScene()
    {
        IsClosing = true;
        if (SceneObject.Scene is not { IsLoaded: true } scene) return;
        scene.ReleaseSkinables();
        App.Instance?.Scenes.DestroyScene(scene);
    }
}
