using System.Threading.Channels;
using Source.Core.Network;

namespace Source.Core;

/// <summary>
/// Keeps what the log, the breadcrumbs and the exceptions tell in "Logs/pellora.log" among the player's files, so that his trouble can be
/// looked into. The file before it and the one before that stay; older ones go.
/// </summary>
public sealed class LogFile : IDisposable
{
    private const int LongestLine = 4000;

    /// <summary>A broken disk must not keep the program from ending.</summary>
    private static readonly TimeSpan LongestEnd = TimeSpan.FromSeconds(3);

    private readonly LineFile _file;

    /// <summary>Masking and writing take longer than what most lines tell of, so frames don't wait for them.</summary>
    private readonly Channel<(DateTime Time, string Mark, string Text)> _lines = Channel.CreateUnbounded<(DateTime, string, string)>(new() { SingleReader = true });
    private readonly Task _writing;

    /// <param name="longest">Bytes after which a new file begins.</param>
    public LogFile(string folder, long longest = 1_000_000)
    {
        _file = new LineFile(() => folder + "/pellora.log", longest);
        _writing = Task.Run(WriteLinesAsync);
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
        Finish();
    }

    private void WriteLine(LogLevel level, string text, object? about) => Write(level == LogLevel.Information ? "" : level.ToString().ToUpperInvariant() + " ", text);

    private void WriteNote(string text, Dictionary<string, object?>? about) =>
        Write("· ", about is { Count: > 0 } ? $"{text} ({string.Join(", ", about.Select(fact => $"{fact.Key}: {fact.Value}"))})" : text);

    /// <summary>The program is gone after this, and its last lines are those that matter.</summary>
    private void WriteEnd(object sender, UnhandledExceptionEventArgs end)
    {
        Write("END ", Secrets.Describe((Exception)end.ExceptionObject));
        Finish();
    }

    private void Finish()
    {
        _lines.Writer.TryComplete();
        _writing.Wait(LongestEnd);
    }

    private void Write(string mark, string text)
    {
        if (text.Length > LongestLine) text = text[..LongestLine] + "…";
        _lines.Writer.TryWrite((DateTime.UtcNow, mark, text));
    }

    private async Task WriteLinesAsync()
    {
        using var file = _file;
        // Whoever writes a line masks it; here is the last chance for what others put into an exception.
        await foreach (var (time, mark, text) in _lines.Reader.ReadAllAsync()) file.Write(mark + Secrets.MaskText(text), joinsRepeats: true, time);
    }
}
