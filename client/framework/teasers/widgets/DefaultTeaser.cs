namespace Source.Core.Teasers;

/// <summary>The widget on every teaser's template: it knows whose teaser it is, and what a tap does.</summary>
[Requires(typeof(DefaultButton))]
public class DefaultTeaser : Component
{
    /// <summary>One of <see cref="TeaserActionsManager.AllActionKeys"/>; without one the tap is the widget's own affair.</summary>
    public string teaserAction = "", teaserParam = "";

    /// <summary>While the feature is locked a tap does nothing.</summary>
    public bool teaserActionLockBlock = true;

    public bool TeaserActionBlockedWhileLocked => teaserActionLockBlock;
    public Teaser? AssociatedTeaser { get; set; }
    public BaseTeaserable? AssociatedTeaserable { get; set; }

    protected string FeatureName => (AssociatedTeaserable as IFeature)?.FeatureName ?? "";

    public virtual void Initialize(Teaser teaser)
    {
        (AssociatedTeaser, AssociatedTeaserable) = (teaser, teaser.AssociatedTeaserable);
        if (GetComponent<DefaultButton>() is { } button) button.Clicked += OnTap;
    }

    private void OnTap()
    {
        if (teaserAction != "")
        {
            TeaserActionClicked();
            return;
        }
        Log.Breadcrumb("Teaser clicked", new Dictionary<string, object?> { ["Feature-Type"] = AssociatedTeaser?.Type.ToString(), ["Feature-Name"] = FeatureName });
        if (App.Instance.Scenes.IsPlaySceneActive) ClickedInPlayScene();
        else if (App.Instance.Scenes.IsLobbySceneActive) ClickedInLobbyScene();
        Clicked();
    }

    protected virtual void TeaserActionClicked()
    {
        Log.Breadcrumb("Teaser clicked with action", new Dictionary<string, object?>
        {
            ["Feature-Type"] = AssociatedTeaser?.Type.ToString(), ["Feature-Name"] = FeatureName, ["Teaser-Action"] = teaserAction, ["Teaser-Param"] = teaserParam,
        });
        TeaserActionsManager.GetAction(teaserAction)(teaserParam);
    }

    /// <summary>Tapped, wherever that was.</summary>
    protected virtual void Clicked() { }

    /// <summary>Tapped while the player sees the lobby; comes before <see cref="Clicked"/>.</summary>
    protected virtual void ClickedInLobbyScene() { }

    /// <summary>Tapped while a game runs; comes before <see cref="Clicked"/>.</summary>
    protected virtual void ClickedInPlayScene() { }
}
