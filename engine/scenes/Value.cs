/*
 * Keeps what was read for a field as a recipe, not as a finished object. For is called with the
 * objects and components made for one instance and builds the field's value from them; lists,
 * records and listeners call it in turn on the values inside them. AddAssets walks lists, records
 * and templates in the same way beforehand and gathers addresses with their types without loading
 * those assets itself.
 */
using System.Reflection;

namespace Engine;

/// <summary>What a file gives to a field, ready to be handed to each new instance.</summary>
internal abstract class Value
{
    public abstract object? For(Blueprint.Made made);

    /// <summary>Adds the assets that it will need.</summary>
    public virtual void AddAssets(HashSet<(string, Type)> assets, HashSet<Blueprint> seen) { }

    /// <summary>Something that all instances may share.</summary>
    public sealed class Constant(object? value) : Value
    {
        /// <summary>
        /// Each instance gets the same reference, so only what no instance changes belongs here.
        /// </summary>
        public override object? For(Blueprint.Made made) => value;
    }

    /// <summary>
    /// Links hold an index and no object, so that each instance points into its own copy. The index
    /// must match the order in which the lists of Made are filled.
    /// </summary>
    public sealed class ObjectLink(int index) : Value
    {
        public override object For(Blueprint.Made made) => made.Objects[index];
    }

    public sealed class TransformLink(int index) : Value
    {
        public override object For(Blueprint.Made made) => made.Objects[index].Transform;
    }

    public sealed class ComponentLink(int index) : Value
    {
        public override object For(Blueprint.Made made) => made.Components[index];
    }

    public sealed class Many(Type entry, bool isArray, Value[] entries) : Value
    {
        /// <summary>
        /// Built once with the value, so that the reflection is not repeated for each instance.
        /// </summary>
        private readonly Type _listType = typeof(List<>).MakeGenericType(entry);

        public override object For(Blueprint.Made made)
        {
            // A new array for each call keeps one instance's changes out of another's list.
            var array = Array.CreateInstance(entry, entries.Length);
            for (int i = 0; i < entries.Length; i++) array.SetValue(entries[i].For(made), i);
            // The variable is typed as Array, so it reaches the list's constructor as one
            // argument; typed as object[] it would be spread over the parameters.
            return isArray ? array : Activator.CreateInstance(_listType, array)!;
        }

        public override void AddAssets(HashSet<(string, Type)> assets, HashSet<Blueprint> seen)
        {
            foreach (var entry in entries) entry.AddAssets(assets, seen);
        }
    }

    public sealed class Record(AuthoredType type, List<(AuthoredMember Member, Value Value)> values) : Value
    {
        public override object For(Blueprint.Made made)
        {
            // A new record for each instance; members that the file leaves out keep what Create
            // gave them.
            var record = type.Create();
            foreach (var (member, value) in values) member.Set(record, value.For(made));
            return record;
        }

        public override void AddAssets(HashSet<(string, Type)> assets, HashSet<Blueprint> seen)
        {
            foreach (var (_, value) in values) value.AddAssets(assets, seen);
        }
    }

    /// <summary>A sprite, font or other asset; the source keeps it, so that it is not held by the file that names it.</summary>
    public sealed class Asset(string address, Type type) : Value
    {
        public override object? For(Blueprint.Made made) => SceneFiles.LoadAsset(address, type);

        public override void AddAssets(HashSet<(string, Type)> assets, HashSet<Blueprint> seen)
        {
            // Settings are left out of the set; For still gets them through LoadAsset when the
            // field is set.
            if (address != "" && !type.IsAssignableTo(typeof(SettingsAsset))) assets.Add((address, type));
        }
    }

    public sealed class Template(string address, Type type) : Value
    {
        /// <summary>
        /// Hands out the prototype itself or a part of it, so all fields that name this template
        /// share it. Of several fitting components the first is taken, and without one the result
        /// is null.
        /// </summary>
        public override object? For(Blueprint.Made made)
        {
            var prototype = SceneFiles.Get(address).Prototype;
            if (type == typeof(SceneObject)) return prototype;
            if (type.IsAssignableTo(typeof(Transform))) return prototype.Transform;
            return prototype.Components.FirstOrDefault(type.IsInstanceOfType);
        }

        public override void AddAssets(HashSet<(string, Type)> assets, HashSet<Blueprint> seen)
        {
            try
            {
                // The set of blueprints seen is handed on, so that it spans the whole walk through
                // nested templates.
                SceneFiles.Get(address).AddAssets(assets, seen);
            }
            catch (ContentException)
            {
                // Told when the field is set.
            }
        }
    }

    public sealed class Listening(Type type, (Value Target, MethodInfo Method, Value? Argument)[] bindings) : Value
    {
        public override object For(Blueprint.Made made)
        {
            var listeners = (ListenerList)Activator.CreateInstance(type)!;
            // Targets are looked up anew for each instance. The flag keeps a binding without an
            // argument apart from one whose argument turns out to be null.
            listeners.Bound = Array.ConvertAll(bindings, b =>
                new ListenerList.Binding((EngineObject)b.Target.For(made)!, b.Method, b.Argument != null, b.Argument?.For(made)));
            return listeners;
        }
    }
}
