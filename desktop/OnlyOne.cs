using System.Text;
using Engine;
using Source.Utils;

namespace Desktop;

/// <summary>
/// One program for each player's data: two would overwrite each other's files. Whoever starts it again finds the window that is open.
/// </summary>
internal sealed class OnlyOne : IDisposable
{
    // "In use by another process", as Windows, Linux and macOS say it.
    private static readonly int[] InUse = [unchecked((int)0x80070020), 11, 35];

    private FileStream? _lock;
    private FileSystemWatcher? _calls;

    private static string LockPath => Path.Combine(LocalStorage.Root, "running");

    // Written as the system's watcher writes it: it is compared with what the watcher tells.
    private static string CallPath => Path.Combine(LocalStorage.Root, "come-forward");

    /// <summary>None when the program runs already; then its window comes to the front.</summary>
    /// <param name="link">A link to open: here, or in the program that runs already.</param>
    public static OnlyOne? TryBe(string link)
    {
        var one = new OnlyOne();
        try
        {
            // The system lets go of it however the program ends.
            one._lock = new FileStream(LockPath, FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
            one._calls = new FileSystemWatcher(LocalStorage.Root, Path.GetFileName(CallPath));
            one._calls.Created += Answer;
            one._calls.Renamed += Answer;
            one._calls.EnableRaisingEvents = true;
        }
        catch (IOException e) when (one._lock == null && InUse.Contains(e.HResult))
        {
            // The other program reads it as soon as it is there.
            DeviceFile.Write(CallPath, Encoding.UTF8.GetBytes(link), lasting: false);
            return null;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            // Where nothing can be written nothing can be overwritten.
        }
        return one;
    }

    private static void Answer(object watcher, FileSystemEventArgs call)
    {
        if (call.FullPath != CallPath) return;
        string link = "";
        try
        {
            link = DeviceFile.WhenFree(() => File.ReadAllText(CallPath));
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            // The window comes forward all the same.
        }
        DeviceFile.Delete(CallPath);
        MainThread.Post(() =>
        {
            Window.Raise();
            if (link != "") ProgramLinks.Open(link);
        });
    }

    public void Dispose()
    {
        _calls?.Dispose();
        _lock?.Dispose();
    }
}
