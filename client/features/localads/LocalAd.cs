using Plugins.NativeLibrary;
using Source.Features.LocalAds.Network;

namespace Source.Features.LocalAds;

/// <summary>An ad that plays one of the house's own clips above everything else.</summary>
public abstract class LocalAd(PlatformProxy listener)
{
    /// <summary>A clip that has not begun by then will not begin.</summary>
    private const double SecondsToOpen = 20;

    private string _clip = "";
    private bool _isDestroyed, _isOver;

    /// <summary>Whoever watches it to its end has earned something.</summary>
    public abstract bool HasReward { get; }

    /// <summary>All units show the same clips.</summary>
    public void Create(string adUnitId) { }

    public void Load() => MainThread.Post(LoadClip);

    public void Show() => MainThread.Post(Open);

    public void Destroy() => _isDestroyed = true;

    internal void Earn() => Tell("onUserRewardEarned", new RewardedItem());

    internal void End()
    {
        if (_isOver) return;
        _isOver = true;
        Tell("onAdClosed");
    }

    private async void LoadClip()
    {
        var answer = await new NextAdRequest().RequestAsync();
        _clip = "localads/scenes/" + answer?.Clip;
        if (answer != null && App.Instance is { } app && app.Scenes.DoesSceneExist(_clip)) Tell("onAdLoaded");
        else Tell("onAdFailedToLoad", new AdError("NO_FILL", "There is no clip at the moment.", "load"));
    }

    private void Open()
    {
        if (_isDestroyed || App.Instance is not { } app) return;
        bool isOpen = false;
        app.DelayAction(() =>
        {
            if (isOpen || _isOver) return;
            _isOver = true;
            // Whoever has heard that there is none must not be promised a reward by one that comes after all.
            app.Scenes.Withdraw(_clip);
            Tell("onAdFailedToDisplay", new AdError("NOT_SHOWN", "The clip does not open.", _clip));
        }, SecondsToOpen);
        app.Scenes.ShowPopupScene(_clip, new SceneParameter("ad", this), _ =>
        {
            isOpen = true;
            Tell("onAdDisplayed");
        });
    }

    private void Tell(string what, params object[] values) => LibraryThread.Post(() =>
    {
        if (!_isDestroyed) listener.Tell(what, values);
    });
}

[PlatformName("com.vastrel.sdk.ads.kelvo.rewarded.KelvoRewardedVideoAd")]
public sealed class LocalRewardedAd : LocalAd
{
    public LocalRewardedAd(object activity, PlatformProxy listener) : base(listener) { }

    public override bool HasReward => true;
}

[PlatformName("com.vastrel.sdk.ads.kelvo.interstitial.KelvoInterstitialAd")]
public sealed class LocalInterstitialAd : LocalAd
{
    public LocalInterstitialAd(object activity, PlatformProxy listener) : base(listener) { }

    public override bool HasReward => false;
}

[PlatformName("com.vastrel.sdk.ads.core.banner.BannerAdSize")]
public sealed record LocalBannerSize(int Width, int Height);

/// <summary>The house has no banners: each one says so as soon as somebody wants it.</summary>
[PlatformName("com.vastrel.sdk.ads.kelvo.banner.KelvoBannerAd")]
public sealed class LocalBannerAd
{
    private readonly PlatformProxy _listener;

    public LocalBannerAd(object activity, PlatformProxy listener) => _listener = listener;

    public void Create(string adUnitId, LocalBannerSize size, int position) { }
    public void LoadAd() => LibraryThread.Post(() => _listener.Tell("onAdFailedToLoad", new AdError("NO_FILL", "There are no banners here.", "load")));
    public void Show() { }
    public void Hide() { }
    public void Destroy() { }
}
