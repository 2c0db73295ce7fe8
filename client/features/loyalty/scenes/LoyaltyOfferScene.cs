/*
 * Sells one loyalty offer. Initialize closes the popup when the offer has no rewards; otherwise it
 * hooks the buy button, gives it price tier and slug, spawns the rewards and lets ShowTexts pick
 * the wording by offer type. A click only starts listening for Payment.Success, and that event
 * then reloads the session and closes the popup. OnDestroy takes both handlers off again.
 */
using Source.Components.Touch;
using Source.Core.Payment;

namespace Source.Features.Loyalty.Scenes;

/// <summary>Chips and loyalty points for money.</summary>
public sealed class LoyaltyOfferScene : SceneController
{
    public LocalizedText? headerTxt, descriptionTxt, buttonText;
    public RewardSpawner? rewardSpawner;
    public BuyButton? buyButton;

    private LoyaltyOffer _offerToDisplay;

    public enum OfferType { Default = 0, LastChance = 1, HoldState = 2, StateDown = 3 }

    private static PaymentManager Payment => App.Instance.Payment;

    public override void Initialize(SceneParameter parameter)
    {
        // A parameter that is missing or of another type falls back to the offer the feature
        // holds.
        _offerToDisplay = parameter.GetValueOrDefault("offer") is LoyaltyOffer offer ? offer : Feature.Instance.Offer;
        if (_offerToDisplay.Rewards is not { Count: > 0 } rewards)
        {
            // It was bought or has ended meanwhile.
            CloseScene();
            // Nothing is subscribed yet at this point; the removals in OnDestroy then simply have
            // no effect.
            return;
        }
        buyButton!.Clicked += BuyOffer;
        buyButton.SetBaseDataAndRetrievePrice(_offerToDisplay.PriceTier, _offerToDisplay.OfferSlug, "");
        rewardSpawner!.SpawnRewards(rewards);
        ShowTexts();
    }

    private void ShowTexts()
    {
        var (kind, missing) = (_offerToDisplay.OfferType, _offerToDisplay.MissingPoints.ToChipString());
        (headerTxt!.TranslationSlug, descriptionTxt!.TranslationSlug) = kind switch
        {
            OfferType.LastChance => ("loyalty.offer_lastchance_title", "loyalty.offer_lastchance_desc"),
            OfferType.HoldState => ("loyalty.offer_holdstate_title", "loyalty.offer_holdstate_desc"),
            OfferType.StateDown => ("loyalty.offer_dropped_title", "loyalty.offer_dropped_desc"),
            _ => ("loyalty.offer_title", "loyalty.offer_monthly_desc"),
        };
        if (kind == OfferType.StateDown) descriptionTxt.AddReplacement("points", missing);
        // HoldState alone goes on from here: its description has two placeholders, and the button
        // gets its own label. For the other types buttonText stays as it was.
        if (kind != OfferType.HoldState) return;
        descriptionTxt.SetReplacements("statuspoints", $"{missing} {App.Instance.Localization.GetTranslatedText("loyalty.offer_points")}",
            "savestatus", Feature.GetLoyaltyLevelName(_offerToDisplay.CurrentLevel));
        buttonText?.TranslationSlug = "loyalty.offer_holdstate_button";
    }

    /// <summary>The button itself buys; the popup goes when that has succeeded.</summary>
    public void BuyOffer()
    {
        Payment.Success -= OnPurchaseSuccess; // a second tap
        Payment.Success += OnPurchaseSuccess;
    }

    private void OnPurchaseSuccess(StoreProduct product)
    {
        Payment.Success -= OnPurchaseSuccess;
        // Otherwise it would be offered again until the next heartbeat.
        App.Instance.Session.Reload(false);
        CloseScene();
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        // The payment manager is reached through the app and not owned by this scene, so a handler
        // left there could still call CloseScene on a destroyed popup.
        App.Instance?.Payment.Success -= OnPurchaseSuccess;
        buyButton?.Clicked -= BuyOffer;
    }
}
