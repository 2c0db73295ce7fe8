using Source.Core.Frameworks.VastrelAds;

namespace Source.Components.Touch;

/// <summary>Starts a video that brings a reward. It is only there while the player has the videos.</summary>
public class VideoAdButton : DefaultButton
{
    protected override void OnCreate()
    {
        base.OnCreate();
        Clicked += static () => App.Instance.VideoAds.StartRewardedVideo(RewardedVideoAd.PlacementType.Default, showLimitWarning: true);
        if (Array.Find(App.Instance.Features, feature => feature.FeatureName == "videoads") is not { IsEnabled: true }) SceneObject.SetActive(false);
    }
}
