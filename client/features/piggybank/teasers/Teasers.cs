namespace Source.Features.Piggybank.Teasers;

/// <summary>Leads to the pig in the dress of the season.</summary>
public class DefaultTeaser : DefaultFeatureTeaser
{
    protected override void Clicked()
    {
        if (Feature.Instance is { IsActive: true } feature) App.Instance.Scenes.ShowOverlayScene(feature.DefaultScenePath);
    }
}

/// <summary>Shows how far the stage has come that fills.</summary>
public sealed class FeatureTeaser : DefaultTeaser
{
    public override void Initialize(Teaser teaser)
    {
        base.Initialize(teaser);
        Feature.Instance.KeepInformed(this, OnUpdated);
        Refresh(Feature.Instance.Data);
    }

    private void OnUpdated(Feature feature)
    {
        if (feature.Data.Changes.Any(change => change is ModifiedBy.Init or ModifiedBy.FeatureTeaserProgress)) Refresh(feature.Data);
    }

    private void Refresh(FeatureData data)
    {
        Progress = data.FeatureTeaserProgress / 100;
        ProgressLabel = $"{data.FeatureTeaserStage}/4";
    }
}
