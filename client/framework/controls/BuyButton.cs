/*
 * Finds a store product, writes its price on the label and starts its purchase on a tap. New data
 * goes through Follow, which drops the old product, listens for loaded products and looks the new
 * one up at once; the variants that retrieve the price also request a load, with limited retries,
 * if that found nothing. Every way to a price ends in SetPrizeLabel, which stores the product and
 * stops listening. ShowState then derives label and spinner from _product and _isBuying, so it has
 * to run after either changes.
 */
using Source.Core.L10n;
using Source.Core.Localization;
using Source.Core.Payment;

namespace Source.Components.Touch;

/// <summary>Shows what a product costs in the player's store, and buys it.</summary>
public class BuyButton : DefaultButton
{
    private const string Tag = "payment";
    private const int MostRetries = 3;

    public SkinableText? prizeLabel;

    /// <summary>Turns until the price is known, and while a purchase runs.</summary>
    public SceneObject? spinner;
    public bool triggerPurchaseOnClick = true;
    /// <summary>
    /// When false, the label keeps its own text and is visible before any product is known; only a
    /// running purchase hides it.
    /// </summary>
    public bool replaceLabelWithPrice = true;

    /// <summary>The price in the backend's cents; above 0 it finds the product.</summary>
    public int priceTier;
    public string productIdentifier = "";

    /// <summary>What is bought. A subscription shows the price of another product.</summary>
    public string purchaseProductIdentifier = "";
    public string shoppingCardId = "";
    public string shopItemSlug = "";
    public bool isSubscription;
    public bool suppressPurchaseSummary;
    /// <summary>
    /// Seconds between a failed load and the next attempt, the same for each retry.
    /// </summary>
    public int productLoadRetryDelay = 2;

    private StoreProduct? _product;
    private int _productReloadCount;
    private bool _destroyed, _isBuying;

    /// <summary>The price is shown.</summary>
    public event Action<StoreProduct>? ProductRetrieved;

    public string ProductIdentifier => productIdentifier;

    private static PaymentManager Payment => App.Instance.Payment;

    protected override void OnCreate()
    {
        base.OnCreate();
        // Data may have been set before this runs; a price found by then stays visible.
        if (_product == null) HidePrice();
    }

    /// <summary>A button that its scene describes needs no code.</summary>
    protected override void OnStart()
    {
        // A filled identifier means there is data already; setting it again would drop the product
        // and its price.
        if (purchaseProductIdentifier != "") return;
        if (priceTier > 0) SetBaseDataAndRetrievePrice(priceTier, shopItemSlug, shoppingCardId);
        else if (productIdentifier != "") SetBaseDataAndRetrievePrice(productIdentifier, shopItemSlug, shoppingCardId);
    }

    /// <summary>
    /// One identifier both finds the price and is bought. A missing slug or card becomes an empty
    /// string.
    /// </summary>
    public void SetBaseData(string storeProductIdentifier, string? itemSlug, string? cardId)
    {
        priceTier = 0; // of what it sold before
        (shopItemSlug, shoppingCardId) = (itemSlug ?? "", cardId ?? "");
        productIdentifier = purchaseProductIdentifier = storeProductIdentifier;
        Follow();
    }

    public void SetBaseData(int price, string? itemSlug, string? cardId)
    {
        SetBaseData(StoreHelper.GetProductIdentifier(price, true), itemSlug, cardId);
        // Has to come after the call above, which sets the tier to 0. With 499 the field goes to 0
        // and back to 499, so LoadProduct asks by price and not by identifier.
        priceTier = price;
    }

    public void SetBaseDataSubscription(int price, string productId, string? itemSlug)
    {
        (priceTier, shopItemSlug) = (price, itemSlug ?? "");
        (productIdentifier, purchaseProductIdentifier) = (StoreHelper.GetProductIdentifier(price, true), productId);
        // Set before Follow, which may write the label at once and needs to know whether to word
        // it as a monthly price.
        isSubscription = suppressPurchaseSummary = true;
        Follow();
    }

    public void SetBaseDataAndRetrievePrice(string storeProductIdentifier, string? itemSlug, string? cardId)
    {
        SetBaseData(storeProductIdentifier, itemSlug, cardId);
        // Follow may have found the product among those already loaded; then no request is needed.
        if (_product == null) LoadProduct();
    }

    public void SetBaseDataAndRetrievePrice(int price, string? itemSlug, string? cardId)
    {
        SetBaseData(price, itemSlug, cardId);
        if (_product == null) LoadProduct();
    }

    public void SetPrizeLabel(StoreProduct? product)
    {
        if (_destroyed) return;
        if (product == null)
        {
            Log.Error("BuyButton.SetPrizeLabel called with NULL product. " + SceneObject.GetScenePath(), Tag);
            return;
        }
        if (!product.AvailableToPurchase)
        {
            Log.Breadcrumb("Product-Data", Describe(product));
            Log.Error("BuyButton.SetPrizeLabel called with not availableToPurchase product. " + SceneObject.GetScenePath(), Tag);
            return;
        }
        // Only an accepted product ends the listening. After the early returns above, the next
        // batch of loaded products is still tried.
        Payment.ProductsLoaded -= OnProductsLoaded;
        _product = product;
        // Listeners run before the label has its new text and before the spinner goes.
        ProductRetrieved?.Invoke(product);
        var price = product.Metadata?.LocalizedPriceString ?? "";
        Log.Print("Display price on buy button: " + price, Tag);
        if (replaceLabelWithPrice && prizeLabel.IsAlive())
        {
            RemoveTranslation();
            prizeLabel.Value = isSubscription
                ? App.Instance.Localization.GetTranslatedText("subscription.price_per_month", new TextReplacement("amount", price)) : price;
        }
        ShowState();
    }

    protected override void ActualClick()
    {
        if (purchaseProductIdentifier == "")
        {
            Log.Breadcrumb("Buybutton path: " + SceneObject.GetScenePath());
            Log.Error("BuyButton - ActualClick() productIdentifier not set!", Tag);
            return;
        }
        // With triggerPurchaseOnClick off, a tap reaches only the click listeners of the base
        // class. While any purchase runs, no second one starts.
        if (!triggerPurchaseOnClick || Payment.IsPurchasing) return;
        _isBuying = true;
        // Listening and the busy state come before the purchase: if it ended within the call, the
        // end would otherwise be missed and the spinner would go on turning.
        Payment.Ended += OnEnded;
        ShowState();
        Payment.Purchase(purchaseProductIdentifier, shopItemSlug, shoppingCardId, !suppressPurchaseSummary, isSubscription);
    }

    protected override void OnDestroy()
    {
        _destroyed = true;
        if (!App.Instance.IsAlive()) return;
        Payment.ProductsLoaded -= OnProductsLoaded;
        Payment.Ended -= OnEnded;
    }

    private void OnEnded(string product)
    {
        // Each purchase subscribes anew, so this one has to go, or handlers would pile up.
        Payment.Ended -= OnEnded;
        _isBuying = false;
        ShowState();
    }

    /// <summary>Takes new data: what was shown for the old is no longer true.</summary>
    private void Follow()
    {
        (_product, _productReloadCount) = (null, 0);
        HidePrice();
        // Removing first keeps a single subscription however often the data changes.
        Payment.ProductsLoaded -= OnProductsLoaded;
        Payment.ProductsLoaded += OnProductsLoaded;
        // Last, because success unsubscribes; subscribing afterwards would leave the handler
        // attached.
        RefreshPrice();
    }

    private void OnProductsLoaded(StoreProduct[] products) => RefreshPrice();

    private void RefreshPrice()
    {
        if (Payment.GetProduct(productIdentifier) is { } product) SetPrizeLabel(product);
    }

    private void LoadProduct()
    {
        // Checked again because this also runs after a delay, in which the price may have arrived
        // or the button gone.
        if (_destroyed || _product != null) return;
        if (priceTier > 0) Payment.LoadProduct(priceTier, true, SetLoaded, Retry);
        else if (productIdentifier != "") Payment.LoadProduct(productIdentifier, SetLoaded, Retry, false);

        // The button may show something else by now.
        void SetLoaded(StoreProduct product)
        {
            if (product.Definition.Id == productIdentifier && _product == null) SetPrizeLabel(product);
        }
    }

    private void Retry()
    {
        if (_destroyed || _product != null) return;
        // The first three failures find counts of 0, 1 and 2 and each plan another load; the
        // fourth finds 3 and gives up, so four loads at most for one product. A later
        // ProductsLoaded can still bring the price.
        if (_productReloadCount >= MostRetries)
        {
            Log.Breadcrumb("Buybutton button maximum retry count",
                new() { ["priceTier"] = priceTier, ["productIdentifier"] = productIdentifier, ["scenePath"] = SceneObject.GetScenePath() });
            Log.Error("Buybutton maximum retry count reached");
            return;
        }
        this.DelayActionWithId("load", LoadProduct, productLoadRetryDelay);
        _productReloadCount++;
    }

    private void HidePrice()
    {
        if (replaceLabelWithPrice) RemoveTranslation();
        ShowState();
    }

    /// <summary>No translation may write over the price.</summary>
    private void RemoveTranslation()
    {
        if (prizeLabel?.SceneObject.GetComponent<LocalizedText>() is { } translation) translation.Destroy();
    }

    private void ShowState()
    {
        // Label and spinner are opposites: a known product shows the label, a purchase swaps it
        // for the spinner, and its end swaps them back.
        bool isReady = !_isBuying && (_product != null || !replaceLabelWithPrice);
        if (prizeLabel.IsAlive()) prizeLabel.SceneObject.SetActive(isReady);
        if (spinner.IsAlive()) spinner.SetActive(!isReady);
    }

    private static Dictionary<string, object?> Describe(StoreProduct product)
    {
        var notes = new Dictionary<string, object?>
        {
            ["id: "] = product.Definition.Id, ["type: "] = product.Definition.Type, ["enabled: "] = true,
            ["availableToPurchase: "] = product.AvailableToPurchase, ["hasReceipt: "] = product.HasReceipt, ["transactionID: "] = product.TransactionId,
        };
        // Without metadata the three price entries are left out of the notes.
        if (product.Metadata is { } metadata)
            (notes["localizedTitle: "], notes["localizedPrice: "], notes["isoCurrencyCode: "]) = (metadata.LocalizedTitle, metadata.LocalizedPrice, metadata.IsoCurrencyCode);
        return notes;
    }
}
