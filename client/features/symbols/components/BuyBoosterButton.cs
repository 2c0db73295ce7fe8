/*
 * Shows itself while its book can be filled with packs, and on a tap triggers the offer of the
 * book or opens the purchase popup. Availability is judged anew when the book is set, on creation
 * and on news from the feature.
 */
namespace Source.Features.Symbols.Components;

/// <summary>Sells packs for a book that can still be filled.</summary>
public sealed class BuyBoosterButton : DefaultButton
{
    public Book? Book
    {
        get;
        set
        {
            field = value;
            EvaluateAvailability();
        }
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        Feature.Instance.KeepInformed(this, SymbolsDataUpdated);
        EvaluateAvailability();
    }

    public void SymbolsDataUpdated(Feature data) => EvaluateAvailability();

    /// <summary>
    /// A null Book hides the button, but a null UserBook does not: a player without progress in the
    /// book may still buy.
    /// </summary>
    public void EvaluateAvailability() => SceneObject.SetActive(
        Book is { Status: Book.BookStatus.Active or Book.BookStatus.Expired, BoosterPack: not null, UserBook: not { isCompleted: true } });

    protected override void ActualClick()
    {
        if (Book is not { BoosterPack: { } pack } book) return;
        // An offer slug takes precedence over the popup.
        if (!string.IsNullOrEmpty(book.OfferSlug)) Feature.TriggerOffer(book.OfferSlug);
        else App.Instance.Scenes.ShowPopupScene("symbols/scenes/BuyBooster", new SceneParameter("booster", pack));
    }
}
