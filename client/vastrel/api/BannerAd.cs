/*
 * Offers banners to the program without showing what drives them. BannerAd gets a client from the
 * factory or the caller, has it create the native view, and relays its events with itself as the
 * sender. Without a client, Show, Hide and Destroy do nothing, while LoadAd reports a failure.
 */
using Vastrel.Ads.Internal;

namespace Vastrel.Ads.Api.Banner;

/// <summary>
/// The client sends these as numbers, Top as 0 and Bottom as 1, so their order must not change.
/// </summary>
public enum AdPosition { Top, Bottom }

/// <summary>
/// Width and height are what the Android client sends to the library; the text serves ToString.
/// </summary>
public sealed class AdSize(int width, int height, string size)
{
    public static readonly AdSize BANNER = new(320, 50, "BANNER");
    public static readonly AdSize Full = new(468, 60, "FULL");
    public static readonly AdSize Large = new(320, 100, "LARGE");
    public static readonly AdSize LEADERBOARD = new(728, 90, "LEADERBOARD");
    public static readonly AdSize MEDIUM_RECTANGLE = new(300, 250, "MEDIUM_RECTANGLE");

    /// <summary>The library measures the window itself.</summary>
    public static readonly AdSize Smart = new(-1, -2, "SMART");

    public int Width => width;
    public int Height => height;
    public override string ToString() => size;
}

/// <summary>A strip at the edge of the window. All events come on the library's thread.</summary>
public sealed class BannerAd
{
    private readonly IBannerAdClient? _bannerAdClient;

    public BannerAd(string adUnitId, AdSize adSize, AdPosition adPosition) : this(adUnitId, adSize, adPosition, VastrelAdsClientFactory.CreateBannerAdClient()) { }

    /// <summary>
    /// A caller can subscribe only after the constructor has returned, so handlers are attached
    /// between creating the banner and calling LoadAd.
    /// </summary>
    public BannerAd(string adUnitId, AdSize adSize, AdPosition adPosition, IBannerAdClient? client)
    {
        _bannerAdClient = client;
        client?.CreateBannerAdView(adUnitId, adSize, adPosition);
        ConfigureEvents();
    }

    public event EventHandler<EventArgs>? OnAdLoaded, OnAdClosed, OnAdLeftApplication, OnAdDisplayed, OnAdHide;
    public event EventHandler<VastrelAdsError>? OnAdFailedToLoad, OnAdFailedToDisplay;

    public void LoadAd()
    {
        // Without a client the failure is raised before LoadAd returns, on the caller's own
        // thread, so handlers must already be attached.
        if (_bannerAdClient != null) _bannerAdClient.LoadAd();
        else OnAdFailedToLoad?.Invoke(this, VastrelAdsError.NoPlatform);
    }

    public void Show() => _bannerAdClient?.ShowAd();
    public void Hide() => _bannerAdClient?.HideAd();

    /// <summary>Afterwards it must not be used any more.</summary>
    public void Destroy() => _bannerAdClient?.Destroy();

    /// <summary>
    /// Each relay looks up the subscribers when it fires, so handlers added after construction are
    /// reached too.
    /// </summary>
    private void ConfigureEvents()
    {
        if (_bannerAdClient is not { } client) return;
        client.OnAdLoaded += (_, args) => OnAdLoaded?.Invoke(this, args);
        client.OnAdFailedToLoad += (_, error) => OnAdFailedToLoad?.Invoke(this, error);
        client.OnAdClosed += (_, args) => OnAdClosed?.Invoke(this, args);
        client.OnAdLeftApplication += (_, args) => OnAdLeftApplication?.Invoke(this, args);
        client.OnAdDisplayed += (_, args) => OnAdDisplayed?.Invoke(this, args);
        client.OnAdFailedToDisplay += (_, error) => OnAdFailedToDisplay?.Invoke(this, error);
        client.OnAdHide += (_, args) => OnAdHide?.Invoke(this, args);
    }
}
