/*
 * Fills the header for a book or a chapter, whichever was set last. The setters of BookData and
 * ChapterData store their value and call Show with the matching type. Show remembers that type, so
 * that Refresh can draw the same kind again when the feature reports news. Both kinds end in
 * ShowOwn, while the remaining time is drawn for books alone.
 */
namespace Source.Features.Symbols.Components;

/// <summary>Names the book or the chapter that lies open, and tells how full it is and what it pays.</summary>
public sealed class HeaderController : Component
{
    /// <summary>
    /// Left offset of the time text while the hourglass stands beside it.
    /// </summary>
    private const float TimeMargin = 20;

    public SkinableText? title, timeLeft, collected, valueDescription, chips;
    public SceneObject? hourglass, completedFlag, value;

    /// <summary>How full it is.</summary>
    public ProgressBar? progress;

    private Book? _book;
    private Chapter? _chapter;

    private enum HeaderType { Book, Chapter }

    /// <summary>
    /// Starts as Book; until a book is set, Refresh then changes nothing on the screen.
    /// </summary>
    private HeaderType _type;

    public Book? BookData
    {
        get => _book;
        set
        {
            _book = value;
            Show(HeaderType.Book);
        }
    }

    public Chapter? ChapterData
    {
        get => _chapter;
        set
        {
            _chapter = value;
            Show(HeaderType.Chapter);
        }
    }

    protected override void OnCreate() => Feature.Instance.KeepInformed(this, Refresh);

    private void Refresh(Feature album)
    {
        // An entry that the album does not find keeps its last known data, so the header does not
        // go blank.
        _book = album.GetBook(_book?.Slug) ?? _book;
        _chapter = album.GetChapter(_chapter?.slug) ?? _chapter;
        Show(_type);
    }

    private void Show(HeaderType type)
    {
        _type = type;
        // If the value of the chosen type is null, neither branch runs and the former texts stay.
        if (type == HeaderType.Chapter && _chapter is { } chapter)
        {
            title?.Value = Look.Title(chapter.title);
            var own = chapter.UserChapter;
            // No UserChapter means 0 cards, not completed and a null reward, which hides the
            // value.
            ShowOwn(own?.CollectedCardAmount ?? 0, chapter.CardCount, own?.isCompleted ?? false, own?.completionReward);
        }
        else if (type == HeaderType.Book && _book is { } book)
        {
            title?.Value = Look.Title(book.Title);
            ShowTime(book);
            var own = book.UserBook;
            ShowOwn(own?.CollectedCardAmount ?? 0, book.CardCount, own?.isCompleted ?? false, own?.completionReward);
        }
    }

    private void ShowTime(Book book)
    {
        bool isClosed = book.Status == Book.BookStatus.Closed;
        hourglass?.SetActive(!isClosed);
        if (timeLeft == null) return;
        timeLeft.Value = isClosed ? App.Instance.Localization.GetTranslatedText("symbols.closed") : book.TimeLeft.ToTimeLeftText();
        // A closed book has no hourglass, so its text moves to offset 0. Just X is replaced; the
        // other part of the offset stays.
        timeLeft.Box.OffsetMin = timeLeft.Box.OffsetMin with { X = isClosed ? 0 : TimeMargin };
    }

    /// <summary>Who has nothing of it yet sees no reward.</summary>
    private void ShowOwn(int cards, int all, bool isCompleted, long? reward)
    {
        collected?.Value = $"{cards}/{all}";
        // 9 of 12 cards give 0.75. The cast prevents integer division, which would give 0, and the
        // check for 0 prevents a division by zero.
        progress?.Progress = all == 0 ? 0 : (float)cards / all;
        completedFlag?.SetActive(isCompleted);
        value?.SetActive(reward != null);
        valueDescription?.SetSlug(isCompleted ? "symbols.chips_complete_scrapbook" : "symbols.book_value");
        // A null reward is written as 0, but its object was hidden above.
        chips?.Value = (reward ?? 0).ToNarrowChipString();
    }
}
