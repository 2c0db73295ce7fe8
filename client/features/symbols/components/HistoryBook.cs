/*
 * Shows a past book with its cover, reward and outcome. Setting BookData renames the scene object
 * and calls Display, which picks the flag, the texts and the congratulation by whether the player
 * completed the book.
 */
namespace Source.Features.Symbols.Components;

/// <summary>A book of an earlier year, and what became of it.</summary>
public sealed class HistoryBook : Component
{
    public BookCover? bookCover;
    public SkinableText? chips, statusText, chipsDescription;
    public SkinableImage? statusFlag;
    public SceneObject? congratulation;

    private Book? _bookData;

    public BookCover? BookCover => bookCover;

    public Book? BookData
    {
        get => _bookData;
        set
        {
            _bookData = value;
            // Null leaves the last book on display.
            if (value == null) return;
            SceneObject.Name = $"History Book ({value.Title})";
            Display(value);
        }
    }

    public void Display(Book book)
    {
        var own = book.UserBook;
        // A missing UserBook counts as not completed, so such a book appears as closed, with a
        // reward of 0.
        bool isCompleted = own is { isCompleted: true };
        bookCover?.BookData = book;
        chips?.Value = (own?.completionReward ?? 0).ToNarrowChipString();
        congratulation?.SetActive(isCompleted);
        statusFlag.Picture("symbols/history/status-" + (isCompleted ? "completed" : "closed"));
        statusText?.SetSlug(isCompleted ? "symbols.completed" : "symbols.closed");
        chipsDescription?.SetSlug(isCompleted ? "symbols.chips_complete_scrapbook" : "symbols.book_value");
    }
}
