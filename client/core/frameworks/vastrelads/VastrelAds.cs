/*
 * Sets up the advertising library and creates the two kinds of ad. The constructor needs
 * App.Instance for the test and debug switches, and the library reports its adapters later through
 * HandleInitCompleteAction. Both ads use Describe to turn the library's errors into text.
 */
using Vastrel.Ads.Api;

namespace Source.Core.Frameworks.VastrelAds;

/// <summary>Starts the advertising library and owns the rewarded video and the interstitial: there is one of each at a time.</summary>
public sealed class VastrelAds
{
    public VastrelAds()
    {
        var services = App.Instance.runtimeFrameworkSettings;
        // Consent and the COPPA flag are fixed here; only the test and debug modes come from the
        // runtime settings.
        var settings = new Settings(withUserConsent: false, gdprConsentString: "", isCoppaCompliant: false,
            services.IsVideoTestModeEnabled, services.IsVideoDebugModeEnabled);
        LogConsole.Information("Initializing VastrelAds SDK");
        Vastrel.Ads.Api.VastrelAds.Initialize(HandleInitCompleteAction, settings);
        // Does not wait for the library's answer: creating the ads loads nothing yet, as each asks
        // for its ad in Show.
        RewardedVideoAd = new RewardedVideoAd();
        InterstitialAd = new InterstitialAd();
    }

    public RewardedVideoAd RewardedVideoAd { get; }
    public InterstitialAd InterstitialAd { get; set; }

    private static void HandleInitCompleteAction(InitializationStatus initializationStatus)
    {
        // OfType passes over entries that are null or of another type.
        foreach (var adapter in initializationStatus.getAdapterStatusMap().Values.OfType<AdapterStatus>())
            LogConsole.Information($"AdapterName: {adapter.Name} AdapterStatus: {adapter.InitializationState}");
    }

    internal static string Describe(VastrelAdsError error) =>
        $"errorCode: {error.ErrorCode} message: {error.Message} errorContext: {error.ErrorContext}";
}
