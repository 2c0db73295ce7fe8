namespace Engine;

/// <summary>Decides when which hook runs: create and enable at once, start before the next frame, disable before destroy.</summary>
internal static class Lifecycle
{
    private static readonly List<Component> Waiting = [];
    private static readonly List<Component> Starting = [];

    public static void GoLive(SceneObject root)
    {
        MarkLive(root);
        UpdateActive(root);
    }

    private static void MarkLive(SceneObject thing)
    {
        thing.IsLive = true;
        foreach (var child in thing.ChildList) MarkLive(child);
    }

    /// <summary>Brings the whole subtree in line with the active flags above it.</summary>
    public static void UpdateActive(SceneObject thing)
    {
        if (thing.IsDestroyed) return;
        bool active = thing.ActiveSelf && (thing.Parent?.ActiveInHierarchy ?? thing.Scene != null);
        if (active == thing.ActiveInHierarchy) return;
        thing.ActiveInHierarchy = active;
        thing.Transform.OrderChanged();
        // Hooks may add or remove components and children: walk by index and stop when the state was changed again.
        for (int i = 0; i < thing.Components.Count && thing.ActiveInHierarchy == active; i++)
        {
            var component = thing.Components[i];
            if (!active) Routine.StopAll(component);
            Refresh(component);
        }
        for (int i = 0; i < thing.ChildList.Count && thing.ActiveInHierarchy == active; i++) UpdateActive(thing.ChildList[i]);
    }

    /// <summary>Runs the create, enable or disable hook that the component's present state asks for.</summary>
    public static void Refresh(Component component)
    {
        if (component.IsDestroyed) return;
        if (component.SceneObject.ActiveInHierarchy && !component.IsCreated)
        {
            component.IsCreated = true;
            Guard(component, Component.Create);
        }
        bool on = component.IsActiveAndEnabled;
        if (on == component.WasEnabled) return;
        component.WasEnabled = on;
        if (on)
        {
            Loop.Register(component);
            Guard(component, Component.Enable);
            if (!component.IsStarted) Waiting.Add(component);
        }
        else
        {
            Loop.Unregister(component);
            Guard(component, Component.Disable);
        }
    }

    public static void RunStartHooks()
    {
        // A start hook may create more objects; theirs run in the same frame, after all that waited before them.
        while (Waiting.Count > 0)
        {
            Starting.AddRange(Waiting);
            Waiting.Clear();
            foreach (var component in Starting)
            {
                if (component.IsStarted || component.IsDestroyed || !component.WasEnabled) continue;
                component.IsStarted = true;
                Guard(component, Component.Start);
            }
            Starting.Clear();
        }
    }

    public static void Destroy(SceneObject thing)
    {
        if (thing.IsDestroyed) return;
        thing.SetActive(false);
        thing.Detach();
        Bury(thing);
    }

    private static void Bury(SceneObject thing)
    {
        if (thing.IsDestroyed) return;
        for (int i = 0; i < thing.Components.Count; i++) End(thing.Components[i]);
        for (int i = thing.ChildList.Count - 1; i >= 0; i--) Bury(thing.ChildList[i]);
        thing.IsDestroyed = true;
        thing.ChildList.Clear();
    }

    public static void Destroy(Component component)
    {
        if (component.IsDestroyed) return;
        component.Enabled = false;
        Routine.StopAll(component);
        End(component);
        component.SceneObject.Remove(component);
    }

    private static void End(Component component)
    {
        if (component.IsDestroyed) return;
        if (component.IsCreated) Guard(component, Component.End);
        component.IsDestroyed = true;
        Guard(component, Component.TellGone);
    }

    /// <summary>One broken component must not stop the others: its exception is reported with its name.</summary>
    public static void Guard(Component component, Action<Component> hook)
    {
        try
        {
            hook(component);
        }
        catch (Exception e)
        {
            LogConsole.Error(e, component);
        }
    }

    public static void Reset()
    {
        Waiting.Clear();
        Starting.Clear();
    }
}

public static class ComponentExtensions
{
    /// <summary>Destroys this one component at once and leaves its object alone.</summary>
    public static void Destroy(this Component component) => Lifecycle.Destroy(component);
}
