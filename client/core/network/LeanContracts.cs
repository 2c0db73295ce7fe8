using System.Collections;
using System.Reflection;
using Newtonsoft.Json;
using Newtonsoft.Json.Serialization;

namespace Source.Core.Network;

/// <summary>
/// Reaches the members of records through delegates to their own accessors. By itself the library compiles two methods for each
/// member, which takes longer than all answers of a start together. What comes empty and may not be so is passed over here, for all
/// readers: no list has an empty entry, and a member that is never none keeps what it began with.
/// </summary>
internal sealed class LeanContracts : DefaultContractResolver
{
    /// <summary>Shared, for it keeps what it learnt about the records.</summary>
    public static readonly LeanContracts Instance = new();

    protected override IValueProvider CreateMemberValueProvider(MemberInfo member) =>
        member is PropertyInfo { DeclaringType: { IsValueType: false } owner, PropertyType: { IsByRefLike: false } type } property
        && !type.IsByRef && !type.IsPointer && property.GetIndexParameters().Length == 0
        && (type is { IsValueType: false } || Array.IndexOf(Common, type) >= 0)
            ? (IValueProvider)Activator.CreateInstance(typeof(Accessors<,>).MakeGenericType(owner, type), property)!
            : base.CreateMemberValueProvider(member);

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

    /// <summary>Values whose accessors are compiled ahead of time.</summary>
    private static readonly Type[] Common = [.. new IValueProvider[]
    {
        new Accessors<object, int>(null), new Accessors<object, long>(null), new Accessors<object, bool>(null), new Accessors<object, double>(null),
        new Accessors<object, float>(null), new Accessors<object, int?>(null), new Accessors<object, long?>(null), new Accessors<object, bool?>(null),
        new Accessors<object, double?>(null), new Accessors<object, DateTime>(null), new Accessors<object, object>(null),
    }.Select(static provider => provider.GetType().GenericTypeArguments[1])];

    private sealed class Accessors<TOwner, TValue>(PropertyInfo? property) : IValueProvider where TOwner : class
    {
        private readonly Func<TOwner, TValue>? _get = property?.GetMethod?.CreateDelegate<Func<TOwner, TValue>>();
        private readonly Action<TOwner, TValue>? _set = property?.SetMethod?.CreateDelegate<Action<TOwner, TValue>>();

        public object? GetValue(object target) => _get!((TOwner)target);

        public void SetValue(object target, object? value) => _set!((TOwner)target, (TValue)value!);
    }
}
