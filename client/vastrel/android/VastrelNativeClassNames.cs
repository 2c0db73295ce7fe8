/*
 * Keeps the Java names by which the Android clients reach the library's classes and listeners.
 * They are looked up as text at run time, so the compiler does not notice a misspelt one; it shows
 * only when the name is used.
 */
namespace Vastrel.Ads.Platforms.Android;

/// <summary>What the classes of the library are called.</summary>
public static class VastrelNativeClassNames
{
    public const string OnVastrelAdsInitializationCompleted = "com.vastrel.sdk.ads.initialization.OnVastrelAdsInitializationCompleted";
    /// <summary>
    /// Also decides whether ads exist at all: the client factory looks for this class before it
    /// makes any client.
    /// </summary>
    public const string VastrelAdsClassName = "com.vastrel.sdk.ads.VastrelAds";
    /// <summary>
    /// Java joins a nested type to its outer class with a dollar sign in the name used for lookup.
    /// </summary>
    public const string AdapterStatusEnumName = "com.vastrel.sdk.ads.initialization.AdNetworkStatus$State";
    public const string BannerAdSizeClassName = "com.vastrel.sdk.ads.core.banner.BannerAdSize";
    public const string SettingsClassName = "com.vastrel.sdk.ads.utils.settings.Settings";
    public const string KelvoBannerAdListener = "com.vastrel.sdk.ads.kelvo.banner.KelvoBannerAdListener";
    public const string KelvoBannerAdClassName = "com.vastrel.sdk.ads.kelvo.banner.KelvoBannerAd";
    /// <summary>
    /// Lies directly in the kelvo package, unlike the ad class below, which has a package of its
    /// own.
    /// </summary>
    public const string KelvoInterstitialAdListener = "com.vastrel.sdk.ads.kelvo.KelvoBaseAdListener";
    public const string KelvoInterstitialAd = "com.vastrel.sdk.ads.kelvo.interstitial.KelvoInterstitialAd";
    public const string KelvoRewardedAdListener = "com.vastrel.sdk.ads.kelvo.rewarded.KelvoRewardedAdListener";
    public const string KelvoRewardedVideoAd = "com.vastrel.sdk.ads.kelvo.rewarded.KelvoRewardedVideoAd";

    /// <summary>Holds the current activity, in which ads appear.</summary>
    public const string KelvoActivityClassName = "engine.Player";
}
