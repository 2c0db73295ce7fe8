/*
 * Keeps badge, bar and label in step with the event, first from Initialize and then whenever the
 * event reports a change. Subclasses can put another measure behind the bar through ProgressOf,
 * while the label stays with the count of suitcases.
 */
using Source.Events.RichSpoils.Network;

namespace Source.Events.RichSpoils.Teasers;

/// <summary>Counts the player's suitcases, and leads to them once he has them all.</summary>
public class FeatureTeaser : DefaultFeatureTeaser
{
    public override void Initialize(Teaser teaser)
    {
        if (progressBar != null) countDownContent = null; // both have one place
        base.Initialize(teaser);
        Event.Instance.KeepInformed(this, UpdateFeatureTeaser);
        UpdateFeatureTeaser(Event.Instance);
    }

    private void UpdateFeatureTeaser(Event deal)
    {
        SetBadgeVisibility(deal.HasNotification);
        if (ProgressBar == null) return;
        ProgressBar.SceneObject.SetActive(deal.Data != null);
        // Keeps ProgressOf from dividing by zero; bar and label then stay as they were.
        if (deal.Data is not { Max: > 0 } data) return;
        Progress = ProgressOf(data);
        ProgressLabel = $"{data.Amount}/{data.Max}";
    }

    /// <summary>
    /// Cast before dividing, so 3 of 4 gives 0.75.
    /// </summary>
    protected virtual float ProgressOf(DataResponse data) => (float)data.Amount / data.Max;

    protected override void ClickedInLobbyScene()
    {
        if (Event.Instance.HasNotification) Event.Instance.OpenGameScene();
        else Event.Instance.OpenInfoScene();
    }

    protected override void ClickedInPlayScene() => App.Instance.Scenes.PlayScene?.ShowGameTeaser(Event.Instance);
}
