/*
 * Passes create, load and show on to the native rewarded video and adds the reward to the events
 * of AdClient. The amount is read from the native item inside the callback; a missing item reaches
 * the handlers as null, not as a reward of zero.
 */
using Plugins.NativeLibrary;
using Vastrel.Ads.Api.Rewarded;
using Vastrel.Ads.Internal;

namespace Vastrel.Ads.Platforms.Android;

/// <summary>Drives a rewarded video of the library.</summary>
public sealed class RewardedAdClient(VastrelAndroidJavaObjectFactory factory, VastrelAdsErrorUtils errorUtils)
    : AdClient(VastrelNativeClassNames.KelvoRewardedAdListener, factory.CreateKelvoRewardedAdAndroidJavaObject, errorUtils), IRewardedAdClient
{
    public event EventHandler<RewardedItem?>? OnUserRewardEarned;

    public void Create(string adUnitId) => Ad.Call("create", adUnitId);
    public void Load() => Ad.Call("load");
    public void Show() => Ad.Call("show");

    /// <summary>The library calls it, on its own thread.</summary>
    public void onUserRewardEarned(PlatformObject? item) => OnUserRewardEarned?.Invoke(this, item == null ? null : new RewardedItem(item.Call<int>("getAmount")));
}
