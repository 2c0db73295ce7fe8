namespace Tests.Run;

/// <summary>What a reader looks for in them are the test and what it calls, not who called the test.</summary>
internal static class StackTraces
{
    private static readonly string[] Machinery =
    [
        "Xunit.", "ReflectionAbstractionExtensions.", "Tests.Run.", "InvokeStub_",
        "System.Reflection.", "System.RuntimeMethodHandle.", "System.RuntimeType.", "System.Runtime.CompilerServices.Async",
    ];

    public static string Shorten(string? trace) => string.Join('\n', (trace ?? "").Split('\n').Where(IsTelling));

    public static bool IsTelling(string line)
    {
        var place = line.TrimStart();
        return !place.StartsWith("--- End of stack trace", StringComparison.Ordinal)
            && !(place.StartsWith("at ", StringComparison.Ordinal) && Machinery.Any(name => place.AsSpan(3).StartsWith(name)));
    }
}
