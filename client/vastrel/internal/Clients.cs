/*
 * Sets the contracts between the public ad classes and the platform clients behind them.
 * FullScreenAd drives interstitials and rewarded videos alike through IInterstitialAdClient, while
 * banners have commands of their own, among them hiding.
 */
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

/// <summary>What every kind of ad tells. All events come on the library's thread.</summary>
public interface IAdClient
{
    event EventHandler<EventArgs>? OnAdLoaded;
    event EventHandler<VastrelAdsError>? OnAdFailedToLoad;
    event EventHandler<EventArgs>? OnAdDisplayed;
    event EventHandler<VastrelAdsError>? OnAdFailedToDisplay;
    event EventHandler<EventArgs>? OnAdClosed;
    event EventHandler<EventArgs>? OnAdLeftApplication;

    void Destroy();
}

public interface IInterstitialAdClient : IAdClient
{
    void Create(string adUnitId);
    void Load();
    void Show();
}

/// <summary>
/// Extends the interstitial contract, so RewardedAd can hand its client to FullScreenAd as it is.
/// </summary>
public interface IRewardedAdClient : IInterstitialAdClient
{
    event EventHandler<RewardedItem?>? OnUserRewardEarned;
}

public interface IBannerAdClient : IAdClient
{
    event EventHandler<EventArgs>? OnAdOpened;
    event EventHandler<EventArgs>? OnAdHide;

    /// <summary>
    /// Comes before the other commands: BannerAd calls it in its constructor.
    /// </summary>
    void CreateBannerAdView(string adUnitId, AdSize adSize, AdPosition adPosition);
    void LoadAd();
    void ShowAd();
    void HideAd();
}
