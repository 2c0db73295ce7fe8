using Vastrel.Ads.Internal;

namespace Vastrel.Ads.Api;

/// <summary>An ad between two screens. All events come on the library's thread.</summary>
public sealed class InterstitialAd
{
    private readonly IInterstitialAdClient? _interstitialAdClient;

    public InterstitialAd(string adUnitId) : this(adUnitId, VastrelAdsClientFactory.CreateInterstitialAdClient()) { }

    public InterstitialAd(string adUnitId, IInterstitialAdClient? client)
    {
        _interstitialAdClient = client;
        client?.Create(adUnitId);
        ConfigureEvents();
    }

    public event EventHandler<EventArgs>? OnAdLoaded, OnAdClosed, OnAdLeavingApplication, OnAdDisplayed;
    public event EventHandler<VastrelAdsError>? OnAdFailedToLoad, OnAdFailedToDisplay;

    public void Load()
    {
        if (_interstitialAdClient != null) _interstitialAdClient.Load();
        else OnAdFailedToLoad?.Invoke(this, VastrelAdsError.NoPlatform);
    }

    public void Show() => _interstitialAdClient?.Show();

    /// <summary>Afterwards it must not be used any more.</summary>
    public void Destroy() => _interstitialAdClient?.Destroy();

    private void ConfigureEvents()
    {
        if (_interstitialAdClient is not { } client) return;
        client.OnAdLoaded += (_, args) => OnAdLoaded?.Invoke(this, args);
        client.OnAdFailedToLoad += (_, error) => OnAdFailedToLoad?.Invoke(this, error);
        client.OnAdClosed += (_, args) => OnAdClosed?.Invoke(this, args);
        client.OnAdLeftApplication += (_, args) => OnAdLeavingApplication?.Invoke(this, args);
        client.OnAdDisplayed += (_, args) => OnAdDisplayed?.Invoke(this, args);
        client.OnAdFailedToDisplay += (_, error) => OnAdFailedToDisplay?.Invoke(this, error);
    }
}
