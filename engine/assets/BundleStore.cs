using System.Collections.Concurrent;

namespace Engine;

/// <summary>
/// Gets bundles from the device or from the content host. What was kept or fetched is only used when its digest is right;
/// a damaged file is thrown away and fetched afresh. Any thread may call it.
/// </summary>
internal sealed class BundleStore(string folder, string? shippedFolder, Func<string, Uri> addressOf)
{
    /// <summary>For a bundle whose size nobody knew yet.</summary>
    internal const long MostBytes = 256 << 20;

    private readonly ConcurrentDictionary<string, Lazy<Task<Bundle>>> _open = [];
    private readonly ConcurrentDictionary<string, long> _received = [];

    /// <summary>Whether the bundle can be opened without the content host, as far as its size tells.</summary>
    public bool IsOnDevice(BundleFile file) =>
        _open.TryGetValue(file.Name, out var open) && open.Value.IsCompletedSuccessfully || FindFile(file) != null;

    /// <summary>How many bytes of a bundle that was asked for are here.</summary>
    public long Received(BundleFile file) => _received.GetValueOrDefault(file.Name);

    /// <summary>The open bundle; calls at the same time share one download. A failure is forgotten, so the next call tries again.</summary>
    public async Task<Bundle> OpenAsync(BundleFile file)
    {
        var open = _open.GetOrAdd(file.Name, _ => new Lazy<Task<Bundle>>(() => Task.Run(() => OpenOrFetchAsync(file))));
        try
        {
            return await open.Value.ConfigureAwait(false);
        }
        catch
        {
            _open.TryRemove(new(file.Name, open));
            throw;
        }
    }

    private async Task<Bundle> OpenOrFetchAsync(BundleFile file)
    {
        if (FindFile(file) is { } path)
        {
            if (Bundle.TryOpen(path) is { } kept && IsRight(kept))
            {
                _received[file.Name] = file.Size;
                return kept;
            }
            LogConsole.Warning($"The content file {file.Name} is damaged and is fetched afresh.");
            if (path.StartsWith(folder, StringComparison.Ordinal)) DeviceFile.Delete(path);
        }
        var bytes = await FetchAsync(file).ConfigureAwait(false);
        var fetched = new Bundle(bytes);
        if (!IsRight(fetched)) throw new InvalidDataException($"The content host sent something else for {file.Name}.");
        var place = Path.Combine(folder, file.Name);
        return DeviceFile.TryKeep(place, bytes) && Bundle.TryOpen(place) is { } written ? written : fetched;

        bool IsRight(Bundle bundle) => file.Name.EndsWith(bundle.Edition, StringComparison.Ordinal);
    }

    private string? FindFile(BundleFile file) =>
        new[] { folder, shippedFolder }.OfType<string>().Where(file.IsIn).Select(place => Path.Combine(place, file.Name)).FirstOrDefault();

    private async Task<byte[]> FetchAsync(BundleFile file)
    {
        _received[file.Name] = 0;
        var address = addressOf($"{Catalogue.BundleFolder}/{file.Name}");
        var answer = await Http.Shared.DownloadAsync(address, file.Size > 0 ? file.Size : MostBytes, received => _received[file.Name] = received).ConfigureAwait(false);
        return answer.IsSuccess ? answer.Body : throw AssetException.Of(answer);
    }

    /// <summary>Deletes the bundle from the device. Assets that were taken from it stay usable.</summary>
    public void Remove(BundleFile file)
    {
        _open.TryRemove(file.Name, out _);
        _received.TryRemove(file.Name, out _);
        // Whoever asks for this wants to know when it fails.
        var place = Path.Combine(folder, file.Name);
        if (File.Exists(place)) File.Delete(place);
    }

    /// <summary>Deletes all kept bundles but these.</summary>
    public void RemoveAllBut(IReadOnlySet<string> names)
    {
        if (!Directory.Exists(folder)) return;
        foreach (var path in Directory.EnumerateFiles(folder, "*-????????????????????????????????"))
            if (!names.Contains(Path.GetFileName(path))) DeviceFile.Delete(path);
    }
}
