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
        _file = new LineFile(() => folder + "/pellora.log", longest);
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

    private void WriteLine(LogLevel level, string text, object? about) => Write(level == LogLevel.Information ? "" : level.ToString().ToUpperInvariant() + " ", text);

    private void WriteNote(string text, Dictionary<string, object?>? about) =>
        Write("· ", about is { Count: > 0 } ? $"{text} ({string.Join(", ", about.Select(fact => $"{fact.Key}: {fact.Value}"))})" : text);

    private void WriteEnd(object sender, UnhandledExceptionEventArgs end) => Write("END ", Secrets.Describe((Exception)end.ExceptionObject));

    private void Write(string mark, string text)
    {
        if (text.Length > LongestLine) text = text[..LongestLine] + "…";
        // Whoever writes a line masks it; here is the last chance for what others put into an exception.
        _file.Write(mark + Secrets.MaskText(text), joinsRepeats: true);
    }
}
