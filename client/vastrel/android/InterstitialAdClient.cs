using Plugins.NativeLibrary;
using Vastrel.Ads.Api;
using Vastrel.Ads.Internal;

namespace Vastrel.Ads.Platforms.Android;

/// <summary>Drives an interstitial of the library.</summary>
public sealed class InterstitialAdClient : PlatformProxy, IInterstitialAdClient
{
    private readonly PlatformObject _kelvoInterstitialAd;
    private readonly VastrelAdsErrorUtils _vastrelAdsErrorUtils;

    public InterstitialAdClient(VastrelAndroidJavaObjectFactory factory, VastrelAdsErrorUtils errorUtils) : base(VastrelNativeClassNames.KelvoInterstitialAdListener)
    {
        _kelvoInterstitialAd = factory.CreateKelvoInterstitialAdAndroidJavaObject(this);
        _vastrelAdsErrorUtils = errorUtils;
    }

    public event EventHandler<EventArgs>? OnAdLoaded;
    public event EventHandler<VastrelAdsError>? OnAdFailedToLoad;
    public event EventHandler<EventArgs>? OnAdDisplayed;
    public event EventHandler<VastrelAdsError>? OnAdFailedToDisplay;
    public event EventHandler<EventArgs>? OnAdClosed;
    public event EventHandler<EventArgs>? OnAdLeftApplication;

    public void Create(string adUnitId) => _kelvoInterstitialAd.Call("create", adUnitId);
    public void Load() => _kelvoInterstitialAd.Call("load");
    public void Show() => _kelvoInterstitialAd.Call("show");

    public void Destroy()
    {
        _kelvoInterstitialAd.Call("destroy");
        _kelvoInterstitialAd.Dispose();
    }

    // The library calls these, on its own thread.
    public void onAdLoaded() => OnAdLoaded?.Invoke(this, EventArgs.Empty);
    public void onAdFailedToLoad(PlatformObject error) => OnAdFailedToLoad?.Invoke(this, _vastrelAdsErrorUtils.CreateFromJavaObject(error));
    public void onAdDisplayed() => OnAdDisplayed?.Invoke(this, EventArgs.Empty);
    public void onAdFailedToDisplay(PlatformObject error) => OnAdFailedToDisplay?.Invoke(this, _vastrelAdsErrorUtils.CreateFromJavaObject(error));
    public void onAdClosed() => OnAdClosed?.Invoke(this, EventArgs.Empty);
    public void onAdLeftApplication() => OnAdLeftApplication?.Invoke(this, EventArgs.Empty);
}
