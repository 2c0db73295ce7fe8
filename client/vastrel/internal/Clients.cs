using Vastrel.Ads.Api;
using Vastrel.Ads.Api.Banner;
using Vastrel.Ads.Api.Rewarded;

namespace Vastrel.Ads.Internal;

public interface IVastrelAdsClient
{
    void Initialize(Action<IInitializationStatusClient> initCompleteAction, Settings settings);
}

public interface IInitializationStatusClient
{
    Dictionary<string, AdapterStatus?> getAdapterStatusMap();
}

public interface IInterstitialAdClient
{
    event EventHandler<EventArgs>? OnAdLoaded;
    event EventHandler<VastrelAdsError>? OnAdFailedToLoad;
    event EventHandler<EventArgs>? OnAdDisplayed;
    event EventHandler<VastrelAdsError>? OnAdFailedToDisplay;
    event EventHandler<EventArgs>? OnAdClosed;
    event EventHandler<EventArgs>? OnAdLeftApplication;

    void Create(string adUnitId);
    void Load();
    void Show();
    void Destroy();
}

public interface IRewardedAdClient
{
    event EventHandler<EventArgs>? OnAdLoaded;
    event EventHandler<VastrelAdsError>? OnAdFailedToLoad;
    event EventHandler<EventArgs>? OnAdDisplayed;
    event EventHandler<VastrelAdsError>? OnAdFailedToDisplay;
    event EventHandler<EventArgs>? OnAdClosed;
    event EventHandler<EventArgs>? OnAdLeftApplication;
    event EventHandler<RewardedItem?>? OnUserRewardEarned;

    void Create(string adUnitId);
    void Load();
    void Show();
    void Destroy();
}

public interface IBannerAdClient
{
    event EventHandler<EventArgs>? OnAdLoaded;
    event EventHandler<VastrelAdsError>? OnAdFailedToLoad;
    event EventHandler<EventArgs>? OnAdDisplayed;
    event EventHandler<VastrelAdsError>? OnAdFailedToDisplay;
    event EventHandler<EventArgs>? OnAdOpened;
    event EventHandler<EventArgs>? OnAdClosed;
    event EventHandler<EventArgs>? OnAdLeftApplication;
    event EventHandler<EventArgs>? OnAdHide;

    void CreateBannerAdView(string adUnitId, AdSize adSize, AdPosition adPosition);
    void LoadAd();
    void ShowAd();
    void HideAd();
    void Destroy();
}
