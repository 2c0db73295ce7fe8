namespace Source.Features.Play.Components;

/// <summary>The place beside the running game, where one feature at a time shows its panel.</summary>
public sealed class GameTeaser : Component
{
    private const string ShowTimer = "loader", MoveTimer = "GameViewTeaserLoader";

    /// <summary>Panels that come faster are never announced, so nothing flickers.</summary>
    private const double Patience = 0.3;

    public GameTeaserLoader? gameViewTeaserLoader;

    private bool _isLoading;
    private DefaultGameTeaser? _active;
    private BaseTeaserable? _activeTeaserable;
    private Teaser? _teaser;
    private Action? _next;

    /// <summary>Whose panel is there, or on its way in or out.</summary>
    internal BaseTeaserable? Shown => _activeTeaserable;

    internal bool IsClosing => _active is { IsClosing: true };

    /// <summary>A panel is on its way, or gone.</summary>
    public event Action? Activated, Deactivated;

    /// <summary>Where the game's page belongs now.</summary>
    public event Action<Box>? ContentUpdate;

    /// <summary>Shows the feature's panel in the place of the present one; while one moves in or out nothing else is taken.</summary>
    public void Activate(BaseTeaserable teaserable)
    {
        if (_isLoading) return;
        if (_activeTeaserable == null)
        {
            StartLoadProcess(teaserable);
            return;
        }
        _next = () => StartLoadProcess(teaserable);
        DeactivateCurrent();
    }

    public void DeactivateCurrent()
    {
        if (_active == null) return;
        _isLoading = true;
        _active.Close();
    }

    /// <summary>At once, also what is on its way in or out. Once the game is hidden nothing moves on, and the next game would begin beside half a panel.</summary>
    public void RemoveCurrent()
    {
        _next = null;
        _teaser?.Remove();
    }

    private void StartLoadProcess(BaseTeaserable teaserable)
    {
        if (teaserable.GetTeaser(TeaserType.Game)?.FirstOrDefault() is not { } teaser) return;
        (_isLoading, _teaser) = (true, teaser);
        var name = teaserable.GetType().FullName!;
        var loader = gameViewTeaserLoader!.Copy(SceneObject);
        loader.SceneObject.Name = "Loader:" + name;
        loader.LoaderCanvasGroup.Alpha = 0;
        this.DelayActionWithId(ShowTimer, () => loader.LoaderCanvasGroup.Alpha = 1, Patience);
        _activeTeaserable = teaserable;
        loader.Closed += teaser.Remove;
        this.DelayActionWithId(MoveTimer, () => ContentUpdate?.Invoke(loader.WebViewViewport), Patience);
        Activated?.Invoke();

        SceneObject? panel = null;
        bool isGone = false;
        teaser.Removed += () =>
        {
            if (isGone) return;
            isGone = true;
            StopTimers();
            (_isLoading, _active, _activeTeaserable, _teaser) = (false, null, null, null);
            panel?.Destroy();
            if (loader.IsAlive()) loader.SceneObject.Destroy();
            if (!this.IsAlive()) return;
            var next = _next;
            _next = null;
            Deactivated?.Invoke();
            next?.Invoke();
        };
        teaser.Load(loaded =>
        {
            StopTimers();
            panel = loaded;
            try
            {
                loaded.SetParent(SceneObject, keepWorldPlace: false);
                loaded.Name = name;
                _active = loaded.GetComponent<DefaultGameTeaser>() ?? throw new InvalidOperationException($"\"{teaser.AssetAddress}\" has no DefaultGameTeaser.");
                _active.Activate();
            }
            catch (Exception e)
            {
                Log.Error($"GameViewTeaser couldn't be loaded.\nException: {e.Message} {e.StackTrace}", "teasersystem");
                teaser.Remove();
                return;
            }
            _isLoading = false;
            ContentUpdate?.Invoke(_active.WebViewViewport ?? SceneObject.Box!);
            if (loader.IsAlive()) loader.SceneObject.Destroy();
        }, onFailed: teaser.Remove);
    }

    private void StopTimers()
    {
        this.ClearDelayedActionWithId(ShowTimer);
        this.ClearDelayedActionWithId(MoveTimer);
    }
}
