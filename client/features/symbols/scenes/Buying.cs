/*
 * Runs two shop popups. BuyBoosterScene spreads the price points of the pack it was given over its
 * cards, while BuyCardSlotsScene shows price and duration of the extra places and sends the
 * purchase in BuyCardSlots. Both close themselves when there is nothing to sell.
 */
using Source.Features.Symbols.Components;
using Source.Features.Symbols.Network.Request;

namespace Source.Features.Symbols.Scenes;

/// <summary>Sells packs of cards for jokers.</summary>
public sealed class BuyBoosterScene : SceneController
{
    public BoosterShopCard[] buyCards = [];

    public BoosterPack? Booster { get; private set; }

    public override void Initialize(SceneParameter parameter)
    {
        Booster = parameter.GetValueAs<BoosterPack>("booster");
        if (Booster == null) CloseScene();
        else SetupScene();
    }

    private void SetupScene()
    {
        int prices = Booster!.PricePoints.Count;
        // A mismatch is only logged. With 3 price points and 4 cards the fourth card is hidden;
        // with 5 price points the fifth is not shown.
        if (prices != buyCards.Length) Log.Error("The Server Booster Pricepoints mismatch the amount of UI Buy-Cards!");
        foreach (var (i, card) in buyCards.Index())
            if (i < prices) card.DisplayPricePoint(Booster, i);
            else card.SceneObject.SetActive(false);
    }
}

/// <summary>Sells more places for found cards, for a time.</summary>
public sealed class BuyCardSlotsScene : SceneController
{
    public LocalizedText? unlockText;
    public SkinableText? jokerPrice;

    /// <summary>
    /// Kept from Initialize, so the jokers are checked against the price that the player was shown.
    /// </summary>
    private int _price;

    public override void Initialize(SceneParameter parameter)
    {
        if (Feature.Instance.Configuration?.CardSlotExtension is not { } places)
        {
            CloseScene();
            return;
        }
        _price = places.Price;
        // Only exactly one whole day takes the singular; 0 and 2 take the plural.
        unlockText?.TranslationSlug = places.LifeTime.Days == 1 ? "symbols.card_slot_unlock_day" : "symbols.card_slot_unlock_days";
        unlockText?.SetReplacements(places.DaysReplacement);
        jokerPrice?.Value = _price.ToString();
    }

    /// <summary>Who has too few jokers is offered more, and comes back later.</summary>
    public async Task<bool> BuyCardSlots() =>
        App.Instance.Data.User.TryJokerBailout(_price, () => { }) || await new BuyExtraSlotsRequest().RequestAsync() != null;
}
