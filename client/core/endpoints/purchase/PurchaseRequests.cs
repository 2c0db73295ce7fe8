using Newtonsoft.Json.Linq;
using Source.Core.Payment;
using Source.Network.Endpoints.Purchase.Response;

namespace Source.Network.Endpoints.Purchase;

/// <summary>Tells the backend what the player is about to buy, before the store asks him to pay. Each store has a pair of requests of its own.</summary>
public abstract class PurchaseOpenRequest(string path) : GenericRequest<BaseResponse>(path)
{
    private protected void AddOrder(string? backendProductId, string? shoppingCartId)
    {
        if (!string.IsNullOrEmpty(shoppingCartId)) AddField("shopping_cart_id", shoppingCartId);
        if (!string.IsNullOrEmpty(backendProductId)) AddField("shop_item_slug", backendProductId);
    }
}

/// <summary>Brings the backend the store's receipt, for which it credits the goods.</summary>
public abstract class PurchaseCloseRequest(string path) : GenericRequest<ClosePurchaseResponse>(path)
{
    /// <exception cref="Newtonsoft.Json.JsonException">The receipt is none of this kind of store.</exception>
    private protected static string PayloadOf(StoreProduct product) =>
        (string?)JObject.Parse(product.Receipt ?? "{}")["Payload"] ?? throw new Newtonsoft.Json.JsonException("The receipt has no payload.");

    /// <summary>Wallet, inventory and subscriptions follow the purchase.</summary>
    protected override void HandleResponse(ClosePurchaseResponse finalResponse) => App.Instance.Session.Reload(true);
}

/// <summary>The purchase pipeline uses this pair for every store whose receipts are signed like this one's.</summary>
public sealed class PurchasePlayStoreOpenRequest : PurchaseOpenRequest
{
    private const int UnknownPrice = 1099;

    public PurchasePlayStoreOpenRequest(StoreProduct product, string? backendProductId, string? shoppingCartId) : base(ApiEndpoints.PurchasePlayStoreOpen)
    {
        var price = (product.Metadata?.LocalizedPrice ?? 0) * 100;
        AddField("product_id", product.Definition.Id);
        AddField("price", price == 0 ? UnknownPrice : price);
        AddField("currency", product.Metadata?.IsoCurrencyCode is { Length: > 0 } currency ? currency : "EUR");
        AddOrder(backendProductId, shoppingCartId);
    }
}

public sealed class PurchasePlayStoreCloseRequest : PurchaseCloseRequest
{
    public PurchasePlayStoreCloseRequest(StoreProduct product) : base(ApiEndpoints.PurchasePlayStoreClose)
    {
        var payload = JObject.Parse(PayloadOf(product));
        AddField("receipt", (string?)payload["json"] ?? throw new Newtonsoft.Json.JsonException("The receipt has no purchase data."));
        AddField("signature", (string?)payload["signature"]);
    }
}

/// <summary>This store's price is sent as it is.</summary>
public sealed class PurchaseAppleOpenRequest : PurchaseOpenRequest
{
    public PurchaseAppleOpenRequest(StoreProduct product, string? backendProductId, string? shoppingCartId) : base(ApiEndpoints.PurchaseITunesOpen)
    {
        AddField("product_id", product.Definition.Id);
        AddField("price", product.Metadata?.LocalizedPrice ?? 0);
        if (product.Metadata?.IsoCurrencyCode is { Length: > 0 } currency) AddField("currency", currency);
        AddOrder(backendProductId, shoppingCartId);
    }
}

public sealed class PurchaseAppleCloseRequest : PurchaseCloseRequest
{
    public PurchaseAppleCloseRequest(StoreProduct product) : base(ApiEndpoints.PurchaseITunesClose) => AddField("receipt", PayloadOf(product));
}

public sealed class PurchaseWindowsOpenRequest : PurchaseOpenRequest
{
    public PurchaseWindowsOpenRequest(StoreProduct product, string? backendProductId, string? shoppingCartId) : base(ApiEndpoints.PurchaseWindowsStoreOpen)
    {
        AddField("product_id", product.Definition.Id);
        AddOrder(backendProductId, shoppingCartId);
    }
}

public sealed class PurchaseWindowsCloseRequest : PurchaseCloseRequest
{
    public PurchaseWindowsCloseRequest(StoreProduct product) : base(ApiEndpoints.PurchaseWindowsStoreClose)
    {
        AddField("receipt", PayloadOf(product));
        AddField("sandbox", PaymentManager.WindowsMockBillingEnabled);
    }
}

/// <summary>Fetches the reward of the shop's full payment bar.</summary>
public sealed class PaymentBarCollectRewardRequest() : GenericRequest<BaseResponse>(ApiEndpoints.PaymentBarRewardCollect)
{
    protected internal override string Changes => "shop/initData";
}
