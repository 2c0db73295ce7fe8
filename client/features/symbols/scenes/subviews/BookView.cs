/*
 * Shows one open book with its chapters fanned out as cards, and lets the player leaf to its
 * neighbours or open a chapter. SymbolsScene supplies LobbyBooks and then calls SetBookToDisplay,
 * which finds the index and passes the book to DisplayBook; leafing moves the same index and ends
 * there too. DisplayBook refreshes the header, race, previews and cards, and sets CurrentBook,
 * which OpenChapterView needs to hand the chapters on to ChapterView.
 */
using System.Numerics;
using Source.Components.SwitchView;
using Source.Features.Symbols.Components;

namespace Source.Features.Symbols.Scenes.SubViews;

/// <summary>An open book: its chapters rise out of it, and beside it stands who filled it first.</summary>
public sealed class BookView : SwitchViewController
{
    private const double BetweenChapters = 0.15;

    /// <summary>Room for the chapters, and how many of them have their full size in it.</summary>
    private const float HandWidth = 790, FullSize = 0.95f, ChaptersInFullSize = 5.8f;

    public SwitchViewManager? switchView;
    public HeaderController? header;
    public RaceOverview? raceOverview;
    public ChapterView? chapterView;
    public BookPicture? prevPreview, nextPreview;
    public ChapterCard? chapterCardPrefab;
    public Box? chapterCardHolder;
    public BuyBoosterButton? boosterButton;
    public Image? animatedBook;
    public SkinableImage? bookRays;

    private int _bookIndex;

    /// <summary>Those that can be leafed through.</summary>
    public List<Book> LobbyBooks { get; set; } = [];

    /// <summary>
    /// The setter wraps, so callers may add or subtract one without checking the ends.
    /// </summary>
    public int BookIndex { get => _bookIndex; set => _bookIndex = LobbyBooks.WrapIndex(value); }
    public Book? CurrentBook { get; private set; }
    public Book? NextBook => LobbyBooks.ElementAtOrDefault(LobbyBooks.WrapIndex(_bookIndex + 1));
    public Book? PreviousBook => LobbyBooks.ElementAtOrDefault(LobbyBooks.WrapIndex(_bookIndex - 1));

    /// <summary>Who turned to a chapter before all had risen has ended their timers: he finds them all when he comes back.</summary>
    protected override void OnEnable()
    {
        foreach (var card in chapterCardHolder!.SceneObject.GetComponentsInChildren<ChapterCard>(includeInactive: true)) card.Transform.LocalScale = Vector3.One;
    }

    public void SetBookToDisplay(Book book)
    {
        // A history book is not among LobbyBooks: IndexOf gives -1, which wraps to the last index.
        // The book passed in is shown all the same, and SymbolsScene turns nextPrevBook off for
        // it.
        BookIndex = LobbyBooks.IndexOf(book);
        DisplayBook(book);
    }

    public void DisplayNextBook() => Leaf(1);
    public void DisplayPreviousBook() => Leaf(-1);

    private void Leaf(int step)
    {
        BookIndex += step;
        if (LobbyBooks.ElementAtOrDefault(BookIndex) is { } book) DisplayBook(book);
    }

    public void DisplayBook(Book book)
    {
        Animate();
        CurrentBook = book;
        header?.BookData = book;
        boosterButton?.Book = book;
        raceOverview?.RankData = Feature.Instance.GetRaceRanksForBook(book.Slug);
        // With a single book there is nowhere to go.
        prevPreview?.Book = PreviousBook == book ? null : PreviousBook;
        nextPreview?.Book = NextBook == book ? null : NextBook;
        InstantiateChapterCards(book.Chapters);
    }

    private void Animate()
    {
        if (animatedBook == null || bookRays == null) return;
        // Running tweens are completed first, so that the scales read next are the resting ones.
        // Otherwise quick leafing would take a half-grown size, such as the 0.8 the book starts
        // from, as the new target.
        foreach (var tween in Tween.Find(animatedBook.SceneObject).Concat(Tween.Find(bookRays.SceneObject))) tween.Complete();
        var (rays, book) = (bookRays.Transform.LocalScale, animatedBook.Transform.LocalScale);
        bookRays.Transform.LocalScale = rays with { Y = 0 };
        bookRays.Transform.ScaleTo(rays, 0.5).SetEase(Ease.OutBack);
        bookRays.Glow(1, 3, Ease.OutQuad, 2, LoopKind.Yoyo);
        animatedBook.Glow(0.5, 0.5f, Ease.OutQuad, 2, LoopKind.Yoyo);
        animatedBook.Transform.LocalScale = new Vector3(0.8f);
        animatedBook.Transform.ScaleTo(book, 0.5).SetEase(Ease.OutBack);
    }

    private void InstantiateChapterCards(Chapter[] chapters)
    {
        var holder = chapterCardHolder!;
        // The children are copied to an array first, so that destroying them cannot disturb the
        // loop. This comes before the check for an empty book, which therefore shows no cards of
        // the previous one.
        foreach (var old in holder.SceneObject.Children.ToArray()) old.Destroy();
        if (chapters.Length == 0) return;
        // Up to five chapters keep the full 0.95. Eight give 0.95 * 5.8 / 8, about 0.69.
        float scale = FullSize * Math.Min(1, ChaptersInFullSize / chapters.Length);
        holder.LocalScale = new Vector3(scale, scale, 1);
        // Dividing by the scale keeps the visible width at 790 however small the cards are: at a
        // scale of about 0.69 the holder is some 1147 wide inside.
        holder.SetSize(0, HandWidth / scale);
        var fan = new TavoUtils.FanProperties(new Vector3(0, 0, -10), new Vector3(0, -30, 0), Vector3.Zero);
        foreach (var (i, chapter) in chapters.Index())
        {
            var card = chapterCardPrefab!.Copy(holder.SceneObject);
            card.ChapterData = chapter;
            card.OnChapterClicked += OpenChapterView;
            TavoUtils.FanTransform(card.Pivot!, i, chapters.Length, fan);
            // Each card rises 0.15 after the one before it, the first without delay.
            card.DelayAction(card.Reveal, i * BetweenChapters);
        }
    }

    public void OpenChapterView(Chapter chapter)
    {
        if (CurrentBook == null || chapterView == null) return;
        // Chapters must be set before SetChapterToDisplay, which looks the chapter up in that
        // array.
        chapterView.Chapters = CurrentBook.Chapters;
        chapterView.Activate(false);
        chapterView.SetChapterToDisplay(chapter);
        chapterView.ParentBook = CurrentBook;
    }
}

/// <summary>
/// Used for leafing by both BookView and ChapterView. With four items, index 4 gives 0 and -1 gives
/// 3. It is no modulo: 6 gives 0, not 2, so it suits single steps. For an empty collection -1 stays
/// -1, which ElementAtOrDefault answers with null.
/// </summary>
internal static class Pages
{
    /// <summary>Behind the last page comes the first, and before the first the last.</summary>
    public static int WrapIndex<T>(this IReadOnlyCollection<T> all, int index) => index >= all.Count ? 0 : index < 0 ? all.Count - 1 : index;
}
