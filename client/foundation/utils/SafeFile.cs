using System.Text;
using Newtonsoft.Json;
using TavoNative;

namespace Source.Utils;

/// <summary>Files that are whole or absent: written beside and moved into place, set aside when they cannot be read.</summary>
public static class SafeFile
{
    public static void Write(string path, string text) => Write(path, Encoding.UTF8.GetBytes(text));

    public static void Write(string path, byte[] bytes)
    {
        var beside = path + ".new";
        var options = new FileStreamOptions { Mode = FileMode.Create, Access = FileAccess.Write };
        if (!OperatingSystem.IsWindows()) options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        using (var file = new FileStream(beside, options)) file.Write(bytes);
        File.Move(beside, path, overwrite: true);
    }

    /// <summary>None for a missing file and for one that does not parse; that one is kept as "name.broken".</summary>
    public static T? Parse<T>(string path, Func<string, T?> parse) where T : class
    {
        if (!File.Exists(path)) return null;
        try
        {
            return parse(File.ReadAllText(path)) ?? throw new JsonException("The file is empty.");
        }
        catch (JsonException error)
        {
            // The error's own words quote the file, which may hold secrets.
            Log.Error($"Set aside the unreadable file {path} (line {(error as JsonReaderException)?.LineNumber ?? 1})");
            File.Move(path, path + ".broken", overwrite: true);
            return null;
        }
    }
}
