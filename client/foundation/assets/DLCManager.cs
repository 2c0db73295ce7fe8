/*
 * Finds in a catalogue from the content host the newest build of a bundle that the application
 * version can use, downloads it and counts its users. SetRemoteUrl comes first, then
 * CheckForUpdatesAsync; until a catalogue was read, GetAssetBundleAsync gives null. A request
 * joins a loaded bundle, joins a running download or starts one, and the dictionaries behind these
 * cases must change in step. Each bundle handed out wants one ReleaseBundle, and the last one
 * unloads it. The dictionaries have no locks, so calls belong on one thread.
 */
using Newtonsoft.Json;
using Source.AssetManagement.Assets;

namespace Source.AssetManagement.DLC;

/// <summary>Fetches bundles that are built for each application version, and shares them between their users.</summary>
public static class DLCManager
{
    public const string LogTag = "dlc-manager", CatalogName = "Catalog.json";

    /// <summary>All bundles of the content host with their builds.</summary>
    public class BundleCatalog
    {
        public BundleInfo[] bundles = [];

        /// <summary>The highest version that any bundle below a folder has.</summary>
        public Version GetLatestVersionForDLC(string bundleSubFolder) => bundles
            .Where(bundle => bundle.address.StartsWith(bundleSubFolder, StringComparison.Ordinal))
            .Max(bundle => bundle.versions.Max(build => build.Version)) ?? throw new ArgumentException($"No bundle lies in '{bundleSubFolder}'.");

        /// <summary>One bundle and its builds.</summary>
        public class BundleInfo
        {
            public string address = "", bundleHash = "";
            public VersionRevision[] versions = [];

            /// <summary>
            /// Needed because the constructor below takes away the one C# would supply; a JSON
            /// reader can then make the object first and fill its fields.
            /// </summary>
            public BundleInfo() { }

            public BundleInfo(string address, string bundleHash, Version appVersion, uint revision)
            {
                (this.address, this.bundleHash) = (address, bundleHash);
                versions = [new VersionRevision { Version = appVersion, revision = revision }];
            }

            /// <summary>A build: for which application version, and how often it was changed.</summary>
            public class VersionRevision
            {
                public string version = "";
                public uint revision;

                /// <summary>
                /// Only the text goes through JSON. It is parsed anew at each read, so malformed
                /// text throws where builds are compared, not where the catalogue is read.
                /// </summary>
                [JsonIgnore]
                public Version Version
                {
                    get => new(version);
                    set => version = value.ToString();
                }
            }
        }
    }

    /// <summary>Bundles in memory and how many users each has.</summary>
    private static readonly Dictionary<string, (AssetBundle Bundle, uint Usages)> LoadedBundles = [];
    /// <summary>
    /// Holds a task only while it runs; DownloadAsync takes its own entry out when it ends, whether
    /// it succeeded or not.
    /// </summary>
    private static readonly Dictionary<string, Task<AssetBundle?>> DownloadingBundles = [];

    /// <summary>Unloaded by a restart while somebody had them: he may still give them back.</summary>
    private static readonly System.Runtime.CompilerServices.ConditionalWeakTable<AssetBundle, object> TakenBack = [];

    /// <summary>How many wait for each download.</summary>
    private static readonly Dictionary<string, uint> LoadingBundleUsages = [];

    /// <summary>A bundle is on its way.</summary>
    public static bool IsDownloading => DownloadingBundles.Count > 0;

    /// <summary>
    /// Null until a catalogue was parsed; one that can't be parsed leaves the previous one in use.
    /// </summary>
    private static BundleCatalog? _remoteCatalog;
    private static string _remoteUrl = "";

    /// <summary>The content host, as the application object knows it.</summary>
    public static void SetRemoteUrl(string url) => _remoteUrl = url;

    /// <summary>
    /// Built at each call, so a new host counts at once. The trim keeps a slash at the end of the
    /// host from being doubled.
    /// </summary>
    public static string RemoteBaseLocation => _remoteUrl.TrimEnd('/') + "/app_production/dlc";
    public static string RemoteCatalogLocation => $"{RemoteBaseLocation}/{CatalogName}";

    /// <summary>The client is the store edition for Windows wherever it runs.</summary>
    public static string PlatformToBuildTarget => "WSAPlayer";

    internal static Func<Version> GetAppVersion { get; set; } = static () => App.Instance.Config.AppVersion;

    /// <summary>
    /// Throws when the host gives no good answer, but only logs when the answer is not valid JSON,
    /// so a caller that sees no exception may still be working with the previous catalogue or none.
    /// </summary>
    public static async Task CheckForUpdatesAsync()
    {
        // Done first, or the next request would get the bundle in memory without looking into the
        // new catalogue. It stays done even when the download below fails.
        UnloadAllLoadedBundles();
        Log.Print($"Downloading remote Catalog from {RemoteCatalogLocation}.", LogTag);
        var answer = await Http.Shared.GetAsync(AddContentVersionToUrl(new Uri(RemoteCatalogLocation)));
        if (!answer.IsSuccess)
        {
            var reason = answer.Exception?.Message ?? $"Status {answer.Status}";
            throw new HttpRequestException(
                $"Couldn't download Catalog.json from {RemoteCatalogLocation}! {reason} response result: {answer.State}");
        }
        try
        {
            _remoteCatalog = ExactJson.Read<BundleCatalog>(answer.Text) ?? throw new JsonException("It is empty.");
        }
        catch (JsonException e)
        {
            Log.Error("DLC remote Catalog couldn't be parsed!\n" + e.Message, LogTag);
        }
    }

    /// <returns>The newest build that this application can use, or no version.</returns>
    public static (Version? Version, uint Revision) GetNewestCompatibleBundleVersion(string dlcBundleAddress)
    {
        if (_remoteCatalog == null)
        {
            Log.Error("The bundle Catalog was not yet downloaded!", LogTag);
            return default;
        }
        if (Array.Find(_remoteCatalog.bundles, bundle => bundle.address == dlcBundleAddress) is not { } info)
        {
            Log.Error($"The bundle '{dlcBundleAddress}' was not found inside the Catalog!", LogTag);
            return default;
        }
        var appVersion = GetAppVersion();
        // Builds newer than the application are left out before the highest is taken: with
        // application 2.3.0 and builds 2.1.0, 2.2.0 and 2.4.0 the answer is 2.2.0. When none is
        // left MaxBy gives null, and the warning below follows.
        if (info.versions.Where(build => build.Version <= appVersion).MaxBy(build => build.Version) is { } newest)
            return (newest.Version, newest.revision);
        Log.Warning($"The remote Catalog doesn't contain any compatible version for the bundle '{dlcBundleAddress}'! "
            + $"Did the remote Catalog get an update? Player Version: {appVersion}", LogTag);
        var available = string.Concat(info.versions.Select(build => build.Version + ", "));
        Log.Print($"Versions available: [{available}]\nPlayer Version: {appVersion}", LogTag);
        return default;
    }

    /// <summary>The bundle, or nothing when it cannot be had. Whoever gets it gives it back with ReleaseBundle.</summary>
    public static async Task<AssetBundle?> GetAssetBundleAsync(string dlcBundleAddress)
    {
        if (LoadedBundles.TryGetValue(dlcBundleAddress, out var loaded))
        {
            LoadedBundles[dlcBundleAddress] = loaded with { Usages = loaded.Usages + 1 };
            Log.Print($"Found already loaded Bundle '{loaded.Bundle.Name}' ({loaded.Usages + 1} usage(s))", LogTag);
            return loaded.Bundle;
        }
        // Counted before the download starts, because DownloadAsync turns this number into the
        // first count of users. Three callers that ask during one download leave the bundle with
        // three usages, and each has to release it.
        LoadingBundleUsages[dlcBundleAddress] = LoadingBundleUsages.GetValueOrDefault(dlcBundleAddress) + 1;
        if (DownloadingBundles.TryGetValue(dlcBundleAddress, out var running)) return await running;
        var download = DownloadAsync(dlcBundleAddress);
        // Without a compatible version DownloadAsync ends before it returns here, and its clean-up
        // has already run. Storing that finished task would leave it in the dictionary, and later
        // callers would get its null again and again.
        if (!download.IsCompleted) DownloadingBundles[dlcBundleAddress] = download;
        return await download;
    }

    private static async Task<AssetBundle?> DownloadAsync(string dlcBundleAddress)
    {
        string versionFolder = "", address = "";
        try
        {
            var (version, revision) = GetNewestCompatibleBundleVersion(dlcBundleAddress);
            if (version == null) return null;
            // Version 2.3.0 lies in the folder 2-3-0.
            versionFolder = version.ToString().Replace('.', '-');
            address = $"{RemoteBaseLocation}/{versionFolder}/{PlatformToBuildTarget}/{dlcBundleAddress}";
            Log.Breadcrumb("Download Asset Bundle", new() { ["uri :"] = address });
            var bundle = await AssetBundle.RequestAsync(dlcBundleAddress, AddContentVersionToUrl(new Uri(address)), revision);
            Log.Print($"Loaded Bundle '{dlcBundleAddress}' from web or cache (v{versionFolder}, revision {revision}).", LogTag);
            // Takes over all who wait. There is no await between this and the clean-up below, so
            // nobody can join in between and stay uncounted.
            LoadedBundles.Add(dlcBundleAddress, (bundle, LoadingBundleUsages[dlcBundleAddress]));
            return bundle;
        }
        catch (Exception e)
        {
            Log.Error($"The bundle '{dlcBundleAddress}' for version {versionFolder} couldn't be downloaded! {e.Message}\n"
                + $"Tried to download from: {address}", LogTag);
            // Everybody who waits for this download gets the same null. No usage was recorded, so
            // there is nothing to release.
            return null;
        }
        finally
        {
            DownloadingBundles.Remove(dlcBundleAddress);
            LoadingBundleUsages.Remove(dlcBundleAddress);
        }
    }

    /// <summary>Brings the bundle to the device, so that the next user need not wait.</summary>
    public static async Task<bool> PreloadAssetBundleAsync(string dlcBundleAddress)
    {
        if (await GetAssetBundleAsync(dlcBundleAddress) is not { } bundle) return false;
        // Gives back only its own usage: a bundle that others hold stays in memory, any other is
        // unloaded.
        ReleaseBundle(bundle);
        return true;
    }

    /// <summary>Tells once a bundle has come that could not be fetched. Of one that this application cannot use nothing more is to be expected.</summary>
    public static void WhenComes(string dlcBundleAddress, Action come)
    {
        // Without a usable version nothing is registered. Otherwise LateContent waits, tries, and
        // asks again later as long as the answer is false. The preload has given its usage back
        // before the callback runs, so the callback must get the bundle itself.
        if (GetNewestCompatibleBundleVersion(dlcBundleAddress).Version != null) LateContent.Instance.AskAgain(async () =>
        {
            if (!await PreloadAssetBundleAsync(dlcBundleAddress)) return false;
            come();
            return true;
        });
    }

    public static void ReleaseBundle(AssetBundle bundle)
    {
        // The key of a default pair is null, which is how a bundle that isn't loaded shows. One
        // that UnloadAllLoadedBundles took away is accepted silently.
        if (LoadedBundles.FirstOrDefault(loaded => loaded.Value.Bundle == bundle).Key is { } address) ReleaseBundle(address);
        else if (!TakenBack.TryGetValue(bundle, out _)) Log.Error($"Failed to release '{bundle.Name}'! This bundle is not loaded.");
    }

    public static void ReleaseBundle(string dlcBundleAddress)
    {
        if (!LoadedBundles.TryGetValue(dlcBundleAddress, out var loaded))
        {
            Log.Error($"Failed to release '{dlcBundleAddress}'! This bundle is not loaded.");
            return;
        }
        LoadedBundles[dlcBundleAddress] = loaded with { Usages = loaded.Usages - 1 };
        // This is the count before the release: 2 leaves one user and the bundle stays, 1 was the
        // last.
        if (loaded.Usages > 1) return;
        loaded.Bundle.Unload();
        LoadedBundles.Remove(dlcBundleAddress);
        Log.Print($"Unloaded Bundle: '{dlcBundleAddress}'.", LogTag);
    }

    /// <summary>What was taken from the bundles stays alive.</summary>
    public static void UnloadAllLoadedBundles()
    {
        foreach (var (bundle, _) in LoadedBundles.Values)
        {
            bundle.Unload();
            // The table holds its keys weakly, so remembering the bundle here doesn't keep it
            // alive.
            TakenBack.AddOrUpdate(bundle, bundle);
        }
        LoadedBundles.Clear();
    }

    /// <summary>
    /// A file without a known version keeps its plain address and is still requested; only the
    /// warning tells of it.
    /// </summary>
    public static Uri AddContentVersionToUrl(Uri request)
    {
        if (SharedProperties.WithVersion(request) is { } versioned) return versioned;
        Log.Warning($"DLC content version not found for '{request.AbsolutePath[1..]}'. Won't add __cv= tag.", LogTag);
        return request;
    }
}
