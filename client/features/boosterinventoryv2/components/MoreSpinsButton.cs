/*
 * Shows one of three buttons, by the way of payment, and writes the price on it. Initialize hooks
 * up the buttons once, lets DefineButton choose the visible one and then fills in its price. A tap
 * on any of them raises the one Clicked event, and its listener decides what to open.
 */
using Source.Components.Touch;
using Source.Features.BoosterInventoryV2.Network;

namespace Source.Features.BoosterInventoryV2.Components;

/// <summary>Asks for more spins, and shows the price in whatever it is paid. It buys nothing itself.</summary>
public sealed class MoreSpinsButton : Component
{
    public DefaultButton? chipsBtn, jokerBtn;
    public BuyButton? realMoneyBtn;

    /// <summary>
    /// Initialize may run again for each refresh of its owner. Without this flag every run would
    /// add another handler, and after two runs one tap would raise Clicked twice.
    /// </summary>
    private bool _isListening;

    public event Action? Clicked;

    public void Initialize(Buy? buy, BoosterPurchaseTypes purchaseType)
    {
        if (buy == null) return;
        Listen();
        DefineButton(purchaseType);
        // The order of the cases matters: each guarded one takes a price that is there, and the
        // plain one after it catches the same type without a price. Chips with buy.Chips null thus
        // ends in the log, and the text stays as it was.
        switch (purchaseType)
        {
            case BoosterPurchaseTypes.Chips when buy.Chips is { } chips:
                SetPrice(chipsBtn, chips.ToNarrowChipString());
                break;
            case BoosterPurchaseTypes.Chips:
                Log.Error("Buy.Chips doesn't have a value when buy method is Chips.");
                break;
            case BoosterPurchaseTypes.Jokers when buy.Joker is { } jokers:
                SetPrice(jokerBtn, jokers.ToString());
                break;
            case BoosterPurchaseTypes.Jokers:
                Log.Error("Buy.Joker doesn't have a value when buy method is Joker.");
                break;
            case BoosterPurchaseTypes.RealMoney when buy.ShopItem is { } item:
                realMoneyBtn?.SetBaseDataAndRetrievePrice(item.PriceCents, item.Slug, null);
                break;
            case BoosterPurchaseTypes.RealMoney:
                Log.Error("ShopItem cannot be null when buy method is RealMoney!");
                break;
        }
    }

    public void DefineButton(BoosterPurchaseTypes purchaseType)
    {
        // The type None matches none of the three, so all buttons are hidden.
        chipsBtn?.SceneObject.SetActive(purchaseType == BoosterPurchaseTypes.Chips);
        jokerBtn?.SceneObject.SetActive(purchaseType == BoosterPurchaseTypes.Jokers);
        realMoneyBtn?.SceneObject.SetActive(purchaseType == BoosterPurchaseTypes.RealMoney);
    }

    private void Listen()
    {
        if (_isListening) return;
        _isListening = true;
        foreach (var button in new[] { chipsBtn, jokerBtn, realMoneyBtn }) button?.Clicked += () => Clicked?.Invoke();
    }

    private static void SetPrice(DefaultButton? button, string price) => button?.SceneObject.GetComponentInChildren<SkinableText>(includeInactive: true)?.Value = price;
}
