namespace Engine;

/// <summary>One frame after the other, always in the same order.</summary>
public static class Loop
{
    private static readonly HookList FixedSteps = new(Component.FixedStep);
    private static readonly HookList Frames = new(Component.Frame);
    private static readonly HookList LateFrames = new(Component.LateFrame);
    internal static readonly HookList Resizables = new(Component.BoxResized);
    private static double _fixedDebt;

    /// <summary>The rooms around the object tree hang their work into the frame here, in this order.</summary>
    public static event Action? ReadInput, StepTweens, RunLayout, Draw;

    /// <summary>After the hooks of every fixed step: bodies fall and bump.</summary>
    internal static event Action? StepWorld;

    /// <summary>Frames a second that the program aims at.</summary>
    public static int TargetFrameRate { get; set; } = 60;

    /// <summary>
    /// While something loads in many small steps, the next frame comes as soon as a step is done. Else each of them would wait for
    /// the screen.
    /// </summary>
    public static bool IsInHurry { get; set; }

    public static void RunFrame(double elapsedSeconds)
    {
        Time.Advance(elapsedSeconds);
        ReadInput?.Invoke();
        Lifecycle.RunStartHooks();
        // After a long stall a few steps are enough; catching up on all of them would stall the next frame as well.
        _fixedDebt = Math.Min(_fixedDebt + Time.Delta, 5 * Time.FixedStep);
        for (; _fixedDebt >= Time.FixedStep; _fixedDebt -= Time.FixedStep)
        {
            FixedSteps.Run();
            StepWorld?.Invoke();
            Routine.StepAll(Wait.Kind.FixedStep);
        }
        Time.StepPart = _fixedDebt / Time.FixedStep;
        Frames.Run();
        Routine.StepAll(Wait.Kind.Frame);
        StepTweens?.Invoke();
        MainThread.Drain();
        LateFrames.Run();
        // What has just appeared must not be drawn before it is ready: a text would flash in plain letters.
        Lifecycle.RunStartHooks();
        RunLayout?.Invoke();
        Draw?.Invoke();
        Routine.StepAll(Wait.Kind.EndOfFrame);
    }

    /// <summary>Brings all boxes to their places now, for a picture between two frames.</summary>
    internal static void ArrangeNow() => RunLayout?.Invoke();

    internal static void Register(Component component)
    {
        if (component.Hooks.FixedStep) FixedSteps.Add(component);
        if (component.Hooks.Frame) Frames.Add(component);
        if (component.Hooks.LateFrame) LateFrames.Add(component);
        if (component.Hooks.BoxResized)
        {
            Resizables.Add(component);
            Layout.MarkForRebuild(null);
        }
    }

    internal static void Unregister(Component component)
    {
        if (component.Hooks.FixedStep) FixedSteps.Remove(component);
        if (component.Hooks.Frame) Frames.Remove(component);
        if (component.Hooks.LateFrame) LateFrames.Remove(component);
        if (component.Hooks.BoxResized) Resizables.Remove(component);
    }

    /// <summary>Tells every component that the program ends, then unloads all scenes.</summary>
    public static void Quit()
    {
        foreach (var scene in Scene.Loaded.ToArray())
            foreach (var component in scene.FindAll<Component>())
                if (component.Hooks.Quit && component.IsCreated) Lifecycle.Guard(component, Component.Quit);
        Reset();
    }

    /// <summary>Back to an empty world, as at the start of the program.</summary>
    public static void Reset()
    {
        Scene.Reset();
        Routine.Reset();
        TweenList.Reset();
        Lifecycle.Reset();
        MainThread.Reset();
        Layout.Reset();
        Input.Reset();
        Time.Reset();
        _fixedDebt = 0;
        IsInHurry = false;
    }
}

/// <summary>Components that want one hook, in the order in which they were enabled; the list may change while it runs.</summary>
internal sealed class HookList(Action<Component> hook)
{
    private readonly List<Component?> _components = [];
    private readonly Dictionary<Component, int> _places = [];
    private int _holes;

    public void Add(Component component)
    {
        _places[component] = _components.Count;
        _components.Add(component);
    }

    public void Remove(Component component)
    {
        if (!_places.Remove(component, out int place)) return;
        _components[place] = null;
        _holes++;
    }

    public void Run()
    {
        // Those added on the way have their first turn in the next frame.
        int count = _components.Count;
        for (int i = 0; i < count; i++)
            if (_components[i] is { } component) Lifecycle.Guard(component, hook);
        CloseHoles();
    }

    internal ReadOnlySpan<Component?> Entries => System.Runtime.InteropServices.CollectionsMarshal.AsSpan(_components);

    public void CloseHoles()
    {
        if (_holes <= 16 || _holes <= _components.Count / 4) return;
        int kept = 0;
        for (int i = 0; i < _components.Count; i++)
            if (_components[i] is { } component)
            {
                _places[component] = kept;
                _components[kept++] = component;
            }
        _components.RemoveRange(kept, _components.Count - kept);
        _holes = 0;
    }
}
