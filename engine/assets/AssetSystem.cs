using System.Text;

namespace Engine;

/// <summary>
/// Delivers everything that players see and hear. A catalogue from the content host names all assets and the bundles that
/// hold them; bundles are fetched when they are needed and kept on the device. Called on the main thread.
/// </summary>
public static class AssetSystem
{
    private static readonly SharedValues<AssetLocation, object> Assets = new(static asset => (asset as IDisposable)?.Dispose());

    private static Catalogue? _catalogue;
    private static BundleStore? _store;

    /// <summary>Root of the content host; catalogue and bundles lie directly below it.</summary>
    public static Uri? Host { get; set; }

    /// <summary>May change the address of every request, to name the version that is wanted. Any thread may call it.</summary>
    public static Func<Uri, Uri> RequestHook { get; set; } = static address => address;

    /// <summary>Where catalogue and bundles are kept on this device.</summary>
    public static string CacheFolder { get; set; } = Path.Combine(Path.GetTempPath(), "content");

    /// <summary>Content that came with the program, so that it can start and tell of trouble without a host.</summary>
    public static string? ShippedFolder { get; set; } = Path.Combine(AppContext.BaseDirectory, "shipped");

    /// <summary>Pictures come in two resolutions; large windows get the finer one.</summary>
    private static int Resolution => Display.Scale > 1.1f ? 2 : 1;

    private static BundleStore Store => _store ?? throw new InvalidOperationException("The asset system is not initialised.");

    // ---- the catalogue

    /// <summary>Everything that can be loaded; nothing before a catalogue is open.</summary>
    public static IReadOnlyList<AssetLocation> Locations => _catalogue?.Locations ?? [];

    /// <summary>All assets that carry the label, or both labels.</summary>
    public static IReadOnlyList<AssetLocation> GetLocations(string label, string? andLabel = null) =>
        Locations.Where(location => location.Labels.Contains(label) && (andLabel == null || location.Labels.Contains(andLabel))).ToList();

    /// <summary>Opens the newest usable catalogue on the device; without any it comes from the content host.</summary>
    public static async Task InitializeAsync()
    {
        _store = new BundleStore(CacheFolder, ShippedFolder, AddressOf);
        var folders = ShippedFolder == null ? [CacheFolder] : new[] { CacheFolder, ShippedFolder };
        var files = folders.Select(folder => new FileInfo(Path.Combine(folder, Catalogue.FileName))).Where(file => file.Exists);
        foreach (var file in files.OrderByDescending(file => file.LastWriteTimeUtc))
        {
            try
            {
                await UseAsync(Catalogue.Read(File.ReadAllBytes(file.FullName)));
                return;
            }
            catch (Exception e)
            {
                LogConsole.Warning($"The catalogue {file.FullName} cannot be used: {e.Message}");
            }
        }
        await UpdateCatalogueAsync();
    }

    /// <summary>Goes over to a catalogue as soon as the device has all that the program cannot do without.</summary>
    private static async Task UseAsync(Catalogue catalogue)
    {
        var essential = catalogue.Bundles.Where(bundle => bundle.Essential);
        await Task.WhenAll(essential.Select(bundle => Store.OpenAsync(bundle.FileFor(Resolution))));
        // The same one again would only part what is loaded from what is asked for.
        if (_catalogue?.Hash != catalogue.Hash) _catalogue = catalogue;
    }

    /// <returns>The catalogues that the host has in a newer edition; nothing when it could not be asked.</returns>
    public static async Task<IReadOnlyList<string>?> FindCatalogueUpdatesAsync()
    {
        try
        {
            if (_catalogue == null || await FetchCatalogueHashAsync() != _catalogue.Hash) return [Catalogue.FileName];
            // It may have come with a new program, which leaves the bundles of the former one behind.
            RemoveOldBundles(_catalogue);
            return [];
        }
        catch (AssetException e)
        {
            LogConsole.Warning(e.Message);
            return null;
        }
    }

    /// <summary>Goes over to the host's catalogue. Everything that is loaded stays usable.</summary>
    public static async Task UpdateCatalogueAsync()
    {
        var hash = await FetchCatalogueHashAsync();
        var answer = await Http.Shared.GetAsync(AddressOf(Catalogue.FileName));
        if (!answer.IsSuccess) throw AssetException.Of(answer);
        if (Catalogue.HashOf(answer.Body) != hash) throw new AssetException("The catalogue arrived damaged.");
        var catalogue = Catalogue.Read(answer.Body);
        await UseAsync(catalogue);
        DeviceFile.TryKeep(Path.Combine(CacheFolder, Catalogue.FileName), answer.Body);
        RemoveOldBundles(catalogue);
    }

    private static void RemoveOldBundles(Catalogue catalogue) =>
        Store.RemoveAllBut(catalogue.Bundles.SelectMany(bundle => bundle.Files).Select(file => file.Name).ToHashSet());

    private static async Task<string> FetchCatalogueHashAsync()
    {
        var answer = await Http.Shared.GetAsync(AddressOf(Catalogue.HashFileName));
        return answer.IsSuccess ? answer.Text.Trim() : throw AssetException.Of(answer);
    }

    private static Uri AddressOf(string path) => RequestHook(new Uri(Host ?? throw new AssetException("No content host is set."), path));

    /// <summary>Forgets all that a new start of the program would not know.</summary>
    internal static void Reset() => (_catalogue, _store) = (null, null);

    // ---- bundles

    /// <summary>What must come from the host before these assets can be loaded.</summary>
    public static IReadOnlyList<BundleInfo> GetMissingBundles(IEnumerable<AssetLocation> locations) =>
        locations.SelectMany(location => location.Bundles).Distinct().Where(bundle => !Store.IsOnDevice(bundle.FileFor(Resolution))).ToList();

    /// <summary>Fetches the bundles that are missing, or waits for them when others fetch them already.</summary>
    public static AssetDownload Download(IReadOnlyList<BundleInfo> bundles)
    {
        var store = Store;
        var files = bundles.Select(bundle => bundle.FileFor(Resolution)).ToList();
        var names = string.Join(", ", bundles.Select(bundle => bundle.Name));
        return new AssetDownload(names, files.Sum(file => file.Size), () => files.Sum(store.Received), Task.WhenAll(files.Select(store.OpenAsync)));
    }

    /// <summary>Deletes the kept bundles of an address or a label.</summary>
    public static void ClearCache(string key)
    {
        var locations = Locations.Where(location => location.Address == key || location.Labels.Contains(key));
        foreach (var bundle in locations.SelectMany(location => location.Bundles).Distinct())
            foreach (var file in bundle.Files) Store.Remove(file);
    }

    // ---- assets

    /// <summary>
    /// Loads an asset, or takes the one that others use already. Of a sheet this gives the first sprite, or all of them as an
    /// array; of a template the original.
    /// </summary>
    public static AssetHandle<T> Load<T>(AssetLocation location) where T : class
    {
        if (location.Kind == AssetKind.Template)
            return new AssetHandle<T>(location.Address, LoadTemplateAsync<T>(location), static () => { });
        var share = Take(location);
        return new AssetHandle<T>(location.Address, ChooseAsync(), () =>
        {
            if (!location.Kind.IsKept) Assets.Return(share);
        });

        async Task<T> ChooseAsync() => Choose<T>(await share.Value.ConfigureAwait(false));
    }

    /// <summary>Waits for an asset that is on the device, and keeps it for good. Nothing when it would have to be fetched first.</summary>
    public static T? LoadNow<T>(AssetLocation location) where T : class =>
        Store.IsOnDevice(location.Bundles[0].FileFor(Resolution)) ? Choose<T>(Take(location).Value.GetAwaiter().GetResult()) : null;

    /// <summary>Waits for the text of a scene, template or settings file.</summary>
    public static string ReadText(AssetLocation location)
    {
        var bundle = Store.OpenAsync(location.Bundles[0].FileFor(Resolution)).GetAwaiter().GetResult();
        return Encoding.UTF8.GetString(bundle.Read(EntryOf(location, bundle).Data));
    }

    public static void Release(AssetHandle handle) => handle.Release();

    private static T Choose<T>(object asset) where T : class =>
        (T)(asset is not SpriteSet set ? asset : typeof(T) == typeof(Sprite[]) ? set.Sprites : set.Sprites[0]);

    private static SharedValues<AssetLocation, object>.Share Take(AssetLocation location)
    {
        var (store, resolution) = (Store, Resolution);
        return Assets.Take(location, () => ReadAsync(location, store, resolution));
    }

    private static async Task<object> ReadAsync(AssetLocation location, BundleStore store, int resolution)
    {
        var bundle = await store.OpenAsync(location.Bundles[0].FileFor(resolution)).ConfigureAwait(false);
        var entry = EntryOf(location, bundle);
        if (entry.Sprites is { Length: > 0 }) return await SpriteSet.LoadAsync(bundle, entry).ConfigureAwait(false);
        var read = location.Kind.Read ?? throw new InvalidDataException($"{location} cannot be loaded as it is.");
        return read(location.Address, bundle.Read(entry.Data));
    }

    private static Bundle.Entry EntryOf(AssetLocation location, Bundle bundle) =>
        bundle.Find(location.Address, location.Kind.Name) ?? throw new InvalidDataException($"The bundle lacks {location}.");

    // ---- templates

    private static async Task<T> LoadTemplateAsync<T>(AssetLocation location) where T : class
    {
        var template = await SceneFiles.GetReadyAsync(location.Address);
        return (T)(object)template.Prototype;
    }

    /// <summary>Makes an instance of a template; releasing the handle destroys it.</summary>
    /// <param name="ready">Something to wait for first.</param>
    public static AssetHandle<SceneObject> Instantiate(
        AssetLocation location, SceneObject? parent, bool inWorldSpace = false, Task? ready = null)
    {
        AssetHandle<SceneObject>? handle = null;
        return handle = new AssetHandle<SceneObject>(location.Address, MakeAsync(), () => handle!.Result?.Destroy());

        async Task<SceneObject> MakeAsync()
        {
            if (ready != null) await ready;
            var template = await SceneFiles.GetReadyAsync(location.Address);
            if (handle is { IsValid: false } || parent is { IsDestroyed: true })
                throw new OperationCanceledException($"Nobody waits for '{location.Address}' any more.");
            if (!inWorldSpace) return template.Instantiate(parent);
            var made = template.Instantiate();
            made.SetParent(parent);
            return made;
        }
    }
}
