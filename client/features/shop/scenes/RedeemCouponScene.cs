using Source.Features.Shop.Network;

namespace Source.Features.Shop.Scenes;

/// <summary>Where the player enters a code from a newsletter.</summary>
public sealed class RedeemCouponScene : SceneController
{
    public TextField? inputField;
    public LocalizedText? errorLabel;
    public SceneObject? formGroup, successGroup, redeemButton, busy;
    public SkinableText? amountLabel;
    public ChipsStream? chips;

    public override void Initialize(SceneParameter parameter)
    {
        successGroup!.SetActive(false);
        errorLabel!.SceneObject.SetActive(false);
        if (parameter.GetValueOrDefault("coupon") is string coupon) inputField!.Value = coupon;
        inputField!.TakeFocus();
    }

    public async void OnTapRedeem()
    {
        // Two taps are one code.
        if (inputField!.Value.Trim() is not { Length: > 0 } code || busy is { ActiveSelf: true } || successGroup!.ActiveSelf) return;
        ShowBusy(true);
        var answer = await new PaymentRedeemCouponRequest(code).RequestAsync();
        if (!this.IsAlive() || IsClosing) return;
        ShowBusy(false);
        switch (answer?.Coupon?.Result)
        {
            case "redeemed": Succeed(answer.Coupon.Amount); break;
            case "used": ShowError("coupon.coupon_response_used"); break;
            case "inactive": ShowError("coupon.coupon_response_invalid2"); break;
            default: ShowError("coupon.coupon_response_error"); break;
        }
    }

    private void ShowBusy(bool isBusy)
    {
        busy?.SetActive(isBusy);
        redeemButton?.SetActive(!isBusy);
    }

    private void Succeed(long amount)
    {
        formGroup!.SetActive(false);
        successGroup!.SetActive(true);
        amountLabel?.Value = amount.ToChipString();
        chips?.MakeItRain();
        _ = Jukebox.PlayOneShot("shop/sounds/coupon", AudioManager.Channel.SFX, 1, 1);
        this.ClearAllDelayedActions();
        this.DelayAction(CloseScene, 2.5);
    }

    private void ShowError(string slug)
    {
        errorLabel!.TranslationSlug = slug;
        errorLabel.SceneObject.SetActive(true);
        this.ClearAllDelayedActions();
        this.DelayAction(() => errorLabel.SceneObject.SetActive(false), 5);
    }
}
