namespace Source.Features.FeatureBar.Components;

/// <summary>The button that opens the features; it shines when one of them has news.</summary>
public sealed class CenterButton : Component
{
    private const double Pause = 15;

    public SceneObject? badge;
    public ImageFX? shine;

    protected override void OnEnable() => this.DelayActionWithId("news", LookForNews, Pause, loops: -1, instant: true);

    private void LookForNews()
    {
        bool hasNews = App.Instance.Teasers.GetTeaser(TeaserType.Feature)
            .Exists(teaser => teaser.AssociatedTeaserable is IFeature { IsActive: true, HasNotification: true });
        badge?.SetActive(hasNews);
        if (hasNews) shine?.Play();
    }
}
