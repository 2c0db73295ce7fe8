/*
 * Lays out one chapter's cards on an album page and makes them grow into view one after another.
 * Setting ChapterData, or the OnPurchaseCards event while the page is enabled, runs
 * RefreshCardView, which destroys the old copies, puts new ones on the arranged places and starts
 * the Reveal routine. Without a chapter, or while the page is inactive in the scene, it builds
 * nothing.
 */
using System.Numerics;
using Source.Features.Symbols.Scenes.SubViews;

namespace Source.Features.Symbols.Components;

/// <summary>The page with a chapter's cards, which come flying into their places.</summary>
public sealed class BookChapter : Component
{
    /// <summary>Up to nine cards stand in rows of three, more in rows of four that are a little smaller.</summary>
    private const int InRowsOfThree = 9;
    private const float CardScale = 0.5f;

    private static readonly Vector2 WidePlace = new(146, 170), NarrowPlace = new(117, 158);

    public ChapterView? chapterView;
    public CollectingCard? collectingCardPrefab;

    /// <summary>Has a child for each place.</summary>
    public SceneObject? cardHolder;
    public AlbumPicture? chapterLogo;
    public SkinableImage? leftBand, rightBand;
    public Jukebox? cardFlySounds;

    private readonly List<CollectingCard> _cardInstances = [];
    private Routine? _reveal;
    private Chapter? _chapterData;

    public Chapter? ChapterData
    {
        get => _chapterData;
        set
        {
            _chapterData = value;
            RefreshCardView();
        }
    }

    protected override void OnEnable() => Feature.Instance.OnPurchaseCards += RefreshCardView;
    protected override void OnDisable() => Feature.Instance?.OnPurchaseCards -= RefreshCardView;

    public void RefreshCardView()
    {
        if (_chapterData == null || !SceneObject.ActiveInHierarchy) return;
        foreach (var old in _cardInstances)
            if (old.IsAlive()) old.SceneObject.Destroy();
        _cardInstances.Clear();
        // Zip ends with the shorter side, so a card for which cardHolder has no child gets no
        // copy.
        foreach (var (place, card) in ArrangePlaces(_chapterData.Cards.Length).Zip(_chapterData.Cards))
        {
            var instance = collectingCardPrefab!.Copy(place);
            instance.CardData = card;
            instance.OnCardClicked += chapterView!.OpenCardView;
            // Reveal grows the card from nothing; at any other scale it would be visible before
            // its turn.
            instance.Transform.LocalScale = Vector3.Zero;
            _cardInstances.Add(instance);
        }
        RevealCards();
        chapterLogo?.Show(Look.Logo(_chapterData), _chapterData.ChapterLogoUrl);
        leftBand.Picture(Look.Band(_chapterData.theme));
        rightBand.Picture(Look.Band(_chapterData.theme));
        _chapterData.MarkCardsAsSeen();
    }

    /// <summary>So many places in even rows, as if put there by hand.</summary>
    private IEnumerable<SceneObject> ArrangePlaces(int count)
    {
        var places = cardHolder!.Children.Take(count).ToArray();
        bool isWide = count <= InRowsOfThree;
        var room = isWide ? WidePlace : NarrowPlace;
        // Rounds up: 7 cards make (7 + 2) / 3 = 3 rows, 10 cards make (10 + 3) / 4 = 3 rows.
        int rows = (count + (isWide ? 2 : 3)) / (isWide ? 3 : 4);
        for (int i = 0, row = 0; row < rows; row++)
        {
            // The first rows take the remainder: 10 cards in 3 rows stand as 4, 3 and 3.
            int inRow = count / rows + (row < count % rows ? 1 : 0);
            for (int column = 0; column < inRow && i < places.Length; column++, i++)
            {
                // Centres each row, and the rows as a block: three wide places lie at x -146, 0
                // and 146.
                places[i].Box.AnchoredPosition = new Vector2((column - (inRow - 1) / 2f) * room.X, ((rows - 1) / 2f - row) * room.Y);
                places[i].Transform.LocalScale = new Vector3(isWide ? 1 : 0.9f);
                // The tilt depends only on the index, so a refresh does not change it: -1.2, 0,
                // 1.2, -0.6 and 0.6 degrees, then the same again.
                places[i].Transform.LocalRotation = new Vector3(0, 0, (i * 7 % 5 - 2) * 0.6f);
            }
        }
        return places;
    }

    public void RevealCards()
    {
        // An earlier run may still hold copies that a refresh has just destroyed, so it has to end
        // first.
        _reveal?.Stop();
        _reveal = StartRoutine(Reveal());
    }

    private IEnumerator<Wait> Reveal()
    {
        foreach (var card in _cardInstances.ToArray())
        {
            card.Transform.ScaleTo(CardScale, 0.2).SetEase(Ease.OutBack);
            cardFlySounds?.PlayRandomTrack();
            if (card.CardData!.UserCard != null)
            {
                card.DelayAction(card.Glow, 0.1);
                _ = Jukebox.PlayOneShot("symbols/sound/cards_collect_blink", AudioManager.Channel.SFX, 0.5f, 1 + 0.1f * card.CardData.rarity);
            }
            // Shorter than the 0.2 seconds of growth, so neighbouring cards overlap in their
            // movement.
            yield return Wait.Seconds(0.05);
        }
    }
}
