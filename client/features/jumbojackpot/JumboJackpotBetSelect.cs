using Engine;
using Source.Components.Common;
using Source.Core;
using Source.Core.Payment;
using Source.Data;
using Source.Features.JackpotBet;
using Source.Network.Endpoints.Games;
using Source.Utils;
using TavoNative;

namespace Source.Features.JumboJackpot;

/// <summary>Offers spins for the jackpot first, with their price in the player's store. Who wants none plays without it.</summary>
public sealed class JumboJackpotBetSelect : JackpotBetSelect
{
    private const double RetryDelay = 2;

    public SceneObject? buyView, betView;
    public LocalizedText? offer;
    public DefaultButton? buyButton, continueButton;

    private JackpotConfig.JumboData? _data;

    public override void Setup(Game game, PlayResponse.PlaySessionData sessionData, Action<long> betSelectCallback)
    {
        base.Setup(game, sessionData, betSelectCallback);
        _data = sessionData.Jackpots?.FirstOrDefault()?.Jumbo;
        buyButton!.Clicked += Buy;
        continueButton!.Clicked += () => OnSelectBet(0);
        offer?.SetReplacements("spins", _data?.Config?.Spins.ToString(), "money", "...");
        Feature.Instance.JumboJackpotChanged += OnJumboJackpotChanged;
        LoadPrice();
        ShowOffer(_data is { Activated: false, RemainingSpins: 0 } or null);
    }

    protected override void SetBetSizes() => SetBetSizes(_ => (false, false));

    private void ShowOffer(bool isOffered)
    {
        buyView?.SetActive(isOffered);
        betView?.SetActive(!isOffered);
    }

    private void LoadPrice()
    {
        if (_data?.Config?.ShopItem is not { MobileUsdPrice: > 0 and var price }) return;
        App.Instance.Payment.LoadProduct(price, true, ShowPrice, () =>
        {
            if (this.IsAlive()) this.DelayActionWithId("price", LoadPrice, RetryDelay);
        });
    }

    private void ShowPrice(StoreProduct product)
    {
        if (this.IsAlive()) offer?.AddReplacement("money", product.Metadata?.LocalizedPriceString);
    }

    private void Buy()
    {
        if (_data != null) Feature.BuySpinsAsync(_data);
        else Log.Error("Jumbo Data missing! Can't purchase jumbo-jackpot spins for " + Game.Slug);
    }

    private void OnJumboJackpotChanged(JackpotConfig.JumboData data)
    {
        if (data.GameSlug == Game.Slug && data.Activated) ShowOffer(false);
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        Feature.Instance?.JumboJackpotChanged -= OnJumboJackpotChanged;
    }
}
