using Source.Core.Network;

namespace Source.Core;

/// <summary>
/// Keeps what the log, the breadcrumbs and the exceptions tell in "Logs/pellora.log" among the player's files, so that his trouble can be
/// looked into. The file before it and the one before that stay; older ones go.
/// </summary>
public sealed class LogFile : IDisposable
{
    private const int LongestLine = 4000;

    private readonly LineFile _file;

    /// <param name="longest">Bytes after which a new file begins.</param>
    public LogFile(string folder, long longest = 1_000_000)
    {
        // Whoever writes a line masks it; this is the last chance for what others put into an exception.
        _file = new LineFile(() => folder + "/pellora.log", Secrets.MaskText, longest);
        LogConsole.LineWritten += WriteLine;
        Log.Noted += WriteNote;
        AppDomain.CurrentDomain.UnhandledException += WriteEnd;
        WriteLine(LogLevel.Information, "---- The program starts.", null);
    }

    public void Dispose()
    {
        LogConsole.LineWritten -= WriteLine;
        Log.Noted -= WriteNote;
        AppDomain.CurrentDomain.UnhandledException -= WriteEnd;
        _file.Dispose();
    }

    private void WriteLine(LogLevel level, string text, object? about) => Write(level == LogLevel.Information ? text : $"{level.ToString().ToUpperInvariant()} {text}");

    private void WriteNote(string text, Dictionary<string, object?>? about) =>
        Write("· " + (about is { Count: > 0 } ? $"{text} ({string.Join(", ", about.Select(fact => $"{fact.Key}: {fact.Value}"))})" : text));

    /// <summary>The program is gone after this, and its last lines are those that matter.</summary>
    private void WriteEnd(object sender, UnhandledExceptionEventArgs end)
    {
        Write("END " + Secrets.Describe((Exception)end.ExceptionObject));
        LineFile.WriteAll();
    }

    private void Write(string text) => _file.Write(text.Length > LongestLine ? text[..LongestLine] + "…" : text, joinsRepeats: true);
}
