using System.Numerics;

namespace Engine;

/// <summary>A scene or template that was read once and makes any number of instances.</summary>
public sealed class Blueprint
{
    internal record struct ObjectPlan(string Name, string Tag, bool Active, int Parent, Placement Placement, AuthoredType[] Components);

    internal readonly record struct Setting(int Component, AuthoredMember Member, Value Value);

    private readonly ObjectPlan[] _objects;
    private readonly Setting[] _settings;
    private readonly int _components;
    private SceneObject? _prototype;
    private HashSet<(string, Type)>? _assets;

    internal Blueprint(string address, ObjectPlan[] objects, Setting[] settings)
    {
        (Address, _objects, _settings) = (address, objects, settings);
        _components = objects.Sum(o => o.Components.Length);
    }

    public string Address { get; }

    /// <summary>The sprites, fonts and other assets that its instances show, with those of the templates that they hold.</summary>
    internal IReadOnlyCollection<(string Address, Type Type)> Assets
    {
        get
        {
            if (_assets != null) return _assets;
            var assets = new HashSet<(string, Type)>();
            AddAssets(assets, []);
            return _assets = assets;
        }
    }

    internal void AddAssets(HashSet<(string, Type)> assets, HashSet<Blueprint> seen)
    {
        // Templates may hold each other.
        if (!seen.Add(this)) return;
        foreach (var setting in _settings) setting.Value.AddAssets(assets, seen);
    }

    /// <summary>Makes an instance below a parent, or as a root of the active scene. Create and enable hooks run inside the call.</summary>
    public SceneObject Instantiate(SceneObject? parent = null)
    {
        var made = Build()[0];
        made.Name += "(Clone)";
        made.GoLive(parent, null);
        return made;
    }

    /// <summary>The template itself as fields hold it: never alive, only good for making copies.</summary>
    internal SceneObject Prototype
    {
        get
        {
            if (_prototype == null) Build(isPrototype: true);
            return _prototype!;
        }
    }

    internal void Fill(Scene scene) => scene.GoLive(Build());

    private SceneObject[] Build(bool isPrototype = false)
    {
        var made = new Made(new SceneObject[_objects.Length], new Component[_components]);
        int next = 0, roots = 0;
        for (int i = 0; i < _objects.Length; i++)
        {
            ref readonly var plan = ref _objects[i];
            var thing = SceneObject.Unborn(plan.Name, plan.Placement.IsPlain, plan.Parent < 0 ? null : made.Objects[plan.Parent]);
            thing.Tag = plan.Tag;
            if (!plan.Active) thing.SetActive(false);
            plan.Placement.ApplyTo(thing.Transform);
            foreach (var type in plan.Components)
            {
                var component = (Component)type.Create();
                thing.Attach(component);
                made.Components[next++] = component;
            }
            made.Objects[i] = thing;
            if (plan.Parent < 0) roots++;
        }
        // A template may name itself in a field, so it must be there before the fields are set.
        if (isPrototype)
        {
            _prototype = made.Objects[0];
            _prototype.Template = this;
        }
        foreach (var (component, member, value) in _settings)
        {
            try
            {
                member.Set(made.Components[component], value.For(made));
            }
            catch (Exception e)
            {
                LogConsole.Error(e.InnerException ?? e, $"{Address}: {made.Components[component]}.{member.Name}");
            }
        }
        return roots == made.Objects.Length ? made.Objects : made.Objects.Where(o => o.Parent == null).ToArray();
    }

    /// <summary>The objects and components of one instance, in the order of the file.</summary>
    internal readonly record struct Made(SceneObject[] Objects, Component[] Components);
}

/// <summary>Where a box lies in its parent, worked out from the short forms of a file.</summary>
internal readonly record struct Placement(
    bool IsPlain, Vector2 AnchorMin, Vector2 AnchorMax, Vector2 Pivot, Vector3 Position, Vector2 SizeDelta, Vector3 Scale, Vector3 Rotation)
{
    public static Placement Of(Transform transform) => transform is Box box
        ? new Placement(false, box.AnchorMin, box.AnchorMax, box.Pivot, new Vector3(box.AnchoredPosition, box.LocalPosition.Z),
            box.SizeDelta, box.LocalScale, box.LocalRotation)
        : new Placement(true, default, default, default, transform.LocalPosition, default, transform.LocalScale, transform.LocalRotation);

    public void ApplyTo(Transform transform)
    {
        if (transform is Box box)
        {
            box.AnchorMin = AnchorMin;
            box.AnchorMax = AnchorMax;
            box.Pivot = Pivot;
            box.SizeDelta = SizeDelta;
            box.AnchoredPosition = new Vector2(Position.X, Position.Y);
            if (Position.Z != 0) box.LocalPosition = box.LocalPosition with { Z = Position.Z };
        }
        else transform.LocalPosition = Position;
        transform.LocalScale = Scale;
        transform.LocalRotation = Rotation;
    }
}
