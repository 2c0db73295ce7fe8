/*
 * Lays the found cards into a row of places, first the free ones copied from slotPrefab, then
 * those in premiumCardSlots. Initialize builds the places, fills them in order and soon after lets
 * the base class turn the cards over. FeatureUpdated brings texts and locks in line with the
 * album. On collecting, SendAsync sends the request, and CollectAsync shrinks the bought places
 * while the cards fly.
 */
using System.Numerics;
using Source.Core.L10n;
using Source.Features.Symbols.Components;
using Source.Features.Symbols.Network.Request;

namespace Source.Features.Symbols.Scenes;

/// <summary>The cards that dropped while the player played, each in its place. Some places are only his while he has bought them.</summary>
public sealed class CardsFoundScene : CardsFoundSceneBase
{
    /// <summary>
    /// Free places after the fifth start hidden and show up only when a card is laid into them.
    /// </summary>
    private const int AlwaysVisible = 5;
    private const float CardScale = 0.55f;

    /// <summary>Seconds: from one bought place to the next, and for each to vanish.</summary>
    private const double SlotDelay = 0.15, SlotTime = 0.35;

    public LocalizedText? dividerText, tip;
    public SceneObject? standardSlotsHolder, middleDivider, offerBuyCard;
    public ScrollView? slotScrollRect;
    public CardSlot[] premiumCardSlots = [];

    /// <summary>What an empty place looks like.</summary>
    public SceneObject? slotPrefab;

    /// <summary>
    /// Free places first, then the bought ones; a card's index is also the index of its place.
    /// </summary>
    private readonly List<Box> _slots = [];

    public override void Initialize(SceneParameter parameter)
    {
        base.Initialize(parameter);
        Feature.Instance.KeepInformed(this, FeatureUpdated);
        // Called directly as well, so that the texts do not have to wait for a change of the
        // album.
        FeatureUpdated(Feature.Instance);
        // Must come before the cards are moved, as they need the places. Without a configuration
        // there are no free ones, only those in premiumCardSlots.
        SetupCardSlots(Feature.Instance.Configuration?.FreeCollectableAmount ?? 0);
        if (parameter.TryGetValueAs("cards", out List<Card>? cards)) MoveCardsToSlots(InstantiateCards(cards, asUserCards: true));
        if (Array.Find(Feature.Instance.Books, running => running.Status == Book.BookStatus.Active) is { } filled) book?.Book = filled;
        this.DelayAction(FanCards, 0.2);
    }

    /// <summary>
    /// Runs at the start and again later, so it has to bear repetition: it only sets texts and
    /// lifts locks.
    /// </summary>
    public void FeatureUpdated(Feature data)
    {
        if (data.Configuration is not { } config) return;
        if (config.CardSlotExtension is { } places)
        {
            if (places.Active) DisableLockedStates();
            dividerText?.TranslationSlug = places.Active ? "symbols.card_sold_unlocked"
                : places.LifeTime.Days > 1 ? "symbols.card_unlock_card_days" : "symbols.card_unlock_card_day";
            dividerText?.SetReplacements(places.DaysReplacement);
        }
        tip?.SetReplacements("amountMin", config.MaxCollectableAmount.ToString(), "amountTotal", config.MaxCollectableAmount.ToString());
    }

    private void DisableLockedStates()
    {
        foreach (var slot in premiumCardSlots) slot.ShowLocked(false);
    }

    private void SetupCardSlots(int freeCardSlots)
    {
        _slots.Clear();
        for (int k = 1; k <= freeCardSlots; k++)
        {
            var slot = slotPrefab!.Copy(standardSlotsHolder);
            slot.Name = $"Slot {k}";
            slot.SetActive(k <= AlwaysVisible);
            _slots.Add(slot.Box);
        }
        _slots.AddRange(premiumCardSlots.Select(slot => slot.Box));
        this.DelayActionByFrame(() => slotScrollRect?.ScrollToLeft(0.5, Ease.InOutQuad));
    }

    /// <summary>Who has more cards than places finds the others in his album all the same.</summary>
    private void MoveCardsToSlots(List<CollectingCard> cardInstances)
    {
        foreach (var (i, card) in cardInstances.Index())
        {
            // With 8 free and 4 bought places, indexes 0 to 11 find a place and a thirteenth card
            // is destroyed. InstantiateCards puts new cards first and plain duplicates last, so
            // those are dropped first. A dropped card never reaches Rest, so the base class
            // neither turns it nor lets it fly.
            if (i >= _slots.Count)
            {
                card.SceneObject.Destroy();
                continue;
            }
            var slot = _slots[i].SceneObject;
            slot.SetActive(true);
            // A place need not carry a CardSlot, so this may do nothing.
            slot.GetComponent<CardSlot>()?.ShowPlaceholder(false);
            card.SceneObject.SetParent(slot, keepWorldPlace: false);
            card.Pivot.LocalScale = new Vector3(CardScale, CardScale, 1);
            // Comes after parent and scale are set, because Rest notes both.
            Rest(card);
        }
    }

    /// <summary>
    /// The request names no cards, so it also covers those that found no place here.
    /// </summary>
    protected override async Task<bool> SendAsync() => await new CollectAllRequest().RequestAsync() != null;

    /// <summary>The bought places go, one after the other.</summary>
    protected override async Task CollectAsync()
    {
        // With three places the delays are 0, 0.15 and 0.3 seconds, and the offer follows at 0.45.
        foreach (var (i, slot) in premiumCardSlots.Index()) Vanish(slot.Transform, SlotTime, SlotDelay * i);
        if (offerBuyCard != null) Vanish(offerBuyCard.Transform, SlotTime, SlotDelay * premiumCardSlots.Length);
        if (middleDivider != null) Vanish(middleDivider.Transform, 0.5, 0);
        // FlyAway waits for this before it leaves. With three places it lasts 1.95 seconds, while
        // the last shrinking ends at 0.8.
        await PauseAsync(SlotDelay * premiumCardSlots.Length + 1.5);
    }

    private static void Vanish(Transform thing, double seconds, double delay) => thing.ScaleTo(Vector3.Zero, seconds).SetEase(Ease.InBack).SetDelay(delay);
}
