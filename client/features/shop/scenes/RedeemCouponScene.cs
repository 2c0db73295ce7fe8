/*
 * Sends the typed code with a PaymentRedeemCouponRequest, then either swaps the form for the
 * success group and closes after 2.5 seconds, or gives the button a translation key for what went
 * wrong.
 */
using Source.Components.Touch;
using Source.Features.Shop.Network;

namespace Source.Features.Shop.Scenes;

/// <summary>Where the player enters a code from a newsletter.</summary>
public sealed class RedeemCouponScene : SceneController
{
    public TextField? inputField;
    public AskButton? redeemButton;
    public SceneObject? formGroup, successGroup;
    public SkinableText? amountLabel;
    public ChipsStream? chips;

    public override void Initialize(SceneParameter parameter)
    {
        successGroup!.SetActive(false);
        if (parameter.GetValueOrDefault("coupon") is string coupon) inputField!.Value = coupon;
        inputField!.TakeFocus();
    }

    public async Task<bool> OnTapRedeem()
    {
        // Blanks alone send no request and return true, so the button gets no trouble text.
        if (inputField!.Value.Trim() is not { Length: > 0 } code) return true;
        var coupon = (await new PaymentRedeemCouponRequest(code).RequestAsync())?.Coupon;
        if (coupon?.Result == "redeemed")
        {
            // The scene may have been closed during the await. The coupon is redeemed all the
            // same, so the result stays true and only the display is left out.
            if (this.IsAlive() && !IsClosing) Succeed(coupon.Amount);
            return true;
        }
        // No answer at all gives null here and ends in the general error.
        redeemButton!.trouble = coupon?.Result switch
        {
            "used" => "coupon.coupon_response_used",
            "inactive" => "coupon.coupon_response_invalid2",
            _ => "coupon.coupon_response_error",
        };
        return false;
    }

    private void Succeed(long amount)
    {
        formGroup!.SetActive(false);
        successGroup!.SetActive(true);
        amountLabel?.Value = amount.ToChipString();
        chips?.MakeItRain();
        _ = Jukebox.PlayOneShot("shop/sounds/coupon");
        this.DelayAction(CloseScene, 2.5);
    }
}
