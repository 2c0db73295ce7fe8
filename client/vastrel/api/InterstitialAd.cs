/*
 * Gives all full-window ads one course: the constructor creates the native ad and connects the
 * events, then come Load, Show and finally Destroy. Subclasses choose the client and may add
 * events, as RewardedAd does with its reward.
 */
using Vastrel.Ads.Internal;

namespace Vastrel.Ads.Api;

/// <summary>An ad that fills the window. All events come on the library's thread.</summary>
public abstract class FullScreenAd
{
    private readonly IInterstitialAdClient? _client;

    protected FullScreenAd(string adUnitId, IInterstitialAdClient? client)
    {
        _client = client;
        // Without a client there is nothing to create or to relay; Show and Destroy then do
        // nothing.
        if (client == null) return;
        client.Create(adUnitId);
        client.OnAdLoaded += (_, args) => OnAdLoaded?.Invoke(this, args);
        client.OnAdFailedToLoad += (_, error) => OnAdFailedToLoad?.Invoke(this, error);
        client.OnAdClosed += (_, args) => OnAdClosed?.Invoke(this, args);
        // The one event that goes out under another name than the client gives it.
        client.OnAdLeftApplication += (_, args) => OnAdLeavingApplication?.Invoke(this, args);
        client.OnAdDisplayed += (_, args) => OnAdDisplayed?.Invoke(this, args);
        client.OnAdFailedToDisplay += (_, error) => OnAdFailedToDisplay?.Invoke(this, error);
    }

    public event EventHandler<EventArgs>? OnAdLoaded, OnAdClosed, OnAdLeavingApplication, OnAdDisplayed;
    public event EventHandler<VastrelAdsError>? OnAdFailedToLoad, OnAdFailedToDisplay;

    public void Load()
    {
        // Without a client the failure comes at once, on the caller's thread, so handlers must be
        // attached before loading.
        if (_client != null) _client.Load();
        else OnAdFailedToLoad?.Invoke(this, VastrelAdsError.NoPlatform);
    }

    public void Show() => _client?.Show();

    /// <summary>Afterwards it must not be used any more.</summary>
    public void Destroy() => _client?.Destroy();
}

/// <summary>An ad between two screens.</summary>
public sealed class InterstitialAd(string adUnitId, IInterstitialAdClient? client) : FullScreenAd(adUnitId, client)
{
    /// <summary>
    /// The factory may return null, which the base class takes as a platform without ads.
    /// </summary>
    public InterstitialAd(string adUnitId) : this(adUnitId, VastrelAdsClientFactory.CreateInterstitialAdClient()) { }
}
