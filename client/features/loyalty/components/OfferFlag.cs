/*
 * A button for the monthly offer that shows its chips, its loyalty points and its price. Show runs
 * once at the start and is then handed to KeepInformed, so that it can follow changes in Feature.
 * The price arrives separately, through the ShowPrice callback.
 */
using Source.Core.Payment;

namespace Source.Features.Loyalty.Components;

/// <summary>Leads to this month's offer, as long as there is one.</summary>
public sealed class OfferFlag : DefaultButton
{
    public SkinableText? chipsValue, loyaltyValue;

    /// <summary>Hidden until the store has told it.</summary>
    public LocalizedText? price;

    private static Feature Loyalty => Feature.Instance;

    protected override void OnStart()
    {
        Show(Loyalty);
        Loyalty.KeepInformed(this, Show);
    }

    private void Show(Feature feature)
    {
        // Without rewards the button hides itself, and no product is loaded.
        SceneObject.SetActive(feature.Offer.Rewards != null);
        if (feature.Offer.Rewards is not { } rewards) return;
        // A reward that the offer doesn't contain leaves its text empty, so nothing from an
        // earlier offer stays.
        chipsValue?.Value = rewards.Find(reward => reward.Key == "chips")?.AmountTextShort ?? "";
        loyaltyValue?.Value = rewards.Find(reward => reward.Key == "loyaltypoints")?.AmountText ?? "";
        App.Instance.Payment.LoadProduct(feature.Offer.PriceTier, true, ShowPrice, null);
    }

    private void ShowPrice(StoreProduct product)
    {
        // The store may answer after the button is gone, so this has to be checked before anything
        // is touched.
        if (!this.IsAlive() || price == null) return;
        price.AddReplacement("price", product.Metadata?.LocalizedPriceString);
        price.SceneObject.SetActive(true);
    }

    protected override void ActualClick() => Loyalty.OpenOfferLayer();
}
