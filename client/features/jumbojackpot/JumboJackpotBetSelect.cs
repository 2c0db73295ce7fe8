/*
 * Offers spins for money below the bet selection and hides the offer once they are activated.
 * SetupOffer shows it with a placeholder for the price, which LoadPrice replaces as soon as the
 * store has answered.
 */
using Source.Core.Payment;
using Source.Features.JackpotBet;
using Source.Network.Endpoints.Games;

namespace Source.Features.JumboJackpot;

/// <summary>Spins for this jackpot cost money: the offer names their price in the player's store.</summary>
public sealed class JumboJackpotBetSelect : SpinOfferBetSelect
{
    private const double RetryDelay = 2;

    private JackpotConfig.JumboData? _data;

    protected override void SetupOffer(JackpotConfig? jackpot)
    {
        _data = jackpot?.Jumbo;
        offer?.SetReplacements("spins", _data?.Config?.Spins.ToString(), "money", "...");
        Feature.Instance.JumboJackpotChanged += OnJumboJackpotChanged;
        LoadPrice();
        // Spins that are left hide the offer even if they aren't activated yet; missing data shows
        // it.
        ShowOffer(_data is { Activated: false, RemainingSpins: 0 } or null);
    }

    private void LoadPrice()
    {
        // Without a price above zero the store isn't asked, and the "..." stays.
        if (_data?.Config?.ShopItem is not { MobileUsdPrice: > 0 and var price }) return;
        App.Instance.Payment.LoadProduct(price, true, ShowPrice, () =>
        {
            // Asks again every two seconds until the store answers or this object is gone.
            if (this.IsAlive()) this.DelayActionWithId("price", LoadPrice, RetryDelay);
        });
    }

    private void ShowPrice(StoreProduct product)
    {
        if (this.IsAlive()) offer?.AddReplacement("money", product.Metadata?.LocalizedPriceString);
    }

    protected override void Buy()
    {
        if (_data != null) Feature.BuySpinsAsync(_data);
        else Log.Error("Jumbo Data missing! Can't purchase jumbo-jackpot spins for " + Game.Slug);
    }

    private void OnJumboJackpotChanged(JackpotConfig.JumboData data)
    {
        // A push only hides the offer; SetupOffer alone can show it.
        if (data.GameSlug == Game.Slug && data.Activated) ShowOffer(false);
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        Feature.Instance?.JumboJackpotChanged -= OnJumboJackpotChanged;
    }
}
