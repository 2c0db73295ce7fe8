namespace Source.Core.SceneManagement;

/// <summary>One request to show a screen.</summary>
public class SceneQueueItem(string address, SceneParameter? parameter, Action<Scene?>? callback, bool blockQueueShow = false)
{
    /// <summary>A second copy of the same overlay carries a suffix until it has taken the first one's place.</summary>
    public string Address { get; set; } = address;
    public SceneParameter? Parameter { get; } = parameter;
    public Action<Scene?>? Callback { get; } = callback;

    /// <summary>Somebody else loads this screen; the queue only keeps its place.</summary>
    public bool BlockAutoQueueShow { get; set; } = blockQueueShow;
}

/// <summary>Screens of one kind that wait for each other. The one being shown stays at the head until it is gone.</summary>
public class SceneQueue(ScenesManager.SceneType type)
{
    private readonly List<SceneQueueItem> _queue = [];

    public ScenesManager.SceneType Type { get; } = type;
    public SceneQueueItem? CurrentScene { get; private set; }

    /// <summary>The overlay that a normal close of the current one brings back.</summary>
    public SceneQueueItem? PreviousScene { get; private set; }

    public void AddScene(string address, SceneParameter? sceneParameter, Action<Scene?>? onCompletedCallback,
        bool blockQueueShow = false, bool allowDuplicates = false, int insertAtFixedPosition = -1)
    {
        if (!allowDuplicates && Contains(address))
        {
            Log.Print($"Scene '{address}' already queued", ScenesManager.LogTag);
            return;
        }
        var item = new SceneQueueItem(address, sceneParameter, onCompletedCallback, blockQueueShow);
        if (insertAtFixedPosition < 0)
        {
            _queue.Add(item);
            Log.Print($"Scene '{address}' added to queue (Position: {_queue.Count})", ScenesManager.LogTag);
        }
        else
        {
            _queue.Insert(insertAtFixedPosition, item);
            Log.Print($"Scene '{address}' added to queue (Position:{insertAtFixedPosition})", ScenesManager.LogTag);
        }
    }

    /// <summary>Puts a request right behind the one being shown.</summary>
    public void AddNextScene(string address, SceneParameter? sceneParameter, Action<Scene?>? onCompletedCallback,
        bool blockAutoQueueShow = false, bool allowDuplicates = true) =>
        AddScene(address, sceneParameter, onCompletedCallback, blockAutoQueueShow, allowDuplicates, _queue.Count == 0 ? -1 : 1);

    public bool Contains(string address) => _queue.Exists(item => item.Address == address);

    public bool TryGetNext(out SceneQueueItem? next)
    {
        next = null;
        if (_queue.Count == 0 || _queue[0] == CurrentScene) return false;
        next = CurrentScene = _queue[0];
        Log.Print($"Scene '{next.Address}' is next in queue", ScenesManager.LogTag);
        return true;
    }

    public void EvaluateCurrent(string address)
    {
        if (CurrentScene == null || CurrentScene.Address != address) return;
        _queue.Remove(CurrentScene);
        Log.Print($"Scene '{address}' removed from queue (New Size: {_queue.Count})", ScenesManager.LogTag);
        CurrentScene = null;
    }

    public bool TryReleaseAndNext(string address, out SceneQueueItem? item)
    {
        EvaluateCurrent(address);
        return TryGetNext(out item);
    }

    public void SetPreviousScene() => SetPreviousScene(CurrentScene);

    internal void SetPreviousScene(SceneQueueItem? item)
    {
        PreviousScene = item;
        if (item != null) Log.Print($"Set previous scene history '{item.Address}'", ScenesManager.LogTag);
    }

    public void ClearPreviousItem()
    {
        Log.Print($"Clear previous scene history '{PreviousScene?.Address}'", ScenesManager.LogTag);
        PreviousScene = null;
    }

    public void Remove(string address) => _queue.RemoveAll(i => i.Address == address);
}
