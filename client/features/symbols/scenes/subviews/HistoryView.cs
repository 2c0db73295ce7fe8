/*
 * Lists closed books by year, with a row of year buttons that scroll to the matching section, and
 * holds the view that explains the album. InstantiateBooks builds both lists together and notes
 * each year's divider, which ScrollToYear later looks up.
 */
using Source.Components.SwitchView;
using Source.Features.Symbols.Components;

namespace Source.Features.Symbols.Scenes.SubViews;

/// <summary>The closed books of earlier years.</summary>
public sealed class HistoryView : SwitchViewController
{
    /// <summary>Windows that are narrower have room for one more row.</summary>
    private const float Wide = 1.4f;

    public ScrollView? headerScrollRect, bookScrollRect;
    public HistoryBook? historyBookPrefab;
    public GridLayoutGroup? bookContainerPrefab;
    public Divider? divider;
    public YearEntry? yearEntry;

    /// <summary>Tells the book that was chosen.</summary>
    public Listeners<Book> bookOpened = new();

    private readonly Dictionary<int, Divider> _yearDividerDict = [];

    protected override void OnCreate() => this.DelayAction(() => bookScrollRect?.ScrollToLeft(0.2, Ease.InOutQuad), 0.01);

    /// <summary>
    /// Adds to what is there and clears nothing, so it is meant to run once; SymbolsScene guards
    /// that with its own flag. Years appear in the order in which they first occur, so the caller's
    /// sorting decides it.
    /// </summary>
    public void InstantiateBooks(IEnumerable<Book> books)
    {
        // The cast keeps the fraction, which whole-number division would drop. A window of 1024 by
        // 768 gives 1.33 and three rows, one of 1920 by 1080 gives 1.78 and two.
        int rows = (float)Display.PixelWidth / Display.PixelHeight < Wide ? 3 : 2;
        var list = bookScrollRect!.Content!.SceneObject;
        foreach (var year in books.GroupBy(book => book.StartTime.Year))
        {
            var button = yearEntry!.Copy(headerScrollRect!.Content!.SceneObject);
            button.Year = year.Key;
            button.Clicked += () => ScrollToYear(year.Key);
            var title = divider!.Copy(list);
            title.Text = year.Key.ToString();
            _yearDividerDict[year.Key] = title;
            var container = bookContainerPrefab!.Copy(list);
            container.ConstraintCount = rows;
            foreach (var book in year)
            {
                var entry = historyBookPrefab!.Copy(container.SceneObject);
                entry.BookData = book;
                // This binds the Listeners object held now; replacing bookOpened later would not
                // reach entries already built.
                entry.BookCover?.OnBookClicked += bookOpened.Invoke;
            }
        }
    }

    public void ScrollToYear(int year)
    {
        // A year without a divider is ignored.
        if (_yearDividerDict.TryGetValue(year, out var title)) bookScrollRect!.ScrollToChild(title.Box, 1, Ease.InOutQuad, TextAnchor.MiddleLeft);
    }
}

/// <summary>How the album works.</summary>
public sealed class InfoView : SwitchViewController
{
    /// <summary>Leads here.</summary>
    public SceneObject? infoButton;

    /// <summary>
    /// The button would lead to the view already open, so it is hidden here and comes back in
    /// Deactivate.
    /// </summary>
    public override void Activate(bool instant)
    {
        infoButton?.SetActive(false);
        base.Activate(instant);
    }

    public override void Deactivate(bool instant)
    {
        infoButton?.SetActive(true);
        base.Deactivate(instant);
    }
}
