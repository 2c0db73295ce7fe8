namespace Source.Core.Teasers;

/// <summary>Shows how far the player has come, and that there is something new.</summary>
public class DefaultProgressTeaser : CountDownTeaser
{
    private const string NewsTimer = "news";

    public ProgressBar? progressBar;
    public SceneObject? badge;

    /// <summary>Writes into the bar when the event ends.</summary>
    public bool showEventEndTime;

    private bool? _hadNews;

    public float Progress
    {
        get => progressBar?.Progress ?? 0;
        set
        {
            if (progressBar == null) return;
            progressBar.SceneObject.SetActive(true);
            progressBar.Progress = value;
        }
    }

    public string? ProgressLabel
    {
        get => progressBar?.ProgressText;
        set => progressBar?.ProgressText = value;
    }

    public ProgressBar? ProgressBar => progressBar;
    public SceneObject? BaseFeatureContent => field ??= SceneObject.Children.FirstOrDefault();
    public CanvasGroup CGroup => field ??= GetComponent<CanvasGroup>() ?? SceneObject.AddComponent<CanvasGroup>();

    public override void Initialize(Teaser teaser)
    {
        base.Initialize(teaser);
        SetBadgeVisibility(false);
        FollowNews();
        if (!showEventEndTime || progressBar == null || teaser.AssociatedTeaserable is not IEvent) return;
        Progress = 0;
        ProgressLabel = App.Instance.Localization.GetTranslatedText("div.ends_in", new L10n.TextReplacement("time", TimeLeft.Formatted(true, true)));
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        FollowNews();
    }

    public void SetBadgeVisibility(bool state) => badge?.SetActive(state);

    /// <summary>Features tell whether they have news, not when that changes. A widget that sets its badge itself keeps it until then.</summary>
    private void FollowNews()
    {
        if (badge == null || AssociatedTeaserable is not IFeature feature || !IsActiveAndEnabled) return;
        this.DelayActionWithId(NewsTimer, () =>
        {
            bool hasNews = feature is { IsActive: true, HasNotification: true };
            if (_hadNews != hasNews) SetBadgeVisibility(hasNews);
            _hadNews = hasNews;
        }, 1, loops: -1, instant: true);
    }
}
