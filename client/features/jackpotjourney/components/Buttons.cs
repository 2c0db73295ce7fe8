/*
 * Keeps the journey's buttons in step with the feature. While enabled, the base class listens to
 * the feature's Updated event and passes the journey to Show, which each subclass uses to redraw
 * itself entirely from that argument. The buttons keep no journey state of their own, so calling
 * Show again does no harm. A tap goes on to the feature or opens its help popup.
 */
using Source.Core.L10n;
using static Source.Features.JackpotJourney.Feature.Enums;

namespace Source.Features.JackpotJourney.Components;

/// <summary>A button that shows how the journey stands.</summary>
public abstract class JourneyButton : DefaultButton
{
    public SkinableText? label;

    protected override void OnEnable()
    {
        if (Feature.Instance is not { } journey) return;
        journey.Updated += Show;
        // Updated only reports later changes, so the present state is drawn by hand here.
        Show(journey);
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        Feature.Instance?.Updated -= Show;
    }

    protected static string Stars(Feature journey) => $"{journey.StarsCollected}/{journey.StarsTotal}";

    protected abstract void Show(Feature journey);
}

/// <summary>Takes the player on, whatever comes next; below the feature's level it tells which one it takes.</summary>
public sealed class JackpotJourneyButton : JourneyButton
{
    public SceneObject? progress;
    public SkinableText? lockedLabel;

    /// <summary>Counts the stars while a journey runs, so that the button itself can say what a tap does.</summary>
    public SkinableText? stars;

    protected override void ActualClick() => Feature.Instance.ContinueJourney();

    protected override void Show(Feature journey)
    {
        SceneObject.SetActive(journey.IsRemoteEnabled);
        progress!.SetActive(journey.IsActive);
        lockedLabel!.SceneObject.SetActive(!journey.IsActive);
        var texts = App.Instance.Localization;
        // Status only counts once the feature is active for the player; a locked button shows no
        // star count whatever Status says.
        bool isRunning = journey.IsActive && journey.Status == JourneyStatus.Running;
        stars?.SceneObject.SetActive(isRunning);
        if (isRunning) stars?.Value = $"{texts.GetTranslatedText("jackpotjourney.stars")} {Stars(journey)}";
        // A locked button writes only lockedLabel. Otherwise label follows Status: while running
        // it holds the count, such as 7/30, if no stars field is assigned, and the continue text
        // if one is; statuses other than Running and Collectable get the start text.
        if (!journey.IsActive)
        {
            var level = texts.GetTranslatedText("profile.level", new TextReplacement("level", journey.UnlockLevel.ToString()));
            lockedLabel.Value = $"<size=150%><voffset=-0.1em>{TextIcons.Padlock}</voffset><size=100%>{level}";
        }
        else label!.Value = journey.Status switch
        {
            JourneyStatus.Running => stars == null ? Stars(journey) : texts.GetTranslatedText("jackpotjourney.mapselection_continue"),
            JourneyStatus.Collectable => texts.GetTranslatedText("jackpotjourney.milestoneview_collect"),
            _ => texts.GetTranslatedText("jackpotjourney.bottombar_start"),
        };
    }
}

/// <summary>Explains the journey.</summary>
public sealed class JackpotJourneyMiniButton : JourneyButton
{
    protected override void ActualClick() => App.Instance.Scenes.ShowPopupScene(Feature.Help);

    protected override void Show(Feature journey)
    {
        SceneObject.SetActive(journey.IsRemoteEnabled);
        // Locked comes first, so a padlock wins over the stars; an active journey that isn't under
        // way leaves the label empty.
        label!.Value = !journey.IsActive ? TextIcons.Padlock : journey.IsUnderWay ? Stars(journey) : "";
    }
}
