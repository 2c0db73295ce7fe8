/*
 * Shows one high roller offer, with picture and text both chosen by the offer's type, and keeps
 * its data so that OpenOffer can pass it on.
 */
using Source.Core.Payment;
using Source.Features.Highroller.Network;
using Source.Features.NativeOffers.Network.Responses;

namespace Source.Features.Shop.Components;

/// <summary>Leads to an offer for high rollers.</summary>
public sealed class HighrollerOfferCard : BaseCard
{
    public SkinableImage? offerImage;
    public LocalizedText? offerDescription;
    public Clock? buyBtnFxClock;

    private NativeOfferResponse? _offer;

    /// <summary>
    /// Taken from a field of its own instead of being looked up on the buy button.
    /// </summary>
    public override Clock? BuyButtonFxClock => buyBtnFxClock;

    protected override Box Reference => offerImage!.Box;

    protected override void Show(object record)
    {
        var offer = (HighrollerNativeOfferResponse)record;
        _offer = offer.Data;
        var kind = offer.Type.ToString().ToLowerInvariant();
        offerImage!.Address = "shop/highroller/" + kind;
        offerDescription!.TranslationSlug = "highroller.offer_" + kind;
    }

    /// <summary>
    /// Left empty so that the base class writes no price on a buy button.
    /// </summary>
    public override void SetProduct(StoreProduct product) { }

    public void OpenOffer() => NativeOffers.Feature.Instance.OpenOffer(_offer);
}
