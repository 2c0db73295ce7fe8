/*
 * Shows an offer priced in jokers and places the order when it is tapped. One of the Initialize
 * overloads has to run first, since it stores the price that Buy uses. Buy closes the screen, then
 * either leaves the matter to the joker bailout or sends the exchange request.
 */
using Source.Events.DailyBonusCalendar.Network;

namespace Source.Events.DailyBonusCalendar.Components.Shop;

/// <summary>Something that the calendar sells for jokers.</summary>
public sealed class PurchaseItem : Component
{
    public LocalizedText? amount, desc;
    public SkinableText? prize;

    private int _jokerPrice;

    /// <summary>The player went to buy jokers.</summary>
    public static event Action? OnJokerBailout;

    public void Initialize(DataResponse.JokerExchangeConfig jokerExchange)
    {
        amount?.SetReplacements("amount", jokerExchange.Amount.ToChipString(), "", "");
        Show(jokerExchange.Amount, jokerExchange.Joker);
    }

    public void Initialize(DataResponse.Booster booster) => Show(booster.Spins, booster.Jokers);

    private void Show(int brings, int costs)
    {
        desc?.SetReplacements("amount", brings.ToChipString(), "", "");
        prize!.Value = costs.ToChipString();
        _jokerPrice = costs;
    }

    /// <summary>
    /// The two tap handlers differ only in the request they build; the closing, the bailout check
    /// and the price are common to both.
    /// </summary>
    public void OnTapBuyButton() => Buy(static price => new ExchangeJokersRequest(price));

    public void OnTapBoosterBuyButton() => Buy(static price => new ExchangeJokersRequest(price, false));

    private void Buy(Func<int, InitDataRequest> order)
    {
        var screen = SceneObject.Scene!.GetSceneController()!;
        if (screen.IsClosing) return; // a second tap buys nothing
        App.Instance.Scenes.CloseScene(screen, true);
        // A true result means that the bailout has taken over, so no order goes out. Otherwise the
        // request is sent without waiting for its answer.
        if (!App.Instance.Data.User.TryJokerBailout(_jokerPrice, Bailout)) _ = order(_jokerPrice).SendAsync();
    }

    public static void Bailout() => OnJokerBailout?.Invoke();
}
