namespace Engine;

/// <summary>Where scene files and the assets they name come from. Addresses are lower case, without an extension.</summary>
public interface IContentSource
{
    /// <summary>The text of a scene, template or settings file, or nothing. Asked from any thread.</summary>
    string? ReadText(string address);

    /// <summary>The sprite, font or other asset that a field names, or nothing. The main thread waits for it.</summary>
    object? LoadAsset(string address, Type type);

    /// <summary>Reads assets ahead, so that nobody has to wait for them later. What cannot be had is left out.</summary>
    Task PrepareAsync(IEnumerable<(string Address, Type Type)> assets) => Task.CompletedTask;

    /// <summary>All addresses that can be read, so that messages can name the nearest one.</summary>
    IEnumerable<string> Addresses => [];
}

/// <summary>Scene files straight from a folder, so that a change is seen at once. What the folder lacks comes from elsewhere.</summary>
public sealed class FolderSource(string folder, IContentSource? rest = null) : IContentSource
{
    public IEnumerable<string> Addresses =>
        Directory.EnumerateFiles(folder, "*.xml", SearchOption.AllDirectories)
            .Select(file => Path.GetRelativePath(folder, file)[..^".xml".Length].Replace('\\', '/')).Union(rest?.Addresses ?? []);

    public string? ReadText(string address)
    {
        var file = Path.Combine(folder, address + ".xml");
        return File.Exists(file) ? File.ReadAllText(file) : rest?.ReadText(address);
    }

    public object? LoadAsset(string address, Type type) => rest?.LoadAsset(address, type);

    public Task PrepareAsync(IEnumerable<(string Address, Type Type)> assets) => rest?.PrepareAsync(assets) ?? Task.CompletedTask;
}
