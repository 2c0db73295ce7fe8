using System.Numerics;

namespace Source.Features.Symbols.Components;

/// <summary>A book on the shelf, what it is worth, and where its cards are sold. The one that runs stands in front.</summary>
public sealed class BookListEntry : Component
{
    private const float InFront = 1.32f;

    public BookCover? bookCover;
    public LocalizedText? valueText;
    public SkinableText? valueAmount;
    public SceneObject? value;

    /// <summary>Of the book that runs, and of the one before it: only one button on the shelf is golden.</summary>
    public BuyBoosterButton? boosterButton, quietBoosterButton;

    private Book? _bookData;

    public BookCover? BookCover => bookCover;

    public Book? BookData
    {
        get => _bookData;
        set
        {
            _bookData = value;
            if (value == null) return;
            bookCover?.BookData = value;
            DisplayGlobalValues();
            DisplayUserValues();
        }
    }

    protected override void OnCreate() => Feature.Instance.KeepInformed(this, _ => DisplayUserValues());

    public void DisplayGlobalValues()
    {
        bool runs = _bookData!.Status is Book.BookStatus.Active or Book.BookStatus.Expired;
        valueText?.TranslationSlug = runs ? "symbols.layer_main_win_desc" : "symbols.book_value";
        value?.SetActive(false);
        bool isInFront = _bookData.Status == Book.BookStatus.Active;
        boosterButton?.Book = isInFront ? _bookData : null;
        quietBoosterButton?.Book = isInFront ? null : _bookData;
        if (!isInFront || bookCover == null) return;
        bookCover.bookCover?.Transform.LocalScale = new Vector3(InFront, InFront, 1);
        Box.SetSize(0, Box.Size.X * InFront);
    }

    public void DisplayUserValues()
    {
        if (_bookData is not { Status: not Book.BookStatus.Upcoming, UserBook: { } own }) return;
        if (own.isCompleted) valueText?.TranslationSlug = "symbols.chips_complete_won";
        value?.SetActive(true);
        valueAmount?.Value = own.completionReward.ToNarrowChipString();
    }
}
