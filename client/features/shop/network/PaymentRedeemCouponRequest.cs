namespace Source.Features.Shop.Network;

/// <summary>Turns a code into what it is worth.</summary>
public sealed class PaymentRedeemCouponRequest : GenericRequest<PaymentRedeemCouponResponse>
{
    public PaymentRedeemCouponRequest(string code) : base("payment/redeemCoupon") =>
        AddField("code", code);

    // The backend writes an empty object as an empty list.
    protected override string PreParseRawJson(string json) => base.PreParseRawJson(json.Replace("\"coupon\":[]", "\"coupon\":{}"));
}

public sealed class PaymentRedeemCouponResponse : BaseResponse
{
    public CouponData? Coupon { get; set; }

    public sealed class CouponData
    {
        public long Amount { get; set; }

        /// <summary>"redeemed", "used" or "inactive".</summary>
        public string? Result { get; set; }
        public string? Type { get; set; }
    }
}
