namespace Source.Features.League.Teasers;

/// <summary>Shows the player's division and how much of the season is left. While it is locked, a tap tells from which level it opens.</summary>
public sealed class FeatureTeaser : DefaultFeatureTeaser
{
    public SkinableImage? icon;

    private Feature? _feature;

    public override void Initialize(Teaser teaser)
    {
        base.Initialize(teaser);
        _feature = Feature.Instance;
        _feature.KeepInformed(this, OnDataUpdated);
        OnDataUpdated(_feature);
    }

    private void OnDataUpdated(Feature feature)
    {
        if (!feature.IsActive) return;
        icon?.Address = "league/teaser/league_" + feature.Division;
        if (progressBar == null) return;
        Progress = feature.RemainingPart;
        ProgressLabel = $"{App.Instance.Localization.GetTranslatedText("league.time_left")} {feature.RemainingTime.ToTimeLeftText()}";
    }

    protected override void Clicked() => _feature?.OpenLeague();
}
