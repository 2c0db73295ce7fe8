using Engine;
using TavoNative;

namespace Source.Core.SceneManagement;

/// <content>Popups that wait for each other, and overlays that take each other's place.</content>
public partial class ScenesManager
{
    private readonly SceneQueue _overlayQueue = new(SceneType.Overlay);
    private readonly SceneQueue _popupQueue = new(SceneType.Popup);

    /// <summary>An address is free again, whether its screen closed or never came up.</summary>
    private event Action<string>? Gone;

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

    // ---- asking for a screen

    public void QueueScene(SceneType type, string address, SceneParameter? sceneParameter = null, Action<Scene?>? onCompletedCallback = null,
        bool replaceScene = false) => QueueScene(type, address, sceneParameter, onCompletedCallback, replaceScene, new Replacement());

    /// <summary>What a replacement does besides showing the new overlay.</summary>
    private sealed record Replacement(Action? Done = null, Action? Failed = null);

    private void QueueScene(SceneType type, string address, SceneParameter? parameter, Action<Scene?>? onCompleted, bool replace, Replacement replacement)
    {
        if (_isSceneLoadingBlocked)
        {
            Log.Warning("Scene Queuing disabled!", LogTag);
            return;
        }
        if (IsSceneBlocked(address))
        {
            Log.Warning($"Scene ({address}) is blocked for: {SceneBlockedUntil(address)}s", LogTag);
            return;
        }
        if (QueueOf(type) is not { } queue)
        {
            Log.Warning($"Scene ({address}) is not queueable", LogTag);
            return;
        }
        if (!replace && IsAlreadyOpen(address, onCompleted)) return;
        if (type == SceneType.Overlay && replace && queue.CurrentScene is { } current)
        {
            SwapQueueScene(queue, current, address, parameter, onCompleted, replacement);
            return;
        }
        replacement.Done?.Invoke();
        queue.AddScene(address, parameter, onCompleted);
        if (App.Instance!.StartUp.IsStarted) ShowNextScene(queue);
    }

    public void QueuePopupScene(string address, SceneParameter? sceneParameter = null, Action<Scene?>? onCompletedCallback = null)
    {
        if (!IsSceneOpen(address)) QueueScene(SceneType.Popup, address, sceneParameter, onCompletedCallback);
    }

    /// <summary>Waits behind the current overlay.</summary>
    public void QueueOverlayScene(string address, SceneParameter? sceneParameter = null, Action<Scene?>? onCompletedCallback = null) =>
        QueueScene(SceneType.Overlay, address, sceneParameter, onCompletedCallback);

    /// <summary>Takes the current overlay's place; with history that one comes back when the new one closes.</summary>
    public virtual void ShowOverlayScene(string address, SceneParameter? sceneParameter = null, Action<Scene?>? onCompletedCallback = null, bool saveHistory = true)
    {
        if (IsAlreadyOpen(address, onCompletedCallback)) return;
        var current = _overlayQueue.CurrentScene;
        // The history changes only once the new overlay stands: one that fails to open must not cost the player his way back.
        QueueScene(SceneType.Overlay, address, sceneParameter, onCompletedCallback, replace: true, new Replacement(Done: () =>
        {
            if (saveHistory) _overlayQueue.SetPreviousScene(current);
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

    private void ShowNext(SceneQueue queue)
    {
        if (queue.TryGetNext(out var next) && !next!.BlockAutoQueueShow) ShowScene(queue.Type, next.Address, next.Parameter, next.Callback);
    }

    private void AdvanceQueueAfter(string address, SceneType type)
    {
        if (QueueOf(type) is not { } queue) return;
        queue.EvaluateCurrent(address);
        ShowNext(queue);
    }

    // ---- one overlay in place of another

    private void SwapQueueScene(SceneQueue queue, SceneQueueItem current, string toAddress, SceneParameter? parameter, Action<Scene?>? onCompleted,
        Replacement replacement)
    {
        var from = current.Address;
        if (from.EndsWith(AddressExtend, StringComparison.Ordinal))
        {
            Log.Warning($"Scene Swap not allowed on already extended addresses '{from}'", LogTag);
            return;
        }
        if (from == toAddress)
        {
            Log.Print($"Scene reload '{toAddress}'", LogTag);
            toAddress += AddressExtend;
        }
        if (IsSceneOpen(toAddress)) return;
        Log.Print($"Scene add next to queue '{toAddress}'", LogTag);
        Scene? incoming = null;
        queue.AddNextScene(toAddress, parameter, null, blockAutoQueueShow: true);
        ShowScene(queue.Type, toAddress, parameter, OnLoaded, OnFailed);

        void OnLoaded(Scene? scene)
        {
            incoming = scene;
            if (incoming?.GetSceneController() is { } controller) controller.SceneSwapInProgress = true;
            Log.Print($"Scene preloaded '{toAddress}'", LogTag);
            Gone += OnRemoved;
            // The old overlay may itself still be loading; then it is closed as soon as it can be.
            if (IsSceneOpen(from) && _sceneHandles[from].Controller?.Loader is not { OrderIndex: > 0 }) SceneActivated += CloseLate;
            else CloseScene(from, false);
        }

        void CloseLate(string address)
        {
            if (address != from) return;
            SceneActivated -= CloseLate;
            CloseScene(from, false);
        }

        void OnFailed(Exception reason)
        {
            queue.Remove(toAddress);
            AdvanceQueueAfter(toAddress, queue.Type);
            replacement.Failed?.Invoke();
        }

        void OnRemoved(string address)
        {
            if (address != from) return;
            Gone -= OnRemoved;
            SceneActivated -= CloseLate;
            if (incoming?.GetSceneController() is { } controller) controller.SceneSwapInProgress = false;
            SortCameraStack();
            if (!_sceneHandles.TryGetValue(toAddress, out var handle))
            {
                if (incoming is { IsLoaded: true }) onCompleted?.Invoke(incoming);
                Log.Print($"Scene handle extensions seems already removed '{toAddress}'", LogTag);
                return;
            }
            replacement.Done?.Invoke();
            if (toAddress.EndsWith(AddressExtend, StringComparison.Ordinal))
            {
                var plain = toAddress.Replace(AddressExtend, "");
                _sceneHandles.Remove(toAddress);
                _sceneHandles.Add(plain, handle);
                if (queue.CurrentScene is { } now) now.Address = now.Address.Replace(AddressExtend, "");
                Log.Print($"Scene handle extension removed from '{toAddress}'", LogTag);
            }
            if (incoming is { IsLoaded: true }) onCompleted?.Invoke(incoming);
        }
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
        if (IsAlreadyOpen(previous.Address, onCompleteCallback)) return;
        // Whoever closes a screen must get out of it, also when the one before it cannot be shown again.
        QueueScene(SceneType.Overlay, previous.Address, previous.Parameter, onCompleteCallback, replace: true,
            new Replacement(Done: _overlayQueue.ClearPreviousItem, Failed: () =>
            {
                _overlayQueue.ClearPreviousItem();
                CloseCurrentOverlayScene(false);
            }));
    }

    public void CloseCurrentOverlayScene(bool tryShowPreviousScene = true)
    {
        if (_overlayQueue.CurrentScene is { } current) CloseScene(current.Address, tryShowPreviousScene);
    }

    /// <summary>Loads a second copy of the current overlay with the same parameters and lets it take the first one's place.</summary>
    public void ReloadCurrentOverlayScene()
    {
        if (_overlayQueue.CurrentScene is not { } current) return;
        if (current.Address.EndsWith(AddressExtend, StringComparison.Ordinal))
            Log.Error("Current Scene is already extended and about to reload.", LogTag);
        else if (IsSceneOpen(current.Address + AddressExtend))
            Log.Error("Current Scene is already extended and loaded", LogTag);
        else QueueScene(SceneType.Overlay, current.Address, current.Parameter, replaceScene: true);
    }

    public void ReloadCurrentOverlaySceneWithNoParameter()
    {
        if (_overlayQueue.CurrentScene is { } current)
            QueueScene(SceneType.Overlay, current.Address.Replace(AddressExtend, ""), replaceScene: true);
    }
}
