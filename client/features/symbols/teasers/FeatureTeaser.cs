namespace Source.Features.Symbols.Teasers;

/// <summary>Shows how many found cards wait, and opens the album.</summary>
public sealed class FeatureTeaser : DefaultFeatureTeaser
{
    private Feature? _feature;

    public override void Initialize(Teaser teaser)
    {
        base.Initialize(teaser);
        _feature = Feature.Instance;
        _feature.Updated += OnDataUpdated;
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
        if (_feature is not { IsUnlocked: true }) return;
        if (_feature.HasData) App.Instance.Scenes.ShowOverlayScene(Feature.MainScenePath);
        else Log.Error("Symbols Teaser was clicked but there were no data available", "symbols");
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        _feature?.Updated -= OnDataUpdated;
    }
}
