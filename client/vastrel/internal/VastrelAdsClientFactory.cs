/*
 * Chooses the clients for the public ad classes by looking for the library's main class. Where it
 * is not found, each method returns null, and the callers then skip their commands or report that
 * there are no ads.
 */
using Plugins.NativeLibrary;
using Vastrel.Ads.Platforms.Android;

namespace Vastrel.Ads.Internal;

/// <summary>Makes the clients that drive the platform's library, and none where there is no library.</summary>
public static class VastrelAdsClientFactory
{
    private static bool HasLibrary => PlatformLibrary.Has(VastrelNativeClassNames.VastrelAdsClassName);

    /// <summary>
    /// The starting client is shared, whereas each ad gets a new client, because an AdClient owns
    /// exactly one native ad.
    /// </summary>
    public static IVastrelAdsClient? CreateVastrelAdsClient() => HasLibrary ? VastrelAdsClient.Instance : null;

    public static IBannerAdClient? CreateBannerAdClient() =>
        HasLibrary ? new BannerAdClient(VastrelAndroidJavaObjectFactory.Instance, VastrelAdsErrorUtils.Instance) : null;

    public static IInterstitialAdClient? CreateInterstitialAdClient() =>
        HasLibrary ? new InterstitialAdClient(VastrelAndroidJavaObjectFactory.Instance, VastrelAdsErrorUtils.Instance) : null;

    public static IRewardedAdClient? CreateRewardedAdClient() =>
        HasLibrary ? new RewardedAdClient(VastrelAndroidJavaObjectFactory.Instance, VastrelAdsErrorUtils.Instance) : null;
}
