/*
 * Runs the panel with the two offers and pays for them. Initialize must come first: it closes the
 * panel and binds the buttons. Show and Hide then switch between offers and explanation, while the
 * tasks beside them are faded by separate calls. The red way sends a request and reports through
 * onRed or the trouble popup; the gold way only waits for the payment's success event and reloads
 * the scene if the chest is not gold yet.
 */
using Source.Components.Touch;
using Source.Core.Payment;
using Source.Features.RuvezezsChest.Network.Response;

namespace Source.Features.RuvezezsChest.Components;

/// <summary>Offers a richer chest: red for a joker, golden for money.</summary>
public sealed class UpgradeChest : Component
{
    private const double FadeTime = 0.25;
    private const int RedCosts = 1;

    public DefaultButton? backButton, redButton;
    public BuyButton? goldButton;

    /// <summary>What the golden chest is; without a price there is none.</summary>
    public SceneObject? goldOffer;
    public SceneObject? help;
    public CanvasGroup? holder, challenges;
    public Headline? headline;
    public SkinableText? jokerAmount;

    /// <summary>The joker has been paid.</summary>
    public Listeners onRed = new();

    /// <summary>Nothing was paid, for the backend did not answer.</summary>
    public Popup? trouble;

    /// <summary>
    /// _isBound keeps a second Initialize from binding the buttons twice; _isPaying drops further
    /// taps while a request is under way.
    /// </summary>
    private bool _isBound, _isPaying;

    public bool IsOpen { get; private set; }

    public void Initialize(ChestResponse.UpgradeData? data)
    {
        IsOpen = false;
        holder!.Alpha = 0;
        holder.SceneObject.SetActive(false);
        backButton!.SceneObject.SetActive(false);
        InitButtons(data);
        if (_isBound) return;
        _isBound = true;
        redButton!.Clicked += UpgradeToRedChest;
        goldButton!.Clicked += UpgradeToGoldChest;
        backButton.Clicked += OnTapBack;
    }

    public void InitButtons(ChestResponse.UpgradeData? data)
    {
        jokerAmount!.Value = $"{RedCosts}";
        // No data or no price hides the golden offer, and the buy button then keeps what it had.
        goldOffer!.SetActive(data?.Price != null);
        if (data?.Price is { } price) goldButton!.SetBaseDataAndRetrievePrice(price.PriceCents, data.ShopItem, null);
    }

    public void Show()
    {
        if (IsOpen) return;
        // The flag must change before ShowControls, which reads it to choose between help and back
        // button.
        IsOpen = true;
        headline!.ShowTitle();
        ShowControls();
        Appear(holder!);
        foreach (var offer in new SceneObject?[] { redButton!.SceneObject, goldButton!.SceneObject }) offer!.PlayChildrenAnimations("open");
    }

    public void Hide()
    {
        if (!IsOpen) return;
        IsOpen = false;
        headline!.ShowExplanation();
        ShowControls();
        FadeAway(holder!);
    }

    private void ShowControls()
    {
        help!.SetActive(!IsOpen);
        backButton!.SceneObject.SetActive(IsOpen);
    }

    public void HideChallenges() => FadeAway(challenges!);
    public void ShowChallenges() => Appear(challenges!);

    private static void Appear(CanvasGroup group)
    {
        // A fade-out still running would switch the group off at its end, after it was meant to
        // show again.
        Stop(group);
        group.SceneObject.SetActive(true);
        group.FadeTo(1, FadeTime).From(0);
    }

    private static void FadeAway(CanvasGroup group)
    {
        Stop(group);
        // Starts from full opacity, and takes the object out of the scene only once it has become
        // invisible.
        group.FadeTo(0, FadeTime).From(1).OnComplete(() => group.SceneObject.SetActive(false));
    }

    /// <summary>The player may be quicker than the last change.</summary>
    private static void Stop(CanvasGroup group)
    {
        foreach (var running in Tween.Find(group)) running.Kill();
    }

    public void OnTapBack()
    {
        Hide();
        ShowChallenges();
    }

    public async void UpgradeToRedChest()
    {
        if (_isPaying) return;
        // Without enough jokers nothing is sent; the player gets the popup that leads to the shop.
        if (App.Instance.Data.User.WalletJoker < RedCosts)
        {
            Feature.Instance.OpenNoJokersPopup();
            return;
        }
        _isPaying = true;
        bool isRed = await Feature.Instance.SendIncreaseRewardRequest(App.Instance.Scenes.ReloadCurrentOverlayScene);
        // The panel may have been destroyed during the wait, for instance by a reload, and must
        // not be touched then.
        if (!this.IsAlive()) return;
        _isPaying = false;
        if (isRed) onRed.Invoke();
        else trouble?.PopUp();
    }

    /// <summary>The button buys by itself.</summary>
    public void UpgradeToGoldChest()
    {
        // Removing before adding leaves one handler, however often the button is tapped.
        App.Instance.Payment.Success -= OnSuccess;
        App.Instance.Payment.Success += OnSuccess;
    }

    /// <summary>Other goods may be paid meanwhile. The push of the backend has mostly turned the chest to gold before.</summary>
    public void OnSuccess(StoreProduct product)
    {
        // Another product leaves the handler in place, so it goes on waiting for the golden chest.
        if (product.Definition.Id != goldButton!.ProductIdentifier) return;
        App.Instance.Payment.Success -= OnSuccess;
        if (Feature.Instance.Chest.IsUpgraded != (int)ChestSkins.GoldChest) App.Instance.Scenes.ReloadCurrentOverlayScene();
    }

    protected override void OnDestroy()
    {
        redButton?.Clicked -= UpgradeToRedChest;
        goldButton?.Clicked -= UpgradeToGoldChest;
        backButton?.Clicked -= OnTapBack;
        // The payment service outlives this panel and would otherwise go on calling it.
        App.Instance?.Payment.Success -= OnSuccess;
    }
}
