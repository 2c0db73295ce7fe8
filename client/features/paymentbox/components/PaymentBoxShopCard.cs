/*
 * Dresses a card in the shop to match the active box and opens the shop info layer on a tap.
 * OnCreate registers UpdateUI for later changes, and OnStart fills the card with what is known
 * already.
 */
namespace Source.Features.PaymentBox.Components;

/// <summary>Says in the shop that purchases fill boxes.</summary>
[Requires(typeof(DefaultButton))]
public sealed class PaymentBoxShopCard : Component
{
    public const string BackgroundAddress = "paymentbox/shop images/paymentbox_teaser_card";

    public SkinableImage? background;
    public LocalizedText? titleTxt, contentTxt;

    protected override void OnCreate()
    {
        if (Feature.Instance is not { } feature) return;
        GetComponent<DefaultButton>()!.Clicked += feature.OpenShopInfoLayer;
        feature.KeepInformed(this, UpdateUI);
    }

    protected override void OnStart()
    {
        if (Feature.Instance is { } feature) UpdateUI(feature);
    }

    public void UpdateUI(Feature feature)
    {
        // Without an active box the card keeps its present look.
        if (!IsActiveAndEnabled || feature.ActiveBox is not { } box) return;
        // Added to all three names, as in "paymentbox.teaser_line1_xmas", so each needs a
        // Christmas version.
        string season = box.IsXMasBox ? "_xmas" : "";
        background?.Address = BackgroundAddress + season;
        titleTxt?.TranslationSlug = "paymentbox.teaser_line1" + season;
        contentTxt?.TranslationSlug = "paymentbox.teaser_line2" + season;
    }
}
