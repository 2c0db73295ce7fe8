using Source.Core.Payment;

namespace Source.Features.Piggybank.Components;

/// <summary>Shows the price of a stage. A tap tells, and buys nothing by itself: the pig needs a cart first.</summary>
public sealed class BuyButton : Source.Components.Touch.BuyButton
{
    public event Action? BuyButtonClicked;

    protected override void ActualClick() => BuyButtonClicked?.Invoke();
}

/// <summary>What the player can do with the pig now: play on, buy it, or have it for nothing.</summary>
public sealed class ActionButtons : Component
{
    public DefaultButton? playNowButton, free;
    public SceneObject? buyNowHeader;
    public BuyButton? buyNowButton;

    /// <summary>Stands in the buttons' place from the tap until it is paid.</summary>
    public SceneObject? busy;

    private bool _canBuy, _isFree;

    public event Action? BuyButtonClicked;

    protected override void OnCreate()
    {
        free?.Clicked += OnClicked;
        buyNowButton?.BuyButtonClicked += OnClicked;
    }

    protected override void OnDestroy()
    {
        free?.Clicked -= OnClicked;
        buyNowButton?.BuyButtonClicked -= OnClicked;
    }

    private void OnClicked() => BuyButtonClicked?.Invoke();

    public void Init(bool buyOptionAvailable, bool isFree)
    {
        (_canBuy, _isFree) = (buyOptionAvailable, isFree);
        ShowBusy(false);
    }

    public void DisplayPrice(int price)
    {
        if (price > 0) buyNowButton?.SetBaseDataAndRetrievePrice(StoreHelper.GetProductIdentifier(price, true), null, null);
    }

    public void ShowBusy(bool isBusy)
    {
        busy?.SetActive(isBusy);
        playNowButton?.SceneObject.SetActive(!isBusy && !_canBuy);
        free?.SceneObject.SetActive(!isBusy && _canBuy && _isFree);
        buyNowHeader?.SetActive(_canBuy && !_isFree);
        buyNowButton?.SceneObject.SetActive(!isBusy && _canBuy && !_isFree);
    }
}
