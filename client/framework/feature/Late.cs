using System.Reflection;

namespace Source.Core.Feature;

/// <summary>
/// Calls what another feature offers to all, by the names of its class and operation. Features can be built, and left out, in
/// any order: what is not there is noted in the log, and nothing happens.
/// </summary>
public static class Late
{
    private const BindingFlags Public = BindingFlags.Public | BindingFlags.Instance | BindingFlags.Static | BindingFlags.FlattenHierarchy;

    /// <summary>Whether this client has it; buttons that would call it are left out otherwise.</summary>
    public static bool Has(string type, string operation) =>
        typeof(Late).Assembly.GetType(type) is { } found && OwnerOf(found, operation) is var (owner, name) && owner.GetMethods(Public).Any(method => method.Name == name);

    /// <param name="type">"Source.Features.Orvanta.Feature"; its Instance is called, or the class itself.</param>
    /// <param name="operation">"OpenWheel", or that of a part: "FreshChat.Show".</param>
    /// <param name="values">Values of enumerations may be given by name; optional parameters may be left out.</param>
    /// <returns>Whether it was there to be called.</returns>
    public static bool Call(string type, string operation, params object?[] values) => TryCall(type, operation, out _, values);

    /// <summary>The same, for a property or an operation with an answer; <paramref name="otherwise"/> when it is not there.</summary>
    public static T Ask<T>(string type, string operation, T otherwise, params object?[] values) =>
        TryCall(type, operation, out var answer, values) && answer is T found ? found : otherwise;

    private static bool TryCall(string type, string operation, out object? answer, object?[] values)
    {
        answer = null;
        object? target = null;
        var owner = typeof(Late).Assembly.GetType(type);
        var names = operation.Split('.');
        if (owner?.GetProperty("Instance", Public) is { } instance) target = instance.GetValue(null);
        foreach (var part in names[..^1])
        {
            target = target == null ? null : owner?.GetProperty(part, Public)?.GetValue(target);
            owner = target?.GetType();
        }
        var method = owner?.GetMethods(Public).FirstOrDefault(method => Takes(method, names[^1], values) && (method.IsStatic || target != null));
        if (method == null)
        {
            Log.Print($"Would call {type}: {operation}({string.Join(", ", values.Select(value => value is string text ? $"\"{text}\"" : value))}), which is not there", "eventsystem");
            return false;
        }
        var parameters = method.GetParameters();
        answer = method.Invoke(target, BindingFlags.DoNotWrapExceptions, null,
            [.. parameters.Select((parameter, i) => i >= values.Length ? parameter.DefaultValue : ValueFor(parameter.ParameterType, values[i]))], null);
        return true;
    }

    private static (Type Owner, string Name) OwnerOf(Type type, string operation)
    {
        var names = operation.Split('.');
        foreach (var part in names[..^1]) type = type.GetProperty(part, Public)?.PropertyType ?? typeof(void);
        return (type, names[^1]);
    }

    private static bool Takes(MethodInfo method, string name, object?[] values)
    {
        if (method.Name != name && method.Name != "get_" + name) return false;
        var parameters = method.GetParameters();
        return parameters.Length >= values.Length && parameters.Skip(values.Length).All(parameter => parameter.HasDefaultValue)
            && values.Zip(parameters).All(pair => Fits(pair.Second.ParameterType, pair.First));
    }

    private static bool Fits(Type type, object? value) => value == null ? !type.IsValueType : type.IsInstanceOfType(value) || IsNameOf(type, value);

    private static object? ValueFor(Type type, object? value) => value != null && IsNameOf(type, value) ? Enum.Parse(type, (string)value) : value;

    private static bool IsNameOf(Type type, object value) => type.IsEnum && value is string name && Enum.IsDefined(type, name);
}
