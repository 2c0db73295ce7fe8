using Vastrel.Ads.Internal;

namespace Vastrel.Ads.Api.Rewarded;

/// <summary>What the player has earned by watching.</summary>
public sealed class RewardedItem(int amount) : EventArgs
{
    public int Amount => amount;
}

/// <summary>A video that is worth something to whoever watches it.</summary>
public sealed class RewardedAd : FullScreenAd
{
    public RewardedAd(string adUnitId) : this(adUnitId, VastrelAdsClientFactory.CreateRewardedAdClient()) { }

    public RewardedAd(string adUnitId, IRewardedAdClient? client) : base(adUnitId, client) =>
        client?.OnUserRewardEarned += (_, item) => OnUserRewardEarned?.Invoke(this, item);

    /// <summary>The library may leave out what was earned.</summary>
    public event EventHandler<RewardedItem?>? OnUserRewardEarned;
}
