using System.Runtime.InteropServices;

namespace Engine;

public enum LogLevel { Information, Warning, Error }

/// <summary>The engine's log: every line goes to the listeners and, by default, to the terminal.</summary>
public static partial class LogConsole
{
    /// <summary>A line was written: level, text, and the object it is about, if any. May come from any thread.</summary>
    public static event Action<LogLevel, string, object?>? LineWritten;

    /// <summary>An exception ended in the log because nobody caught it, with the object that it is about. May come from any thread.</summary>
    public static event Action<Exception, object?>? ExceptionCaught;

    public static bool WriteToTerminal { get; set; } = true;

    /// <summary>A program with a window has no terminal on Windows. Who started it from one reads there what it says.</summary>
    public static void JoinTerminal()
    {
        const int parent = -1;
        if (OperatingSystem.IsWindows()) AttachConsole(parent);
    }

    [LibraryImport("kernel32")]
    private static partial int AttachConsole(int process);

    public static void Information(string text, object? about = null) => Write(LogLevel.Information, text, about);
    public static void Warning(string text, object? about = null) => Write(LogLevel.Warning, text, about);
    public static void Error(string text, object? about = null) => Write(LogLevel.Error, text, about);

    public static void Error(Exception exception, object? about = null)
    {
        Write(LogLevel.Error, about == null ? exception.ToString() : $"{about}: {exception}", about);
        ExceptionCaught?.Invoke(exception, about);
    }

    public static void Write(LogLevel level, string text, object? about = null)
    {
        if (WriteToTerminal) WriteLine(level == LogLevel.Error ? Console.Error : Console.Out, text);
        LineWritten?.Invoke(level, text, about);
    }

    private static void WriteLine(TextWriter terminal, string text)
    {
        try
        {
            terminal.WriteLine(text);
        }
        catch (IOException)
        {
            // Somebody closed it. The program goes on, or ends in good order.
            WriteToTerminal = false;
        }
    }
}
