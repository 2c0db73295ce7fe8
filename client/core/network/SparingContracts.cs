using System.Collections;
using System.Reflection;
using Newtonsoft.Json;
using Newtonsoft.Json.Serialization;

namespace Source.Core.Network;

/// <summary>
/// Passes over what comes empty and may not be so, for all readers: no list has an empty entry, and a member that is never none keeps
/// what it began with.
/// </summary>
internal sealed class SparingContracts : DefaultContractResolver
{
    /// <summary>Shared, for it keeps what it learnt about the records.</summary>
    public static readonly SparingContracts Instance = new();

    protected override JsonProperty CreateProperty(MemberInfo member, MemberSerialization memberSerialization)
    {
        var property = base.CreateProperty(member, memberSerialization);
        if (property is { Writable: true, PropertyType.IsValueType: false, ValueProvider: { } accessors }) property.ValueProvider = new Sparing(accessors, member);
        return property;
    }

    protected override JsonArrayContract CreateArrayContract(Type objectType)
    {
        var contract = base.CreateArrayContract(objectType);
        if (contract.CollectionItemType is { IsValueType: false })
            contract.OnDeserializedCallbacks.Add(static (read, _) =>
            {
                if (read is not IList { IsFixedSize: false } list) return;
                for (int i = list.Count - 1; i >= 0; i--)
                    if (list[i] == null) list.RemoveAt(i);
            });
        return contract;
    }

    protected override JsonDictionaryContract CreateDictionaryContract(Type objectType)
    {
        var contract = base.CreateDictionaryContract(objectType);
        if (contract.DictionaryValueType is { IsValueType: false } value && value != typeof(object))
            contract.OnDeserializedCallbacks.Add(static (read, _) =>
            {
                if (read is not IDictionary entries) return;
                foreach (var key in entries.Keys.Cast<object>().Where(key => entries[key] == null).ToList()) entries.Remove(key);
            });
        return contract;
    }

    /// <summary>Keeps what a member began with when nothing comes for it, unless it may be none.</summary>
    private sealed class Sparing(IValueProvider accessors, MemberInfo member) : IValueProvider
    {
        private bool? _mayBeNone;

        public object? GetValue(object target) => accessors.GetValue(target);

        public void SetValue(object target, object? value)
        {
            if (value != null || (_mayBeNone ??= MayBeNone())) accessors.SetValue(target, value);
        }

        private bool MayBeNone()
        {
            var context = new NullabilityInfoContext();
            return (member is PropertyInfo property ? context.Create(property) : context.Create((FieldInfo)member)).WriteState != NullabilityState.NotNull;
        }
    }
}
