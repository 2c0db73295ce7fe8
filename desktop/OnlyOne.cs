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

    private static string LockPath => LocalStorage.Root + "/running";
    private static string CallPath => LocalStorage.Root + "/come-forward";

    /// <summary>None when the program runs already; then its window comes to the front.</summary>
    public static OnlyOne? TryBe()
    {
        var one = new OnlyOne();
        try
        {
            // The system lets go of it however the program ends.
            one._lock = new FileStream(LockPath, FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
            one._calls = new FileSystemWatcher(LocalStorage.Root, Path.GetFileName(CallPath));
            one._calls.Created += static (_, call) =>
            {
                DeviceFile.Delete(call.FullPath);
                MainThread.Post(Window.Raise);
            };
            one._calls.EnableRaisingEvents = true;
        }
        catch (IOException e) when (one._lock == null && InUse.Contains(e.HResult))
        {
            File.WriteAllText(CallPath, "");
            return null;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            // Where nothing can be written nothing can be overwritten.
        }
        return one;
    }

    public void Dispose()
    {
        _calls?.Dispose();
        _lock?.Dispose();
    }
}
