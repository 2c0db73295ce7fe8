/*
 * Fills icon, name and card from the level slug in Feature.Instance, then waits benefitsAt seconds
 * and starts a routine that fades the benefit list in and presents the benefits in turn. Each one
 * grows on its way to highlightPosition and shrinks on its way home, while the next one already
 * sets out. Ok closes the screen, and so does the callback of the overview scene that
 * OpenLoyaltyProgram shows.
 */
using System.Numerics;
using Source.Features.Loyalty.Components;

namespace Source.Features.Loyalty.Scenes;

/// <summary>A new stone; what it brings comes forward one by one.</summary>
public sealed class LoyaltyLevelUpScene : SceneController
{
    private const float Highlighted = 3;

    public SkinableImage? loyaltyIcon;
    public LocalizedText? loyaltyName;

    /// <summary>The card that is cut from the stone.</summary>
    public SkinableImage? card;

    /// <summary>Where a benefit is shown large.</summary>
    public Box? highlightPosition;
    public CanvasGroup? benefitList;
    public List<BenefitShowcased> benefits = [];

    /// <summary>Seconds until the benefits come.</summary>
    public float benefitsAt = 1.2f;

    public override void Initialize(SceneParameter parameter)
    {
        var feature = Feature.Instance;
        App.Instance.Session.Reload(false);
        benefitList!.Alpha = 0;
        loyaltyIcon!.Address = "profile/loyalty/ico_" + feature.LevelSlug;
        loyaltyName!.TranslationSlug = feature.LevelSlug == "none" ? "loyalty.nostatus" : "loyalty." + feature.LevelSlug;
        // At level 0 the card's address is left untouched.
        if (feature.Level > 0) card?.Address = "loyalty/card_" + feature.LevelSlug;
        this.DelayAction(DisplayBenefits, benefitsAt);
    }

    public void DisplayBenefits() => StartRoutine(Display());

    private IEnumerator<Wait> Display()
    {
        benefitList!.FadeTo(1, 0.5);
        yield return Wait.Seconds(0.6);
        // A benefit that is locked and has a percentage of 0 is passed over and not colorized.
        foreach (var benefit in benefits.Where(benefit => benefit.Unlocked || benefit.Percent != 0))
        {
            benefit.Colorize();
            benefit.RenderOrder++;
            // Read before the move starts, because the way back needs the old place.
            var home = benefit.Transform.Position;
            benefit.Transform.MoveWorldTo(highlightPosition!.Position, 1).SetEase(Ease.InOutQuad);
            benefit.Transform.ScaleTo(new Vector3(Highlighted), 1);
            yield return Wait.Seconds(1);
            benefit.Transform.ScaleTo(Vector3.One, 1);
            benefit.Transform.MoveWorldTo(home, 1).SetEase(Ease.InOutQuad).OnComplete(() => benefit.RenderOrder--);
        }
    }

    public void Ok() => CloseScene();

    public void OpenLoyaltyProgram() => App.Instance.Scenes.ShowOverlayScene(Feature.OverviewAddress, onCompletedCallback: _ =>
    {
        // The callback may come when this scene is already gone.
        if (this.IsAlive()) CloseScene();
    });
}
