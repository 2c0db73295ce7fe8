/*
 * Shows one chapter of a book with previews of its neighbours, and lets the player leaf round in a
 * circle. BookView first sets Chapters, then calls SetChapterToDisplay, and sets ParentBook last;
 * that book goes to the booster button here and to CardView when a card is opened. The index is
 * the only record of the place, and the current, next and previous chapters are worked out from
 * it.
 */
using Source.Components.SwitchView;
using Source.Features.Symbols.Components;

namespace Source.Features.Symbols.Scenes.SubViews;

/// <summary>A chapter with the places of all its cards.</summary>
public sealed class ChapterView : SwitchViewController
{
    public AudioSource? pageFlip;
    public BookChapter? bookChapter;
    public CardView? cardView;
    public HeaderController? header;
    public AlbumPicture? prevLogo, nextLogo;
    public SkinableImage? prevColorBand, nextColorBand;
    public BuyBoosterButton? boosterButton;

    private int _chapterIndex;

    public Chapter[] Chapters { get; set; } = [];

    public Book? ParentBook
    {
        get;
        set
        {
            field = value;
            boosterButton?.Book = value;
        }
    }

    public int ChapterIndex { get => _chapterIndex; set => _chapterIndex = Chapters.WrapIndex(value); }
    public Chapter? CurrentChapter => Chapters.ElementAtOrDefault(_chapterIndex);
    public Chapter? NextChapter => Chapters.ElementAtOrDefault(Chapters.WrapIndex(_chapterIndex + 1));
    public Chapter? PreviousChapter => Chapters.ElementAtOrDefault(Chapters.WrapIndex(_chapterIndex - 1));

    public void SetChapterToDisplay(Chapter chapter)
    {
        // A chapter that is not in Chapters gives -1 and so shows the last one, since the display
        // follows the index and not the argument.
        ChapterIndex = Array.IndexOf(Chapters, chapter);
        DisplayChapter(CurrentChapter);
    }

    public void DisplayNextChapter() => Leaf(1);
    public void DisplayPreviousChapter() => Leaf(-1);

    private void Leaf(int step)
    {
        ChapterIndex += step;
        DisplayChapter(CurrentChapter);
    }

    public void DisplayChapter(Chapter? chapter)
    {
        if (chapter == null) return;
        pageFlip?.Play();
        header?.ChapterData = chapter;
        // A current chapter means that Chapters is not empty, so both neighbours exist. With a
        // single chapter both are that chapter itself.
        Preview(PreviousChapter!, prevLogo, prevColorBand);
        Preview(NextChapter!, nextLogo, nextColorBand);
        bookChapter?.ChapterData = chapter;
    }

    private static void Preview(Chapter neighbour, AlbumPicture? logo, SkinableImage? band)
    {
        logo?.Show(Look.Logo(neighbour), neighbour.ChapterLogoUrl);
        band.Picture(Look.Band(neighbour.theme));
    }

    public void OpenCardView(CollectingCard collectingCard) => cardView?.OpenCardView(collectingCard, ParentBook);

    /// <summary>
    /// An open card must not outlast its page, so it goes without the fade.
    /// </summary>
    protected override void OnDeactivated(bool wasInstant) => cardView?.Hide();
}
