namespace Source.Core.SceneManagement;

/// <content>One overlay takes the place of another: the new one loads first, then the old one leaves.</content>
public partial class ScenesManager
{
    private sealed class Swap(SceneQueueItem old, string to, Request request)
    {
        public SceneQueueItem Old { get; } = old;
        public string To { get; } = to;
        public Request Request { get; } = request;

        /// <summary>Nobody gets back to what he has never asked for.</summary>
        public bool IsOldUnwanted { get; set; }

        /// <summary>The new overlay, once it shows and the old one is on its way out.</summary>
        public Scene? Incoming { get; set; }

        /// <summary>What the player asked for since then.</summary>
        public Request? Next { get; set; }
    }

    /// <summary>There is one at a time; the player's newest wish counts.</summary>
    private Swap? _swap;

    private static bool IsExtended(string address) => address.EndsWith(AddressExtend, StringComparison.Ordinal);

    private void SwapQueueScene(SceneQueueItem current, Request request)
    {
        var to = request.Address;
        if (_swap is { Incoming: not null } showing)
        {
            showing.Next = request;
            return;
        }
        if (IsExtended(current.Address))
        {
            Log.Warning($"Scene Swap not allowed on already extended addresses '{current.Address}'", LogTag);
            request.Refused?.Invoke();
            return;
        }
        if (current.Address == to)
        {
            // What is about to be replaced need not be renewed.
            if (_swap != null) return;
            Log.Print($"Scene reload '{to}'", LogTag);
            to += AddressExtend;
        }
        if (IsAlreadyOpen(to, request.Callback)) return;
        if (_swap != null)
        {
            CancelSwap(_swap);
            QueueScene(request);
            return;
        }
        var swap = _swap = new Swap(current, to, request);
        Log.Print($"Scene add next to queue '{to}'", LogTag);
        _overlayQueue.AddNextScene(to, request.Parameter, null, blockAutoQueueShow: true);
        Open(new Opening(SceneType.Overlay, to, request.Parameter, scene => OnPreloaded(swap, scene!), _ => OnSwapFailed(swap)));
    }

    private void CancelSwap(Swap swap)
    {
        _swap = null;
        _overlayQueue.Remove(swap.To);
        Discard(swap.To, SceneType.Overlay);
    }

    private void OnSwapFailed(Swap swap)
    {
        _swap = null;
        _overlayQueue.Remove(swap.To);
        AdvanceQueueAfter(swap.To, SceneType.Overlay);
        swap.Request.Refused?.Invoke();
    }

    private void OnPreloaded(Swap swap, Scene scene)
    {
        swap.Incoming = scene;
        scene.GetSceneController()!.SceneSwapInProgress = true;
        Log.Print($"Scene preloaded '{swap.To}'", LogTag);
        var old = swap.Old.Address;
        if (IsActivated(old))
        {
            CloseScene(old, false);
            return;
        }
        // It has gone by itself, or has never come up.
        Discard(old, SceneType.Overlay);
        FinishSwap(old);
    }

    /// <summary>Once the old overlay is gone, the new one is like any other.</summary>
    private void FinishSwap(string gone)
    {
        if (_swap is not { Incoming: { } incoming } swap || swap.Old.Address != gone) return;
        _swap = null;
        var controller = incoming.GetSceneController();
        if (controller != null) controller.SceneSwapInProgress = false;
        SortCameraStack();
        if (controller is { IsClosing: false }) TakeOver(swap);
        else Log.Print($"Scene handle extensions seems already removed '{swap.To}'", LogTag);
        if (incoming.IsLoaded) swap.Request.Callback.InvokeEach(incoming, LogTag);
        if (swap.Next is { } next) QueueScene(next);
    }

    private void TakeOver(Swap swap)
    {
        swap.Request.Replaced?.Invoke(swap.IsOldUnwanted ? null : swap.Old);
        if (!IsExtended(swap.To)) return;
        _sceneHandles.Remove(swap.To, out var handle);
        _sceneHandles.Add(swap.Old.Address, handle!);
        _overlayQueue.CurrentScene!.Address = swap.Old.Address;
        Log.Print($"Scene handle extension removed from '{swap.To}'", LogTag);
    }
}
