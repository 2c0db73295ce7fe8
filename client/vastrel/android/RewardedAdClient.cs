using Plugins.NativeLibrary;
using Vastrel.Ads.Api;
using Vastrel.Ads.Api.Rewarded;
using Vastrel.Ads.Internal;

namespace Vastrel.Ads.Platforms.Android;

/// <summary>Drives a rewarded video of the library.</summary>
public sealed class RewardedAdClient : PlatformProxy, IRewardedAdClient
{
    private readonly PlatformObject _kelvoRewardedVideoAd;
    private readonly VastrelAdsErrorUtils _vastrelAdsErrorUtils;

    public RewardedAdClient(VastrelAndroidJavaObjectFactory factory, VastrelAdsErrorUtils errorUtils) : base(VastrelNativeClassNames.KelvoRewardedAdListener)
    {
        _kelvoRewardedVideoAd = factory.CreateKelvoRewardedAdAndroidJavaObject(this);
        _vastrelAdsErrorUtils = errorUtils;
    }

    public event EventHandler<EventArgs>? OnAdLoaded;
    public event EventHandler<VastrelAdsError>? OnAdFailedToLoad;
    public event EventHandler<EventArgs>? OnAdDisplayed;
    public event EventHandler<VastrelAdsError>? OnAdFailedToDisplay;
    public event EventHandler<EventArgs>? OnAdClosed;
    public event EventHandler<EventArgs>? OnAdLeftApplication;
    public event EventHandler<RewardedItem?>? OnUserRewardEarned;

    public void Create(string adUnitId) => _kelvoRewardedVideoAd.Call("create", adUnitId);
    public void Load() => _kelvoRewardedVideoAd.Call("load");
    public void Show() => _kelvoRewardedVideoAd.Call("show");

    public void Destroy()
    {
        _kelvoRewardedVideoAd.Call("destroy");
        _kelvoRewardedVideoAd.Dispose();
    }

    // The library calls these, on its own thread.
    public void onAdLoaded() => OnAdLoaded?.Invoke(this, EventArgs.Empty);
    public void onAdFailedToLoad(PlatformObject error) => OnAdFailedToLoad?.Invoke(this, _vastrelAdsErrorUtils.CreateFromJavaObject(error));
    public void onAdDisplayed() => OnAdDisplayed?.Invoke(this, EventArgs.Empty);
    public void onAdFailedToDisplay(PlatformObject error) => OnAdFailedToDisplay?.Invoke(this, _vastrelAdsErrorUtils.CreateFromJavaObject(error));
    public void onAdClosed() => OnAdClosed?.Invoke(this, EventArgs.Empty);
    public void onAdLeftApplication() => OnAdLeftApplication?.Invoke(this, EventArgs.Empty);
    public void onUserRewardEarned(PlatformObject? item) => OnUserRewardEarned?.Invoke(this, item == null ? null : new RewardedItem(item.Call<int>("getAmount")));
}
