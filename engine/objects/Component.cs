using System.Reflection;

namespace Engine;

/// <summary>A piece of behaviour on a scene object. Override only the hooks you need; unused ones cost nothing.</summary>
public abstract class Component : EngineObject
{
    private bool _enabled = true;
    private SceneObject? _owner;

    internal readonly HookSet Hooks;
    internal bool IsCreated, WasEnabled, IsStarted;
    internal List<Routine>? Routines;

    /// <summary>The size that the component was last told of.</summary>
    internal System.Numerics.Vector2 KnownSize;

    protected Component() => Hooks = HookSet.Of(GetType());

    public SceneObject SceneObject => _owner ?? throw new InvalidOperationException($"{GetType().Name} is not on an object yet.");
    public Transform Transform => SceneObject.Transform;

    /// <summary>The object's transform as a layout box; objects of the interface always have one.</summary>
    public Box Box => SceneObject.Box;

    /// <summary>A component's own switch. It only counts while the object is active in the hierarchy.</summary>
    [Authored]
    public bool Enabled
    {
        get => _enabled;
        set
        {
            if (_enabled == value) return;
            _enabled = value;
            if (_owner is { ActiveInHierarchy: true }) Lifecycle.Refresh(this);
        }
    }

    public bool IsActiveAndEnabled => !IsDestroyed && _enabled && _owner is { ActiveInHierarchy: true };

    /// <summary>It was destroyed, also if it was never active: whoever works for it may stop.</summary>
    public event Action? Gone;

    internal void Attach(SceneObject owner) => _owner = owner;

    /// <summary>Once, when the object is first active; a parent's runs before its children's.</summary>
    protected virtual void OnCreate() { }
    protected virtual void OnEnable() { }

    /// <summary>Once, before the component's first frame and after all create and enable hooks of its scene.</summary>
    protected virtual void OnStart() { }
    protected virtual void OnFixedStep() { }
    protected virtual void OnFrame() { }
    protected virtual void OnLateFrame() { }

    /// <summary>The object's own box got another size; called in the layout step.</summary>
    protected virtual void OnBoxResized() { }
    protected virtual void OnDisable() { }
    protected virtual void OnDestroy() { }

    /// <summary>The program is about to end; runs before anything is torn down.</summary>
    protected virtual void OnQuit() { }

    /// <summary>The hooks as values, for the engine that calls them.</summary>
    internal static readonly Action<Component>
        Create = static c => c.OnCreate(), Enable = static c => c.OnEnable(), Start = static c => c.OnStart(),
        FixedStep = static c => c.OnFixedStep(), Frame = static c => c.OnFrame(), LateFrame = static c => c.OnLateFrame(),
        BoxResized = static c => c.OnBoxResized(), Disable = static c => c.OnDisable(), End = static c => c.OnDestroy(),
        Quit = static c => c.OnQuit(), TellGone = static c => c.Gone?.Invoke();

    /// <summary>Starts a routine whose first step runs inside this call. Refused (nothing) on an inactive object.</summary>
    public Routine? StartRoutine(IEnumerator<Wait> steps) => Routine.Start(this, steps);

    public void StopAllRoutines() => Routine.StopAll(this);

    public T? GetComponent<T>() where T : class => SceneObject.GetComponent<T>();

    public override string ToString() => _owner == null ? GetType().Name : $"{_owner.Name} ({GetType().Name})";
}

/// <summary>Marks a property, or a field that is not public, that scene files may set. Public fields always may.</summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class AuthoredAttribute : Attribute;

/// <summary>Components of these types are added to the object first when they are missing.</summary>
[AttributeUsage(AttributeTargets.Class, AllowMultiple = true)]
public sealed class RequiresAttribute(Type component) : Attribute
{
    public Type Component { get; } = component;
}

/// <summary>Which per-frame hooks a component class overrides, so that the loop calls no empty ones.</summary>
internal sealed class HookSet
{
    private static readonly Dictionary<Type, HookSet> Known = [];

    public readonly bool FixedStep, Frame, LateFrame, BoxResized, Quit;
    public readonly Type[] Required;

    private HookSet(Type type)
    {
        bool Overrides(string hook) => type.GetMethod(hook, BindingFlags.Instance | BindingFlags.NonPublic, [])!.DeclaringType != typeof(Component);
        FixedStep = Overrides("OnFixedStep");
        Frame = Overrides("OnFrame");
        LateFrame = Overrides("OnLateFrame");
        BoxResized = Overrides("OnBoxResized");
        Quit = Overrides("OnQuit");
        Required = type.GetCustomAttributes<RequiresAttribute>().Select(r => r.Component).ToArray();
    }

    public static HookSet Of(Type type)
    {
        lock (Known)
        {
            if (!Known.TryGetValue(type, out var hooks)) Known[type] = hooks = new HookSet(type);
            return hooks;
        }
    }
}
