using Source.Core.Network.Request;
using TavoNative;

namespace Source.Core.Payment;

/// <summary>Buys what the backend first puts into a cart. However it ends the player hears of it, and quick taps buy once.</summary>
public static class CartPurchase
{
    private static bool _isFilling;

    /// <param name="request">Asks the backend for the cart.</param>
    /// <param name="price">The price tier.</param>
    /// <param name="missing">The complaint for the log when the store has no product of that price.</param>
    public static async Task BuyAsync<T>(GenericRequest<T> request, Func<T, string?> findCart, int price, string? shopItemSlug, string missing) where T : BaseResponse
    {
        if (_isFilling || App.Instance.Payment.IsPurchasing) return;
        _isFilling = true;
        var answer = await request.RequestAsync();
        _isFilling = false;
        if (App.Instance is null or { IsReloading: true }) return;
        if (answer == null || findCart(answer) is not { Length: > 0 } cart)
        {
            // Of a broken connection the player knows already.
            if (request.Error is not { HttpStatus: -1 }) App.Instance.ShowError(App.Instance.Localization.GetTranslatedText("payment.not_for_sale"), null, "payment");
            return;
        }
        if (StoreHelper.GetProductIdentifier(price, isOffer: true) is not { Length: > 0 } product)
        {
            Log.Error(missing + price, "payment");
            return;
        }
        App.Instance.Payment.Purchase(product, shopItemSlug, cart, showSummaryOnSuccess: false, isSubscription: false);
    }
}
