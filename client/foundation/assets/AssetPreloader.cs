namespace Source.AssetManagement.Assets;

/// <summary>Sits on the root of a scene and hides what is below until every visible picture, text and colour has its skin.</summary>
public class AssetPreloader : Component
{
    private static readonly TimeSpan LookAgain = TimeSpan.FromMilliseconds(10);

    private bool isDestroyed;

    /// <summary>Raised one pass after the visible skins are there.</summary>
    public event Action? ActiveSkinablesLoaded;

    /// <summary>Whether the content shows itself then; else somebody else shows it.</summary>
    [Authored] public bool AwakeOnLoaded { get; set; } = true;
    public bool ActiveSkinablesPreloaded { get; private set; }
    public bool InactiveSkinablesPreloaded { get; private set; }

    protected override void OnCreate() => _ = PreloadSkinablesInSceneAsync();

    protected override void OnDestroy() => isDestroyed = true;

    public void EnableChildren() => SetChildrenActive(true);

    public void DisableChildren() => SetChildrenActive(false);

    private void SetChildrenActive(bool active)
    {
        if (!SceneObject.IsAlive()) return;
        foreach (var child in SceneObject.Children.ToArray()) child.SetActive(active);
    }

    public async Task PreloadSkinablesInSceneAsync()
    {
        var scene = SceneObject.Scene!;
        var skinables = Utils.FindObjectsOfTypeInScene<ISkinable>(scene, true).ToLookup(skinable => WillBeVisible(skinable.SceneObject));
        var (visible, others) = (skinables[true].ToArray(), skinables[false].ToArray());
        DisableChildren();
        Log.Print($"Skinables in Scene '{scene.Name}': Active: {visible.Length}, Inactive: {others.Length}", AssetManager.LogTag);
        if (visible.Length > 0) await PreloadSkinables(visible, true);
        if (isDestroyed)
        {
            Log.Print($"Active Skinables in Scene '{scene.Name}' was destroyed  after await PreloadSkinables!", AssetManager.LogTag);
            return;
        }
        Log.Print($"Active Skinables in Scene '{scene.Name}' preloaded!", AssetManager.LogTag);
        if (AwakeOnLoaded) EnableChildren();
        ActiveSkinablesPreloaded = true;
        await Task.Yield();
        if (isDestroyed)
        {
            Log.Print($"Active Skinables in Scene '{scene.Name}' was destroyed after await tasks!", AssetManager.LogTag);
            return;
        }
        try
        {
            ActiveSkinablesLoaded?.Invoke();
        }
        catch (Exception e)
        {
            Log.Error(e, this, AssetManager.LogTag);
        }
        if (others.Length > 0) await PreloadSkinables(others, true);
        InactiveSkinablesPreloaded = true;
        Log.Print($"Inactive Skinables in Scene '{scene.Name}' preloaded!", AssetManager.LogTag);
    }

    /// <summary>While the root is being created, what lies below it is not active yet.</summary>
    private static bool WillBeVisible(SceneObject thing) => thing.ActiveSelf && (thing.Parent == null || WillBeVisible(thing.Parent));

    /// <summary>Skins everything on the object and below it.</summary>
    public static Task PreloadChildren(SceneObject gameObject, bool includeInactive, bool sendEvent, Action<bool>? onComplete = null) =>
        PreloadSkinables([.. gameObject.GetComponentsInChildren<ISkinable>(includeInactive)], sendEvent, onComplete);

    /// <param name="onComplete">Told whether all of them succeeded.</param>
    public static async Task PreloadSkinables(ISkinable[] skinables, bool sendEvent, Action<bool>? onComplete = null)
    {
        List<Task> loads = [];
        foreach (var skinable in skinables)
            if (!skinable.IsLoading && skinable.SceneObject.IsAlive()) loads.Add(skinable.SetSkinAsync(sendEvent));
        var all = Task.WhenAll(loads);
        // Nobody waits for what is gone, or for what somebody else loads. To look for it in every frame would keep a start from its work.
        while (skinables.Any(skinable => !skinable.HasFinishedLoading && skinable.SceneObject.IsAlive()))
            await (all.IsCompleted ? Task.Delay(LookAgain) : Task.WhenAny(all, Task.Delay(LookAgain)));
        onComplete?.Invoke(!skinables.Any(skinable => skinable.HasErrorLoading));
    }
}
