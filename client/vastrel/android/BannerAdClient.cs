/*
 * Sends the banner commands to the native ad and adds two events to those of AdClient. The base
 * constructor builds the native banner through the factory; CreateBannerAdView then gives it its
 * unit, size and place, which BannerAd does before any other command.
 */
using Plugins.NativeLibrary;
using Vastrel.Ads.Api.Banner;
using Vastrel.Ads.Internal;

namespace Vastrel.Ads.Platforms.Android;

/// <summary>Drives a banner of the library.</summary>
public sealed class BannerAdClient(VastrelAndroidJavaObjectFactory factory, VastrelAdsErrorUtils errorUtils)
    : AdClient(VastrelNativeClassNames.KelvoBannerAdListener, factory.CreateKelvoBannerAdAndroidJavaObject, errorUtils), IBannerAdClient
{
    public event EventHandler<EventArgs>? OnAdOpened;
    public event EventHandler<EventArgs>? OnAdHide;

    /// <summary>
    /// The size travels as a native object made from width and height, so Smart arrives as -1 and
    /// -2. The position travels as its enum number.
    /// </summary>
    public void CreateBannerAdView(string adUnitId, AdSize adSize, AdPosition adPosition) =>
        Ad.Call("create", adUnitId, new PlatformObject(VastrelNativeClassNames.BannerAdSizeClassName, adSize.Width, adSize.Height), (int)adPosition);

    public void LoadAd() => Ad.Call("loadAd");
    public void ShowAd() => Ad.Call("show");
    public void HideAd() => Ad.Call("hide");

    // The library calls these, on its own thread.
    public void onAdOpened() => OnAdOpened?.Invoke(this, EventArgs.Empty);
    public void onAdHide() => OnAdHide?.Invoke(this, EventArgs.Empty);
}
