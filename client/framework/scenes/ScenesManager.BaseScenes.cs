using Source.Components.Scenes;

namespace Source.Core.SceneManagement;

/// <content>Lobby and play scene: loaded once, then shown in turns.</content>
public partial class ScenesManager
{
    /// <summary>The player may turn round on the way; only his newest journey arrives.</summary>
    private int _journey;

    /// <summary>The two that were loaded. A player who becomes a high roller meets the others at the next start.</summary>
    private (string Lobby, string Play)? _baseScenes;

    public string LobbyScenePath => BaseScenePaths.Lobby;
    public string PlayScenePath => BaseScenePaths.Play;

    private (string Lobby, string Play) BaseScenePaths => _baseScenes ?? (
        PathFor("highroller/scenes/HighrollerLobby", "lobby/scenes/Lobby"),
        PathFor("highroller/scenes/HighrollerPlay", "play/scenes/Play"));

    private string PathFor(string highroller, string everybody) =>
        App.Instance.Data.User.IsHighroller && DoesSceneExist(highroller) ? highroller : everybody;

    public virtual ILobbyScene? LobbyScene => BaseScene<ILobbyScene>(LobbyScenePath, "LobbyScene");
    public IPlayScene? PlayScene => BaseScene<IPlayScene>(PlayScenePath, "PlayScene");
    public virtual bool IsLobbySceneActive => LobbyScene?.IsActive == true;
    public bool IsPlaySceneActive => PlayScene?.IsActive == true;
    public virtual bool AreBaseScenesLoaded => HasSceneHandle(LobbyScenePath) && HasSceneHandle(PlayScenePath);

    private T? BaseScene<T>(string address, string name) where T : class
    {
        if (_sceneHandles.TryGetValue(address, out var handle) && handle.Controller is T scene) return scene;
        Log.Warning($"{name} is not available if app is not started from main scene!", LogTag);
        return null;
    }

    /// <summary>Ends with the opened scene, or with the reason why it could not be opened.</summary>
    public Task<Scene?> ShowSceneAsync(SceneType type, string address, SceneParameter? sceneParameter = null)
    {
        var shown = new TaskCompletionSource<Scene?>(TaskCreationOptions.RunContinuationsAsynchronously);
        Open(new Opening(type, address, sceneParameter, shown.SetResult, reason =>
        {
            AdvanceQueueAfter(address, type);
            shown.SetException(reason);
        }));
        return shown.Task;
    }

    /// <summary>Lets lobby and play scene load while the player is still being signed in.</summary>
    public void PrepareBaseScenes()
    {
        foreach (var address in new[] { LobbyScenePath, PlayScenePath }.Where(DoesSceneExist)) SceneFiles.Prepare(address);
    }

    /// <summary>The last step of the start: lobby and play scene are loaded, the lobby shows, the loading screen goes.</summary>
    public virtual async Task LoadBaseScenes()
    {
        _baseScenes = BaseScenePaths;
        await ShowSceneAsync(SceneType.Base, LobbyScenePath);
        await ShowSceneAsync(SceneType.Base, PlayScenePath);
        PlayScene!.Deactivate();
        LobbyScene!.Activate();
        Loop.IsInHurry = false;
        for (double end = Time.Now + 1; Time.Now < end && this.IsAlive();) await Task.Yield(); // a frame each
        // The loading screen may already be that of the next application object.
        if (!this.IsAlive()) throw new OperationCanceledException();
        TavoUtils.UnloadSceneAsyncIfLoaded("Loading");
    }

    public void GoToLobbyScene(SceneParameter? sceneParameters = null)
    {
        Log.Breadcrumb("Back To Lobby", new Dictionary<string, object?> { ["params"] = Describe(sceneParameters) });
        _ = App.Instance.Data.ContentControl.ReloadClustersAsync();
        int journey = ++_journey;
        // Who turns round before he has left needs no way back.
        if (!IsPlaySceneActive && LobbyScene is { IsActive: false } lobby && HasCurtain(lobby))
        {
            PlayScene?.GiveUp();
            lobby.Activate(lobby.Transition, sceneParameters);
        }
        else PlayScene?.Deactivate(() =>
        {
            if (journey == _journey) LobbyScene?.Activate(PlayScene?.Transition, sceneParameters);
        });
        this.DelayAction(() => App.Instance?.Offer.Trigger(true, "lobby", "open", null), 2);
    }

    private static bool HasCurtain(IBaseScene scene) => scene.Transition is { } curtain && curtain.SceneObject.Scene == scene.Scene;

    public void GoToPlayScene(Game game, long userDefinedBet, SceneParameter? parameters = null, Action<Scene?>? onComplete = null)
    {
        if (PlayScene is not { } play || LobbyScene is not { } lobby) return;
        parameters ??= [];
        parameters.TryAdd("game", game);
        parameters.TryAdd("userDefinedBet", userDefinedBet);
        int journey = ++_journey;
        // Also who is just leaving a game goes from there: the curtain hangs in the play scene until the lobby is back.
        if (play.IsActive || HasCurtain(play)) ChangeGame(play.Transition!);
        else
        {
            play.Prepare(parameters);
            lobby.Deactivate(() => Arrive(lobby.Transition), game);
        }

        void Arrive(BaseSceneTransition? transition)
        {
            if (journey != _journey) return;
            play.Activate(transition, parameters);
            onComplete?.Invoke(play.Scene);
        }

        void ChangeGame(BaseSceneTransition transition)
        {
            bool hasLeft = false, hasPictures = false;
            // While the last game fades, the next one's background is already behind it.
            transition.LoadRemoteAssets(game.Slug, () =>
            {
                hasPictures = true;
                if (hasLeft) Arrive(transition);
            });
            play.Deactivate(() =>
            {
                if (journey != _journey) return;
                // The curtain hangs in the play scene, which has just gone. Its pictures may take their time; the way home is there at once.
                play.Scene?.GetSceneLoader()?.EnableChildren();
                transition.Show();
                hasLeft = true;
                if (hasPictures) Arrive(transition);
            });
        }
    }
}
