using Source.AssetManagement.Assets;

namespace Source.Core.SceneManagement;

/// <content>How screens leave.</content>
public partial class ScenesManager
{
    private const double SecondsUntilRest = 5;

    /// <summary>Asks a screen to close; an overlay with a predecessor brings that back instead, which then takes its place.</summary>
    public void CloseScene(string address, bool tryShowPreviousScene = true)
    {
        if (string.IsNullOrEmpty(address)) return;
        if (!_sceneHandles.TryGetValue(address, out var handle))
        {
            Log.Print($"Scene '{address}' already closed", LogTag);
            SceneRemoved.InvokeEach(address, LogTag);
            return;
        }
        if (handle.OperationHandle.Scene is { IsLoaded: false } gone)
        {
            DestroyScene(gone);
            return;
        }
        if (handle.Controller is not { } controller)
        {
            Log.Print($"Scene controller seems not valid anymore '{address}' ", LogTag);
            return;
        }
        if (controller.IsClosing)
        {
            Log.Print($"Scene '{address}' already about to close", LogTag);
            return;
        }
        if (controller.SceneSwapInProgress)
        {
            Log.Print("User closed scene while scene swapping, handling scene early canceling...");
            GetQueueOfLoadedScene(address)?.Remove(address);
            tryShowPreviousScene = false;
        }
        Log.Print($"Request CloseScene in Scene '{address}'", LogTag);
        Log.Breadcrumb("Scene close", new Dictionary<string, object?> { ["Address"] = address });
        bool isCurrentOverlay = _overlayQueue.CurrentScene?.Address == address;
        // Nobody wants to see the screen anew that he has just closed.
        if (isCurrentOverlay && _swap is { Incoming: null } reload && IsExtended(reload.To)) CancelSwap(reload);
        if (!(isCurrentOverlay && tryShowPreviousScene && TryShowPreviousOverlayScene())) SceneCloseRequested.InvokeEach(handle.Scene!, LogTag);
    }

    public void CloseScene(SceneController scene, bool tryShowPreviousScene = true) => CloseScene(FindSceneAddress(scene), tryShowPreviousScene);
    public void CloseScene(Scene scene, bool tryShowPreviousScene = true) => CloseScene(FindSceneAddress(scene), tryShowPreviousScene);

    /// <summary>Unloads a screen at once; its controller calls this when its exit is over.</summary>
    public void DestroyScene(Scene scene)
    {
        var address = FindSceneAddress(scene);
        if (!_sceneHandles.TryGetValue(address, out var handle)) Log.Print($"Scene '{address}' seems already removed", LogTag);
        else
        {
            Unload(address);
            AdvanceQueueAfter(address, handle.Type);
            FinishSwap(address);
        }
        SceneRemoved.InvokeEach(address, LogTag);
        ReturnKeyboard();
    }

    /// <summary>A screen has closed, and its pictures will rest soon.</summary>
    private bool _willRest;

    /// <summary>Takes a screen away, or stops it on its way in.</summary>
    private void Unload(string address)
    {
        _popupChildren.Remove(address);
        if (!_sceneHandles.TryGetValue(address, out var handle)) return;
        if (handle.Scene is { } scene)
        {
            if (handle.Controller is { } controller)
            {
                CloseChildren(controller);
                SceneCloseRequested -= controller.OnCloseRequested;
            }
            HandleOverlayCameraStack(scene, remove: true);
            scene.ReleaseSkinables();
        }
        _sceneHandles.Remove(address);
        _ = AssetManager.UnloadSceneAsync(handle.OperationHandle);
        Log.Print($"Scene ({address}) Unloaded.", LogTag);
        // Many a screen is opened again at once. But who looks round without a pause must not fill the memory.
        if (_willRest) return;
        _willRest = true;
        this.DelayAction(() =>
        {
            _willRest = false;
            AssetManager.LetPicturesRest(_sceneHandles.Values.Select(open => open.OperationHandle.Address));
        }, SecondsUntilRest);
    }

    private void CloseChildren(SceneController parent)
    {
        foreach (var (child, _) in _popupChildren.Where(p => p.Value == parent).ToArray())
        {
            _popupChildren.Remove(child);
            // One that is still loading cannot be asked, and must not come up without its parent.
            if (IsActivated(child)) CloseScene(child);
            else Discard(child, SceneType.Popup);
        }
    }

    /// <summary>Takes away a screen that the player has not seen.</summary>
    private void Discard(string address, SceneType type)
    {
        Unload(address);
        AdvanceQueueAfter(address, type);
        SceneRemoved.InvokeEach(address, LogTag);
    }

    /// <summary>Stops a screen on its way in, as if nobody had asked for it. False if the player sees it already.</summary>
    internal bool Withdraw(string address)
    {
        if (!_sceneHandles.TryGetValue(address, out var handle) || IsActivated(address)) return false;
        if (_swap?.Old.Address == address) _swap.IsOldUnwanted = true;
        if (_swap?.To == address) CancelSwap(_swap);
        else Discard(address, handle.Type);
        return true;
    }

    /// <summary>Who taps on something else while a screen is on its way wants that one instead: it must not come up over the other, or over a game.</summary>
    private void WithdrawWhatWasTappedBefore(SceneType? type = null)
    {
        foreach (var (address, handle) in _sceneHandles.ToArray())
            if (handle.IsTappedFor && !handle.AskedAt.Equals(Pointers.LastUse) && (type == null || handle.Type == type)) Withdraw(address);
    }

    private bool IsActivated(string address) => _sceneHandles.TryGetValue(address, out var handle) && handle.Controller?.Loader is { OrderIndex: > 0 };

    /// <summary>For the reload of the whole application: unloads one screen after the other, without a word to their controllers.</summary>
    public virtual async Task UnloadAllScenesAsync()
    {
        _baseCameraData.Clear();
        foreach (var handle in SceneHandles)
        {
            handle.Scene?.ReleaseSkinables();
            await AssetManager.UnloadSceneAsync(handle.OperationHandle);
        }
        _sceneHandles.Clear();
    }
}
