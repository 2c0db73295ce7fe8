namespace Vastrel.Ads.Internal;

/// <summary>Brings work from the library's thread to the main thread, for whoever wants that: the next frame does it, in order.</summary>
public sealed class VastrelAdsEventExecutor : Component
{
    private static readonly List<Action> adEventsQueue = [];
    private static VastrelAdsEventExecutor? _instance;
    private static volatile bool _adEventsQueueEmpty = true;

    public static void Initialize()
    {
        if (IsActive()) return;
        // A scene of its own outlives all others.
        new SceneObject("VastrelAdsMainThreadExecutor", scene: Scene.Open("VastrelAds"), plain: true).AddComponent<VastrelAdsEventExecutor>();
    }

    public static bool IsActive() => _instance.IsAlive();

    public static void EnqueueEvent(Action action)
    {
        lock (adEventsQueue)
        {
            adEventsQueue.Add(action);
            _adEventsQueueEmpty = false;
        }
    }

    public static void InvokeInUpdate(Listeners listeners) => EnqueueEvent(listeners.Invoke);

    protected override void OnCreate() => _instance = this;

    protected override void OnDisable() => _instance = null;

    protected override void OnFrame()
    {
        if (_adEventsQueueEmpty) return;
        List<Action> actions;
        lock (adEventsQueue)
        {
            actions = [.. adEventsQueue];
            adEventsQueue.Clear();
            _adEventsQueueEmpty = true;
        }
        // An action without a target belongs to nobody.
        foreach (var action in actions)
            if (action.Target != null) action();
    }
}
