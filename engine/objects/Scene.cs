namespace Engine;

/// <summary>A loaded set of objects that comes and goes as one. Scenes lie side by side; one of them is the active one.</summary>
public sealed class Scene(string name)
{
    private static readonly List<Scene> LoadedList = [];
    private static Scene? _active;

    internal readonly List<SceneObject> RootList = [];

    public string Name { get; } = name;

    /// <summary>True from the moment its objects exist until they are destroyed.</summary>
    public bool IsLoaded { get; private set; }
    public IReadOnlyList<SceneObject> Roots => RootList;

    public static IReadOnlyList<Scene> Loaded => LoadedList;

    /// <summary>Where new root objects go.</summary>
    public static Scene Active
    {
        get => _active ??= Open("Main");
        set => _active = value;
    }

    /// <summary>An empty scene, ready for objects.</summary>
    public static Scene Open(string name)
    {
        var scene = new Scene(name) { IsLoaded = true };
        LoadedList.Add(scene);
        return scene;
    }

    /// <summary>Takes finished trees in as one: all are listed as roots before the first hook runs.</summary>
    internal void GoLive(IReadOnlyList<SceneObject> roots)
    {
        foreach (var root in roots) AddRoot(root);
        foreach (var root in roots) Lifecycle.GoLive(root);
    }

    internal void AddRoot(SceneObject root)
    {
        RootList.Add(root);
        root.SetScene(this);
        root.Transform.ParentChanged();
    }

    /// <summary>Destroys all its objects; their disable and destroy hooks end inside this call.</summary>
    public void Unload()
    {
        if (!IsLoaded) return;
        while (RootList.Count > 0) RootList[^1].Destroy();
        IsLoaded = false;
        LoadedList.Remove(this);
        if (_active == this) _active = LoadedList.FirstOrDefault();
    }

    public List<T> FindAll<T>(bool includeInactive = true) where T : class
    {
        var found = new List<T>();
        foreach (var root in RootList) root.Collect(found, includeInactive);
        return found;
    }

    /// <summary>The first active component of the type in all scenes.</summary>
    public static T? FindAnywhere<T>() where T : class
    {
        foreach (var scene in LoadedList)
            foreach (var root in scene.RootList)
                if (root.GetComponentInChildren<T>() is { } found) return found;
        return null;
    }

    public override string ToString() => Name;

    internal static void Reset()
    {
        while (LoadedList.Count > 0) LoadedList[^1].Unload();
        _active = null;
    }
}
