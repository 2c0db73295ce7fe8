/*
 * Shows the player's loyalty level as an icon and a text, or a substitute icon at level 0.
 * LoyaltyView calls UpdateUI; clicks open the info popup or the overview.
 */
namespace Source.Features.Loyalty.Components;

/// <summary>The player's stone beside his level.</summary>
public sealed class LoyaltyBar : LoyaltyView
{
    public SceneObject? noneLoyaltyLevelIcon;
    public SkinableImage? loyaltyIcon;
    public SkinableText? loyaltyStatus;

    /// <summary>Tells what the stone is.</summary>
    public Popup? infoPopUp;
    public DefaultButton? infoHitArea, loyaltyIconHitArea;

    protected override void OnCreate()
    {
        infoHitArea!.Clicked += infoPopUp!.Toggle;
        loyaltyIconHitArea!.Clicked += () => Feature.Instance?.OpenOverview();
        // Comes after the handlers are attached: it fills the view at once or, without a Feature,
        // switches the object off.
        base.OnCreate();
    }

    public override void UpdateUI(Feature feature)
    {
        bool hasStatus = feature.Level > 0;
        noneLoyaltyLevelIcon!.SetActive(!hasStatus);
        loyaltyIcon!.SceneObject.SetActive(hasStatus);
        if (hasStatus && loyaltyIcon.Address != feature.LevelIconAddress) loyaltyIcon.Address = feature.LevelIconAddress;
        loyaltyStatus!.SetSlug(Feature.TextOf(feature.Level));
    }
}
