using System.Text;

namespace Engine;

/// <summary>
/// Delivers everything that players see and hear. A catalogue from the content host names all assets and the bundles that
/// hold them; bundles are fetched when they are needed and kept on the device. Called on the main thread.
/// </summary>
public static class AssetSystem
{
    private static readonly SharedValues<AssetLocation, object> Assets = new(static asset => (asset as IDisposable)?.Dispose());
    private static readonly SharedValues<(Bundle Bundle, Bundle.Slice Page), Texture> Pages = new(static page => page.Dispose());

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

    /// <summary>Pixels a unit of the pictures to load: 1, or 2 for large windows. Counts for what is loaded from then on.</summary>
    public static int Resolution { get; set; } = 1;

    // ---- the catalogue

    /// <summary>Opens the newest catalogue on the device; without any it comes from the content host.</summary>
    public static async Task InitializeAsync()
    {
        _store = new BundleStore(CacheFolder, ShippedFolder, AddressOf);
        _catalogue = ReadNewestCatalogue() ?? await FetchCatalogueAsync(await FetchCatalogueHashAsync());
        await OpenEssentialsAsync(_catalogue);
    }

    private static Catalogue? ReadNewestCatalogue()
    {
        var files = new[] { CacheFolder, ShippedFolder }.OfType<string>().Select(folder => new FileInfo(Path.Combine(folder, Catalogue.FileName)));
        foreach (var file in files.Where(file => file.Exists).OrderByDescending(file => file.LastWriteTimeUtc))
        {
            try
            {
                return Catalogue.Read(File.ReadAllBytes(file.FullName));
            }
            catch (Exception e)
            {
                LogConsole.Warning($"The catalogue {file.FullName} is damaged and is not used: {e.Message}");
            }
        }
        return null;
    }

    /// <returns>The catalogues that the host has in a newer edition; nothing when it could not be asked.</returns>
    public static async Task<IReadOnlyList<string>?> FindCatalogueUpdatesAsync()
    {
        try
        {
            return await FetchCatalogueHashAsync() == _catalogue?.Hash ? [] : [Catalogue.FileName];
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
        var catalogue = await FetchCatalogueAsync(await FetchCatalogueHashAsync());
        await OpenEssentialsAsync(catalogue);
        _catalogue = catalogue;
        Store.RemoveAllBut(catalogue.Locations.SelectMany(location => location.Bundles).SelectMany(bundle => bundle.Files).Select(file => file.Name).ToHashSet());
    }

    private static async Task<string> FetchCatalogueHashAsync()
    {
        var answer = await Http.Shared.GetAsync(AddressOf(Catalogue.HashFileName));
        return answer.IsSuccess ? answer.Text.Trim() : throw AssetException.Of(answer);
    }

    private static async Task<Catalogue> FetchCatalogueAsync(string hash)
    {
        var answer = await Http.Shared.GetAsync(AddressOf(Catalogue.FileName));
        if (!answer.IsSuccess) throw AssetException.Of(answer);
        if (Catalogue.HashOf(answer.Body) != hash) throw new AssetException("The catalogue arrived damaged.");
        var catalogue = Catalogue.Read(answer.Body);
        Store.Keep(answer.Body, Catalogue.FileName);
        return catalogue;
    }

    /// <summary>What the program cannot do without is on the device before a catalogue counts.</summary>
    private static Task OpenEssentialsAsync(Catalogue catalogue) => Task.WhenAll(catalogue.Locations
        .SelectMany(location => location.Bundles).Where(bundle => bundle.Essential).Distinct().Select(bundle => Store.OpenAsync(bundle.FileFor(Resolution))));

    private static BundleStore Store => _store ?? throw new InvalidOperationException("The asset system is not initialised.");

    private static Uri AddressOf(string path) =>
        RequestHook(new Uri(Host ?? throw new AssetException("No content host is set."), path));

    /// <summary>All assets that carry the label, or both labels.</summary>
    public static IReadOnlyList<AssetLocation> GetLocations(string label, string? andLabel = null) =>
        _catalogue!.Locations.Where(location => location.Labels.Contains(label) && (andLabel == null || location.Labels.Contains(andLabel))).ToList();

    // ---- bundles

    /// <summary>Bytes that must come from the host before these assets can be loaded.</summary>
    public static long GetDownloadSize(IEnumerable<AssetLocation> locations) => MissingFiles(locations).Sum(file => file.Size);

    public static AssetDownload Download(IEnumerable<AssetLocation> locations)
    {
        var (store, files) = (Store, MissingFiles(locations));
        return new AssetDownload(string.Join(", ", files.Select(file => file.Name)), files.Sum(file => file.Size),
            () => files.Sum(file => store.IsOnDevice(file) ? file.Size : store.Received(file)), Task.WhenAll(files.Select(store.OpenAsync)));
    }

    private static List<BundleFile> MissingFiles(IEnumerable<AssetLocation> locations) =>
        locations.SelectMany(location => location.Bundles).Distinct().Select(bundle => bundle.FileFor(Resolution)).Where(file => !Store.IsOnDevice(file)).ToList();

    /// <summary>Deletes the kept bundles of an address or a label.</summary>
    public static void ClearCache(string key)
    {
        foreach (var bundle in _catalogue!.Locations.Where(location => location.Address == key || location.Labels.Contains(key)).SelectMany(location => location.Bundles).Distinct())
            foreach (var file in bundle.Files) Store.Remove(file);
    }

    // ---- assets

    /// <summary>Loads an asset, or takes the one that others use already. Of a sheet this gives the first sprite.</summary>
    public static AssetHandle<T> Load<T>(AssetLocation location) where T : class => Load(location, static asset => (T)(asset is SpriteSet set ? set.Sprites[0] : asset));

    /// <summary>Loads all sprites of a sheet.</summary>
    public static AssetHandle<Sprite[]> LoadSheet(AssetLocation location) => Load(location, static asset => ((SpriteSet)asset).Sprites);

    private static AssetHandle<T> Load<T>(AssetLocation location, Func<object, T> choose) where T : class
    {
        var (store, resolution) = (Store, Resolution);
        var share = Assets.Take(location, () => ReadAsync(location, store, resolution));
        return new AssetHandle<T>(location.Address, ChooseAsync(), () => Assets.Return(share));

        async Task<T> ChooseAsync() => choose(await share.Value.ConfigureAwait(false));
    }

    private static async Task<object> ReadAsync(AssetLocation location, BundleStore store, int resolution)
    {
        var bundle = await store.OpenAsync(location.Bundles[0].FileFor(resolution)).ConfigureAwait(false);
        var entry = bundle.Find(location.Address, location.Kind.Name);
        if (entry.Sprites is { Length: > 0 } sprites) return await SpriteSet.LoadAsync(bundle, location.Address, sprites).ConfigureAwait(false);
        var read = location.Kind.Read ?? throw new InvalidDataException($"{location} cannot be loaded as it is.");
        return read(location.Address, bundle.Read(entry.Data));
    }

    public static void Release(AssetHandle handle) => handle.Release();

    /// <summary>The sprites of one address and their hold on the pages that they are cut out of.</summary>
    private sealed class SpriteSet(Sprite[] sprites, SharedValues<(Bundle, Bundle.Slice), Texture>.Share[] pages) : IDisposable
    {
        public Sprite[] Sprites { get; } = sprites;

        public static async Task<SpriteSet> LoadAsync(Bundle bundle, string address, Bundle.SpriteEntry[] entries)
        {
            var pages = entries.Select(entry => entry.Page).Distinct()
                .Select(page => Pages.Take((bundle, page), () => Task.FromResult(Decode(bundle, page)))).ToArray();
            try
            {
                var textures = (await Task.WhenAll(pages.Select(page => page.Value)).ConfigureAwait(false)).Zip(pages).ToDictionary(pair => pair.Second.Key.Page, pair => pair.First);
                return new SpriteSet([.. entries.Select(entry => new Sprite(entry.Name == "" ? address : entry.Name, textures[entry.Page],
                    new Rect(entry.Area[0], entry.Area[1], entry.Area[2], entry.Area[3]), bundle.Resolution,
                    entry.Cut is [var left, var top, var right, var bottom] ? new Edges(left, top, right, bottom) : default))], pages);
            }
            catch
            {
                foreach (var page in pages) Pages.Return(page);
                throw;
            }
        }

        private static Texture Decode(Bundle bundle, Bundle.Slice page) =>
            Texture.Decode(bundle.Read(page)) ?? throw new InvalidDataException("A page of the bundle is no picture.");

        public void Dispose()
        {
            foreach (var page in pages) Pages.Return(page);
        }
    }
}
