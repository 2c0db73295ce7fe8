/*
 * Shows whether an offer of its kind can be had, and opens that offer on a click. Setting
 * OfferData switches both the click and the picture.
 */
using Source.Features.Highroller.Network;

namespace Source.Features.Highroller.Components;

/// <summary>One kind of offer on the lounge's counter. Its light is out while there is none.</summary>
public sealed class OfferTile : DefaultButton
{
    private const string Off = "-disabled";

    public SkinableImage? offerPreview;

    private HighrollerNativeOfferResponse? _offerData;

    public HighrollerNativeOfferResponse? OfferData
    {
        get => _offerData;
        set
        {
            _offerData = value;
            bool isOn = value is { Enabled: true };
            // Strips the suffix first, so setting data repeatedly never doubles it: "a-disabled"
            // gives "a" when on and "a-disabled" again when off.
            var lit = offerPreview!.Address.EndsWith(Off) ? offerPreview.Address[..^Off.Length] : offerPreview.Address;
            Interactable = isOn;
            offerPreview.Address = isOn ? lit : lit + Off;
        }
    }

    protected override void ActualClick() => NativeOffers.Feature.Instance.OpenOffer(_offerData?.Data);
}
