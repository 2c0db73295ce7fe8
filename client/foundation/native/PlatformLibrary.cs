using System.Reflection;

namespace Plugins.NativeLibrary;

/// <summary>The name under which the client looks for a class of a platform's library.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class PlatformNameAttribute(string name) : Attribute
{
    public string Name => name;
}

/// <summary>
/// Finds classes, methods and fields of a platform's libraries by their names. On a desktop the libraries are classes of this program
/// that carry a <see cref="PlatformNameAttribute"/>; names of methods and fields count in any letter case.
/// </summary>
public static class PlatformLibrary
{
    internal const BindingFlags Members = BindingFlags.Public | BindingFlags.Instance | BindingFlags.Static | BindingFlags.IgnoreCase | BindingFlags.FlattenHierarchy;

    private static readonly Dictionary<string, Type> Classes = typeof(PlatformLibrary).Assembly.GetTypes()
        .Where(type => type.IsDefined(typeof(PlatformNameAttribute)))
        .ToDictionary(type => type.GetCustomAttribute<PlatformNameAttribute>()!.Name);

    /// <summary>Whether this platform has the library to which the class belongs.</summary>
    public static bool Has(string className) => Classes.ContainsKey(className);

    /// <summary>Puts another class in the place of one; none takes it away.</summary>
    internal static Type? Replace(string className, Type? type)
    {
        var before = Classes.GetValueOrDefault(className);
        if (type == null) Classes.Remove(className);
        else Classes[className] = type;
        return before;
    }

    public static void CallStatic(string className, string method, params object?[] values) => Invoke(Find(className), null, method, values);

    /// <summary>The value of a static field, which may be an object of the library.</summary>
    public static PlatformObject ReadStatic(string className, string field) =>
        new(Find(className).GetField(field, Members)?.GetValue(null) ?? throw new MissingFieldException(className, field));

    internal static Type Find(string className) => Classes.GetValueOrDefault(className) ?? throw new TypeLoadException($"This platform has no class '{className}'.");

    internal static object? Invoke(Type type, object? target, string method, object?[] values) =>
        type.InvokeMember(method, Members | BindingFlags.InvokeMethod | BindingFlags.DoNotWrapExceptions, null, target, [.. values.Select(Unwrap)]);

    internal static object? Unwrap(object? value) => value is PlatformObject handle ? handle.Target : value;
}

/// <summary>Holds an object of a platform's library until it is released.</summary>
public sealed class PlatformObject : IDisposable
{
    private object? _target;

    public PlatformObject(string className, params object?[] values) =>
        _target = Activator.CreateInstance(PlatformLibrary.Find(className), BindingFlags.DoNotWrapExceptions, null, [.. values.Select(PlatformLibrary.Unwrap)], null);

    /// <summary>Holds what the library handed over.</summary>
    internal PlatformObject(object target) => _target = target;

    internal object Target => _target ?? throw new ObjectDisposedException(nameof(PlatformObject));

    public void Call(string method, params object?[] values) => PlatformLibrary.Invoke(Target.GetType(), Target, method, values);

    /// <summary>The answer: a plain value, or an object of the library when <typeparamref name="T"/> is a <see cref="PlatformObject"/>.</summary>
    public T? Call<T>(string method, params object?[] values)
    {
        var answer = PlatformLibrary.Invoke(Target.GetType(), Target, method, values);
        return (T?)(typeof(T) == typeof(PlatformObject) && answer != null ? new PlatformObject(answer) : answer);
    }

    /// <summary>The object goes when its library needs it no more.</summary>
    public void Dispose() => _target = null;
}

/// <summary>Stands for a listener of a platform's library: the library calls its methods by their names, on a thread of its own.</summary>
public abstract class PlatformProxy(string interfaceName)
{
    public string InterfaceName => interfaceName;

    /// <summary>What the listener has no method for is not told.</summary>
    public void Tell(string method, params object?[] values)
    {
        if (GetType().GetMethod(method, PlatformLibrary.Members) is not { } callback) return;
        callback.Invoke(this, BindingFlags.DoNotWrapExceptions, null, [.. callback.GetParameters().Zip(values, Wrap)], null);
    }

    private static object? Wrap(ParameterInfo parameter, object? value) =>
        parameter.ParameterType == typeof(PlatformObject) && value is not (null or PlatformObject) ? new PlatformObject(value) : value;
}
