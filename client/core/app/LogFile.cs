using System.Text;
using System.Text.RegularExpressions;
using Engine;
using Source.Core.Network;
using TavoNative;

namespace Source.Core;

/// <summary>
/// Keeps what the log, the breadcrumbs and the exceptions tell in "Logs/pellora.log" among the player's files, so that his trouble can be
/// looked into. The file before it and the one before that stay; older ones go.
/// </summary>
public sealed partial class LogFile : IDisposable
{
    private const int LongestLine = 4000;

    private readonly Lock _lock = new();
    private readonly string _path;
    private readonly long _longest;
    private StreamWriter? _file;
    private string _last = "";
    private int _repeats;

    /// <param name="longest">Bytes after which a new file begins.</param>
    public LogFile(string folder, long longest = 1_000_000)
    {
        (_path, _longest) = (folder + "/pellora.log", longest);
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
        lock (_lock)
        {
            _file?.Dispose();
            _file = null;
        }
    }

    private void WriteLine(LogLevel level, string text, object? about) => Write(level == LogLevel.Information ? "" : level.ToString().ToUpperInvariant() + " ", text);

    private void WriteNote(string text, Dictionary<string, object?>? about) =>
        Write("· ", about is { Count: > 0 } ? $"{text} ({string.Join(", ", about.Select(fact => $"{fact.Key}: {fact.Value}"))})" : text);

    private void WriteEnd(object sender, UnhandledExceptionEventArgs end) => Write("END ", Secrets.Describe((Exception)end.ExceptionObject));

    private void Write(string mark, string text)
    {
        if (text.Length > LongestLine) text = text[..LongestLine] + "…";
        // Whoever writes a line masks it; here is the last chance for what others put into an exception.
        text = mark + Query().Replace(Secrets.Mask(text), "?******");
        lock (_lock)
        {
            // What goes wrong in every frame must not push the beginning out.
            if (text == _last)
            {
                _repeats++;
                return;
            }
            if (_repeats > 0) Append($"  (and {_repeats} more times)");
            (_last, _repeats) = (text, 0);
            Append(text);
        }
    }

    private void Append(string text)
    {
        try
        {
            if (_file == null || _file.BaseStream.Length > _longest) Open();
            _file!.WriteLine($"{DateTime.UtcNow:yyyy-MM-dd HH:mm:ss.fff} {text}");
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            // A full or locked disk: the game goes on without this line. To log it would end here again.
        }
    }

    private void Open()
    {
        _file?.Dispose();
        _file = null;
        Directory.CreateDirectory(Path.GetDirectoryName(_path)!);
        if (File.Exists(_path) && new FileInfo(_path).Length > _longest)
        {
            if (File.Exists(_path + ".1")) File.Move(_path + ".1", _path + ".2", overwrite: true);
            File.Move(_path, _path + ".1", overwrite: true);
        }
        _file = new StreamWriter(new FileStream(_path, FileMode.Append, FileAccess.Write, FileShare.ReadWrite), new UTF8Encoding(false)) { AutoFlush = true };
    }

    [GeneratedRegex("""(?<=\w+://[^\s"'?]*)\?[^\s"')]+""")]
    private static partial Regex Query();
}
