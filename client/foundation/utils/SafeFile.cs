using System.Text;
using Newtonsoft.Json;

namespace Source.Utils;

/// <summary>The player's files: written whole or not at all, and set aside when they cannot be read.</summary>
public static class SafeFile
{
    public static void Write(string path, string text, bool outlastsPowerCut = false) =>
        Write(path, Encoding.UTF8.GetBytes(text), outlastsPowerCut);

    /// <param name="outlastsPowerCut">Waits until the disk has it: some milliseconds.</param>
    public static void Write(string path, byte[] bytes, bool outlastsPowerCut = false) => DeviceFile.Write(path, bytes, lasting: outlastsPowerCut);

    /// <summary>Keeps what the game can go on without. The disk may be full or locked: then it is gone with the end of the program.</summary>
    /// <param name="what">For the log: "the texts".</param>
    public static bool TryKeep(string what, Action write, string tag)
    {
        try
        {
            write();
            return true;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Error($"There is no room to keep {what} on this device: {e.Message}", tag);
            return false;
        }
    }

    /// <summary>None for a missing file and for one that cannot be read; that one is kept as "name.broken".</summary>
    public static T? Parse<T>(string path, Func<string, T?> parse) where T : class
    {
        if (!File.Exists(path)) return null;
        try
        {
            return parse(DeviceFile.WhenFree(() => File.ReadAllText(path))) ?? throw new InvalidDataException("The file is empty.");
        }
        catch (Exception error)
        {
            // The error's own words may quote the file, which may hold secrets.
            Log.Error($"Set aside the unreadable file {path} (line {(error as JsonReaderException)?.LineNumber ?? 1})");
            SetAside(path);
            return null;
        }
    }

    private static void SetAside(string path)
    {
        try
        {
            File.Move(path, path + ".broken", overwrite: true);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Error($"{path} cannot be set aside: {error.Message}");
        }
    }
}
