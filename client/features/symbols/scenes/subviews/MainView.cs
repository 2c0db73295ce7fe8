/*
 * Fills the shelf with up to three sections, each a divider followed by its books, and passes a
 * tap on a cover on to bookOpened. The order of the Add calls is the order on the shelf.
 */
using Source.Components.SwitchView;
using Source.Features.Symbols.Components;

namespace Source.Features.Symbols.Scenes.SubViews;

/// <summary>The shelf with the books of this year.</summary>
public sealed class MainView : SwitchViewController
{
    public ScrollView? scrollRect;
    public BookListEntry? bookListPrefab;
    public Divider? mainDivider;

    /// <summary>Tells the book that was chosen.</summary>
    public Listeners<Book> bookOpened = new();

    public void InstantiateBooks(IEnumerable<Book> books)
    {
        // Each section filters the books anew, so a lazy sequence is evaluated once here.
        var all = books.ToArray();
        Add("symbols.seperator_upcoming", Book.BookStatus.Upcoming);
        Add("symbols.seperator_active", Book.BookStatus.Active, Book.BookStatus.Expired);
        Add("symbols.seperator_closed", Book.BookStatus.Closed);

        void Add(string title, params Book.BookStatus[] statuses)
        {
            // Active and expired books share one section, in the caller's order. A section without
            // books gets no divider, and a status named in no Add call is not shown.
            var category = all.Where(book => statuses.Contains(book.Status)).ToArray();
            if (category.Length == 0) return;
            var parent = scrollRect!.Content!.SceneObject;
            mainDivider!.Copy(parent).TranslationSlug = title;
            foreach (var book in category)
            {
                var entry = bookListPrefab!.Copy(parent);
                entry.BookData = book;
                entry.BookCover?.OnBookClicked += bookOpened.Invoke;
            }
        }
    }
}
