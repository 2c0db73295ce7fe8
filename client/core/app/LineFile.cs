using System.Text;

namespace Source.Core;

/// <summary>A file of lines, each with its time. When it is long a new one begins; the file before it and the one before that stay.</summary>
/// <param name="path">Asked for each line: the player's files may move.</param>
/// <param name="longest">Bytes after which a new file begins.</param>
internal sealed class LineFile(Func<string> path, long longest = 1_000_000) : IDisposable
{
    private readonly Lock _lock = new();
    private StreamWriter? _file;
    private string _path = "", _last = "";
    private int _repeats;

    public void Dispose()
    {
        lock (_lock) Close();
    }

    /// <param name="joinsRepeats">What goes wrong in every frame must not push the beginning out.</param>
    /// <param name="time">Now, if nothing is said.</param>
    public void Write(string text, bool joinsRepeats, DateTime? time = null)
    {
        lock (_lock)
        {
            if (joinsRepeats && text == _last)
            {
                _repeats++;
                return;
            }
            if (_repeats > 0) Append($"  (and {_repeats} more times)", time);
            (_last, _repeats) = (text, 0);
            Append(text, time);
        }
    }

    private void Append(string text, DateTime? time)
    {
        try
        {
            if (_file == null || _path != path() || _file.BaseStream.Length > longest) Open();
            _file!.WriteLine($"{time ?? DateTime.UtcNow:yyyy-MM-dd HH:mm:ss.fff} {text}");
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            // A full or locked disk: the game goes on without this line. To log it would end here again.
        }
    }

    private void Open()
    {
        Close();
        _path = path();
        Directory.CreateDirectory(Path.GetDirectoryName(_path)!);
        if (File.Exists(_path) && new FileInfo(_path).Length > longest)
        {
            if (File.Exists(_path + ".1")) File.Move(_path + ".1", _path + ".2", overwrite: true);
            File.Move(_path, _path + ".1", overwrite: true);
        }
        _file = new StreamWriter(new FileStream(_path, FileMode.Append, FileAccess.Write, FileShare.ReadWrite | FileShare.Delete), new UTF8Encoding(false)) { AutoFlush = true };
    }

    private void Close()
    {
        _file?.Dispose();
        _file = null;
    }
}
