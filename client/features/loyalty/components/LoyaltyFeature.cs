/*
 * Shows the loyalty level, its icon and the progress as one entry of the profile. It fills itself
 * on creation and then follows Feature.Updated while it is enabled.
 */
using Source.Features.Profile.Components;

namespace Source.Features.Loyalty.Components;

/// <summary>The player's stone in his dressing room.</summary>
public sealed class LoyaltyFeature : ProfileFeature
{
    protected override void OnCreate()
    {
        base.OnCreate();
        UpdateUI(Feature.Instance);
    }

    protected override void OnEnable() => Feature.Instance.Updated += UpdateUI;
    protected override void OnDisable() => Feature.Instance?.Updated -= UpdateUI;

    private void UpdateUI(Feature feature)
    {
        status!.Value = App.Instance.Localization.GetTranslatedText(Feature.TextOf(feature.Level));
        Available = feature.Level > 0;
        // At level 0 the status text is already set, but icon, progress and detail keep what they
        // had.
        if (!Available) return;
        bigIcon!.Address = "profile/loyalty/" + feature.LevelSlug;
        progressBar!.Progress = feature.Progress;
        detail!.Value = feature.ProgressText;
    }

    public void OpenLoyalty() => Feature.Instance.OpenOverview();
}
