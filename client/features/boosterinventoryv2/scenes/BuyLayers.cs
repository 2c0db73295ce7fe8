/*
 * Drives the popups that sell spins of a booster for chips, jokers or real money, and those shown
 * when chips or jokers run short. Initialize wires the buttons and fills in the texts; a sale
 * takes its booster from the scene parameter and leaves the price to the subclass through
 * ShowPrice. The chip and joker popups close themselves before they order, while the real money
 * popup hands the shop item to its BuyButton. The shortage popups lead to the shop instead.
 * Wallets are read from the shared user data at each use.
 */
using Source.Components.Touch;
using Source.Core.Data;
using Source.Features.BoosterInventoryV2.Components;
using Source.Features.BoosterInventoryV2.Network;

namespace Source.Features.BoosterInventoryV2.Scenes;

/// <summary>A popup about money: what the player has comes in from the side.</summary>
public abstract class MoneyLayer : SceneController
{
    /// <summary>
    /// Anchored x of the purse: it travels from 290 to -221.5, which is 511.5 units to the left.
    /// </summary>
    private const float Outside = 290, Inside = -221.5f;

    public DefaultButton? cancelBtn;
    public SkinableText? balance;

    protected static UserData User => App.Instance.Data.User;

    /// <summary>
    /// An override has to call this one, or the cancel button stays without effect.
    /// </summary>
    public override void Initialize(SceneParameter parameter) => cancelBtn!.Clicked += CloseScene;

    protected void ShowBalance(string amount)
    {
        balance!.Value = amount;
        // What slides is the parent of the text, so the text must sit directly beneath the box of
        // the purse.
        var purse = balance.SceneObject.Parent!.Box!;
        purse.SetAnchorPosX(Outside);
        purse.MoveXTo(Inside, 0.5).SetEase(Ease.OutBack);
    }
}

/// <summary>Asks whether the player wants more spins of a booster.</summary>
public abstract class BuyLayer : MoneyLayer
{
    public BoosterIcon? boosterIcon;
    public SkinableText? boosterName;

    /// <summary>Points from the old number of spins to that of the sale.</summary>
    public SceneObject? saleArrow;
    public LocalizedText? oldSpinAmountTxt, spinsAmountTxt;

    protected BoosterData? Booster { get; private set; }

    /// <summary>
    /// A subclass adds its part in ShowPrice, which runs last and is reached only when Booster and
    /// its Buy are there.
    /// </summary>
    public sealed override void Initialize(SceneParameter parameter)
    {
        base.Initialize(parameter);
        if (!parameter.ContainsKey("booster")) return;
        Booster = parameter.GetValueAs<BoosterData>("booster");
        if (Booster?.Buy is not { } buy)
        {
            Log.Error("BoosterData must be not null : " + Booster?.Type);
            CloseScene();
            return;
        }
        // An offer from just before the sale knows no former number.
        int? before = Feature.HasSaleBooster ? buy.SpinsWas : null;
        saleArrow!.SetActive(before != null);
        oldSpinAmountTxt!.SceneObject.SetActive(before != null);
        if (before != null) oldSpinAmountTxt.SetReplacements("amount", $"{before}", "", "");
        spinsAmountTxt!.SetReplacements("amount", buy.Spins.ToString(), "", "");
        var reward = Booster.ToReward();
        boosterIcon!.Reward = reward;
        boosterName!.Value = reward.Name;
        ShowPrice(buy);
    }

    protected abstract void ShowPrice(Buy buy);

    /// <summary>
    /// Not awaited, and the result is dropped: the callers have already asked the popup to close.
    /// Booster must be set.
    /// </summary>
    protected void Order() => _ = Feature.Instance.SendBuyUserBoosterRequest(Booster!.Type!, Booster.Multiplier!);
}

public sealed class BuyWithChipsLayer : BuyLayer
{
    public DefaultButton? buyBtn;
    public SkinableText? chipsAmount;
    public LocalizedText? buyNowTxt;

    /// <summary>
    /// The button is wired before the price is looked at, so it also answers when no chip price
    /// came.
    /// </summary>
    protected override void ShowPrice(Buy buy)
    {
        buyBtn!.Clicked += BuySpins;
        ShowBalance(User.WalletChips.ToChipString());
        if (buy.Chips is not { } price) return;
        chipsAmount!.Value = price.ToNarrowChipString();
        buyNowTxt?.SetReplacements("amount", chipsAmount.Value, "", "");
    }

    /// <summary>
    /// Compares the price with the wallet at the tap, not with the balance shown. At a price of
    /// 500, a wallet of 500 orders at once and one of 499 goes on to OpenBuySpinsLayer, as does a
    /// booster without a chip price.
    /// </summary>
    public void BuySpins()
    {
        // Keeps a second tap during the closing from ordering again.
        if (IsClosing) return;
        CloseScene();
        // He may have played on meanwhile.
        if (Booster!.Buy!.Chips is { } price && User.WalletChips >= price) Order();
        else Feature.Instance.OpenBuySpinsLayer(Booster, BoosterPurchaseTypes.Chips);
    }
}

public sealed class BuyWithJokerLayer : BuyLayer
{
    public DefaultButton? buyBtn;
    public SkinableText? jokerAmount;
    public LocalizedText? buyNowTxt;

    protected override void ShowPrice(Buy buy)
    {
        buyBtn!.Clicked += BuySpins;
        // At least two digits: 7 jokers read 07.
        ShowBalance(User.WalletJoker.ToString("00"));
        if (buy.Joker is not { } price) return;
        jokerAmount!.Value = price.ToString();
        buyNowTxt?.SetReplacements("amount", jokerAmount.Value, "", "");
    }

    public void BuySpins()
    {
        if (IsClosing) return;
        CloseScene();
        // Ordered only if there is a joker price and TryJokerBailout returns false; the callback
        // it gets does nothing.
        if (Booster!.Buy!.Joker is { } price && !User.TryJokerBailout(price, () => { })) Order();
    }
}

/// <summary>The store's own dialog comes after this one.</summary>
public sealed class BuyWithRealMoneyLayer : BuyLayer
{
    public BuyButton? buyBtn;

    protected override void ShowPrice(Buy buy)
    {
        // Order is not used here: the tap closes the popup, and the button itself knows the item
        // by its price in cents and its slug.
        buyBtn!.Clicked += CloseScene;
        if (buy.ShopItem is { } item) buyBtn.SetBaseDataAndRetrievePrice(item.PriceCents, item.Slug, null);
        else Log.Error("Shop Item must be not null");
    }
}

/// <summary>Leads whoever has too little to the shop.</summary>
public abstract class ShortageLayer : MoneyLayer
{
    public DefaultButton? toShopBtn;

    protected abstract string Shelf { get; }
    protected abstract long Wallet { get; }

    public sealed override void Initialize(SceneParameter parameter)
    {
        base.Initialize(parameter);
        toShopBtn!.Clicked += OpenShop;
        // Where there is no shop to go to, only the cancel button remains.
        toShopBtn.SceneObject.SetActive(App.Instance.Scenes.Helper.HasShop);
        ShowBalance(Wallet.ToChipString());
    }

    public void OpenShop()
    {
        if (IsClosing) return;
        App.Instance.Scenes.ShowOverlayScene(SceneHelper.Shop, new SceneParameter("goto", Shelf));
        CloseScene();
    }
}

public sealed class OutOfChipsLayer : ShortageLayer
{
    protected override string Shelf => "chips";
    protected override long Wallet => User.WalletChips;
}

public sealed class OutOfJokersLayer : ShortageLayer
{
    protected override string Shelf => "joker";
    protected override long Wallet => User.WalletJoker;
}
