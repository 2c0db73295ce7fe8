using Vastrel.Ads.Api.Rewarded;

namespace Source.Core.Frameworks.VastrelAds;

/// <summary>
/// A video that the player watches for a reward. Each one ends in exactly one of the events, on the thread of the advertising library.
/// </summary>
public sealed class RewardedVideoAd
{
    /// <summary>What the video is watched for.</summary>
    public enum PlacementType
    {
        Default = 0,

        /// <summary>A shorter wait.</summary>
        Reduction = 1,

        /// <summary>A prize twice.</summary>
        Double = 2,
    }

    private RewardedAd? _ad;
    private bool _userRewardEarned;

    /// <summary>A loaded video could not be displayed.</summary>
    public event Action<string>? ShowFailed;

    /// <summary>There was no video to be had.</summary>
    public event Action<string>? LoadFailed;

    /// <summary>Closed with the reward earned, or without.</summary>
    public event Action<PlacementType>? Rewarded, Canceled;

    public bool Show(PlacementType placementType)
    {
        var adUnit = App.Instance.runtimeFrameworkSettings.RewardedVideoAdUnit;
        _ad?.Destroy();
        // What an earlier video has earned is no reward for this one.
        _userRewardEarned = false;
        var ad = _ad = new RewardedAd(adUnit);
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
        ad.OnAdDisplayed += (_, _) => LogConsole.Information("Displayed rewarded video");
        ad.OnAdFailedToDisplay += (_, error) => ShowFailed?.Invoke(VastrelAds.Describe(error));
        ad.OnUserRewardEarned += (_, _) => _userRewardEarned = true;
        ad.OnAdClosed += (_, _) => Close(placementType);
        ad.Load();
        return true;
    }

    private void Close(PlacementType placement)
    {
        if (!_userRewardEarned)
        {
            Canceled?.Invoke(placement);
            return;
        }
        _userRewardEarned = false;
        Rewarded?.Invoke(placement);
    }
}
