namespace Engine;

/// <summary>Where scene files and the assets they name come from. Addresses are lower case, without an extension.</summary>
public interface IContentSource
{
    /// <summary>The text of a scene, template or settings file, or nothing. Asked from any thread.</summary>
    string? ReadText(string address);

    /// <summary>The sprite, font or other asset that a field names, or nothing. It must be ready: the main thread waits for it.</summary>
    object? LoadAsset(string address, Type type);

    /// <summary>All addresses that can be read, so that messages can name the nearest one.</summary>
    IEnumerable<string> Addresses => [];
}

/// <summary>Scene files straight from a folder, for tests and for looking at a single screen.</summary>
public sealed class FolderSource(string folder, Func<string, Type, object?>? loadAsset = null) : IContentSource
{
    private readonly Dictionary<string, string> _files = Directory.EnumerateFiles(folder, "*.xml", SearchOption.AllDirectories)
        .ToDictionary(file => Path.ChangeExtension(Path.GetRelativePath(folder, file), null).Replace('\\', '/').ToLowerInvariant());

    public IEnumerable<string> Addresses => _files.Keys;

    public string? ReadText(string address) => _files.TryGetValue(address, out var file) ? File.ReadAllText(file) : null;

    public object? LoadAsset(string address, Type type) => loadAsset?.Invoke(address, type);
}
