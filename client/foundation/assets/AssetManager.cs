using System.Globalization;

namespace Source.AssetManagement.Assets;

/// <summary>
/// The one door to pictures, fonts, colours, sounds, templates and scenes. Finds them by address in the active skin, fetches
/// what the device lacks, and tries again when something fails. Handles that it returns go back through Release.
/// </summary>
public static class AssetManager
{
    public const string LogTag = "asset-manager";

    private const int Retries = 3;

    /// <summary>Sheets of small pictures that texts show between their letters.</summary>
    private static readonly List<string> TextSheets = ["common", "bigchips"];

    /// <summary>Waits before the next attempt; gets the number of those that failed.</summary>
    internal static Func<int, Task> WaitAfterFailure { get; set; } = static failures => Task.Delay(TimeSpan.FromSeconds(failures));

    /// <summary>A download began that the player may want to see: all that are running, and the names of their bundles.</summary>
    public static event Action<List<AssetDownload>, List<string>>? AssetsDownloading;
    public static event Action<CultureInfo>? LocaleChanged;

    public static List<AssetDownload> ActiveDownloadHandles { get; } = [];
    public static HashSet<string> CurrentlyDownloadingBundleNames { get; } = [];

    private static CultureInfo? _locale;
    private static bool _isJustOpened;

    /// <summary>The language of localised assets.</summary>
    public static CultureInfo Locale
    {
        get => _locale ?? CultureInfo.GetCultureInfo("en");
        set
        {
            if (_locale?.Name == value.Name) return;
            _locale = value;
            LocaleChanged?.Invoke(value);
        }
    }

    // ---- start and updates

    /// <summary>Makes the content that is on the device usable, before any server was asked. The program calls it first of all.</summary>
    public static async Task OpenDeviceContentAsync()
    {
        await OpenAsync();
        _isJustOpened = true;
    }

    private static async Task OpenAsync()
    {
        AssetSystem.CacheFolder = LocalStorage.Root + "/Cache/Content";
        AssetKind.Register("color", SkinColor.Read);
        await AssetSystem.InitializeAsync();
        UseContent();
    }

    /// <summary>Scene files and texts take what they name from the present catalogue and skin.</summary>
    private static void UseContent()
    {
        var content = new SkinnedContent();
        SceneFiles.Source = content;
        FontFace.Default = content.LoadAsset(SkinManager.SKIN_FONT_PATH + "main-regular", typeof(FontFace)) as FontFace;
        foreach (var sheet in TextSheets) LoadTextSheet(sheet);
    }

    /// <summary>Texts may show a feature's own small pictures, too.</summary>
    public static void AddTextSheet(string sheet)
    {
        if (TextSheets.Contains(sheet)) return;
        TextSheets.Add(sheet);
        LoadTextSheet(sheet);
    }

    private static void LoadTextSheet(string sheet) => TextAssets.SetSheet(sheet, SceneFiles.Source?.LoadAsset(sheet, typeof(Sprite[])) as Sprite[]);

    /// <summary>Pictures that only closed screens name give their memory back.</summary>
    /// <param name="screens">The addresses of all that are open.</param>
    public static void LetPicturesRest(IEnumerable<string> screens) => (SceneFiles.Source as SkinnedContent)?.LetRest(screens);

    public static async Task Initialize(bool checkForContentUpdates)
    {
        Log.Print("Asset runtime path: " + AssetSystem.CacheFolder, LogTag);
        AssetSystem.RequestHook = WebRequestOverride;
        // The program has just done it for the loading screen.
        if (!_isJustOpened) await OpenAsync();
        _isJustOpened = false;
        if (checkForContentUpdates) await CheckForContentUpdates(false);
        await ResourceLocationDatabase.BuildResourceLocations();
        UseContent();
    }

    /// <summary>Names the version of the file, so that no server in between answers with an older one.</summary>
    private static Uri WebRequestOverride(Uri request)
    {
        if (SharedProperties.WithVersion(request) is { } versioned) return versioned;
        Log.Warning($"No content version for '{request.AbsolutePath[1..]}'. Won't add a __cv= tag.", LogTag);
        return request;
    }

    public static Task CheckForContentUpdates()
    {
        _ = CheckForContentUpdates(true);
        return Task.CompletedTask;
    }

    public static async Task CheckForContentUpdates(bool rebuildInternalResourceLocation)
    {
        var updates = await AssetSystem.FindCatalogueUpdatesAsync();
        if (updates == null)
        {
            await ResourceLocationDatabase.BuildResourceLocations();
            Log.Error("Catalog update loading failed.");
        }
        else if (updates.Count == 0) Log.Print("There are no catalog updates.", LogTag);
        else
        {
            await AssetSystem.UpdateCatalogueAsync();
            if (rebuildInternalResourceLocation)
            {
                await ResourceLocationDatabase.BuildResourceLocations();
                UseContent();
            }
            Log.Print("Catalogs updated.", LogTag);
        }
    }

    // ---- downloads

    /// <summary>Nothing is under way any more: whoever waited for it is gone.</summary>
    internal static void Forget()
    {
        ResourceLocationDatabase.Forget();
        LateContent.Forget();
        ActiveDownloadHandles.Clear();
        CurrentlyDownloadingBundleNames.Clear();
    }

    public static async Task DownloadBaseSkinAssetsAsync()
    {
        if (ResourceLocationDatabase.GetBaseSkinResourceLocations() is { } locations) await DownloadIfNeeded(locations, false);
    }

    public static Task PreloadAssets(IList<string> addresses, bool sendEvent)
    {
        for (int i = 0; i < addresses.Count; i++) addresses[i] = addresses[i].ToLowerInvariant();
        return DownloadIfNeeded(ResourceLocationDatabase.GetResourceLocationsFromAddresses(addresses), sendEvent);
    }

    private static Task DownloadIfNeeded(AssetLocation location, bool sendDownloadEvent) => DownloadIfNeeded([location], sendDownloadEvent);

    private static async Task DownloadIfNeeded(IReadOnlyList<AssetLocation> locations, bool sendDownloadEvent)
    {
        var missing = AssetSystem.GetMissingBundles(locations);
        if (missing.Count == 0) return;
        var names = missing.Select(bundle => bundle.Name).ToList();
        // The load that follows waits for the running download by itself.
        if (names.Exists(CurrentlyDownloadingBundleNames.Contains)) return;

        var download = AssetSystem.Download(missing);
        var size = string.Format(CultureInfo.InvariantCulture, "{0:0.00}Mb", download.TotalBytes.ToMegabyte());
        Log.Print($"Downloading {Utils.ToDebugString(names)}: {size}", LogTag);
        Log.Breadcrumb("Download Resources", new() { ["BundleData: "] = Utils.ToDebugString(names), ["downloadSize: "] = size });
        ActiveDownloadHandles.Add(download);
        CurrentlyDownloadingBundleNames.UnionWith(names);
        try
        {
            if (sendDownloadEvent) AssetsDownloading?.Invoke(ActiveDownloadHandles, [.. CurrentlyDownloadingBundleNames]);
            await download.Task;
        }
        finally
        {
            ActiveDownloadHandles.Remove(download);
            CurrentlyDownloadingBundleNames.ExceptWith(names);
            Release(download);
        }
    }

    /// <summary>Decimal megabytes, as players know them.</summary>
    public static float ToMegabyte(this long bytes) => (float)(bytes / 1_000_000d);

    // ---- assets

    public static async Task<(T? Asset, AssetHandle Handle)> LoadSkinnedAssetAsync<T>(
        string? address, bool sendEvent, object? callingObject) where T : class
    {
        if (string.IsNullOrEmpty(address))
        {
            Log.Warning($"Address for {typeof(T).Name} was empty! Returning null.", callingObject, LogTag);
            return (null, AssetHandle.None);
        }
        if (Find<T>(address, true, callingObject) is not { } location) return (null, AssetHandle.None);
        var handle = await GetOrDownloadAsset<T>(location, sendEvent);
        if (handle.Result is { } asset) return (asset, handle);
        Log.Warning($@"{callingObject} couldn't be loaded ¯\_(ツ)_/¯", callingObject, LogTag);
        Release(handle);
        return (null, AssetHandle.None);
    }

    public static async Task<(Sprite[]? Sprites, AssetHandle Handle)> LoadSkinnedSpriteSheet(
        string address, bool sendDownloadEvent, object? callingObject)
    {
        if (Find<Sprite>(address, true, callingObject) is not { } location) return (null, AssetHandle.None);
        await DownloadIfNeeded(location, sendDownloadEvent);
        var handle = AssetSystem.Load<Sprite[]>(location);
        await handle.Task;
        if (handle.Result is { } sprites) return (sprites, handle);
        Log.Error($"The sprite sheet '{address}' could not be loaded: {handle.Exception?.Message}", callingObject, LogTag);
        Release(handle);
        return (null, AssetHandle.None);
    }

    private static async Task<AssetHandle<T>> GetOrDownloadAsset<T>(AssetLocation location, bool sendDownloadEvent) where T : class
    {
        for (int failures = 1; ; failures++)
        {
            await DownloadIfNeeded(location, sendDownloadEvent);
            var handle = AssetSystem.Load<T>(location);
            await handle.Task;
            if (handle.Result != null) return handle;
            if (failures > Retries)
            {
                Log.Error($"Addressable could not be loaded/download! Address: '{location.Address}' Skin: '{SkinManager.ActiveSkin}'\n"
                    + $"Exception: {handle.Exception}'", LogTag);
                return handle;
            }
            Log.Warning($"Loading/Downloading Addressable attempt failed {failures} times. "
                + $"{location.Address} ('{SkinManager.ActiveSkin})", LogTag);
            Release(handle);
            await WaitAfterFailure(failures);
        }
    }

    /// <summary>Tells once content of a known address has come that could not be fetched. Nothing happens when that is not what was missing.</summary>
    internal static void WhenComes<T>(string address, Action come)
    {
        if (DoesAddressableExist(address) && Find<T>(address, true, null) is { } location) LateContent.Await(location, come);
    }

    private static AssetLocation? Find<T>(string address, bool checkForSubclass, object? callingObject) =>
        ResourceLocationDatabase.GetResourceLocationByAddress<T>(address.ToLowerInvariant(), checkForSubclass, true, callingObject);

    // ---- instances of templates

    public static Task<SceneObject?> InstantiateSkinnedAssetAsync(string address, SceneObject? parent, object? callingObject = null) =>
        InstantiateSkinnedAssetAsync<SceneObject>(address, parent, callingObject);

    /// <summary>The instance, or the component of that type on its root.</summary>
    public static async Task<T?> InstantiateSkinnedAssetAsync<T>(
        string address, SceneObject? parent, object? callingObject = null) where T : class
    {
        if (Find<SceneObject>(address, false, callingObject) is not { } location) return null;
        var template = await GetOrDownloadAsset<SceneObject>(location, true);
        if (template.Result == null) return null;
        var handle = AssetSystem.Instantiate(location, parent);
        await handle.Task;
        // Where its place has gone meanwhile nobody misses it.
        if (handle is { Result: null, Exception: not OperationCanceledException })
            Log.Error($"The template '{address}' could not be made: {handle.Exception?.Message}", callingObject, LogTag);
        return handle.Result as T ?? handle.Result?.GetComponent<T>();
    }

    /// <summary>Returns at once; the instance comes later and is destroyed when the handle is released.</summary>
    public static AssetHandle<SceneObject> InstantiateSkinnedAsset(
        string address, SceneObject? parent, bool instantiateInWorldSpace = false, bool sendEvent = true, object? callingObject = null) =>
        Find<SceneObject>(address, false, callingObject) is { } location
            ? AssetSystem.Instantiate(location, parent, instantiateInWorldSpace, DownloadIfNeeded(location, sendEvent))
            : AssetHandle<SceneObject>.None;

    // ---- scenes

    /// <summary>Returns at once, with nothing when there is no such scene. The scene opens beside the others.</summary>
    public static SceneLoad? LoadScene(string address, bool activateOnLoad = true) =>
        Find<Scene>(address, true, null) is { } location ? SceneLoad.Start(location.Address, activateOnLoad, DownloadIfNeeded(location, true)) : null;

    public static Task UnloadSceneAsync(SceneLoad handle)
    {
        handle.Unload();
        return Task.CompletedTask;
    }

    // ---- what there is

    public static bool DoesAddressableExist(string address) => ResourceLocationDatabase.DoesAnyAddressableExist(address.ToLowerInvariant());

    public static bool DoesAddressableExist<T>(string address, bool checkForSubclass = false, object? callingObject = null) =>
        ResourceLocationDatabase.GetResourceLocationByAddress<T>(
            address.ToLowerInvariant(), checkForSubclass, errorIfNotFound: false, callingObject) != null;

    public static bool DoesSceneExist(string address) => DoesAddressableExist<Scene>(address);

    // ---- giving back

    public static Task ClearDependencyCacheAsync(string key)
    {
        AssetSystem.ClearCache(key);
        return Task.CompletedTask;
    }

    public static void Release(AssetHandle handle)
    {
        if (handle.IsValid) AssetSystem.Release(handle);
        else Log.Warning("You are trying to release an invalid handle! Handle: " + handle.DebugName, LogTag);
    }
}
