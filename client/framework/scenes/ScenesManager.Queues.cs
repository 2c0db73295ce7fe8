using Source.AssetManagement.Assets;

namespace Source.Core.SceneManagement;

/// <content>Popups that wait for each other, and overlays that take each other's place.</content>
public partial class ScenesManager
{
    private readonly SceneQueue _overlayQueue = new(SceneType.Overlay);
    private readonly SceneQueue _popupQueue = new(SceneType.Popup);

    public SceneController? CurrentOverlayScene =>
        _overlayQueue.CurrentScene is { } current && _sceneHandles.TryGetValue(current.Address, out var handle) ? handle.Controller : null;

    public bool IsOverlayVisible() => _overlayQueue.CurrentScene != null;

    public SceneQueue? GetQueueOfLoadedScene(string address) =>
        _sceneHandles.TryGetValue(address, out var handle) ? QueueOf(handle.Type) : null;

    private SceneQueue? QueueOf(SceneType type) => type switch
    {
        SceneType.Popup => _popupQueue,
        SceneType.Overlay => _overlayQueue,
        _ => null,
    };

    /// <summary>It is open, or waits for its turn.</summary>
    public bool IsComing(string address) => IsSceneOpen(address) || Conductor.IsWaiting(address) || _popupQueue.Contains(address) || _overlayQueue.Contains(address);

    // ---- asking for a screen

    public void QueueScene(SceneType type, string address, SceneParameter? sceneParameter = null, Action<Scene?>? onCompletedCallback = null,
        bool replaceScene = false) => QueueScene(new Request(type, address, sceneParameter, onCompletedCallback, replaceScene));

    /// <param name="IsOneMore">It follows one of the same address, instead of being the same.</param>
    /// <param name="Replaced">The new overlay stands in the place of this one, or of none.</param>
    /// <param name="Refused">Nothing came of it; all is as it was.</param>
    private sealed record Request(SceneType Type, string Address, SceneParameter? Parameter, Action<Scene?>? Callback, bool Replace = false, bool IsOneMore = false,
        Action<SceneQueueItem?>? Replaced = null, Action? Refused = null);

    private void QueueScene(Request request)
    {
        var (type, address) = (request.Type, request.Address);
        if (GetObjection(type, address) is { } objection)
        {
            Log.Warning(objection, LogTag);
            request.Refused?.Invoke();
            return;
        }
        if (!request.Replace && !request.IsOneMore && IsAlreadyOpen(address, request.Callback)) return;
        var queue = QueueOf(type)!;
        if (type == SceneType.Overlay && request.Replace && queue.CurrentScene is { } current)
        {
            SwapQueueScene(current, request);
            return;
        }
        request.Replaced?.Invoke(null);
        queue.AddScene(address, request.Parameter, request.Callback, allowDuplicates: request.IsOneMore);
        if (App.Instance.StartUp.IsStarted) ShowNextScene(queue);
    }

    private string? GetObjection(SceneType type, string address)
    {
        if (_isSceneLoadingBlocked) return "Scene Queuing disabled!";
        if (IsSceneBlocked(address)) return $"Scene ({address}) is blocked for: {SceneBlockedUntil(address)}s";
        if (FindClosed(address) is { } feature) return $"Scene ({address}) opens at level {feature.ActivateLevel}";
        return type == SceneType.Base ? $"Scene ({address}) is not queueable" : null;
    }

    public void QueuePopupScene(string address, SceneParameter? sceneParameter = null, Action<Scene?>? onCompletedCallback = null)
    {
        if (!IsSceneOpen(address)) QueueScene(SceneType.Popup, address, sceneParameter, onCompletedCallback);
    }

    /// <summary>Each call brings a popup of its own, also while one of the same address is open.</summary>
    public void QueueOneMorePopupScene(string address, SceneParameter sceneParameter) =>
        QueueScene(new Request(SceneType.Popup, address, sceneParameter, null, IsOneMore: true));

    /// <summary>Waits behind the current overlay.</summary>
    public void QueueOverlayScene(string address, SceneParameter? sceneParameter = null, Action<Scene?>? onCompletedCallback = null) =>
        QueueScene(SceneType.Overlay, address, sceneParameter, onCompletedCallback);

    /// <summary>Takes the current overlay's place; with history that one comes back when the new one closes.</summary>
    public virtual void ShowOverlayScene(string address, SceneParameter? sceneParameter = null, Action<Scene?>? onCompletedCallback = null, bool saveHistory = true)
    {
        if (IsAlreadyOpen(address, onCompletedCallback) || !LetIn(address)) return;
        // The history changes only once the new overlay stands: one that fails to open must not cost the player his way back.
        QueueScene(new Request(SceneType.Overlay, address, sceneParameter, onCompletedCallback, Replace: true, Replaced: before =>
        {
            if (saveHistory) _overlayQueue.SetPreviousScene(before);
            else _overlayQueue.ClearPreviousItem();
        }));
    }

    public void ShowOverlaySceneAndPurgeHistory(string address, SceneParameter? sceneParameter = null, Action<Scene?>? onCompletedCallback = null) =>
        ShowOverlayScene(address, sceneParameter, onCompletedCallback, saveHistory: false);

    // ---- moving on

    /// <summary>Start-up is over: whatever was asked for meanwhile may show.</summary>
    public virtual void StartQueue()
    {
        ShowNextScene(_overlayQueue);
        ShowNextScene(_popupQueue);
    }

    public void ShowNextScene(SceneQueue queue)
    {
        if (queue.Type != SceneType.Popup || !IsPopUpVisible()) ShowNext(queue);
    }

    /// <summary>What waits lies down neither on a form that the player fills in, nor on chips that he has just won, nor on the game that he has just chosen.</summary>
    internal bool IsPlayerTaken => Focus.Current?.GetComponent<TextField>() != null || App.Instance.Purse.IsFilling
        || _baseScenes != null && AreBaseScenesLoaded && PlayScene is { IsActive: true, Transition.IsWaiting: true };

    private void ShowNext(SceneQueue queue)
    {
        if (queue.Type == SceneType.Popup && IsPlayerTaken)
        {
            App.Instance.DelayActionWithId("popups", () => ShowNextScene(queue), 0.5);
            return;
        }
        while (queue.TryGetNext(out var next) && !next!.BlockAutoQueueShow)
        {
            if (!_sceneHandles.TryGetValue(next.Address, out var open) || open.Type == queue.Type)
            {
                ShowScene(queue.Type, next.Address, next.Parameter, next.Callback);
                return;
            }
            // It was opened as something else meanwhile: its end would never let this queue go on.
            IsAlreadyOpen(next.Address, next.Callback);
            queue.EvaluateCurrent(next.Address);
        }
    }

    private void AdvanceQueueAfter(string address, SceneType type)
    {
        if (QueueOf(type) is not { } queue) return;
        // Whoever closed the last overlay without going back must not meet the one before it later.
        if (queue == _overlayQueue && _swap == null && queue.CurrentScene?.Address == address && queue.PreviousScene != null) queue.ClearPreviousItem();
        queue.EvaluateCurrent(address);
        ShowNext(queue);
    }

    // ---- back, close, reload

    public bool TryShowPreviousOverlayScene()
    {
        if (_overlayQueue.PreviousScene == null) return false;
        ShowPreviousOverlayScene();
        return true;
    }

    public void ShowPreviousOverlayScene(Action<Scene?>? onCompleteCallback = null)
    {
        if (_overlayQueue.PreviousScene is not { } previous)
        {
            CloseCurrentOverlayScene(false);
            return;
        }
        Log.Print($"Show Previous Scene '{previous.Address}'", LogTag);
        if (_swap?.To == previous.Address) return;
        if (IsAlreadyOpen(previous.Address, onCompleteCallback)) LeaveForGood();
        else
            QueueScene(new Request(SceneType.Overlay, previous.Address, previous.Parameter, onCompleteCallback, Replace: true,
                Replaced: _ => _overlayQueue.ClearPreviousItem(), Refused: LeaveForGood));
    }

    /// <summary>Who closes the current overlay no longer comes back to this one.</summary>
    internal void ForgetOverlay(string address)
    {
        if (_overlayQueue.PreviousScene?.Address == address) _overlayQueue.ClearPreviousItem();
    }

    /// <summary>Whoever closes a screen must get out of it, also when the one before it cannot be shown again.</summary>
    private void LeaveForGood()
    {
        _overlayQueue.ClearPreviousItem();
        CloseCurrentOverlayScene(false);
    }

    public void CloseCurrentOverlayScene(bool tryShowPreviousScene = true)
    {
        // The player means the one that he sees, which may be just taking over.
        if (_swap?.Incoming is { } incoming) CloseScene(incoming);
        // One that is still on its way must not come up behind his back.
        else if (_swap != null && !tryShowPreviousScene) CancelSwap(_swap);
        if (_overlayQueue.CurrentScene is not { } current) return;
        if (tryShowPreviousScene || IsActivated(current.Address)) CloseScene(current.Address, tryShowPreviousScene);
        else Discard(current.Address, SceneType.Overlay);
    }

    /// <summary>Loads a second copy of the current overlay with the same parameters and lets it take the first one's place.</summary>
    public void ReloadCurrentOverlayScene()
    {
        if (_overlayQueue.CurrentScene is not { } current) return;
        if (IsExtended(current.Address)) Log.Error("Current Scene is already extended and about to reload.", LogTag);
        else if (IsSceneOpen(current.Address + AddressExtend)) Log.Error("Current Scene is already extended and loaded", LogTag);
        else QueueScene(SceneType.Overlay, current.Address, current.Parameter, replaceScene: true);
    }

    public void ReloadCurrentOverlaySceneWithNoParameter()
    {
        if (_overlayQueue.CurrentScene is { } current)
            QueueScene(SceneType.Overlay, current.Address.Replace(AddressExtend, ""), replaceScene: true);
    }
}
