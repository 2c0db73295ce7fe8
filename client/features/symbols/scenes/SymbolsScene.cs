using Engine;
using Source.AssetManagement.Assets.Skinable;
using Source.Components.Common;
using Source.Components.SwitchView;
using Source.Core;
using Source.Core.L10n;
using Source.Core.SceneManagement;
using Source.Features.Symbols.Components;
using Source.Features.Symbols.Scenes.SubViews;
using Source.Utils;

namespace Source.Features.Symbols.Scenes;

/// <summary>The album: the shelf, an open book, a page. What waits for the player (found cards, packs, full chapters) comes forward by itself.</summary>
public sealed class SymbolsScene : SceneController
{
    private const string CardsFound = "symbols/scenes/CardsFound", BoosterOpen = "symbols/scenes/BoosterOpen";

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

    private readonly HashSet<int> _packsLeft = [];
    private int _packShown;
    private Feature _feature = null!;
    private bool _isBuilt, _cardsLeft;

    private static int ThisYear => App.Instance.Data.ServerTime.Year;

    public override void Initialize(SceneParameter parameter)
    {
        _feature = Feature.Instance;
        _feature.Updated += FeatureUpdated;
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
        _feature?.Updated -= FeatureUpdated;
        App.Instance?.Scenes.SceneRemoved -= PopupClosed;
    }

    // ---- what waits for the player

    public void FeatureUpdated(Feature data)
    {
        if (!data.HasData) return;
        if (!_isBuilt) Build();
        var scenes = App.Instance.Scenes;
        // One that the album does not know must not keep the others back.
        var chapter = data.UserChapters.Where(own => own is { isCompleted: true, isCollected: false }).Select(own => data.GetChapter(own.slug)).FirstOrDefault(known => known != null);
        if (chapter != null) scenes.QueuePopupScene("symbols/scenes/ChapterComplete", new SceneParameter("chapter", chapter));
        var book = data.UserBooks.Where(own => own is { isCompleted: true, isCollected: false }).Select(own => data.GetBook(own.slug)).FirstOrDefault(known => known != null);
        if (book != null) scenes.QueuePopupScene("symbols/scenes/BookComplete", new SceneParameter("book", book));
        if (data.HasUncollectedCards && !_cardsLeft) scenes.ShowPopupScene(CardsFound, new SceneParameter("cards", data.UncollectedCards));
        ShowFirst(data.OpenUserBoosters);
        ShowFirst(data.CollectableUserBoosters);
        ShowWaiting();

        void ShowFirst(UserBooster[] packs)
        {
            if (Array.Find(packs, pack => !_packsLeft.Contains(pack.id)) is { } pack)
                scenes.ShowPopupScene(BoosterOpen, new SceneParameter("booster", pack), scene => _packShown = scene?.GetSceneController<BoosterOpenFoundScene>()?.PackId ?? 0);
        }
    }

    /// <summary>The next one follows; what was closed unopened is not pushed upon the player again.</summary>
    private void PopupClosed(string address)
    {
        if (!address.StartsWith("symbols/", StringComparison.OrdinalIgnoreCase) || !this.IsAlive() || IsClosing) return;
        if (address.Equals(CardsFound, StringComparison.OrdinalIgnoreCase)) _cardsLeft = _feature.HasUncollectedCards;
        if (address.Equals(BoosterOpen, StringComparison.OrdinalIgnoreCase)) _packsLeft.Add(_packShown);
        this.DelayActionByFrame(() => FeatureUpdated(_feature));
    }

    private void ShowWaiting()
    {
        int count = (_cardsLeft ? _feature.UncollectedCards.Count : 0)
            + _feature.OpenUserBoosters.Concat(_feature.CollectableUserBoosters).Count(pack => _packsLeft.Contains(pack.id));
        waiting?.SetActive(count > 0);
        waitingAmount?.Value = count.ToString();
    }

    public void ShowWhatWaits()
    {
        _cardsLeft = false;
        _packsLeft.Clear();
        FeatureUpdated(_feature);
    }

    // ---- books

    public void OpenLobbyBook(Book book)
    {
        if (book.Status == Book.BookStatus.Upcoming)
            Feature.Tell(SymbolsErrorScene.ErrorType.Locked, "symbols.info_book_locked_title", "symbols.info_book_locked_desc", new TextReplacement("date", book.StartTime.DateFormatted()));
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
