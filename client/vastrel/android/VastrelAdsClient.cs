/*
 * Starts the native library and translates its objects into the types of the API. Initialize
 * passes the settings and this proxy to the library, whose callback wraps the native status in an
 * InitializationStatusClient. The error reader and the factory serve the ad clients: the factory
 * builds each native ad with the current activity and the client as its listener.
 */
using Plugins.NativeLibrary;
using Vastrel.Ads.Api;
using Vastrel.Ads.Internal;

namespace Vastrel.Ads.Platforms.Android;

/// <summary>Starts the library and hears when it is ready.</summary>
public sealed class VastrelAdsClient : PlatformProxy, IVastrelAdsClient
{
    /// <summary>
    /// There is room for one action: a further Initialize replaces it, and callbacks that come
    /// afterwards go to the newer one.
    /// </summary>
    private Action<IInitializationStatusClient>? initCompleteAction;

    private VastrelAdsClient() : base(VastrelNativeClassNames.OnVastrelAdsInitializationCompleted) { }

    public static VastrelAdsClient Instance { get; } = new();

    /// <summary>
    /// Read anew on each access, so an ad is made with the activity that is current at that moment.
    /// </summary>
    internal static PlatformObject CurrentActivity => PlatformLibrary.ReadStatic(VastrelNativeClassNames.KelvoActivityClassName, "currentActivity");

    public void Initialize(Action<IInitializationStatusClient> initCompleteAction, Settings settings)
    {
        // Stored before the native call, because the callback comes on another thread and may
        // arrive before that call returns.
        this.initCompleteAction = initCompleteAction;
        var activity = CurrentActivity;
        PlatformLibrary.CallStatic(VastrelNativeClassNames.VastrelAdsClassName, "initialize", activity, createSettingAndroidJavaObject(settings), this);
    }

    /// <summary>
    /// Copies the values as they are now; later changes to the settings object do not reach the
    /// library. Null is passed on as null.
    /// </summary>
    private static PlatformObject? createSettingAndroidJavaObject(Settings? settings)
    {
        if (settings == null) return null;
        var made = new PlatformObject(VastrelNativeClassNames.SettingsClassName);
        made.Call("setWithUserConsent", settings.WithUserConsent);
        made.Call("setGdprConsentString", settings.GdprConsentString);
        made.Call("setCOPPACompliant", settings.IsCoppaCompliant);
        made.Call("setTestModeEnabled", settings.IsTestModeEnabled);
        made.Call("setDebugModeEnabled", settings.IsDebugModeEnabled);
        return made;
    }

    public void onInitializationCompleted(PlatformObject status) => initCompleteAction?.Invoke(new InitializationStatusClient(status));
}

/// <summary>Reads how the library's networks have started.</summary>
public sealed class InitializationStatusClient : IInitializationStatusClient
{
    /// <summary>Held, for the map lives as long as the status.</summary>
    private readonly PlatformObject status, statusMap;

    public InitializationStatusClient(PlatformObject status)
    {
        this.status = status;
        // Fetched once; the later queries all go to this map.
        statusMap = status.Call<PlatformObject>("getAdNetworkStatusMap")!;
    }

    /// <summary>
    /// Asks the native map again on each call, so the result is a new dictionary that the caller
    /// may change.
    /// </summary>
    public Dictionary<string, AdapterStatus?> getAdapterStatusMap() => getKeys().ToDictionary(key => key, getAdapterStatusForClassName);

    /// <summary>
    /// The array handed to toArray makes Java return strings instead of plain objects, and its size
    /// lets Java fill it without making another. The cast keeps it one argument; otherwise C# would
    /// spread its elements over the parameter list.
    /// </summary>
    private string[] getKeys() =>
        statusMap.Call<PlatformObject>("keySet")!.Call<string[]>("toArray", (object)new string[statusMap.Call<int>("size")]) ?? [];

    private AdapterStatus? getAdapterStatusForClassName(string className)
    {
        // A class name without an adapter stays in the dictionary, with null as its value.
        if (statusMap.Call<PlatformObject>("get", className) is not { } adapter) return null;
        // The comparison happens in Java, against the enum constant itself. Any state other than
        // READY becomes NotReady.
        var isReady = adapter.Call<PlatformObject>("getState")!.Call<bool>("equals", PlatformLibrary.ReadStatic(VastrelNativeClassNames.AdapterStatusEnumName, "READY"));
        return new AdapterStatus(isReady ? AdapterState.Ready : AdapterState.NotReady, adapter.Call<string>("getDescription") ?? "", adapter.Call<string>("getName") ?? "");
    }
}

/// <summary>Reads the library's errors.</summary>
public sealed class VastrelAdsErrorUtils
{
    public static VastrelAdsErrorUtils Instance { get; } = new();

    /// <summary>
    /// The code is the name of the object that getErrorCodes returns. Without that object the code
    /// is null, while message and context are still read.
    /// </summary>
    public VastrelAdsError CreateFromJavaObject(PlatformObject error) =>
        new(error.Call<PlatformObject>("getErrorCodes")?.Call<string>("getName"), error.Call<string>("getMessage"), error.Call<string>("getErrorContext"));
}

/// <summary>Makes the library's ads in the current activity.</summary>
public sealed class VastrelAndroidJavaObjectFactory
{
    public static VastrelAndroidJavaObjectFactory Instance { get; } = new();

    /// <summary>
    /// Runs inside the constructor of AdClient, so the listener is a client that is still being
    /// built and has no Ad yet.
    /// </summary>
    public PlatformObject CreateKelvoBannerAdAndroidJavaObject(PlatformProxy kelvoBannerAdListener) =>
        new(VastrelNativeClassNames.KelvoBannerAdClassName, VastrelAdsClient.CurrentActivity, kelvoBannerAdListener);

    public PlatformObject CreateKelvoInterstitialAdAndroidJavaObject(PlatformProxy kelvoInterstitialAdListener) =>
        new(VastrelNativeClassNames.KelvoInterstitialAd, VastrelAdsClient.CurrentActivity, kelvoInterstitialAdListener);

    public PlatformObject CreateKelvoRewardedAdAndroidJavaObject(PlatformProxy kelvoRewardedAdListener) =>
        new(VastrelNativeClassNames.KelvoRewardedVideoAd, VastrelAdsClient.CurrentActivity, kelvoRewardedAdListener);
}
