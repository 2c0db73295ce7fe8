namespace Source.Core.Teasers;

/// <summary>Shows a lock with its level until the player may use the feature.</summary>
public class DefaultFeatureTeaser : DefaultProgressTeaser
{
    public SceneObject? unlockedContent, levelLock;
    public LocalizedText? levelLockLabel;

    /// <summary>In place of the label: says which level it takes.</summary>
    public SkinableText? levelLockText;
    public Listeners onUnlocked = new();

    /// <summary>Opens with a tap. Who closes it is back where he tapped; an action would forget that place.</summary>
    public string screen = "";

    private bool _isLocked;

    private IFeature? Feature => AssociatedTeaserable as IFeature;

    public override void Initialize(Teaser teaser)
    {
        base.Initialize(teaser);
        if (Feature is not { } feature) return;
        App.Instance.Data.User.LevelChanged += FollowLevel;
        _isLocked = !feature.IsUnlocked;
        ShowLock(_isLocked, feature.UnlockLevel);
    }

    protected override void TeaserActionClicked()
    {
        if (!_isLocked || !teaserActionLockBlock) base.TeaserActionClicked();
    }

    protected override void Clicked()
    {
        if (screen != "" && (!_isLocked || !teaserActionLockBlock)) App.Instance.Scenes.ShowOverlayScene(screen);
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        if (App.Instance is { } app) app.Data.User.LevelChanged -= FollowLevel;
    }

    /// <summary>The player has just reached the level.</summary>
    protected virtual void FeatureUnlocked() { }

    private void FollowLevel()
    {
        ShowLock(!Feature!.IsUnlocked, Feature.UnlockLevel);
        if (!_isLocked || !Feature.IsUnlocked) return;
        App.Instance.Data.User.LevelChanged -= FollowLevel;
        _isLocked = false;
        onUnlocked.Invoke();
        FeatureUnlocked();
    }

    private void ShowLock(bool locked, int minLevel)
    {
        levelLock?.SetActive(locked);
        unlockedContent?.SetActive(!locked);
        if (!locked) return;
        levelLockLabel?.SetReplacements("level", minLevel.ToString(), "", "");
        levelLockText?.Value = App.Instance.Localization.GetTranslatedText("teasers.level", new L10n.TextReplacement("level", minLevel.ToString()));
    }
}
