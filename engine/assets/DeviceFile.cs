using System.Collections.Concurrent;

namespace Engine;

/// <summary>Files that are whole or absent, whatever happens while they are written.</summary>
public static class DeviceFile
{
    /// <summary>"In use by another process", as Windows says it.</summary>
    private const int InUse = unchecked((int)0x80070020);

    /// <summary>One for each file. Of two who write it at once, the second would empty what the first has just put in its place.</summary>
    private static readonly ConcurrentDictionary<string, Lock> Gates = [];

    /// <summary>Writes beside the place and moves the file there, so that nobody ever finds half of it.</summary>
    /// <param name="lasting">Reaches the disk before it replaces the older file; a power cut leaves one of them.</param>
    /// <param name="isPrivate">Only this user can read it.</param>
    public static void Write(string path, byte[] bytes, bool lasting, bool isPrivate = true)
    {
        var beside = path + ".new";
        var options = new FileStreamOptions { Mode = FileMode.Create, Access = FileAccess.Write };
        if (isPrivate && !OperatingSystem.IsWindows()) options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        using var gate = Gates.GetOrAdd(path, static _ => new()).EnterScope();
        try
        {
            using (var file = new FileStream(beside, options))
            {
                file.Write(bytes);
                file.Flush(lasting);
            }
            WhenFree(() =>
            {
                File.Move(beside, path, overwrite: true);
                return true;
            });
        }
        catch
        {
            // On a full disk the rest would take the room that others need.
            Delete(beside);
            throw;
        }
    }

    /// <summary>On Windows a virus scanner or a backup may hold a file for a moment; nobody else can then read or replace it.</summary>
    public static T WhenFree<T>(Func<T> work)
    {
        for (int left = 40; ; left--)
        {
            try
            {
                return work();
            }
            catch (Exception e) when (OperatingSystem.IsWindows() && left > 0 && (e is UnauthorizedAccessException || e.HResult == InUse))
            {
                Thread.Sleep(50);
            }
        }
    }

    /// <summary>Keeps what only spares a download the next time. The client goes on without it.</summary>
    internal static bool TryKeep(string path, byte[] bytes)
    {
        try
        {
            Directory.CreateDirectory(Path.GetDirectoryName(path)!);
            Write(path, bytes, lasting: false);
            return true;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            LogConsole.Error($"There is no room for downloaded content in {Path.GetDirectoryName(path)}, "
                + $"so it will be downloaded again at the next start. ({e.Message})");
            return false;
        }
    }

    /// <summary>What cannot be deleted only takes room.</summary>
    public static void Delete(string path)
    {
        try
        {
            if (File.Exists(path)) File.Delete(path);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            LogConsole.Warning($"{path} cannot be deleted: {e.Message}");
        }
    }
}
