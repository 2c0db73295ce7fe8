/*
 * Passes create, load and show on to the native interstitial; the making of the native ad, the
 * common events and the destruction come from AdClient.
 */
using Vastrel.Ads.Internal;

namespace Vastrel.Ads.Platforms.Android;

/// <summary>Drives an interstitial of the library.</summary>
public sealed class InterstitialAdClient(VastrelAndroidJavaObjectFactory factory, VastrelAdsErrorUtils errorUtils)
    : AdClient(VastrelNativeClassNames.KelvoInterstitialAdListener, factory.CreateKelvoInterstitialAdAndroidJavaObject, errorUtils), IInterstitialAdClient
{
    public void Create(string adUnitId) => Ad.Call("create", adUnitId);
    public void Load() => Ad.Call("load");
    public void Show() => Ad.Call("show");
}
