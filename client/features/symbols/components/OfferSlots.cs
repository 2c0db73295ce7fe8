/*
 * Three views of the card slot extension: a bar, a card that switches between two views, and a
 * card for the lobby. Each draws itself on creation and again on news from the feature, and leads
 * to the same purchase popup. They differ in what they do once the extension is active or its
 * configuration is missing.
 */
using Source.Components.SwitchView;

namespace Source.Features.Symbols.Components;

/// <summary>Offers more places for found cards, as long as the player has none.</summary>
public sealed class OfferSlotBar : DefaultButton
{
    protected override void OnCreate()
    {
        base.OnCreate();
        Feature.Instance.KeepInformed(this, Show);
        Show(Feature.Instance);
    }

    /// <summary>
    /// The pattern also fails on null, so the bar stays hidden until a configuration with an
    /// inactive extension is there.
    /// </summary>
    private void Show(Feature feature) => SceneObject.SetActive(feature.Configuration?.CardSlotExtension is { Active: false });

    protected override void ActualClick() => Feature.ShowBuyCardSlotsPopup();
}

/// <summary>The same as a card between the places: once bought it tells how long they last.</summary>
public sealed class OfferSlotCard : SwitchViewManager
{
    public SkinableText? timeLeft, jokerPrice, days;

    protected override void OnCreate()
    {
        base.OnCreate();
        Feature.Instance.KeepInformed(this, Show);
        Show(Feature.Instance);
    }

    private void Show(Feature feature)
    {
        // Without an extension the card keeps its present view.
        if (feature.Configuration?.CardSlotExtension is not { } places) return;
        // The names must match views that the switch manager knows.
        ActivateViewByName(places.Active ? "Bought" : "Buyable");
        timeLeft?.Value = places.TimeLeft.Readable(false, true, true, 2).Trim();
        jokerPrice?.Value = places.Price.ToString();
        // Exactly one day takes the singular text; other counts, 0 included, take the plural.
        days?.SetSlug(places.LifeTime.Days == 1 ? "symbols.card_unlock_card_day" : "symbols.card_unlock_card_days", places.DaysReplacement);
    }

    public void BuyExtraSlots() => Feature.ShowBuyCardSlotsPopup();
}

/// <summary>The same beside the books.</summary>
public sealed class OfferSlotCardLobby : Component
{
    public SkinableText? jokerPrice, days;

    protected override void OnCreate()
    {
        Feature.Instance.KeepInformed(this, Show);
        Show(Feature.Instance);
    }

    private void Show(Feature feature)
    {
        if (feature.Configuration?.CardSlotExtension is not { } places)
        {
            // Before the first data a missing extension is normal; afterwards it is logged as an
            // error.
            if (feature.HasData) Log.Error("OfferSlotCardLobby - FeatureUpdated Data not valid");
            SceneObject.SetActive(false);
            return;
        }
        // Shown again here, since the branch above may have hidden it earlier.
        SceneObject.SetActive(!places.Active);
        jokerPrice?.Value = places.Price.ToString();
        days?.SetSlug(places.LifeTime.Days == 1 ? "symbols.card_slot_unlock_day" : "symbols.card_slot_unlock_days", places.DaysReplacement);
    }

    public void BuyExtraSlots() => Feature.ShowBuyCardSlotsPopup();
}
