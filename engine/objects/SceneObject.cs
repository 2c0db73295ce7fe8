namespace Engine;

/// <summary>A named node of a scene: a place in the tree, an active flag and components.</summary>
public sealed class SceneObject : EngineObject
{
    private readonly List<Component> _components = [];
    internal readonly List<SceneObject> ChildList = [];
    internal bool IsLive;

    /// <summary>Set on an object that only stands for a template; it never goes live.</summary>
    internal Blueprint? Template;
    private bool _activeSelf = true;

    /// <summary>Makes an object below a parent, or as a root of the scene (the active one if none is named).</summary>
    public SceneObject(string name = "Object", SceneObject? parent = null, Scene? scene = null, bool plain = false)
        : this(name, plain) => GoLive(parent, scene);

    private SceneObject(string name, bool plain)
    {
        Name = name;
        Transform = plain ? new Transform(this) : new Box(this);
    }

    /// <summary>An object that is still being put together: no hook runs until <see cref="GoLive"/> places it.</summary>
    internal static SceneObject Unborn(string name, bool plain, SceneObject? parent = null)
    {
        var unborn = new SceneObject(name, plain);
        if (parent != null) unborn.PlaceBelow(parent);
        return unborn;
    }

    /// <summary>Puts a finished tree into the world; its create and enable hooks run inside this call.</summary>
    internal void GoLive(SceneObject? parent, Scene? scene)
    {
        if (parent != null) PlaceBelow(parent);
        else (scene ?? Scene.Active).AddRoot(this);
        Lifecycle.GoLive(this);
    }

    public string Name { get; set; }
    public string Tag { get; set; } = "";
    public Transform Transform { get; }
    public Box Box => Transform as Box ?? throw new InvalidOperationException($"'{Name}' is a plain object without a layout box.");
    public Scene? Scene { get; internal set; }
    public SceneObject? Parent { get; private set; }
    public IReadOnlyList<SceneObject> Children => ChildList;
    public IReadOnlyList<Component> Components => _components;

    /// <summary>The same list for loops that run every frame: going through it allocates nothing.</summary>
    internal List<Component> ComponentList => _components;

    public bool ActiveSelf => _activeSelf;
    public bool ActiveInHierarchy { get; internal set; }

    /// <summary>Shows or hides the object; enable and disable hooks of everything below run inside the call.</summary>
    public void SetActive(bool active)
    {
        if (_activeSelf == active || IsDestroyed) return;
        _activeSelf = active;
        if (IsLive) Lifecycle.UpdateActive(this);
    }

    public int SiblingIndex
    {
        get => Siblings.IndexOf(this);
        set
        {
            var siblings = Siblings;
            int target = Math.Clamp(value, 0, siblings.Count - 1);
            if (siblings.IndexOf(this) == target) return;
            siblings.Remove(this);
            siblings.Insert(target, this);
            Transform.OrderChanged();
        }
    }

    private List<SceneObject> Siblings => Parent?.ChildList ?? Scene?.RootList ?? [this];

    /// <summary>Moves the object below another parent (none: a root of its scene), by default without moving it on screen.</summary>
    public void SetParent(SceneObject? parent, bool keepWorldPlace = true)
    {
        if (parent == Parent || IsDestroyed) return;
        for (var above = parent; above != null; above = above.Parent)
            if (above == this) throw new InvalidOperationException($"'{Name}' cannot become a child of its own child '{parent!.Name}'.");
        var place = Transform.FlatWorldMatrix;
        var scene = Scene;
        if (parent != null) PlaceBelow(parent);
        else
        {
            Detach();
            (scene ?? Scene.Active).AddRoot(this);
        }
        if (keepWorldPlace) Transform.MoveTo(place);
        if (IsLive) Lifecycle.UpdateActive(this);
    }

    private void PlaceBelow(SceneObject parent)
    {
        Detach();
        Parent = parent;
        parent.ChildList.Add(this);
        SetScene(parent.Scene);
        Transform.ParentChanged();
    }

    internal void Detach()
    {
        Transform.OrderChanged();
        if (Parent != null) Parent.ChildList.Remove(this);
        else Scene?.RootList.Remove(this);
        Parent = null;
    }

    internal void SetScene(Scene? scene)
    {
        if (Scene == scene) return;
        Scene = scene;
        foreach (var child in ChildList) child.SetScene(scene);
    }

    // ---- components

    public T AddComponent<T>() where T : Component, new() => (T)Add(new T());

    public Component AddComponent(Type type) => Add((Component)Activator.CreateInstance(type)!);

    private Component Add(Component component)
    {
        foreach (var required in component.Hooks.Required)
            if (!_components.Exists(required.IsInstanceOfType)) AddComponent(required);
        Attach(component);
        if (IsLive) Lifecycle.Refresh(component);
        return component;
    }

    /// <summary>Adds a component as it is; what it requires is the caller's business.</summary>
    internal void Attach(Component component)
    {
        component.Attach(this);
        _components.Add(component);
    }

    internal void Remove(Component component) => _components.Remove(component);

    public T? GetComponent<T>() where T : class
    {
        foreach (var component in _components)
            if (component is T found) return found;
        return null;
    }

    public T[] GetComponents<T>() where T : class => _components.OfType<T>().ToArray();

    /// <summary>The nearest one, this object first, then upwards.</summary>
    public T? GetComponentInParent<T>(bool includeInactive = false) where T : class
    {
        for (var at = this; at != null; at = at.Parent)
            if ((includeInactive || at.ActiveInHierarchy) && at.GetComponent<T>() is { } found) return found;
        return null;
    }

    /// <summary>The first one of the subtree, this object first, then depth first.</summary>
    public T? GetComponentInChildren<T>(bool includeInactive = false) where T : class
    {
        if (!includeInactive && !ActiveInHierarchy) return null;
        if (GetComponent<T>() is { } own) return own;
        foreach (var child in ChildList)
            if (child.GetComponentInChildren<T>(includeInactive) is { } found) return found;
        return null;
    }

    public List<T> GetComponentsInChildren<T>(bool includeInactive = false) where T : class
    {
        var found = new List<T>();
        Collect(found, includeInactive);
        return found;
    }

    internal void Collect<T>(List<T> into, bool includeInactive) where T : class
    {
        if (!includeInactive && !ActiveInHierarchy) return;
        foreach (var component in _components)
            if (component is T match) into.Add(match);
        foreach (var child in ChildList) child.Collect(into, includeInactive);
    }

    /// <summary>The child at a path of names ("Panel/Title"), inactive ones included.</summary>
    public SceneObject? Find(string path)
    {
        var at = this;
        foreach (var name in path.Split('/'))
            if ((at = at.ChildList.Find(c => c.Name == name)) == null) return null;
        return at;
    }

    // ---- end

    /// <summary>Destroys the object and everything below it: disable and destroy hooks run inside the call.</summary>
    public void Destroy() => Lifecycle.Destroy(this);

    /// <summary>Empties the object, for a list that is filled anew.</summary>
    public void DestroyChildren()
    {
        foreach (var child in ChildList.ToArray()) child.Destroy();
    }

    public override string ToString() => Name;
}
