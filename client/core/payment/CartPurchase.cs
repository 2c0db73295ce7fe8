namespace Source.Core.Payment;

/// <summary>Buys what the backend first puts into a cart. However it ends the player hears of it, and quick taps buy once.</summary>
public static class CartPurchase
{
    /// <summary>Whose request is on its way; an application that began anew doesn't wait for it.</summary>
    private static App? _filling;

    /// <param name="request">Asks the backend for the cart.</param>
    /// <param name="price">The price tier.</param>
    /// <param name="missing">The complaint for the log when the store has no product of that price.</param>
    public static async Task BuyAsync<T>(GenericRequest<T> request, Func<T, string?> findCart, int price, string? shopItemSlug, string missing) where T : BaseResponse
    {
        var app = App.Instance;
        if (_filling == app || app.Payment.IsPurchasing) return;
        _filling = app;
        var answer = await request.RequestAsync();
        if (_filling == app) _filling = null;
        if (App.Instance != app) return;
        if (answer == null || findCart(answer) is not { Length: > 0 } cart)
        {
            // Of a broken connection the player knows already.
            if (request.Error is not { HttpStatus: -1 }) app.ShowError(app.Localization.GetTranslatedText("payment.not_for_sale"), null, "payment");
            return;
        }
        if (StoreHelper.GetProductIdentifier(price, isOffer: true) is not { Length: > 0 } product)
        {
            Log.Error(missing + price, "payment");
            return;
        }
        app.Payment.Purchase(product, shopItemSlug, cart, showSummaryOnSuccess: false, isSubscription: false);
    }
}
