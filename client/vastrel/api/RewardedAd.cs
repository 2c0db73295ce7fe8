using Vastrel.Ads.Internal;

namespace Vastrel.Ads.Api.Rewarded;

/// <summary>What the player has earned by watching.</summary>
public sealed class RewardedItem(int amount) : EventArgs
{
    public int Amount => amount;
}

/// <summary>A video that is worth something to whoever watches it. All events come on the library's thread.</summary>
public sealed class RewardedAd
{
    private readonly IRewardedAdClient? _rewardedAdClient;

    public RewardedAd(string adUnitId) : this(adUnitId, VastrelAdsClientFactory.CreateRewardedAdClient()) { }

    public RewardedAd(string adUnitId, IRewardedAdClient? client)
    {
        _rewardedAdClient = client;
        client?.Create(adUnitId);
        ConfigureEvents();
    }

    public event EventHandler<EventArgs>? OnAdLoaded, OnAdClosed, OnAdLeavingApplication, OnAdDisplayed;
    public event EventHandler<VastrelAdsError>? OnAdFailedToLoad, OnAdFailedToDisplay;

    /// <summary>The library may leave out what was earned.</summary>
    public event EventHandler<RewardedItem?>? OnUserRewardEarned;

    public void Load()
    {
        if (_rewardedAdClient != null) _rewardedAdClient.Load();
        else OnAdFailedToLoad?.Invoke(this, VastrelAdsError.NoPlatform);
    }

    public void Show() => _rewardedAdClient?.Show();

    /// <summary>Afterwards it must not be used any more.</summary>
    public void Destroy() => _rewardedAdClient?.Destroy();

    private void ConfigureEvents()
    {
        if (_rewardedAdClient is not { } client) return;
        client.OnAdLoaded += (_, args) => OnAdLoaded?.Invoke(this, args);
        client.OnAdFailedToLoad += (_, error) => OnAdFailedToLoad?.Invoke(this, error);
        client.OnAdClosed += (_, args) => OnAdClosed?.Invoke(this, args);
        client.OnAdLeftApplication += (_, args) => OnAdLeavingApplication?.Invoke(this, args);
        client.OnAdDisplayed += (_, args) => OnAdDisplayed?.Invoke(this, args);
        client.OnAdFailedToDisplay += (_, error) => OnAdFailedToDisplay?.Invoke(this, error);
        client.OnUserRewardEarned += (_, item) => OnUserRewardEarned?.Invoke(this, item);
    }
}
