/*
 * Lifts a card out of its chapter page, enlarges it and offers the game that belongs to it.
 * OpenCardView moves the real card object, not a copy, under cardPosition after noting its parent
 * and scale; CloseCardView uses both to send it back while the view fades out, and Hide then
 * switches the view off. While a card is open, a purchase of cards closes it too, through a
 * handler on the shared Feature that closing, hiding and destroying all remove.
 */
using System.Numerics;
using Source.Components.Touch;
using Source.Features.Symbols.Components;

namespace Source.Features.Symbols.Scenes.SubViews;

/// <summary>A card lifted out of its page, with the game in which it is found.</summary>
public sealed class CardView : Component
{
    private const double Time = 0.5;
    private const float Enlarged = 0.8f;

    public CanvasGroup? canvasGroup;
    public RemoteImage? slotIcon;
    public SceneObject? cardPosition;
    public LocalizedText? replaceGameTitle;
    public SkinableImage? colorBand1, colorBand2;
    public BuyBoosterButton? boosterButton;

    /// <summary>Starts the game; gone when the catalogue has lost it.</summary>
    public SceneObject? playButton;

    /// <summary>The page's own cross rests meanwhile: the Escape key means the card.</summary>
    public SceneObject? pageCross;

    private CollectingCard? _viewedCollectingCard;
    private SceneObject? _previousParent;
    private Vector3 _previousCardScale;
    /// <summary>
    /// Set from the start of the fade-out until Hide, so that a second close cannot start the way
    /// back again.
    /// </summary>
    private bool _cardViewClosing;

    public void OpenCardView(CollectingCard collectingCard, Book? parentBook)
    {
        // The view stays active until its fade-out has ended, so no other card can be opened
        // before then, and the noted parent and scale are not overwritten.
        if (SceneObject.ActiveSelf || collectingCard.CardData is not { } card) return;
        SceneObject.SetActive(true);
        pageCross?.SetActive(false);
        canvasGroup?.FadeTo(1, 0.2).From(0);
        boosterButton?.Book = parentBook;
        // Parent and scale must be noted before the card is moved. Its position and rotation are
        // not: closing tweens both to zero, so a card has to rest at zero within its parent.
        _previousParent = collectingCard.SceneObject.Parent;
        _previousCardScale = collectingCard.Transform.LocalScale;
        foreach (var band in new[] { colorBand1, colorBand2 }) band.Picture(Look.Band(card.Chapter?.theme ?? default));
        collectingCard.SceneObject.SetParent(cardPosition);
        collectingCard.Transform.MoveLocalTo(Vector3.Zero, Time);
        collectingCard.Transform.RotateTo(Vector3.Zero, Time);
        collectingCard.Transform.ScaleTo(Enlarged, Time);
        // A card may have no game: then the play button is hidden and the title is left empty.
        var game = card.Game;
        playButton?.SetActive(game is { IsValid: true });
        _ = slotIcon?.LoadUrl(game?.RoundThumbnailUrl);
        replaceGameTitle?.SetReplacements("gameTitle", game?.Name ?? "", "", "");
        _viewedCollectingCard = collectingCard;
        Feature.Instance.OnPurchaseCards += CloseCardView;
    }

    public void CloseCardView()
    {
        if (_cardViewClosing || !SceneObject.ActiveSelf) return;
        _cardViewClosing = true;
        if (_viewedCollectingCard.IsAlive())
        {
            var card = _viewedCollectingCard.Transform;
            // If the page's slot has been destroyed or detached meanwhile, the card stays under
            // cardPosition and only its tweens run.
            if (_previousParent.IsAlive() && _previousParent.Parent != null) _viewedCollectingCard.SceneObject.SetParent(_previousParent);
            card.MoveLocalTo(Vector3.Zero, Time);
            card.RotateTo(Vector3.Zero, Time);
            card.ScaleTo(_previousCardScale, Time);
        }
        Feature.Instance.OnPurchaseCards -= CloseCardView;
        // A fade-in still running would pull against the fade-out.
        foreach (var tween in Tween.Find(canvasGroup!)) tween.Kill();
        canvasGroup!.FadeTo(0, Time).OnComplete(Hide);
    }

    /// <summary>At once, as when its page goes.</summary>
    public void Hide()
    {
        SceneObject.SetActive(false);
        pageCross?.SetActive(true);
        _cardViewClosing = false;
        Feature.Instance?.OnPurchaseCards -= CloseCardView;
    }

    protected override void OnDestroy() => Feature.Instance?.OnPurchaseCards -= CloseCardView;

    public void PlayGameOfSelectedCard() => _viewedCollectingCard?.CardData?.Game?.Play();
}

/// <summary>Puts the card back; the Escape key taps it, too.</summary>
public sealed class CardCross : CloseButton
{
    public CardView? card;

    protected override void ActualClick() => card?.CloseCardView();
}
