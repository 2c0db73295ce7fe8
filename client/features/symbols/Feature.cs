/*
 * Keeps the album in memory as indexed records and answers the questions of screens and model
 * classes from them. LoadAsync asks for the configuration and then for the player's state; the
 * setters replace whole parts and mark the feature dirty. Models hold slugs or ids and come back
 * here to resolve them, so replacing a part is enough to update them all. Player data passes
 * IsNews, part by part, before SetUserData stores it. Lists such as UncollectedCards are computed
 * at each reading, whereas the duplicates are cached and must be dropped when their sources
 * change.
 */
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Source.Core.L10n;
using Source.Features.Symbols.Network;
using Source.Features.Symbols.Network.Request;
using Source.Features.Symbols.Network.Response;
using Source.Features.Symbols.Scenes;

namespace Source.Features.Symbols;

/// <summary>An album to fill with cards from the games. The backend owns it; this holds what arrived last.</summary>
public sealed class Feature() : BaseFeature<Feature>("symbols")
{
    public const string MainScenePath = "symbols/scenes/Symbols";

    /// <summary>
    /// The version accepted last for each part; a part not seen yet counts as 0.
    /// </summary>
    private readonly Dictionary<string, long> _versions = [];
    /// <summary>
    /// Starts out completed, so that the first LoadAsync sends requests instead of waiting for this
    /// one.
    /// </summary>
    private Task<bool> _loading = Task.FromResult(false);
    /// <summary>
    /// Null until books were stored for the first time, which is what HasData tells; the other
    /// records start as empty indexes.
    /// </summary>
    private Records<Book>? _books;
    private Records<Chapter> _chapters = IndexChapters(null);
    private Records<Card> _cards = IndexCards(null);
    private Records<UserBook> _userBooks = IndexUserBooks(null);
    private Records<UserChapter> _userChapters = IndexUserChapters(null);
    private Records<UserCard> _userCards = IndexUserCards(null);
    /// <summary>
    /// Bet sizes by card slug, built by FindDuplicate on demand. Null means outdated: whoever
    /// replaces the duplicates or the boosters has to reset it.
    /// </summary>
    private Dictionary<string, long>? _duplicates;

    /// <summary>The cards of a pack were claimed.</summary>
    public event Action? OnPurchaseCards;

    // ---- what arrived

    public bool HasData => _books != null;
    public Book[] Books => _books?.All ?? [];
    public Chapter[] Chapters => _chapters.All;
    public Card[] Cards => _cards.All;
    public List<BoosterPack>? BoosterPacks { get; private set; }
    public UserBook[] UserBooks => _userBooks.All;
    public UserChapter[] UserChapters => _userChapters.All;
    public UserCard[] UserCards => _userCards.All;
    public List<UserBooster>? UserBoosters { get; private set; }
    public GetResponse.QuickWinData? QuickWinData { get; private set; }
    public Config? Configuration { get; private set; }
    public Dictionary<int, GetResponse.RaceRanks>? RaceData { get; private set; }

    public Book? GetBook(string? slug) => _books?.Get(slug);
    public Chapter? GetChapter(string? slug) => _chapters.Get(slug);
    public Card? GetCard(string? slug) => _cards.Get(slug);
    public UserBook? GetUserBook(string? slug) => _userBooks.Get(slug);
    public UserBook? GetUserBook(int id) => _userBooks.Get(id);
    public UserChapter? GetUserChapter(string? slug) => _userChapters.Get(slug);
    public UserChapter? GetUserChapter(int id) => _userChapters.Get(id);
    public UserCard? GetUserCard(string? slug) => _userCards.Get(slug);
    public UserBooster? GetUserBooster(int id) => UserBoosters?.Find(pack => pack.id == id);
    /// <summary>
    /// The races are keyed by the id of the player's book, not by slug, hence the detour. Null when
    /// the player has no such book or no races arrived.
    /// </summary>
    public GetResponse.RaceRanks? GetRaceRanksForBook(string slug) => GetUserBook(slug) is { } book ? RaceData?.GetValueOrDefault(book.id) : null;

    /// <summary>
    /// A pack made for the book wins over a fallback; with neither, or before packs arrived, the
    /// result is null.
    /// </summary>
    public BoosterPack? GetBoosterPackForBook(string slug) => BoosterPacks?.Find(pack => pack.BookSlug == slug) ?? BoosterPacks?.Find(pack => pack.Fallback);

    internal Book[] GetBooks(IEnumerable<string>? slugs) => _books?.Among(slugs) ?? [];
    internal Chapter[] GetChapters(IEnumerable<string>? slugs) => _chapters.Among(slugs);
    internal Card[] GetCards(IEnumerable<string>? slugs) => _cards.Among(slugs);
    internal UserChapter[] GetUserChapters(IEnumerable<int>? ids) => _userChapters.Among(ids);
    internal UserCard[] GetUserCards(IEnumerable<int>? ids) => _userCards.Among(ids);

    // ---- what follows from it

    public UserBooster[] OpenUserBoosters => [.. (UserBoosters ?? []).Where(pack => pack.status == UserBooster.BoosterStatus.Open)];
    public UserBooster[] CollectableUserBoosters => [.. (UserBoosters ?? []).Where(pack => pack.status == UserBooster.BoosterStatus.Collectable)];
    public bool HasNewCards => UserCards.Any(card => card.isNew);

    /// <summary>The spins that wait on the quick-win machine.</summary>
    public int QuickWinAmount => CountWins(GetResponse.Win.QWStatus.Open);

    /// <summary>A prize that was drawn there and waits to be collected.</summary>
    public GetResponse.Win? DrawnPrize => QuickWinData?.Wins?.Find(win => win.Status == GetResponse.Win.QWStatus.Collectable);

    /// <summary>All that the machine still owes: a prize that was left there is spun for once more.</summary>
    public int WaitingSpins => QuickWinAmount + (DrawnPrize == null ? 0 : 1);

    /// <summary>The quick wins that lie among the found cards.</summary>
    public int QuickWinCards => CountWins(GetResponse.Win.QWStatus.PreOpen);

    /// <summary>
    /// A new object at each reading, without a slug; recognise it by its type, not by reference.
    /// </summary>
    public static Card QuickWinCard => new() { type = Card.CardType.QuickWinCard };

    /// <summary>The found cards that the player has not taken into his album, every kind once, and the quick wins after them.</summary>
    public List<Card> UncollectedCards
    {
        get
        {
            // Both sources must be there: without any user cards the list is empty, even if quick
            // wins wait.
            if (QuickWinData == null || UserCards.Length == 0) return [];
            // Uncollected a and b, duplicates b and c, and two quick wins give a, b, c and two
            // quick-win cards: five entries.
            var slugs = UserCards.Where(card => !card.isCollected).Select(card => card.slug).Concat((QuickWinData.Duplicates ?? []).Select(card => card.Slug));
            // Slugs that the configuration does not know resolve to null and are dropped by
            // OfType.
            return [.. slugs.Distinct().Select(GetCard).OfType<Card>(), .. Enumerable.Range(0, QuickWinCards).Select(_ => QuickWinCard)];
        }
    }

    public bool HasUncollectedCards => UncollectedCards.Count > 0;

    private int CountWins(GetResponse.Win.QWStatus status) => QuickWinData?.Wins?.Count(win => win.Status == status) ?? 0;

    /// <summary>
    /// Gives the bet size at which a duplicate was found, or null if the card is among neither the
    /// duplicates nor the boosters.
    /// </summary>
    internal CardBase? FindDuplicate(string slug)
    {
        if (_duplicates == null)
        {
            _duplicates = [];
            // TryAdd keeps the first entry, so the order decides: a duplicate with bet 500 hides
            // the same card in a pack with bet 200, and an earlier pack hides a later one.
            foreach (var card in QuickWinData?.Duplicates ?? []) _duplicates.TryAdd(card.Slug, card.BetSize);
            foreach (var pack in UserBoosters ?? [])
                foreach (string card in pack.cardSlugs ?? []) _duplicates.TryAdd(card, pack.betSize);
        }
        return _duplicates.TryGetValue(slug, out long betSize) ? new CardBase { slug = slug, betSize = betSize } : null;
    }

    // ---- its start

    protected override Task InitializeAsync()
    {
        // Registers the parser for the album's messages on the socket, so changes can arrive
        // without a request.
        App.Instance.Socket.AddParser("_user_symbols:states", new SymbolsParser());
        AddTeaser();
        // Books open and close while the player is here, and places that he bought run out.
        Learn(LoadAsync, isOutdated: () => Books.Any(book => book.TimeLeft < TimeSpan.Zero) || Configuration?.CardSlotExtension is { HasEnded: true });
        return Task.CompletedTask;
    }

    /// <returns>Whether the whole album came. Whoever asks meanwhile gets the same answer.</returns>
    public Task<bool> LoadAsync() => _loading.IsCompleted ? _loading = AskForAlbumAsync() : _loading;

    private async Task<bool> AskForAlbumAsync()
    {
        // The single & evaluates both sides: the player's data is asked for after the
        // configuration has answered, even when that failed. With && a failure would skip it.
        bool isWhole = await new ConfigRequest().RequestAsync() != null & await new GetRequest().RequestAsync() != null;
        // Marked dirty also when only one half came, so that screens show what there is.
        SetDirty();
        return isWhole;
    }

    /// <summary>The album is on its way; screens wait for it.</summary>
    public bool IsLoading => !_loading.IsCompleted;

    /// <summary>
    /// True while something can be taken: found cards, a drawn prize, a completed chapter or book
    /// not yet collected, or a booster that is open or collectable. Open spins alone do not raise
    /// it. The comparison with true covers boosters that never arrived.
    /// </summary>
    protected override bool HasUserNotification() => HasUncollectedCards || DrawnPrize != null
        || UserChapters.Any(own => own is { isCompleted: true, isCollected: false }) || UserBooks.Any(own => own is { isCompleted: true, isCollected: false })
        || UserBoosters?.Exists(pack => pack.status is UserBooster.BoosterStatus.Open or UserBooster.BoosterStatus.Collectable) == true;

    public override void HandleReward(ref string key, SerializedReward serializedReward) => RewardHelper.RemapKey(ref key, "symbolsspinbooster", "symbols-booster");

    public override string GetRewardExtension(string modifiedType, string serializedRewardOriginType) =>
        serializedRewardOriginType == "symbolsboosterpack" ? "symbols/prefabs/Symbols Booster Reward Extension" : "";

    public override List<Teaser> GetBarTeaser() => CreateTeaserList(TeaserType.Bar, "symbols/teaser/Bar Teaser");
    public override List<Teaser> GetFeatureTeaser() => CreateTeaserList(TeaserType.Feature, "symbols/teaser/Feature Teaser");

    // ---- answers and pushes

    /// <summary>
    /// Whether a part of the album is at least as new as what is held. A push that was on its way while the player collected
    /// something would bring the old state back. Without a version it counts as new.
    /// </summary>
    internal bool IsNews(string part, long version)
    {
        // With 7 held, 5 is refused while 7 and 8 pass. Version 0 passes too and is stored, after
        // which any version that is not negative is accepted again.
        if (version < _versions.GetValueOrDefault(part) && version != 0) return false;
        // Asking already records the version, so the caller must store the part after a true
        // answer; asking twice is harmless only for the same version.
        _versions[part] = version;
        return true;
    }

    public void SetGlobalData(ConfigResponse.Root data)
    {
        // A missing configuration keeps the old one, but missing books, chapters or cards replace
        // theirs with empty records. HasData is true afterwards even without a single book.
        if (data.Config != null) SetConfig(data.Config);
        SetBooks(data.Books ?? []);
        SetChapters(data.Chapters);
        SetCards(data.Cards);
    }

    public void SetConfig(ConfigResponse.Configuration config)
    {
        // Built anew each time, so a race that is no longer delivered loses its minimum bet. A
        // missing limit becomes 0.
        Configuration = new Config { MaxCollectableAmount = config.Limits?.MaxCollectableAmount ?? 0, CardSlotExtension = config.CardExtension };
        var races = config.Leaderboards?.Clusters;
        // The first bet of each list is taken as the minimum: [200, 500] gives 200. A race without
        // bets gets no entry, so readers must expect the key to be absent.
        foreach (var (race, bets) in new[] { ("Bronze", races?.Bronze), ("Silver", races?.Silver), ("Gold", races?.Gold) })
            if (bets is { Count: > 0 }) Configuration.RaceToMinBet[race] = bets[0] ?? 0;
        BoosterPacks = config.JokerBoosterPacks;
    }

    public void SetBooks(List<ConfigResponse.BookConfig> books) => Store(ref _books, new(books.Select(book => new Book(book)), book => book.Slug));
    public void SetChapters(List<Chapter>? chapters) => Store(ref _chapters!, IndexChapters(chapters));
    public void SetCards(List<Card>? cards) => Store(ref _cards!, IndexCards(cards));
    public void SetUserBooks(List<UserBook>? books) => Store(ref _userBooks!, IndexUserBooks(books));
    public void SetUserChapters(List<UserChapter>? chapters) => Store(ref _userChapters!, IndexUserChapters(chapters));
    public void SetUserCards(List<UserCard>? cards) => Store(ref _userCards!, IndexUserCards(cards));

    public void SetUserBoosters(List<UserBooster>? packs)
    {
        UserBoosters = packs;
        // The boosters' cards are part of the duplicate cache, so it has to be built again.
        _duplicates = null;
        SetDirty();
    }

    public void SetLeaderboards(Dictionary<int, GetResponse.RaceRanks>? races)
    {
        RaceData = races;
        SetDirty();
    }

    /// <summary>
    /// Replaces only the wins. The duplicates beside them stay, so their cache remains valid.
    /// </summary>
    public void SetQuickWins(List<GetResponse.Win>? wins)
    {
        (QuickWinData ??= new()).Wins = wins;
        SetDirty();
    }

    /// <summary>Writes what is named into the quick wins, and leaves the rest.</summary>
    internal void UpdateQuickWins(JObject changes)
    {
        // By default Json.NET adds to a list that already exists: two held wins and one delivered
        // would make three. Replace leaves just the delivered one.
        var replaced = new JsonSerializerSettings { ObjectCreationHandling = ObjectCreationHandling.Replace };
        JsonConvert.PopulateObject(changes.ToString(), QuickWinData ??= new(), replaced);
        // The changes may have named the duplicates, so the cache is dropped in any case.
        _duplicates = null;
        SetDirty();
    }

    /// <summary>
    /// Each part is checked on its own, because a push may have moved one ahead. With cards at 9
    /// and the rest at 6, an answer of version 8 updates everything but the cards.
    /// </summary>
    public void SetUserData(GetResponse.Root? data)
    {
        if (data == null) return;   // an empty answer takes nothing away
        if (IsNews("userBooks", data.Version)) SetUserBooks(data.UserBooks);
        if (IsNews("userChapters", data.Version)) SetUserChapters(data.UserChapters);
        if (IsNews("userCards", data.Version)) SetUserCards(data.UserCards);
        // Data and cache change together, so that FindDuplicate cannot answer from the old
        // duplicates.
        if (IsNews("quickwins", data.Version)) (QuickWinData, _duplicates) = (data.Quickwin, null);
        if (IsNews("boosterPacks", data.Version)) SetUserBoosters(data.BoosterPacks);
        if (IsNews("leaderboards", data.Version)) SetLeaderboards(data.LeaderBoards);
    }

    /// <summary>
    /// Writes the field through the reference before marking the feature dirty, so whoever reacts
    /// reads the new records.
    /// </summary>
    private void Store<T>(ref T? held, T arrived)
    {
        held = arrived;
        SetDirty();
    }

    private static Records<Chapter> IndexChapters(List<Chapter>? all) => new(all, chapter => chapter.slug);
    private static Records<Card> IndexCards(List<Card>? all) => new(all, card => card.slug);
    /// <summary>
    /// What belongs to the player is indexed by slug and by id, since lookups come with either;
    /// configuration records have only the slug.
    /// </summary>
    private static Records<UserBook> IndexUserBooks(List<UserBook>? all) => new(all, book => book.slug, book => book.id);
    private static Records<UserChapter> IndexUserChapters(List<UserChapter>? all) => new(all, chapter => chapter.slug, chapter => chapter.id);
    private static Records<UserCard> IndexUserCards(List<UserCard>? all) => new(all, card => card.slug, card => card.id);

    // ---- for the screens

    internal void TellCardsWereClaimed() => OnPurchaseCards?.Invoke();

    public void OpenMainLayer(SceneParameter? parameters = null) => App.Instance.Scenes.ShowOverlayScene(MainScenePath, parameters);

    /// <summary>Says in the album's own words what is not possible, or did not work.</summary>
    public static void ShowErrorPopup(SymbolsErrorScene.ErrorType errorType, string title, string message) =>
        App.Instance.Scenes.ShowPopupScene("symbols/scenes/Error", new SceneParameter("title", title) { ["message"] = message, ["errorType"] = errorType });

    /// <summary>The same with the names of texts.</summary>
    internal static void Tell(SymbolsErrorScene.ErrorType errorType, string title, string message, TextReplacement? replacements = null) =>
        ShowErrorPopup(errorType, App.Instance.Localization.GetTranslatedText(title, replacements), App.Instance.Localization.GetTranslatedText(message, replacements));

    /// <summary>Something did not come through; it is still there.</summary>
    internal static void TellFailure() => Tell(SymbolsErrorScene.ErrorType.Error, "symbols.failed_title", "symbols.failed_desc");

    public static void ShowBuyCardSlotsPopup() => App.Instance.Scenes.ShowPopupScene("symbols/scenes/BuyCardSlots");

    /// <summary>
    /// Read from the remote configuration at each call, null when nothing is set; HasSymbolsOffer
    /// treats null and empty alike.
    /// </summary>
    public static string? SymbolsOfferSlug => App.Instance.Data.RemoteConfig.GetRemoteSetting<string?>(null, "features", Instance.FeatureName, "offer-slug");
    public static bool HasSymbolsOffer => !string.IsNullOrEmpty(SymbolsOfferSlug);
    public static void TriggerSymbolsOffer() => TriggerOffer(SymbolsOfferSlug);
    internal static void TriggerOffer(string? slug) => App.Instance.Offer.Trigger(slug, true, null, null, null);
}
