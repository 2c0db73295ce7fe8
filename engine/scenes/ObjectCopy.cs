/*
 * Copies a living object with its components and children in two passes. Grow builds the new tree
 * first and notes every original object, transform and component with its twin in one map. Then
 * each member of each component is carried over through Translate, which looks into that map. The
 * passes cannot be one, because a member may point at something further down that has no twin yet.
 * GoLive comes last, once all members are set.
 */
using System.Collections;

namespace Engine;

public static class ObjectCopy
{
    /// <summary>A copy of an object with all below it, named "…(Clone)". References inside lead to the copies, others stay.</summary>
    public static SceneObject Copy(this SceneObject original, SceneObject? parent = null)
    {
        // A template that a field holds was never alive: making a new instance is the same, and faster.
        if (original.Template is { } template) return template.Instantiate(parent);
        // Keys count by identity, so two records that call themselves equal still get a copy each.
        var copies = new Dictionary<object, object>(ReferenceEqualityComparer.Instance);
        var copy = Grow(original, null, copies);
        // The array is needed: Translate adds records to the map while this loop runs.
        foreach (var (from, to) in copies.Where(pair => pair.Key is Component).ToArray())
            foreach (var member in AuthoredType.Of(from.GetType()).Members) member.Set(to, Translate(member.Get(from), copies));
        copy.Name += "(Clone)";
        copy.GoLive(parent, null);
        return copy;
    }

    public static T Copy<T>(this T original, SceneObject? parent = null) where T : Component
    {
        // Grow attaches the twins in the order of the originals, so the same index finds the twin.
        int place = original.SceneObject.Components.ToList().IndexOf(original);
        return (T)original.SceneObject.Copy(parent).Components[place];
    }

    private static SceneObject Grow(SceneObject original, SceneObject? parent, Dictionary<object, object> copies)
    {
        var placement = Placement.Of(original.Transform);
        var copy = SceneObject.Unborn(original.Name, placement.IsPlain, parent);
        copy.Tag = original.Tag;
        copy.SetActive(original.ActiveSelf);
        placement.ApplyTo(copy.Transform);
        copies[original] = copy;
        copies[original.Transform] = copy.Transform;
        foreach (var component in original.Components)
        {
            var twin = (Component)AuthoredType.Of(component.GetType()).Create();
            copy.Attach(twin);
            copies[component] = twin;
        }
        foreach (var child in original.Children) Grow(child, copy, copies);
        return copy;
    }

    /// <summary>Lists and records belong to one component alone, so they are copied as well.</summary>
    private static object? Translate(object? value, Dictionary<object, object> copies)
    {
        if (value == null || TextValue.IsPlain(value.GetType())) return value;
        if (copies.TryGetValue(value, out var known)) return known;
        // Engine objects and transforms that the map does not know lie outside the copied tree and
        // stay shared; a delegate keeps its old target.
        if (value is EngineObject or Transform or Delegate) return value;
        var type = value.GetType();
        if (value is ListenerList listeners)
        {
            var twin = (ListenerList)Activator.CreateInstance(type)!;
            twin.Bound = Array.ConvertAll(listeners.Bound, b =>
                new ListenerList.Binding((EngineObject)Translate(b.Target, copies)!, b.Method, b.IsFixed, Translate(b.Argument, copies)));
            return twin;
        }
        if (value is Array array)
        {
            var twin = (Array)array.Clone();
            // Clone is shallow: primitives are done with it, other entries are still the
            // original's and are replaced one by one.
            if (array.Rank == 1 && !type.GetElementType()!.IsPrimitive)
                for (int i = 0; i < array.Length; i++) twin.SetValue(Translate(array.GetValue(i), copies), i);
            return twin;
        }
        if (value is IList list && type.IsGenericType && type.GetGenericTypeDefinition() == typeof(List<>))
        {
            var twin = (IList)Activator.CreateInstance(type)!;
            foreach (var entry in list) twin.Add(Translate(entry, copies));
            return twin;
        }
        var record = AuthoredType.Of(type);
        bool canBeMade = type.IsValueType || type.GetConstructor(Type.EmptyTypes) != null;
        if (record.Members.Length == 0 || value is IEnumerable || !canBeMade) return value;
        // Noted before its members are read, so a record that leads back to itself finds this copy
        // instead of recursing without end.
        var copy = copies[value] = record.Create();
        foreach (var member in record.Members) member.Set(copy, Translate(member.Get(value), copies));
        return copy;
    }
}
