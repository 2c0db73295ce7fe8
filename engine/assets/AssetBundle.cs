using System.Collections.Concurrent;
using System.Text;

namespace Engine;

/// <summary>A bundle outside the catalogue, whose assets are asked for by name. What was taken from it outlives it.</summary>
public sealed class AssetBundle
{
    private static readonly ConcurrentDictionary<string, AssetBundle> Open = [];

    private readonly Bundle _bundle;
    private readonly Dictionary<Bundle.Slice, Texture> _pages = [];

    private AssetBundle(string name, Bundle bundle)
    {
        (Name, _bundle) = (name, bundle);
        Open[name] = this;
    }

    public string Name { get; }

    /// <summary>Takes a bundle from the device if it has this version, else from the web.</summary>
    public static async Task<AssetBundle> RequestAsync(string name, Uri address, uint version)
    {
        var bundle = await Task.Run(() => OpenOrFetchAsync(address, version));
        return await new AssetBundle(name, bundle).PrepareAsync();
    }

    private static async Task<Bundle> OpenOrFetchAsync(Uri address, uint version)
    {
        var folder = Path.Combine(AssetSystem.CacheFolder, "dlc", Catalogue.HashOf(Encoding.UTF8.GetBytes(address.AbsolutePath)));
        var path = Path.Combine(folder, version.ToString());
        if (Bundle.TryOpen(path) is { } kept) return kept;

        var answer = await Http.Shared.DownloadAsync(address, BundleStore.MostBytes, static _ => { });
        if (!answer.IsSuccess) throw AssetException.Of(answer);
        var fetched = new Bundle(answer.Body);
        if (Directory.Exists(folder))
            foreach (var older in Directory.EnumerateFiles(folder)) DeviceFile.Delete(older);
        DeviceFile.TryKeep(path, answer.Body);
        return fetched;
    }

    /// <summary>Reads what its templates show, while somebody waits anyway.</summary>
    private async Task<AssetBundle> PrepareAsync()
    {
        foreach (var template in _bundle.Entries.Where(static entry => entry.Kind == AssetKind.Template.Name))
        {
            try
            {
                await SceneFiles.GetReadyAsync(template.Address);
            }
            catch (ContentException e)
            {
                LogConsole.Error(e.Message);
            }
        }
        return this;
    }

    /// <summary>A sprite, a template or another asset of the bundle; nothing when it has none of that name and type.</summary>
    public T? LoadAsset<T>(string name) where T : class
    {
        var address = $"{Name}/{name}".ToLowerInvariant();
        if (typeof(T) == typeof(SceneObject)) return FindText(address) == null ? null : SceneFiles.Get(address).Prototype as T;
        return Load(address, typeof(T)) as T;
    }

    /// <summary>The text of a template in any open bundle.</summary>
    public static string? FindText(string address)
    {
        var bundle = Holder(address)?._bundle;
        return bundle?.Find(address, AssetKind.Template.Name) is { } entry ? Encoding.UTF8.GetString(bundle.Read(entry.Data)) : null;
    }

    /// <summary>An asset of any open bundle, for templates that name it.</summary>
    public static object? Find(string address, Type type) => Holder(address)?.Load(address, type);

    private static AssetBundle? Holder(string address) => Open.GetValueOrDefault(address[..Math.Max(0, address.LastIndexOf('/'))]);

    private object? Load(string address, Type type)
    {
        foreach (var entry in _bundle.Entries)
            if (entry.Address == address && AssetKind.Find(entry.Kind) is { } kind && kind.Type == type)
                return entry.Sprites == null ? kind.Read!(address, _bundle.Read(entry.Data)) : _bundle.CutSprites(entry, PageOf)[0];
        return null;
    }

    private Texture PageOf(Bundle.Slice page)
    {
        lock (_pages)
        {
            if (!_pages.TryGetValue(page, out var texture)) _pages[page] = texture = _bundle.ReadPage(page);
            return texture;
        }
    }

    public void Unload() => Open.TryRemove(new(Name, this));
}
