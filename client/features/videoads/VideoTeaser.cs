namespace Source.Features.VideoAds;

/// <summary>A tap starts the video.</summary>
public sealed class VideoTeaser : DefaultFeatureTeaser
{
    protected override void Clicked() => Feature.ShowRewardedVideo();
}
