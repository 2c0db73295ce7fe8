using System.Reflection;

namespace Source.Core.Feature;

/// <summary>
/// Opens features for which only the backend has a word, so that lists of such words need no feature. What this client does not have
/// is noted in the log, and nothing happens. Features that know each other call each other directly.
/// </summary>
public static class Late
{
    /// <summary>Whether this client has it; buttons that would call it are left out otherwise.</summary>
    public static bool Has(string type, string operation) => Find(type, operation) != null;

    /// <param name="type">The feature's class: "Source.Features.Orvanta.Feature".</param>
    /// <param name="operation">"OpenWheel".</param>
    /// <param name="values">Optional parameters may be left out.</param>
    public static void Call(string type, string operation, params object?[] values)
    {
        var feature = Array.Find(App.Instance.Features, feature => feature.GetType().FullName == type);
        if (feature == null || Find(type, operation) is not { } method) Log.Print($"Would call {type}: {operation}, which is not there", "eventsystem");
        else
            method.Invoke(feature, BindingFlags.DoNotWrapExceptions, null,
                [.. values, .. method.GetParameters().Skip(values.Length).Select(parameter => parameter.DefaultValue)], null);
    }

    private static MethodInfo? Find(string type, string operation) => typeof(Late).Assembly.GetType(type)?.GetMethod(operation);
}
