/*
 * Leads the player through one pack, starting from the status it has. An Open pack goes to
 * OpenBooster, which fetches its cards, lays them out and readies the cutter; PackOpened then
 * fades the wrapping and lets the base class fan out the cards. A Collectable pack skips the
 * cutting. From there the base class takes over: Collect calls SendAsync, and FlyAway ends in
 * Leave. CreateCards must run before FanCards, which moves the cards to the resting places noted
 * by Rest.
 */
using System.Numerics;
using Source.Features.Symbols.Components;
using Source.Features.Symbols.Network.Request;

namespace Source.Features.Symbols.Scenes;

/// <summary>A pack that the player cuts open; then its cards are dealt. It can be left at any step and goes on there.</summary>
public sealed class BoosterOpenFoundScene : CardsFoundSceneBase
{
    /// <summary>
    /// Ten cards still make a fan; eleven go to the grid.
    /// </summary>
    private const int MostInFan = 10;
    private const float FanScale = 0.7f, GridScale = 0.55f;

    public CanvasGroup? cardStack, boosterUnboxing;
    public HorizontalLayoutGroup? cardFan;
    public ScrollView? cardGrid;
    public PackPicture? bookHeadline;
    public BoosterCutter? cutter;

    /// <summary>While the pack waits for its cards; how to cut it; and a new try when they did not come.</summary>
    public SceneObject? loader, cutHint, failed;

    /// <summary>
    /// Set by Initialize and exchanged in OpenBooster for the album's entry, which holds the cards.
    /// The other methods count on it being there.
    /// </summary>
    private UserBooster? _booster;

    public override int Id => _booster?.id ?? 0;

    public override void Initialize(SceneParameter parameter)
    {
        base.Initialize(parameter);
        if (!parameter.TryGetValueAs("booster", out _booster)) return;
        ShowHeadline();
        if (_booster.status == UserBooster.BoosterStatus.Open) OpenBooster();
        if (_booster.status != UserBooster.BoosterStatus.Collectable) return;
        // The cards are known already, so the wrapping is hidden at once, and the stack is lowered
        // here because PackOpened does not run on this path.
        boosterUnboxing?.SceneObject.SetActive(false);
        CreateCards();
        LowerStack();
        this.DelayAction(FanCards, 0.8);
    }

    /// <summary>
    /// Called again after opening, when the number of cards may have changed. If the album does not
    /// know the book, the pack turns violet and the book picture stays as it is.
    /// </summary>
    private void ShowHeadline()
    {
        var filled = Feature.Instance.GetBook(_booster!.bookSlug);
        bookHeadline?.Show(filled?.Theme ?? "violet", _booster.cardSlugs?.Count ?? 0);
        if (filled != null) book?.Book = filled;
    }

    /// <summary>The pack can be cut only when its cards lie in it.</summary>
    public async void OpenBooster()
    {
        boosterUnboxing?.SceneObject.SetActive(true);
        cardStack?.Alpha = 0;
        failed?.SetActive(false);
        cutHint?.SetActive(false);
        loader?.SetActive(true);
        // The request itself writes its answer into the album, which is why the pack is read from
        // there afterwards; the answer only tells whether it worked.
        var answer = await new OpenBoosterRequest(_booster!.id).RequestAsync();
        // The scene may have been closed during the wait, and its objects must not be touched
        // then.
        if (!this.IsAlive()) return;
        loader?.SetActive(false);
        var opened = Feature.Instance.GetUserBooster(_booster.id);
        // It was claimed elsewhere.
        if (answer != null && opened == null) CloseScene();
        else if (answer != null && opened!.Cards.Any(card => card != null))
        {
            // Exchanged first, since ShowHeadline and CreateCards both read this field.
            _booster = opened;
            ShowHeadline();
            CreateCards();
            cutHint?.SetActive(true);
            cutter?.IsReady = true;
        }
        else failed?.SetActive(true);
    }

    /// <summary>
    /// The order counts: fan or grid gives each card its pose, Rest notes it, and only then does
    /// MoveCardToStack overwrite it.
    /// </summary>
    private void CreateCards()
    {
        var cards = InstantiateCards(_booster!.Cards, asUserCards: false);
        if (cards.Count <= MostInFan) MoveCardsToFan(cards);
        else MoveCardsToGrid(cards);
        MoveCardToStack();
        foreach (var card in cards.Where(card => card.CardData!.type != Card.CardType.QuickWinCard))
        {
            // With a pack bet of 500, a card owned at 200 is marked better and one owned at 500 is
            // not; a card that the player lacks is new.
            card.BetSize = _booster.betSize;
            if (card.CardData!.UserCard is { } own) card.IsBetter = own.betSize < _booster.betSize;
            else card.IsNew = true;
        }
    }

    private void MoveCardsToFan(List<CollectingCard> cardInstances)
    {
        // From five cards on, the layout group takes charge of their width.
        if (cardInstances.Count > 4) cardFan!.ControlWidth = cardFan.ExpandWidth = true;
        var fan = new TavoUtils.FanProperties(new Vector3(0, 0, -10), new Vector3(0, -50, 0), Vector3.Zero);
        foreach (var (i, card) in cardInstances.Index())
        {
            card.SceneObject.SetParent(cardFan!.SceneObject, keepWorldPlace: false);
            card.Pivot.LocalScale = new Vector3(FanScale, FanScale, 1);
            TavoUtils.FanTransform(card.Pivot, i, cardInstances.Count, fan);
            // Last, so that the noted pose is the fanned and scaled one.
            Rest(card);
        }
    }

    private void MoveCardsToGrid(List<CollectingCard> cardInstances)
    {
        foreach (var card in cardInstances)
        {
            card.SceneObject.SetParent(cardGrid!.Content!.SceneObject, keepWorldPlace: false);
            card.Pivot.LocalScale = new Vector3(GridScale, GridScale, 1);
            Rest(card);
        }
        cardGrid!.ScrollToLeft(1, Ease.InOutQuad);
    }

    private void MoveCardToStack()
    {
        // Only the pivots go to the stack; the cards themselves stay in the fan or grid and hold
        // their places there.
        foreach (var card in CardInstancesToOriginalParent.Keys)
        {
            card.Pivot.SceneObject.SetParent(cardStack!.SceneObject);
            card.Pivot.LocalPosition = Vector3.Zero;
            // The tilt runs from -10 to 9 degrees, since Next leaves out its upper bound. Reveal
            // later turns the pivot back to the noted rotation.
            card.Pivot.LocalRotation = new Vector3(0, 180, Random.Shared.Next(-10, 10));
        }
    }

    /// <summary>
    /// Counts from where the stack is now, so a second call would lower it by another 100.
    /// </summary>
    private void LowerStack() => cardStack!.Transform.MoveLocalTo(cardStack.Transform.LocalPosition - new Vector3(0, 100, 0), 0.3);

    public void PackOpened()
    {
        cardStack?.Alpha = 1;
        cutHint?.SetActive(false);
        boosterUnboxing!.FadeTo(0, 0.5);
        // The fade takes half a second, and the cards start to fan out at 0.3 seconds, while the
        // wrapping is still fading.
        this.DelayAction(() => boosterUnboxing?.SceneObject.SetActive(false), 2);
        LowerStack();
        this.DelayAction(FanCards, 0.3);
    }

    protected override async Task<bool> SendAsync() => await new ClaimBoosterRequest(_booster!.id).RequestAsync() != null;

    protected override void Leave()
    {
        // FlyAway calls Leave last, so this is told after the cards have flown and before the
        // scene closes.
        Feature.Instance.TellCardsWereClaimed();
        base.Leave();
    }
}
