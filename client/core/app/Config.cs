/*
 * Holds what identifies the running edition and hands out the addresses that belong to it.
 * AppBundle selects one record of the Editions table, and the package id, store ids, deep link
 * values and fallback website are read from that record when asked for. Init selects the Windows
 * edition and has to run before Platform and TargetStore mean anything. The version, the backend
 * fallback flag and the content addresses live in static state, so a new Config component finds
 * them as the last one left them.
 */
namespace Source.Core;

/// <summary>Which edition runs, on which platform and store, and where its servers are.</summary>
public sealed class Config : Component
{
    public enum BundleName
    {
        AndroidPellora, IOSPellora, PelloraUniversal, Carrow24, Velmoor777, Mirevale, Tarnby, HuawaiPellora, AmazonPellora, AmazonQuorra,
        Ostrel, Fennick, Dovecrest, Halvena, WindowsPellora,
    }

    public enum CasinoPlatform { Android, IOS, Windows, Huawai, Amazon }
    public enum VendorStore { Google, Apple, Amazon, Huawai, Windows }

    /// <summary>What differs between the editions. Store and sign-in ids are entered by the builds that need them.</summary>
    private sealed record Edition(string PackageId, string Scheme = "", string Host = "", string Website = "")
    {
        public string AppleAppId { get; init; } = "";
        public string GoogleWebClientId { get; init; } = "";
    }

    private const string ProductName = "tavogamesgmbh.pellorade";
    private const string MainHost = "www.pellora.example", MainSite = "https://" + MainHost;

    // In this order a package id that two editions share belongs to the first.
    private static readonly OrderedDictionary<BundleName, Edition> Editions = new()
    {
        [BundleName.AndroidPellora] = new("de.tavo.pellora", "pellorade", MainHost, MainSite),
        [BundleName.IOSPellora] = new("com.tavo.pellora", "pellorade", MainHost, MainSite),
        [BundleName.PelloraUniversal] = new("de.tavo.pellorauniversal", "pellorauniversal", "www.orvanta.example", MainSite),
        [BundleName.Carrow24] = new("de.carrow24.universalapp", "carrow24", "www.carrow24.example", "https://www.carrow24.example"),
        [BundleName.Velmoor777] = new("net.tavo.velmoor777", "velmoor777", "www.velmoor777.example", "https://www.velmoor777.example"),
        [BundleName.Mirevale] = new("net.tavo.mirevale", "mirevale", "www.mirevale.example", "https://www.mirevale.example"),
        [BundleName.Tarnby] = new("net.tessaline.casino"),
        [BundleName.HuawaiPellora] = new("net.tavo.pellora.huawei", "pellorade", MainHost, MainSite),
        [BundleName.AmazonPellora] = new("de.tavo.pellora", "pellorade", MainHost, MainSite),
        [BundleName.AmazonQuorra] = new("", "quorra", "www.dovecrest.example", "https://www.quorra.example"),
        [BundleName.Ostrel] = new("net.tavo.ostrel", "ostrel", "links.ostrel.example", "https://www.ostrel-casino.example"),
        [BundleName.Fennick] = new("de.tavo.fennick", "fennick", "www.fennick.example", "https://www.fennick.example"),
        [BundleName.Dovecrest] = new("net.tavo.quorra", "quorra", "www.dovecrest.example", "https://www.dovecrest.example"),
        [BundleName.Halvena] = new("de.tavo.corrinel", "corrinel", "www.halvena.example", "https://www.halvena.example"),
        [BundleName.WindowsPellora] = new(ProductName, "pellorade", MainHost, MainSite),
    };

    /// <summary>
    /// Static, so a version that was set stays when the component is made anew.
    /// </summary>
    private static Version _appVersion = typeof(Config).Assembly.GetName().Version!;

    /// <summary>
    /// Until Init runs, this is Android and TargetStore is Google, the zero values of their enums.
    /// </summary>
    public CasinoPlatform Platform { get; private set; }
    public VendorStore TargetStore { get; private set; }
    public BundleName AppBundle { get; private set; } = BundleName.WindowsPellora;

    public Version AppVersion
    {
        get => new(_appVersion.Major, _appVersion.Minor, Math.Max(_appVersion.Build, 0));
        // Replaces the build number as well: after setting 2.0.1, BuildNumber is 0.
        set => _appVersion = value;
    }

    public int BuildNumber => Math.Max(_appVersion.Revision, 0);

    /// <summary>The package id of the edition. Setting it chooses the edition.</summary>
    public string AppBundleId
    {
        get => Editions[AppBundle].PackageId;
        set
        {
            // An empty value never matches. The id de.tavo.pellora gives AndroidPellora even when
            // AmazonPellora was chosen before, so reading the id and setting it again can change
            // the edition.
            var match = Editions.FirstOrDefault(edition => value.Length > 0 && edition.Value.PackageId == value);
            // FirstOrDefault gives an empty pair when nothing matches, and its key would read as
            // AndroidPellora; only the null record tells the two apart. The edition then stays as
            // it was.
            if (match.Value == null) Log.Error($"App Bundle'{value}' is not valid", "config");
            else AppBundle = match.Key;
        }
    }

    public ApiServiceConfig.Server ApiServer => ApiServiceConfig.Current.ServerEndpoint;

    /// <summary>Base address of the backend, without a slash at its end.</summary>
    public string ApiServiceUrl => ApiServiceConfig.Current.AddressOf(ApiServer, UseMapiFallback);

    public bool UseMapiFallback
    {
        get => MapiInfo.UseFallback;
        set => MapiInfo.UseFallback = value;
    }

    public string CdnUrl
    {
        get => StaticUrlsConfig.Current.cdnUrl;
        // Changes the shared object, so it holds for other readers of StaticUrlsConfig too, until
        // Current is replaced.
        set => StaticUrlsConfig.Current.cdnUrl = value;
    }

    /// <summary>Base address of the texts; ends with a slash.</summary>
    public string S3Url => StaticUrlsConfig.Current.s3Url;

    /// <summary>
    /// A configured site wins and loses its trailing slashes; otherwise the edition's own is used,
    /// which is empty for Tarnby.
    /// </summary>
    public string WebsiteUrl => StaticUrlsConfig.Current.siteUrl is { Length: > 0 } site ? site.TrimEnd('/') : Editions[AppBundle].Website;
    public string AppleAppId => Editions[AppBundle].AppleAppId;
    public string GoogleWebClientId => Editions[AppBundle].GoogleWebClientId;
    public string DeeplinkSchemeIOS => Editions[AppBundle].Scheme;
    /// <summary>
    /// Gives the edition's host, not its scheme; the iOS property gives the scheme.
    /// </summary>
    public string DeeplinkSchemeAndroid => Editions[AppBundle].Host;

    /// <summary>Finds out what runs; the application object calls it while it is created.</summary>
    public void Init()
    {
        AppBundleId = ProductName;
        Log.Print("App Bundle ID: " + AppBundleId, "startup");
        Log.Print("App Version: " + AppVersion, "startup");
        (Platform, TargetStore) = (CasinoPlatform.Windows, VendorStore.Windows);
        Log.Print("App Platform: " + Platform, "startup");
        Log.Print("App Target Store: " + TargetStore, "startup");
    }
}

/// <summary>Remembers over reloads that the backend's main address failed.</summary>
public static class MapiInfo
{
    /// <summary>
    /// Once true, StartUp shows an error at the next failed config load instead of reloading again.
    /// </summary>
    public static bool UseFallback { get; set; }
}
