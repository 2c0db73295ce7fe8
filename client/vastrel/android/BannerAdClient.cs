using Plugins.NativeLibrary;
using Vastrel.Ads.Api;
using Vastrel.Ads.Api.Banner;
using Vastrel.Ads.Internal;

namespace Vastrel.Ads.Platforms.Android;

/// <summary>Drives a banner of the library.</summary>
public sealed class BannerAdClient : PlatformProxy, IBannerAdClient
{
    private readonly PlatformObject _kelvoBannerAd;
    private readonly VastrelAdsErrorUtils _vastrelAdsErrorUtils;

    public BannerAdClient(VastrelAndroidJavaObjectFactory factory, VastrelAdsErrorUtils errorUtils) : base(VastrelNativeClassNames.KelvoBannerAdListener)
    {
        _kelvoBannerAd = factory.CreateKelvoBannerAdAndroidJavaObject(this);
        _vastrelAdsErrorUtils = errorUtils;
    }

    public event EventHandler<EventArgs>? OnAdLoaded;
    public event EventHandler<VastrelAdsError>? OnAdFailedToLoad;
    public event EventHandler<EventArgs>? OnAdDisplayed;
    public event EventHandler<VastrelAdsError>? OnAdFailedToDisplay;
    public event EventHandler<EventArgs>? OnAdClosed;
    public event EventHandler<EventArgs>? OnAdLeftApplication;
    public event EventHandler<EventArgs>? OnAdOpened;
    public event EventHandler<EventArgs>? OnAdHide;

    public void CreateBannerAdView(string adUnitId, AdSize adSize, AdPosition adPosition) =>
        _kelvoBannerAd.Call("create", adUnitId, new PlatformObject(VastrelNativeClassNames.BannerAdSizeClassName, adSize.Width, adSize.Height), (int)adPosition);

    public void LoadAd() => _kelvoBannerAd.Call("loadAd");
    public void ShowAd() => _kelvoBannerAd.Call("show");
    public void HideAd() => _kelvoBannerAd.Call("hide");

    public void Destroy()
    {
        _kelvoBannerAd.Call("destroy");
        _kelvoBannerAd.Dispose();
    }

    // The library calls these, on its own thread.
    public void onAdLoaded() => OnAdLoaded?.Invoke(this, EventArgs.Empty);
    public void onAdFailedToLoad(PlatformObject error) => OnAdFailedToLoad?.Invoke(this, _vastrelAdsErrorUtils.CreateFromJavaObject(error));
    public void onAdDisplayed() => OnAdDisplayed?.Invoke(this, EventArgs.Empty);
    public void onAdFailedToDisplay(PlatformObject error) => OnAdFailedToDisplay?.Invoke(this, _vastrelAdsErrorUtils.CreateFromJavaObject(error));
    public void onAdClosed() => OnAdClosed?.Invoke(this, EventArgs.Empty);
    public void onAdLeftApplication() => OnAdLeftApplication?.Invoke(this, EventArgs.Empty);
    public void onAdOpened() => OnAdOpened?.Invoke(this, EventArgs.Empty);
    public void onAdHide() => OnAdHide?.Invoke(this, EventArgs.Empty);
}
