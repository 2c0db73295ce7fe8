namespace Source.Features.LevelRoadmap.Teasers;

/// <summary>Leads to the road of the levels.</summary>
public sealed class FeatureTeaser : DefaultFeatureTeaser
{
    protected override void Clicked() => Feature.Instance.OpenRoadmap();
}
