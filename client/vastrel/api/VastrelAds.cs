using Vastrel.Ads.Internal;

namespace Vastrel.Ads.Api;

/// <summary>The way into the advertising library: everything begins with <see cref="Initialize"/>.</summary>
public sealed class VastrelAds
{
    /// <summary>None where the platform has no such library.</summary>
    private readonly IVastrelAdsClient? _vastrelAdsClient = VastrelAdsClientFactory.CreateVastrelAdsClient();

    private VastrelAds() { }

    public static VastrelAds Instance { get; } = new();

    /// <param name="initCompleteAction">Runs on the library's thread.</param>
    public static void Initialize(Action<InitializationStatus>? initCompleteAction, Settings settings)
    {
        Instance._vastrelAdsClient?.Initialize(status => initCompleteAction?.Invoke(new InitializationStatus(status)), settings);
        VastrelAdsEventExecutor.Initialize();
    }
}

/// <summary>What the library must know before it asks for ads.</summary>
public sealed class Settings(bool withUserConsent, string gdprConsentString, bool isCoppaCompliant, bool isTestModeEnabled, bool isDebugModeEnabled)
{
    /// <summary>To advertising that knows him.</summary>
    public bool WithUserConsent { get; set; } = withUserConsent;
    public string GdprConsentString { get; set; } = gdprConsentString;

    /// <summary>The player is treated as a child.</summary>
    public bool IsCoppaCompliant { get; set; } = isCoppaCompliant;
    public bool IsTestModeEnabled { get; set; } = isTestModeEnabled;
    public bool IsDebugModeEnabled { get; set; } = isDebugModeEnabled;
}

public enum AdapterState { NotReady, Ready }

/// <summary>How one of the library's networks has started.</summary>
public sealed class AdapterStatus(AdapterState state, string description, string name)
{
    public AdapterState InitializationState { get; set; } = state;
    public string Description { get; set; } = description;
    public string Name { get; set; } = name;
}

public sealed class InitializationStatus(IInitializationStatusClient client)
{
    /// <summary>All networks by their class names, as they are now.</summary>
    public Dictionary<string, AdapterStatus?> getAdapterStatusMap() => client.getAdapterStatusMap();
}

/// <summary>Why there is no ad. What the library leaves out stays out.</summary>
public sealed class VastrelAdsError(string? errorCode, string? message, string? errorContext) : EventArgs
{
    public string? ErrorCode => errorCode;
    public string? Message => message;
    public string? ErrorContext => errorContext;

    /// <summary>What every ad tells on a platform without the library, so that nobody waits for ever.</summary>
    internal static VastrelAdsError NoPlatform { get; } = new("NO_PLATFORM", "This platform shows no ads.", "");
}
