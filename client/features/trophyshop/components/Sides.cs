/*
 * Draws the sides of a painting: a front with price and stock, a back that asks for the purchase
 * and a back that describes the piece. They neither turn nor buy; they pass taps on as events, and
 * their owner shows and hides them. Initialize and Set add click handlers, so each belongs to one
 * call per object, while later changes of trophies or stock go through Refresh.
 */
using Source.Features.TrophyShop.Network.Response;

namespace Source.Features.TrophyShop.Components;

/// <summary>A side that shows a price: as one that can be paid, or as one that can't yet.</summary>
public abstract class PriceSide : Component
{
    public SkinableText? availablePrice, unavailablePrice;
    public SceneObject? @lock;

    public void Show() => SceneObject.SetActive(true);
    public void Hide() => SceneObject.SetActive(false);

    protected bool SetPriceVisuals(int userTrophyAmount, GetItemsResponse.Info trophyInfo)
    {
        // Owning exactly the price is enough: 500 trophies pay for a piece of 500, 499 do not.
        bool isAffordable = userTrophyAmount >= trophyInfo.Prize;
        var price = trophyInfo.Prize.ToChipString();
        availablePrice?.Value = $"{price} {TextIcons.Trophy}";
        unavailablePrice?.Value = $"{price} {TextIcons.TrophyPremiumShopUnavailable}";
        ShowPrices(isAffordable, !isAffordable);
        return isAffordable;
    }

    /// <summary>With the plates on which they stand.</summary>
    protected void ShowPrices(bool available, bool unavailable)
    {
        // The lock goes with the unavailable price, so passing false twice clears both plates and
        // the lock.
        availablePrice?.SceneObject.Parent!.SetActive(available);
        unavailablePrice?.SceneObject.Parent!.SetActive(unavailable);
        @lock?.SetActive(unavailable);
    }
}

/// <summary>The painting: what is for sale, its price, and how many are left.</summary>
public sealed class Front : PriceSide
{
    public RewardItem? itemIcon;

    /// <summary>Shown through its plate.</summary>
    public SkinableText? itemAmount;
    public DefaultButton? infoButton, button;
    public SceneObject? boughtMessage, boughtCheckmark;
    public TweenAnimation? iconAnim;
    public ImageFX? iconFx;

    public event Action? Clicked, InfoClicked;

    public void Initialize(int userTrophyAmount, GetItemsResponse.Info trophyInfo)
    {
        var reward = trophyInfo.Rewards.FirstOrDefault()?.ToReward();
        itemIcon?.Set(reward);
        // A single piece shows its title where a larger reward shows its amount. Without a reward
        // the pattern does not match and the text stays untouched.
        if (reward is { Amount: <= 1 }) itemIcon?.SetAmountText(trophyInfo.Title.AsTyped());
        infoButton?.Clicked += () => InfoClicked?.Invoke();
        button?.Clicked += () =>
        {
            // Read at the moment of the tap, not when the handler is added.
            if (!trophyInfo.IsSoldOut) Clicked?.Invoke();
        };
        SetAvailabilityVisuals(userTrophyAmount, trophyInfo);
    }

    public void SetAvailabilityVisuals(int userTrophyAmount, GetItemsResponse.Info trophyInfo)
    {
        // The price call stands first so that it runs for sold-out pieces too. It turns one of the
        // plates on, which is why the next line has to come after it to hide them again.
        bool canBuy = SetPriceVisuals(userTrophyAmount, trophyInfo) && !trophyInfo.IsSoldOut;
        if (trophyInfo.IsSoldOut) ShowPrices(false, false);
        button?.Interactable = canBuy;
        // Only a limited piece with some left shows its count; an unlimited or sold-out one hides
        // the plate.
        ShowAmount(trophyInfo.IsAmountLimited && !trophyInfo.IsSoldOut);
        itemAmount?.Value = trophyInfo.AmountLeft.ToCountText();
        boughtCheckmark?.SetActive(trophyInfo.IsSoldOut);
        boughtMessage?.SetActive(trophyInfo.IsSoldOut);
    }

    /// <summary>
    /// With bought set, only the plates of amount and price go. The message and the checkmark wait
    /// for SetAsPurchased, so that they don't appear before the reward has flown off.
    /// </summary>
    public void Refresh(int userTrophyAmount, GetItemsResponse.Info trophyInfo, bool bought)
    {
        if (!bought)
        {
            SetAvailabilityVisuals(userTrophyAmount, trophyInfo);
            return;
        }
        ShowAmount(false);
        ShowPrices(false, false);
    }

    /// <summary>The reward alone, as it leaves the wall.</summary>
    public void ShowOnlyReward()
    {
        boughtMessage?.SetActive(false);
        boughtCheckmark?.SetActive(false);
        Show();
        // Restarted rather than resumed, so the icon's animation runs from its beginning.
        iconAnim?.Tween?.Restart();
        iconFx?.Play();
    }

    public void SetAsPurchased()
    {
        Show();
        boughtMessage?.SetActive(true);
        boughtCheckmark?.SetActive(true);
    }

    private void ShowAmount(bool isShown) => itemAmount?.SceneObject.Parent!.SetActive(isShown);
}

/// <summary>Asks whether the player wants to pay.</summary>
public sealed class BackBuy : PriceSide
{
    public DefaultButton? cancel, confirm;

    /// <summary>Stands in the place of the yes while the backend is asked.</summary>
    public SceneObject? busy;

    public event Action? Confirm, Cancel;

    public bool IsActive => SceneObject.ActiveInHierarchy;

    public void Set(int userTrophyAmount, GetItemsResponse.Info trophyInfo)
    {
        // The back is itself turned by 180 degrees, so it reads the right way round once the whole
        // painting has turned by 180; without this its text would be mirrored.
        Transform.LocalRotation = Transform.LocalRotation with { Y = 180 };
        SetPriceVisuals(userTrophyAmount, trophyInfo);
        confirm?.Clicked += () => Confirm?.Invoke();
        cancel?.Clicked += () => Cancel?.Invoke();
    }

    public void Refresh(int userTrophyAmount, GetItemsResponse.Info trophyInfo) => SetPriceVisuals(userTrophyAmount, trophyInfo);

    /// <summary>
    /// The yes is hidden to make room for the busy sign, while cancel stays visible but can't be
    /// tapped. Passing false restores both.
    /// </summary>
    public void ShowBusy(bool isBusy)
    {
        busy?.SetActive(isBusy);
        confirm?.SceneObject.SetActive(!isBusy);
        cancel?.Interactable = !isBusy;
    }
}

/// <summary>Tells what the piece is.</summary>
public sealed class BackInfo : Component
{
    public DefaultButton? close;
    public SkinableText? title, description;

    public event Action? Close;

    /// <summary>
    /// Fills in the description only; the title is written by the painting that owns this side.
    /// </summary>
    public void Set(string text)
    {
        Transform.LocalRotation = Transform.LocalRotation with { Y = 180 };
        description?.Value = text.AsTyped();
        close?.Clicked += () => Close?.Invoke();
    }

    public void Show() => SceneObject.SetActive(true);
    public void Hide() => SceneObject.SetActive(false);
}
