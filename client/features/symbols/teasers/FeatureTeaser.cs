namespace Source.Features.Symbols.Teasers;

/// <summary>Shows how many found cards wait, and opens the album.</summary>
public sealed class FeatureTeaser : DefaultFeatureTeaser
{
    private Feature? _feature;

    public override void Initialize(Teaser teaser)
    {
        base.Initialize(teaser);
        _feature = Feature.Instance;
        _feature.KeepInformed(this, OnDataUpdated);
        OnDataUpdated(_feature);
    }

    public void OnDataUpdated(Feature feature)
    {
        SetBadgeVisibility(feature.HasNotification);
        progressBar?.SceneObject.SetActive(feature.HasData);
        if (!feature.HasData || !feature.IsUnlocked) return;
        int found = feature.UncollectedCards.Count, places = feature.Configuration?.MaxCollectableAmount ?? 0;
        Progress = places == 0 ? 0 : (float)found / places;
        ProgressLabel = $"{found}/{places}";
    }

    protected override void Clicked()
    {
        // Without an album the screen asks for it, and says so when there is none.
        if (_feature is { IsUnlocked: true }) App.Instance.Scenes.ShowOverlayScene(Feature.MainScenePath);
    }
}
