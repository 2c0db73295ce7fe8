using System.Reflection;
using Newtonsoft.Json.Serialization;

namespace Source.Core.Network;

/// <summary>
/// Reaches the members of records through delegates to their own accessors. By itself the library compiles two methods for each
/// member, which takes longer than all answers of a start together.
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
