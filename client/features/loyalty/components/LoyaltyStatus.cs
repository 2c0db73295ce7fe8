/*
 * Shows the player's loyalty card, points, progress and next level, or a hint on reaching level 1
 * while he has none. UpdateUI sets all of it from Feature, and LoyaltyView decides when it runs.
 */
namespace Source.Features.Loyalty.Components;

/// <summary>The player's card, and how far the next one is.</summary>
public sealed class LoyaltyStatus : LoyaltyView
{
    public SceneObject? noStatusCard, statusCard;
    public SkinableImage? cardImage;
    public LocalizedText? nextStep, rank, loyaltyPoints, nextState;
    public ProgressBar? progressBar;
    public SkinableText? loyaltyPointsProgress;

    public override void UpdateUI(Feature feature)
    {
        bool hasStatus = feature.Level > 0;
        noStatusCard!.SetActive(!hasStatus);
        statusCard!.SetActive(hasStatus);
        // Without a level, the hint names level 1 and the points still missing: 500 needed and 320
        // collected give 180. Having more than needed gives 0, not a negative number.
        if (hasStatus) cardImage!.Address = "loyalty/card_" + feature.LevelSlug;
        else
            nextStep!.SetReplacements("status", App.Instance.Localization.GetTranslatedText(Feature.TextOf(1)),
                "amount", $"{Math.Max(0, feature.PointsToLevelUp - feature.Points).ToChipString()} {TextIcons.LoyaltyBadge}");
        loyaltyPoints!.AddReplacement("amount", feature.Points.ToChipString());
        rank!.TranslationSlug = Feature.TextOf(feature.Level);
        progressBar!.Progress = feature.Progress;
        loyaltyPointsProgress!.Value = feature.ProgressText;
        nextState!.SceneObject.SetActive(!feature.UserIsMaxLevel);
        // At the highest level there is no next one to name, so the lookups for Level + 1 must not
        // be reached.
        if (feature.UserIsMaxLevel) return;
        nextState.AddReplacement("state", App.Instance.Localization.GetTranslatedText(Feature.TextOf(feature.Level + 1)));
        nextState.Suffix = " " + TextIcons.GetLoyaltySymbol(feature.Level + 1);
    }
}
