using System.Numerics;
using Source.Features.Symbols.Components;

namespace Source.Features.Symbols.Scenes;

/// <summary>Lays out cards, turns them over one by one, and lets each fly where it belongs: into the book or to the quick wins.</summary>
public abstract class CardsFoundSceneBase : SceneController, IAlbumPopup
{
    private const string ToldOfBetterBets = "symbols.betterBetsizeInfo", BetterBets = "symbols/scenes/BetterBetsizeInfo";
    private const double MoveTime = 0.5, TurnTime = 0.3, FlightTime = 1;

    /// <summary>The book stands above the object that moves it.</summary>
    private static readonly Vector3 IntoBook = new(0, 500, 0);

    public CollectingCard? cardPrefab;

    /// <summary>Where cards fly that the player has already.</summary>
    public SceneObject? quickWin;
    public TweenAnimation? bookAnim;
    public BookPicture? book;
    public DefaultButton? collectButton;
    public Jukebox? jukebox;

    private ILookup<Goal, CollectingCard>? _goals;

    protected OrderedDictionary<CollectingCard, TransformTarget> CardInstancesToOriginalParent { get; } = [];

    /// <summary>How a card lies when it is at rest.</summary>
    protected sealed record TransformTarget(SceneObject? Parent, Vector3 Position, Vector3 Rotation, Vector3 Scale);

    protected enum CollectingCardType { New, BetSize, Duplicated }

    private enum Goal { Book, BetterInBook, QuickWin }

    public virtual int Id => 0;

    public override void Initialize(SceneParameter parameter)
    {
        collectButton?.SceneObject.SetActive(false);
        (GetComponent<CanvasGroup>() ?? SceneObject.AddComponent<CanvasGroup>()).FadeTo(1, 0.5).From(0);
    }

    // ---- laying out

    protected List<CollectingCard> InstantiateCards(IEnumerable<Card?> cards, bool asUserCards) => SortCards(cards.OfType<Card>()).ConvertAll(card =>
    {
        var instance = cardPrefab!.Copy(SceneObject);
        instance.DisplayAsUserCard = asUserCards;
        instance.CardData = card;
        return instance;
    });

    protected static List<Card> SortCards(IEnumerable<Card> cards) => [.. cards.OrderBy(card => card.UserCard switch
    {
        null => CollectingCardType.New,
        { isHighBetsize: true } => CollectingCardType.BetSize,
        _ => CollectingCardType.Duplicated,
    })];

    /// <summary>Face down into its place, from which it may be moved meanwhile.</summary>
    protected void Rest(CollectingCard card)
    {
        var pivot = card.Pivot;
        card.Sides.FaceUp = false;
        CardInstancesToOriginalParent[card] = new TransformTarget(pivot.SceneObject.Parent, pivot.LocalPosition, pivot.LocalRotation, pivot.LocalScale);
    }

    // ---- turning over

    protected void FanCards() => StartRoutine(Reveal());

    private IEnumerator<Wait> Reveal()
    {
        // Another popup may lie in front, and the player wants to see this.
        while (App.Instance.Scenes.FrontScreen is { } front && front != this) yield return Wait.Frame;
        jukebox?.PlayTrack("Cards Found");
        var cards = CardInstancesToOriginalParent.ToArray();
        double time = Math.Min(0.2, 2.0 / Math.Max(1, cards.Length));
        foreach (var (card, rest) in cards) card.Pivot.SceneObject.SetParent(rest.Parent);
        foreach (var (card, rest) in cards.Reverse())
        {
            card.Pivot.MoveLocalTo(rest.Position, MoveTime).SetEase(Ease.InBack);
            card.Pivot.RotateTo(rest.Rotation, MoveTime);
            card.Pivot.ScaleTo(rest.Scale, MoveTime);
            yield return Wait.Seconds(time / 2);
        }
        // The last one must lie still before it turns.
        yield return Wait.Seconds(Math.Max(0.4, MoveTime - time / 2));
        foreach (var (card, _) in cards)
        {
            jukebox?.PlayAsOneShot("Card Reveal");
            card.EmitStars();
            card.Sides.Turn(true, TurnTime).OnComplete(card.Glow);
            card.Pivot.PunchScale(new Vector3(0.1f), TurnTime);
            yield return Wait.Seconds(time / 2);
        }
        collectButton?.SceneObject.SetActive(true);
    }

    // ---- collecting

    /// <summary>Only when that went well do they fly; else they stay.</summary>
    public Task<bool> Collect()
    {
        // The answer makes all of them cards that the player has.
        _goals = CardInstancesToOriginalParent.Keys.ToLookup(GoalOf);
        return SendAsync();
    }

    /// <summary>Sends what the cards need.</summary>
    protected abstract Task<bool> SendAsync();

    public async void FlyAway()
    {
        collectButton?.SceneObject.SetActive(false);
        await Task.WhenAll(CollectAsync(), Fly(_goals!));
        // What comes next would lie down on what the player still reads.
        while (App.Instance.Scenes.IsSceneOpen(BetterBets)) await PauseAsync(0.1);
        if (this.IsAlive()) Leave();
    }

    protected virtual void Leave() => CloseScene();

    /// <summary>What else moves while the cards fly.</summary>
    protected virtual Task CollectAsync() => Task.CompletedTask;

    private static Goal GoalOf(CollectingCard card)
    {
        var own = card.CardData!.UserCard;
        // It was found again before it was collected.
        if (card.DisplayAsUserCard && own is { isCollected: false }) return Goal.Book;
        if (card.IsBetter || own?.Duplicate is { } better && better.betSize > own.betSize) return Goal.BetterInBook;
        return own?.Duplicate != null || card.CardData.type == Card.CardType.QuickWinCard ? Goal.QuickWin : Goal.Book;
    }

    private async Task Fly(ILookup<Goal, CollectingCard> goals)
    {
        jukebox?.PlayTrack("Card Fly");
        if (goals[Goal.Book].Any()) bookAnim?.Tween?.Restart();
        foreach (var card in goals[Goal.Book].Concat(goals[Goal.BetterInBook]))
        {
            card.Pivot.SceneObject.SetParent(bookAnim!.SceneObject);
            // They slip in behind the cover.
            card.Pivot.SceneObject.SiblingIndex = 0;
            card.Pivot.MoveLocalTo(IntoBook, FlightTime).SetEase(Ease.InOutQuad);
            card.Pivot.ScaleTo(0.15f, FlightTime).SetEase(Ease.InOutQuad);
        }
        TellOfBetterBets(goals[Goal.BetterInBook]);
        foreach (var card in goals[Goal.QuickWin])
        {
            card.Pivot.SceneObject.SetParent(quickWin);
            card.Pivot.MoveLocalTo(Vector3.Zero, FlightTime).SetEase(Ease.InOutQuad);
            card.Pivot.ScaleTo(Vector3.Zero, FlightTime).SetEase(Ease.InQuad);
        }
        this.DelayAction(() => bookAnim?.Tween?.PlayBackwards(), FlightTime);
        await PauseAsync(2);
    }

    /// <summary>Once, ever.</summary>
    private static void TellOfBetterBets(IEnumerable<CollectingCard> better)
    {
        if (!better.Any() || LocalStorage.TryGetPlayerPref<int>(ToldOfBetterBets, out _)) return;
        App.Instance.Scenes.ShowPopupScene(BetterBets, new SceneParameter("betSize", better.Max(card => card.BetSize)));
        LocalStorage.SetPlayerPref(ToldOfBetterBets, 1);
    }

    protected Task PauseAsync(double seconds)
    {
        var over = new TaskCompletionSource();
        this.DelayAction(over.SetResult, seconds);
        return over.Task;
    }
}
