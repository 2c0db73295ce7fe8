/*
 * Opens the gift box popup after a successful rewarded video of the default placement, unless the
 * application is reloading.
 */
using Placement = Source.Core.Frameworks.VastrelAds.RewardedVideoAd.PlacementType;

namespace Source.Features.GiftBox;

/// <summary>After a video the player picks one of three gifts.</summary>
public sealed class Feature() : BaseFeature<Feature>("giftbox")
{
    public const string GiftBoxScenePath = "adgift/scenes/GiftBox";

    protected override Task InitializeAsync()
    {
        App.Instance.VideoAds.RewardedVideoSuccess += OnRewardedVideoSuccess;
        App.OnAppReload += OnAppReload;
        return Task.CompletedTask;
    }

    private static void OnAppReload()
    {
        // App.OnAppReload is static and outlives the instance, so the handler removes itself too;
        // otherwise each reload would leave one more subscription behind.
        App.OnAppReload -= OnAppReload;
        App.Instance.VideoAds.RewardedVideoSuccess -= OnRewardedVideoSuccess;
    }

    private static void OnRewardedVideoSuccess(Placement placementType)
    {
        if (placementType == Placement.Default && !App.Instance.IsReloading) App.Instance.Scenes.ShowPopupScene(GiftBoxScenePath);
    }
}
