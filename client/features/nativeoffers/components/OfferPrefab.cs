/*
 * Plays the entrance of an offer, a quarter of a second after its start. Headline, price points
 * and multipliers set off together, and the badges on the buttons follow when the multipliers are
 * done.
 */
namespace Source.Features.NativeOffers.Components;

/// <summary>The root of an offer's look.</summary>
public sealed class OfferPrefab : Component
{
    public List<PricePoint> pricePoints = [];
    public CanvasGroup? headline;
    public Multipliers? multipliers;
    public OfferTime? offerTime;

    protected override void OnCreate() => headline?.SceneObject.SetActive(false);

    protected override void OnStart() => this.DelayAction(PlayEnterAnimation, 0.25);

    public void PlayEnterAnimation()
    {
        if (headline != null)
        {
            var box = headline.Box;
            // Read before the box is moved, because the animation has to end where the template
            // has placed it.
            float rest = box.AnchoredPosition.Y;
            headline.SceneObject.SetActive(true);
            headline.Alpha = 0;
            box.SetAnchorPosY(-150);
            box.MoveYTo(rest, 1).SetEase(Ease.OutElastic);
            headline.FadeTo(1, 0.5);
        }
        foreach (var point in pricePoints) point.PlayEnterAnimation();
        multipliers!.PlayEnterAnimation(() => pricePoints.ForEach(point => point.ShowButtonBadge()));
    }

    public void CloseScene()
    {
        if (this.IsAlive()) SceneObject.Scene?.GetSceneController()?.CloseScene();
    }
}
