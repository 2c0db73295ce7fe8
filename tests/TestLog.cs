using Engine;

namespace Tests;

/// <summary>What the log says of the present test. Work that an earlier one gave up is told only when the garbage collector finds it.</summary>
internal static class TestLog
{
    static TestLog() => LogConsole.LineWritten += static (level, text, about) =>
    {
        if (!text.StartsWith("Nobody waited")) LineWritten?.Invoke(level, text, about);
    };

    public static event Action<LogLevel, string, object?>? LineWritten;
}
