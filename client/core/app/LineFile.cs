using System.Collections.Concurrent;
using System.Globalization;
using System.Text;

namespace Source.Core;

/// <summary>
/// A file of lines, each with its time. When it is long a new one begins; the file before it and the one before that stay. Masking and
/// writing take longer than what most lines tell of, so frames don't wait for them.
/// </summary>
/// <param name="path">Asked for each line: the player's files may move.</param>
/// <param name="mask">Makes a line safe to keep.</param>
/// <param name="longest">Bytes after which a new file begins.</param>
internal sealed class LineFile(Func<string> path, Func<string, string> mask, long longest = 1_000_000) : IDisposable
{
    private readonly record struct Line(LineFile File, string Path, DateTime Time, string Text, bool JoinsRepeats);

    /// <summary>A broken disk must not keep the program from ending.</summary>
    private static readonly TimeSpan LongestEnd = TimeSpan.FromSeconds(3);

    private static readonly ConcurrentQueue<Line> Waiting = new();
    private static readonly Lock Gate = new();
    private static int _isWriterComing;

    private StreamWriter? _file;
    private string _path = "", _last = "";
    private int _repeats;

    static LineFile() => AppDomain.CurrentDomain.ProcessExit += static (_, _) => WriteAll();

    /// <summary>Brings all lines of all files to the disk before it returns. For whoever reads them, and for the last moments of the program.</summary>
    public static void WriteAll()
    {
        if (!Gate.TryEnter(LongestEnd)) return;
        try
        {
            while (Waiting.TryDequeue(out var line)) line.File.Write(line);
        }
        finally
        {
            Gate.Exit();
        }
    }

    public void Dispose()
    {
        WriteAll();
        if (!Gate.TryEnter(LongestEnd)) return;
        Close();
        Gate.Exit();
    }

    /// <param name="joinsRepeats">What goes wrong in every frame must not push the beginning out.</param>
    public void Write(string text, bool joinsRepeats)
    {
        Waiting.Enqueue(new Line(this, path(), DateTime.UtcNow, text, joinsRepeats));
        if (Interlocked.Exchange(ref _isWriterComing, 1) == 0) ThreadPool.UnsafeQueueUserWorkItem(WriteWaiting, null);
    }

    private static void WriteWaiting(object? state)
    {
        // Whoever has a line from now on sends the next writer.
        Interlocked.Exchange(ref _isWriterComing, 0);
        WriteAll();
    }

    private void Write(in Line line)
    {
        var text = mask(line.Text);
        if (line.JoinsRepeats && text == _last)
        {
            _repeats++;
            return;
        }
        if (_repeats > 0) Append(line, $"  (and {_repeats} more times)");
        (_last, _repeats) = (text, 0);
        Append(line, text);
    }

    private void Append(in Line line, string text)
    {
        try
        {
            if (_file == null || _path != line.Path || _file.BaseStream.Length > longest) Open(line.Path);
            // The player's own calendar may be in another year.
            _file!.WriteLine(string.Create(CultureInfo.InvariantCulture, $"{line.Time:yyyy-MM-dd HH:mm:ss.fff} {text}"));
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            // A full or locked disk: the game goes on without this line. To log it would end here again.
        }
    }

    private void Open(string place)
    {
        Close();
        _path = place;
        Directory.CreateDirectory(Path.GetDirectoryName(place)!);
        if (File.Exists(place) && new FileInfo(place).Length > longest)
        {
            if (File.Exists(place + ".1")) File.Move(place + ".1", place + ".2", overwrite: true);
            File.Move(place, place + ".1", overwrite: true);
        }
        _file = new StreamWriter(new FileStream(place, FileMode.Append, FileAccess.Write, FileShare.ReadWrite | FileShare.Delete), new UTF8Encoding(false)) { AutoFlush = true };
    }

    private void Close()
    {
        try
        {
            _file?.Dispose();
        }
        catch (IOException)
        {
            // What the full disk did not take is lost.
        }
        _file = null;
    }
}
