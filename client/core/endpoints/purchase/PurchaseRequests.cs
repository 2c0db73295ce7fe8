using Newtonsoft.Json.Linq;
using Source.Core;
using Source.Core.Network.Request;
using Source.Core.Payment;
using Source.Network.Endpoints.Purchase.Response;

namespace Source.Network.Endpoints.Purchase;

/// <summary>Tells the backend what the player is about to buy, before the store asks him to pay. It serves every store.</summary>
public sealed class PurchasePlayStoreOpenRequest : GenericRequest<BaseResponse>
{
    private const int UnknownPrice = 1099;

    public PurchasePlayStoreOpenRequest(StoreProduct product, string? backendProductId, string? shoppingCartId)
        : base(ApiEndpoints.PurchasePlayStoreOpen, addSession: true, handleBadConnection: true, showResponseErrorToUser: false)
    {
        var price = (product.Metadata?.LocalizedPrice ?? 0) * 100;
        AddField("product_id", product.Definition.Id);
        AddField("price", price == 0 ? UnknownPrice : price);
        AddField("currency", product.Metadata?.IsoCurrencyCode is { Length: > 0 } currency ? currency : "EUR");
        if (!string.IsNullOrEmpty(shoppingCartId)) AddField("shopping_cart_id", shoppingCartId);
        if (!string.IsNullOrEmpty(backendProductId)) AddField("shop_item_slug", backendProductId);
    }
}

/// <summary>Brings the backend the store's receipt, for which it credits the goods.</summary>
public sealed class PurchasePlayStoreCloseRequest : GenericRequest<ClosePurchaseResponse>
{
    /// <exception cref="Newtonsoft.Json.JsonException">The receipt is none of this kind of store.</exception>
    public PurchasePlayStoreCloseRequest(StoreProduct product)
        : base(ApiEndpoints.PurchasePlayStoreClose, addSession: true, handleBadConnection: true, showResponseErrorToUser: false)
    {
        var payload = JObject.Parse((string?)JObject.Parse(product.Receipt ?? "{}")["Payload"] ?? "");
        AddField("receipt", (string?)payload["json"] ?? throw new Newtonsoft.Json.JsonException("The receipt has no purchase data."));
        AddField("signature", (string?)payload["signature"]);
    }

    /// <summary>Wallet, inventory and subscriptions follow the purchase.</summary>
    protected override void HandleResponse(ClosePurchaseResponse finalResponse) => App.Instance.Session.Reload(true);
}

/// <summary>Fetches the reward of the shop's full payment bar.</summary>
public sealed class PaymentBarCollectRewardRequest()
    : GenericRequest<BaseResponse>(ApiEndpoints.PaymentBarRewardCollect, addSession: true, handleBadConnection: true, showResponseErrorToUser: false);
