namespace Source.Core.Frameworks.VastrelAds;

/// <summary>An ad between two screens. Its events come on the thread of the advertising library.</summary>
public sealed class InterstitialAd
{
    private Vastrel.Ads.Api.InterstitialAd? _ad;

    /// <summary>It is displayed now; the player may still be looking at it.</summary>
    public event Action? ShowSucceeded;
    public event Action<string>? ShowFailed;

    /// <summary>There was none to be had.</summary>
    public event Action<string>? LoadFailed;

    /// <summary>The player has closed it, or followed it out of the client.</summary>
    public event Action? Closed, Opened;

    public bool Show()
    {
        var adUnit = App.Instance.runtimeFrameworkSettings.InterstitialStaticAdUnit;
        _ad?.Destroy();
        var ad = _ad = new Vastrel.Ads.Api.InterstitialAd(adUnit);
        ad.OnAdLoaded += (_, _) =>
        {
            if (_ad == ad) ad.Show();
        };
        ad.OnAdFailedToLoad += (_, error) =>
        {
            var text = VastrelAds.Describe(error);
            LogConsole.Information(text);
            LoadFailed?.Invoke(text);
        };
        ad.OnAdDisplayed += (_, _) => ShowSucceeded?.Invoke();
        ad.OnAdFailedToDisplay += (_, error) => ShowFailed?.Invoke(VastrelAds.Describe(error));
        ad.OnAdClosed += (_, _) => Closed?.Invoke();
        ad.OnAdLeavingApplication += (_, _) => Opened?.Invoke();
        ad.Load();
        return true;
    }
}
