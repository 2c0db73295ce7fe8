/*
 * Puts up teasers for rewarded videos and starts the videos. InitializeAsync adds the teasers, the
 * two overrides build the lists for the feature and bar places, and a tapped VideoTeaser calls
 * ShowRewardedVideo, which plays in the default placement.
 */
using Placement = Source.Core.Frameworks.VastrelAds.RewardedVideoAd.PlacementType;

namespace Source.Features.VideoAds;

/// <summary>Offers videos for a gift.</summary>
public sealed class Feature() : BaseFeature<Feature>("videoads")
{
    public const string FeatureTeaserPath = "videoads/teaser/Feature Teaser", BarTeaserPath = "videoads/teaser/Bar Teaser";

    protected override Task InitializeAsync()
    {
        AddTeaser();
        return Task.CompletedTask;
    }

    public override List<Teaser> GetFeatureTeaser() => CreateTeaserList(TeaserType.Feature, FeatureTeaserPath, -1);

    public override List<Teaser> GetBarTeaser() => CreateTeaserList(TeaserType.Bar, BarTeaserPath, -1);

    public static void ShowRewardedVideo() => App.Instance.VideoAds.StartRewardedVideo(Placement.Default, showLimitWarning: true);
}
