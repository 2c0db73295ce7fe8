using System.Collections.Concurrent;

namespace Engine;

/// <summary>
/// Gets bundles from the device or from the content host. What was kept or fetched is only used when its digest is right;
/// a damaged file is thrown away and fetched afresh. Any thread may call it.
/// </summary>
internal sealed class BundleStore(string folder, string? shippedFolder, Func<string, Uri> addressOf)
{
    private readonly ConcurrentDictionary<string, Lazy<Task<Bundle>>> _open = [];
    private readonly ConcurrentDictionary<string, long> _received = [];

    /// <summary>Whether the bundle can be opened without the content host, as far as its size tells.</summary>
    public bool IsOnDevice(BundleFile file) => _open.TryGetValue(file.Name, out var open) && open.Value.IsCompletedSuccessfully || FindFile(file) != null;

    /// <summary>Bytes of the file that have arrived so far in a running download.</summary>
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
            if (OpenFile(path, file) is { } kept) return kept;
            LogConsole.Warning($"The content file {file.Name} is damaged and is fetched afresh.");
            if (path.StartsWith(folder, StringComparison.Ordinal)) File.Delete(path);
        }
        var bytes = await FetchAsync(file).ConfigureAwait(false);
        if (!file.Matches(bytes)) throw new InvalidDataException($"The content file {file.Name} arrived damaged.");
        return Keep(bytes, file.Name) && OpenFile(Path.Combine(folder, file.Name), file) is { } fetched ? fetched : new Bundle(bytes);
    }

    private string? FindFile(BundleFile file) =>
        new[] { folder, shippedFolder }.OfType<string>().Select(place => Path.Combine(place, file.Name))
            .FirstOrDefault(path => new FileInfo(path) is { Exists: true } found && found.Length == file.Size);

    private static Bundle? OpenFile(string path, BundleFile file)
    {
        var handle = File.OpenHandle(path, share: FileShare.Read | FileShare.Delete);
        var bytes = new byte[file.Size];
        if (RandomAccess.Read(handle, bytes, 0) == bytes.Length && file.Matches(bytes)) return new Bundle(handle, bytes);
        handle.Dispose();
        return null;
    }

    private async Task<byte[]> FetchAsync(BundleFile file)
    {
        try
        {
            var address = addressOf($"{Catalogue.BundleFolder}/{file.Name}");
            var answer = await Http.Shared.DownloadAsync(address, file.Size, received => _received[file.Name] = received).ConfigureAwait(false);
            return answer.IsSuccess ? answer.Body : throw AssetException.Of(answer);
        }
        finally
        {
            _received.TryRemove(file.Name, out _);
        }
    }

    /// <summary>Writes a file beside its place and moves it there. Without room the client goes on from memory.</summary>
    public bool Keep(byte[] bytes, string name)
    {
        var path = Path.Combine(folder, name);
        var beside = path + ".new";
        try
        {
            Directory.CreateDirectory(folder);
            File.WriteAllBytes(beside, bytes);
            File.Move(beside, path, overwrite: true);
            return true;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            LogConsole.Error($"Content cannot be kept in {folder} ({e.Message}) and will be downloaded again at the next start. Is the disk full?");
            try
            {
                File.Delete(beside);
            }
            catch (Exception left) when (left is IOException or UnauthorizedAccessException) { }
            return false;
        }
    }

    /// <summary>Deletes the bundle from the device. Assets that were taken from it stay usable.</summary>
    public void Remove(BundleFile file)
    {
        if (_open.TryRemove(file.Name, out var open) && open.Value.IsCompletedSuccessfully) open.Value.Result.Close();
        File.Delete(Path.Combine(folder, file.Name));
    }

    /// <summary>Deletes all kept bundles but these.</summary>
    public void RemoveAllBut(IReadOnlySet<string> names)
    {
        if (!Directory.Exists(folder)) return;
        foreach (var path in Directory.EnumerateFiles(folder, "*-????????????????????????????????"))
            if (!names.Contains(Path.GetFileName(path))) File.Delete(path);
    }
}
