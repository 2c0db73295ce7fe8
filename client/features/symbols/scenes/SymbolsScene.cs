using Source.Components.SwitchView;
using Source.Core.L10n;
using Source.Features.Symbols.Components;
using Source.Features.Symbols.Scenes.SubViews;

namespace Source.Features.Symbols.Scenes;

/// <summary>The album: the shelf, an open book, a page. What waits for the player (found cards, packs, full chapters) comes forward by itself.</summary>
public sealed class SymbolsScene : SceneController
{
    private const string CardsFound = "symbols/scenes/CardsFound", BoosterOpen = "symbols/scenes/BoosterOpen",
        ChapterComplete = "symbols/scenes/ChapterComplete", BookComplete = "symbols/scenes/BookComplete", QuickWin = "symbols/scenes/QuickWinSlot";

    public SwitchViewManager? switchView;
    public LocalizedText? headline;
    public HeaderController? header;
    public SceneObject? nextPrevBook, sharedViews;
    public DefaultButton? historyButton;
    public MainView? mainView;
    public HistoryView? historyView;
    public BookView? bookView;

    /// <summary>Shown while there is no album yet.</summary>
    public SceneObject? loader, failed;

    /// <summary>Brings back what the player has put off.</summary>
    public SceneObject? waiting;
    public SkinableText? waitingAmount;

    /// <summary>What the player has put off, by its popup and its id there; and what each popup shows, or showed last.</summary>
    private readonly HashSet<(string Popup, int Id)> _left = [];
    private readonly Dictionary<string, int> _shown = [];
    private Feature _feature = null!;
    private bool _isBuilt;

    private static int ThisYear => App.Instance.Data.ServerTime.Year;

    public override void Initialize(SceneParameter parameter)
    {
        _feature = Feature.Instance;
        _feature.KeepInformed(this, FeatureUpdated);
        switchView!.SubViewActivated += OnSubViewActivated;
        App.Instance.Scenes.SceneRemoved += PopupClosed;
        headline?.SetReplacements("year", ThisYear.ToString(), "", "");
        if (!_feature.HasData) Load();
        FeatureUpdated(_feature);
    }

    public async void Load()
    {
        failed?.SetActive(false);
        loader?.SetActive(true);
        await _feature.LoadAsync();
        if (!this.IsAlive() || _feature.IsLoading) return;
        loader?.SetActive(false);
        failed?.SetActive(!_feature.HasData);
    }

    private void Build()
    {
        _isBuilt = true;
        loader?.SetActive(false);
        failed?.SetActive(false);
        int year = ThisYear;
        // In January the book of December is still open, and in December the next one is already announced.
        Book[] books = [.. _feature.Books.Where(book => book.Status != Book.BookStatus.Closed || book.StartTime.Year == year).OrderBy(book => book.Status)];
        bookView!.LobbyBooks = [.. books.Where(book => book.Status != Book.BookStatus.Upcoming)];
        mainView!.InstantiateBooks(books);
        Book[] history = [.. _feature.Books.Where(book => book.Status == Book.BookStatus.Closed && book.StartTime.Year < year).OrderByDescending(book => book.StartTime)];
        historyView!.InstantiateBooks(history);
        historyButton?.SceneObject.SetActive(history.Length > 0);
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        App.Instance?.Scenes.SceneRemoved -= PopupClosed;
    }

    // ---- what waits for the player

    public void FeatureUpdated(Feature data)
    {
        if (!data.HasData) return;
        if (!_isBuilt) Build();
        // Fresh data bring new books.
        bookView!.LobbyBooks = bookView.LobbyBooks.ConvertAll(book => data.GetBook(book.Slug) ?? book);
        // One that the album does not know must not keep the others back.
        foreach (var own in data.UserChapters.Where(own => own is { isCompleted: true, isCollected: false }))
            if (data.GetChapter(own.slug) is { } chapter && Show(ChapterComplete, own.id, "chapter", chapter)) break;
        foreach (var own in data.UserBooks.Where(own => own is { isCompleted: true, isCollected: false }))
            if (data.GetBook(own.slug) is { } book && Show(BookComplete, own.id, "book", book)) break;
        if (data.HasUncollectedCards) Show(CardsFound, 0, "cards", data.UncollectedCards);
        foreach (var pack in data.OpenUserBoosters)
            if (Show(BoosterOpen, pack.id, "booster", pack)) break;
        foreach (var pack in data.CollectableUserBoosters)
            if (Show(BoosterOpen, pack.id, "booster", pack)) break;
        int count = data.UserChapters.Count(own => !own.isCollected && _left.Contains((ChapterComplete, own.id)))
            + data.UserBooks.Count(own => !own.isCollected && _left.Contains((BookComplete, own.id)))
            + (_left.Contains((CardsFound, 0)) ? data.UncollectedCards.Count : 0) + (data.UserBoosters ?? []).Count(pack => _left.Contains((BoosterOpen, pack.id)))
            + (data.DrawnPrize == null ? 0 : 1);
        waiting?.SetActive(count > 0);
        waitingAmount?.Value = count.ToString();
    }

    /// <summary>Does nothing while that popup is open.</summary>
    /// <returns>Whether the player has not put it off.</returns>
    private bool Show(string popup, int id, string name, object what)
    {
        if (_left.Contains((popup, id))) return false;
        var parameter = new SceneParameter(name, what);
        if (popup is ChapterComplete or BookComplete) App.Instance.Scenes.QueuePopupScene(popup, parameter, Shown);
        else App.Instance.Scenes.ShowPopupScene(popup, parameter, Shown);
        return true;

        void Shown(Scene? scene) => _shown[popup] = scene?.GetSceneController<IAlbumPopup>()?.Id ?? 0;
    }

    /// <summary>The next one follows; what was closed without being taken is not pushed upon the player again.</summary>
    private void PopupClosed(string address)
    {
        if (!this.IsAlive() || IsClosing || _shown.Keys.FirstOrDefault(popup => popup.Equals(address, StringComparison.OrdinalIgnoreCase)) is not { } closed) return;
        int id = _shown[closed];
        if (closed != CardsFound || _feature.HasUncollectedCards) _left.Add((closed, id));
        // Who does not want to open this pack now wants none of the others, either.
        if (closed == BoosterOpen && _feature.GetUserBooster(id) is { status: not UserBooster.BoosterStatus.Collected })
            _left.UnionWith(_feature.UserBoosters!.Select(pack => (BoosterOpen, pack.id)));
        this.DelayActionByFrame(() => FeatureUpdated(_feature));
    }

    public void ShowWhatWaits()
    {
        _left.Clear();
        if (_feature.DrawnPrize != null) App.Instance.Scenes.ShowPopupScene(QuickWin);
        FeatureUpdated(_feature);
    }

    // ---- books

    public void OpenLobbyBook(Book book)
    {
        if (book.Status == Book.BookStatus.Upcoming)
            Feature.Tell(SymbolsErrorScene.ErrorType.Locked, "symbols.info_book_locked_title", "symbols.info_book_locked_desc",
                new TextReplacement("date", book.StartTime.DateFormatted()));
        else OpenBook(book, canLeaf: true);
    }

    public void OpenHistoryBook(Book book) => OpenBook(book, canLeaf: false);

    private void OpenBook(Book book, bool canLeaf)
    {
        nextPrevBook?.SetActive(canLeaf);
        bookView!.Activate(false);
        bookView.SetBookToDisplay(_feature.GetBook(book.Slug) ?? book);
    }

    public void OnSubViewActivated(SwitchViewController view)
    {
        sharedViews?.SetActive(view is BookView or ChapterView);
        if (view is BookView && header?.BookData is { } book) header.BookData = book;
    }

    public void Back() => switchView!.ActivatePreviousView();
}

/// <summary>A popup that shows something the player can take, or put off.</summary>
internal interface IAlbumPopup
{
    int Id { get; }
}
