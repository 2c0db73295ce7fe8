/*
 * Shows one book's status, time, card count and badges, and reports taps on it. Setting BookData
 * runs three steps whose order matters: DisplayGlobalValues resets the look and fills in what
 * follows from the book alone, DisplayUserValues overrides parts of it with the player's progress,
 * and DisplayImages loads the pictures whose addresses those two left in _badgeAddress and
 * _raysAddress. The album's Updated event sends the current book through the same path.
 */
using System.Numerics;

namespace Source.Features.Symbols.Components;

/// <summary>A book with all that it tells about itself: how full it is, how long it runs, and whether it has news.</summary>
public sealed class BookCover : Component
{
    /// <summary>Tells the book that was tapped.</summary>
    public event Action<Book>? OnBookClicked;

    public BookPicture? bookCover;
    public SceneObject? padlock, newBadge, betterBadge, completedBadge;
    public SkinableImage? statusBadge, statusRays;
    public LocalizedText? statusText;
    public SkinableText? collectedAmount;

    private string _badgeAddress = "", _raysAddress = "";
    private Book? _bookData;
    private bool _clicked, _hasBadges = true;

    public Book? BookData
    {
        get => _bookData;
        set
        {
            _bookData = value;
            if (value == null) return;
            DisplayGlobalValues();
            DisplayUserValues();
            DisplayImages();
        }
    }

    /// <summary>
    /// Tied to creation and destruction, not to being enabled, so a disabled cover keeps up with
    /// the album as well.
    /// </summary>
    protected override void OnCreate() => Feature.Instance.Updated += SymbolsDataUpdated;

    protected override void OnDestroy() => Feature.Instance?.Updated -= SymbolsDataUpdated;

    public void SymbolsDataUpdated(Feature data)
    {
        // Looks the book up again by its slug, as the album may hold another object for it by now;
        // if it finds none, the cover keeps what it shows.
        if (_bookData != null && data.GetBook(_bookData.Slug) is { } book) BookData = book;
    }

    public void DisplayGlobalValues()
    {
        ResetAppearance();
        var book = _bookData!;
        // The zero is for a player without a UserBook; otherwise DisplayUserValues replaces it.
        collectedAmount?.Value = book.Status == Book.BookStatus.Upcoming ? "" : $"0/{book.CardCount}";
        bookCover?.Book = book;
        var timeLeft = book.TimeLeft.ToTimeLeftText();
        switch (book.Status)
        {
            case Book.BookStatus.Upcoming:
                Show("coming-soon", "symbols.starts_in", "date", book.StartTime.DateFormatted());
                padlock?.SetActive(true);
                break;
            case Book.BookStatus.Active:
                Show("countdown", "symbols.ends_in", "time", timeLeft);
                _raysAddress = "symbols/main/symbols-book-active-glow";
                statusRays?.SceneObject.SetActive(true);
                break;
            case Book.BookStatus.Expired:
                Show("closed", "symbols.closes_in", "time", timeLeft);
                break;
            default:
                Show("closed", "symbols.closed", "", "");
                break;
        }
    }

    private void Show(string tab, string slug, string replacement, string value)
    {
        _badgeAddress = "symbols/main/symbols-tab-" + tab;
        statusText?.TranslationSlug = slug;
        statusText?.SetReplacements(replacement, value, "", "");
    }

    public void DisplayUserValues()
    {
        // For an upcoming book, or without a UserBook, the values from DisplayGlobalValues stay.
        if (_bookData is not { Status: not Book.BookStatus.Upcoming, UserBook: { } own } book) return;
        completedBadge?.SetActive(_hasBadges && own.isCompleted);
        if (own.isCompleted)
        {
            _badgeAddress = "symbols/main/symbols-tab-completed";
            _raysAddress = "symbols/main/symbols-book-completed-glow";
        }
        betterBadge?.SetActive(_hasBadges && own.HasBetterCards);
        newBadge?.SetActive(_hasBadges && own.HasNewCards);
        collectedAmount?.Value = $"{own.CollectedCardAmount}/{book.CardCount}";
    }

    public void DisplayImages()
    {
        statusBadge.Picture(_badgeAddress);
        // The address is empty unless the book is active or the player has completed it.
        if (_raysAddress != "") statusRays.Picture(_raysAddress);
        else statusRays?.SceneObject.SetActive(false);
    }

    public void ResetAppearance()
    {
        _badgeAddress = _raysAddress = "";
        padlock?.SetActive(false);
        statusRays?.SceneObject.SetActive(false);
    }

    /// <summary>For good: the album's news bring none back.</summary>
    public void HideBadges()
    {
        // DisplayUserValues runs again with each update and would switch the badges back on
        // without this flag. The tab of a completed book does not depend on it and still appears.
        _hasBadges = false;
        newBadge?.SetActive(false);
        betterBadge?.SetActive(false);
        completedBadge?.SetActive(false);
    }

    public void BookClicked()
    {
        if (_clicked || _bookData == null) return;
        // Ignores taps until the bounce is over; a second one in between would start from an
        // enlarged scale, at worst 1.2 * 1.2 = 1.44 times the normal size.
        _clicked = true;
        OnBookClicked?.Invoke(_bookData);
        Transform.ScaleTo(Transform.LocalScale * 1.2f, 0.2).SetLoops(2, LoopKind.Yoyo).OnComplete(() => _clicked = false);
    }
}
