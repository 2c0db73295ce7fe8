using System.Text.Json.Nodes;
using Backend.Core;

namespace Backend.Features;

/// <summary>
/// An album with a card for each game, which drops where that game is played. Every month has a book of its own; full chapters
/// and books pay once, however late they are collected.
/// </summary>
public sealed class Symbols : IFeature
{
    private const string Name = "album", Booster = "symbols-booster", GivenPack = "symbolsboosterpack";
    private const int RoundsForACard = 6, FoundCards = 8, LongestChapter = 12;
    private const long ChapterPrize = 50_000, BookPrize = 500_000, PackBet = 1000;
    private const int ExtraSlots = 5, ExtraSlotsPrice = 3, ProgressOfADuplicate = 25, Racers = 20;

    private static readonly TimeSpan ExtraSlotsLast = TimeSpan.FromDays(1);

    /// <summary>How many packs are bought together, the cards in each, and what they cost in jokers.</summary>
    private static readonly (int Packs, int Cards, int Jokers)[] Prices = [(1, 5, 2), (2, 10, 6), (3, 11, 9)];

    /// <summary>Who has won all his cards of a book with at least this bet, races there.</summary>
    private static readonly (string Name, int Bet)[] Races = [("gold", 5000), ("silver", 1000), ("bronze", 0)];

    private static readonly string[] Covers = ["violet", "orange", "green", "lagoon", "ruby", "night"];

    /// <summary>The first one is short; the others hold the games of the lobby's rows. A game of several rows stands in the first of them.</summary>
    private static readonly string[] Chapters = ["first", "fruits", "wildlife", "magic", "legends", "stage", "classics"];

    private FeatureHost _host = null!;

    private enum Status { Upcoming, Active, Expired, Closed }

    /// <summary>The months since the year 0: the number of the book that cards drop for now.</summary>
    private int Month => _host.Now.Year * 12 + _host.Now.Month - 1;

    /// <summary>
    /// The next one, this month's, the last one, which can still be filled, one that has closed, one from last year, and all
    /// others that the player has cards of: what he filled waits for him.
    /// </summary>
    private Book[] ShelfOf(Album album) =>
        [.. new[] { 1, 0, -1, -2, -12 }.Select(months => Month + months).Union(album.Cards.Keys.Select(card => card / 1000))
            .Select(book => new Book(book, StatusOf(book - Month)))];

    private IEnumerable<Book> Fillable => new[] { 0, -1 }.Select(months => new Book(Month + months, StatusOf(months)));

    /// <summary>A player has got so many cards for his album, whether he had them before or not.</summary>
    public event Action<Player, int>? Found;

    public void Register(FeatureHost host)
    {
        _host = host;
        host.WritingSettings += settings => settings["features"]!["symbols"] = new JsonObject { ["offer-slug"] = Offers.CardPacks };
        host.Answer("symbols/config", call => new { data = Describe(Recall(call.Player)) });
        host.Answer("symbols/get", call => Answer(call, Recall(call.Player)));
        host.Answer("symbols/view-cards", call => Change(call, album =>
        {
            foreach (var id in call.Numbers("cardIds"))
                if (album.Cards.TryGetValue((int)id, out var card)) album.Cards[(int)id] = card with { IsNew = false, IsBetter = false };
        }));
        host.Answer("symbols/collect-all", call => Change(call, album =>
        {
            foreach (var (id, card) in album.Cards.ToArray()) album.Cards[id] = card with { IsCollected = true };
            album.Duplicates.Clear();
            album.Wins.ForEach(win => win.IsFound = true);
        }));
        host.Answer("symbols/buy-joker-booster-pack", BuyPacks);
        host.Answer("symbols/open-booster-pack", call => Change(call, album => Open(Find(album, call))));
        host.Answer("symbols/claim-booster-pack", call =>
        {
            int cards = 0;
            var answer = Change(call, album => cards = Claim(album, Find(album, call)));
            if (cards > 0) Found?.Invoke(call.Player, cards);
            return answer;
        });
        host.Answer("symbols/buy-card-extension", BuySlots);
        host.Answer("symbols/quick-win/init", call => new { data = new { rewardOptions = host.Goods.Fit(call.Player, Prizes) } });
        host.Answer("symbols/quick-win/draw", call => Change(call, album =>
        {
            if (album.Wins.Exists(win => win.Prize != null)) return;    // the last one waits to be collected
            var spin = album.Wins.Find(win => win.IsFound) ?? throw new Refusal(Refusal.NotAllowed, "There is no spin left.");
            spin.Prize = host.Goods.Fit(call.Player, Prizes[host.Options.Draw(Prizes.Length)]);
        }));
        host.Answer("symbols/quick-win/collect", call =>
        {
            Reward? prize = null;
            Change(call, album =>
            {
                var won = album.Wins.Find(win => win.Prize != null) ?? throw new Refusal(Refusal.NotAllowed, "There is no prize to collect.");
                album.Wins.Remove(won);
                prize = won.Prize;
            });
            // A pack goes into the album itself, so the album must be kept before.
            host.Goods.Book(call.Player, prize!);
            return Answer(call, Recall(call.Player));
        });
        host.Answer("symbols/collect-chapter-completion", call => Pay(call.Player, call.Number("userChapterId"), ChapterPrize, "symbols-chapter-finish",
            static id => "symbols.chapter_" + Chapters[id % 10],
            (album, id) => ShelfOf(album).SelectMany(book => book.ChapterIds).Contains(id) && IsFull(album, id)));
        host.Answer("symbols/collect-user-book", call => Pay(call.Player, call.Number("userBookId"), BookPrize, "symbols-book-finish",
            static id => "symbols.book_" + Covers[id % Covers.Length],
            (album, id) => ShelfOf(album).Any(book => book.Id == id && IsFull(album, book))));
        host.RoundPlayed += round =>
        {
            if (host.Options.Draw(RoundsForACard * 100) < 100 * round.Boost(Booster)) Drop(round.Player, round.Game.Slug, round.Bet);
        };
        host.Goods.Own(GivenPack, (player, reward) => Give(player, Month, Prices[0].Cards, (int)reward.Amount));
        host.Boosters.Own(Booster, round => DroppingIn(round.Game.Slug, Recall(round.Player), round.Bet).Length > 0);
    }

    /// <summary>
    /// The cards of a game, each of them once more than it is in the album, or with a better bet. Who has found them all finds
    /// what he is missing, first of the same chapter: most games have a single card, and he may love this one. A few games have none.
    /// </summary>
    private Card[] DroppingIn(string game, Album album, long bet)
    {
        if (Array.Find(Contents, card => card.Game == game) is not { } first) return [];
        bool isFull = album.Cards.Values.Count(card => !card.IsCollected) + album.Duplicates.Count >= PlacesIn(album);
        Card[] cards = [.. CardsOf(Month)],
            own = Array.FindAll(cards, card => card.Game == game && (album.Duplicates.TryGetValue(card.Id, out long before) ? bet > before : !isFull));
        if (own.Length > 0 || isFull) return own;
        var missing = Array.FindAll(cards, card => !album.Cards.ContainsKey(card.Id));
        return Array.FindAll(missing, card => card.Chapter % 10 == first.Chapter) is { Length: > 0 } near ? near : missing;
    }

    private void Drop(Player player, string game, long bet)
    {
        var album = Recall(player);
        var cards = DroppingIn(game, album, bet);
        if (cards.Length == 0) return;
        var found = cards[_host.Options.Draw(cards.Length)];
        // Of each kind one waits to be collected; finding it once more only makes it better.
        if (album.Duplicates.ContainsKey(found.Id))
        {
            album.Duplicates[found.Id] = bet;
            Improve(album, found.Id, bet);
        }
        else if (!Take(album, found.Id, bet, isCollected: false)) album.Duplicates[found.Id] = bet;
        Keep(player, album);
        // Not before the reels stand still.
        _host.After(FeatureHost.TimeForReels, () => Tell(player));
        Found?.Invoke(player, 1);
    }

    private void Tell(Player player) => _host.Push.Send(player.Id, null, "symbols:states", State(player, Recall(player)));

    /// <summary>A card that the player has already counts towards his next quick win; a better bet makes it better.</summary>
    /// <returns>Whether it is new.</returns>
    private bool Take(Album album, int id, long bet, bool isCollected)
    {
        if (!album.Cards.TryGetValue(id, out var owned))
        {
            album.Cards[id] = new Owned(bet, _host.Now.ToUnixTimeMilliseconds(), IsCollected: isCollected);
            return true;
        }
        Improve(album, id, bet);
        album.Progress += ProgressOfADuplicate;
        if (album.Progress < 100) return false;
        album.Progress -= 100;
        album.Wins.Add(new Win { Id = ++album.LastId, IsFound = isCollected });
        return false;
    }

    private static void Improve(Album album, int id, long bet)
    {
        if (album.Cards[id] is var owned && bet > owned.Bet) album.Cards[id] = owned with { Bet = bet, IsBetter = true };
    }

    private object Change(Call call, Action<Album> change)
    {
        var album = Recall(call.Player);
        change(album);
        Keep(call.Player, album);
        return Answer(call, album);
    }

    // ---- packs, slots and quick wins

    private static Reward[] Prizes =>
    [
        Reward.Chips(500), Reward.Chips(1500), Reward.Chips(3000), Reward.Chips(10_000), Reward.Jokers(1), Reward.Jokers(2),
        new(GivenPack, 1), new(Booster, 20) { Multiplier = "2" },
    ];

    private object? BuyPacks(Call call)
    {
        var theme = call.RequiredText("bookTheme");
        var book = Fillable.FirstOrDefault(book => book.Theme == theme) ?? throw new Refusal(Refusal.NotAllowed, "This book can't be filled now.");
        var price = Prices.FirstOrDefault(price => price.Packs == call.Number("packageAmount"));
        if (price.Packs == 0) throw new Refusal(Refusal.BadRequest, "Packs are not sold in this number.");
        _host.Goods.Pay(call.Player, Goods.Jokers, price.Jokers);
        Give(call.Player, book.Id, price.Cards, price.Packs);
        return null;
    }

    private void Give(Player player, int book, int cards, int packs)
    {
        var album = Recall(player);
        for (int i = 0; i < packs; i++) album.Packs.Add(new Pack { Id = ++album.LastId, Book = book, Size = cards });
        Keep(player, album);
        Tell(player);
    }

    private static Pack? Find(Album album, Call call)
    {
        long id = call.Number("boosterPackId");
        return album.Packs.Find(pack => pack.Id == id) ?? (id > 0 && id <= album.LastId ? null : throw new Refusal(Refusal.BadRequest, "There is no such pack."));
    }

    /// <summary>What lies in a pack is drawn once, so it can be opened again after a restart.</summary>
    private void Open(Pack? pack)
    {
        if (pack is not { Cards: null }) return;
        var cards = CardsOf(pack.Book).Select(card => card.Id).ToList();
        pack.Cards = [];
        while (pack.Cards.Count < pack.Size)
        {
            int drawn = _host.Options.Draw(cards.Count);
            pack.Cards.Add(cards[drawn]);
            cards.RemoveAt(drawn);
        }
    }

    /// <summary>A claimed pack is gone; to claim it again changes nothing.</summary>
    /// <returns>How many cards were in it.</returns>
    private int Claim(Album album, Pack? pack)
    {
        if (pack == null) return 0;
        foreach (int card in pack.Cards ?? throw new Refusal(Refusal.NotAllowed, "This pack is still closed.")) Take(album, card, PackBet, isCollected: true);
        album.Packs.Remove(pack);
        return pack.Cards.Count;
    }

    private object BuySlots(Call call)
    {
        var album = Recall(call.Player);
        if (album.SlotsEnd <= _host.Now)
        {
            _host.Goods.Pay(call.Player, Goods.Jokers, ExtraSlotsPrice);
            album.SlotsEnd = _host.Now + ExtraSlotsLast;
            Keep(call.Player, album);
        }
        return new { data = Describe(album) };
    }

    /// <param name="news">By which the player's club hears of it.</param>
    /// <param name="titleOf">The name of the text with its title.</param>
    private object? Pay(Player player, long id, long chips, string news, Func<int, string> titleOf, Func<Album, int, bool> isFull)
    {
        var album = Recall(player);
        if (!isFull(album, (int)id)) throw new Refusal(Refusal.NotAllowed, "Some cards are still missing.");
        if (!album.Paid.Add((int)id)) throw new Refusal(Refusal.NotAllowed, "This reward was collected before.");
        Keep(player, album);
        _host.Goods.Book(player, Reward.Chips(PrizeFor(player, album, (int)id, chips)));
        _host.Feature<Clubs>().Report(player, news, new { title = titleOf((int)id) });
        return null;
    }

    private long PrizeFor(Player player, Album album, int id, long chips) => album.Sizes.TryGetValue(id, out long size) ? size * chips : _host.Goods.Fit(player, chips);

    private Album Recall(Player player) => _host.Players.Recall<Album>(player, Name) ?? new Album();

    private void Keep(Player player, Album album)
    {
        album.Version++;
        foreach (var book in ShelfOf(album))
        {
            foreach (int id in book.ChapterIds.Where(id => IsFull(album, id))) album.Sizes.TryAdd(id, _host.Goods.Fit(player, 1));
            if (IsFull(album, book)) album.Sizes.TryAdd(book.Id, _host.Goods.Fit(player, 1));
        }
        _host.Players.Remember(player, Name, album);
    }

    private int PlacesIn(Album album) => FoundCards + (album.SlotsEnd > _host.Now ? ExtraSlots : 0);

    // ---- what a book consists of

    private IEnumerable<Card> CardsOf(int book) => Contents.Select(card => card with { Chapter = book * 10 + card.Chapter });

    /// <summary>What every book holds, with the chapters counted from 0: a card for each game, and in the short first chapter all symbols of the first game.</summary>
    private Card[] Contents => field ??= [.. WriteContents()];

    private IEnumerable<Card> WriteContents()
    {
        var games = _host.Feature<Games>().All.ToArray();
        string[] symbols = [games[0].Motif, .. games[0].Companions];
        var first = symbols.Select((symbol, place) => new Card(0, place, games[0].Slug, symbol));
        return first.Concat(games.Skip(1).GroupBy(game => Array.FindIndex(Chapters, game.Categories.Contains)).Where(chapter => chapter.Key > 0).OrderBy(chapter => chapter.Key)
            .SelectMany(chapter => chapter.Take(LongestChapter).Select((game, place) => new Card(chapter.Key, place, game.Slug, game.Motif))));
    }

    private bool IsFull(Album album, int chapter) => CardsOf(chapter / 10).Where(card => card.Chapter == chapter).All(card => album.Has(card.Id));
    private bool IsFull(Album album, Book book) => CardsOf(book.Id).All(card => album.Has(card.Id));

    private static Status StatusOf(int months) => months switch { > 0 => Status.Upcoming, 0 => Status.Active, -1 => Status.Expired, _ => Status.Closed };

    private static long StartOf(int month) => new DateTimeOffset(month / 12, month % 12 + 1, 1, 0, 0, 0, TimeSpan.Zero).ToUnixTimeMilliseconds();

    // ---- what clients read

    private object Describe(Album album) => new
    {
        books = ShelfOf(album).Select(book => new
        {
            slug = $"book-{book.Id}",
            title = "symbols.book_" + book.Theme,
            theme = book.Theme,
            start = StartOf(book.Id),
            end = StartOf(book.Id + 1),
            closeAt = StartOf(book.Id + 2),
            status = (int)book.Status,
            chapters = book.ChapterIds.Select(id => $"chapter-{id}"),
        }),
        chapters = ShelfOf(album).SelectMany(book => book.ChapterIds.Select((id, place) => new
        {
            orderBy = place,
            slug = $"chapter-{id}",
            title = "symbols.chapter_" + Chapters[place],
            theme = place % 3,
            books = new[] { $"book-{book.Id}" },
            cards = CardsOf(book.Id).Where(card => card.Chapter == id).Select(card => card.Slug),
        })),
        cards = ShelfOf(album).SelectMany(book => CardsOf(book.Id)).Select(card => new
        {
            orderBy = card.Place,
            card.Slug,
            assetSlug = card.Motif,
            rarity = 1 + card.Id % 5,
            type = "collection-card",
            chapter = $"chapter-{card.Chapter}",
            gameSlug = card.Game,
        }),
        config = new
        {
            // Clients take the extra places off again while they are bought.
            limits = new { maxCollectableAmount = PlacesIn(album) },
            leaderboards = new { maxLength = Racers, clusters = Races.ToDictionary(race => race.Name, race => new[] { race.Bet }) },
            cardExtension = new
            {
                active = album.SlotsEnd > _host.Now, price = ExtraSlotsPrice, lifetime = (int)ExtraSlotsLast.TotalSeconds,
                end = Math.Max(0, album.SlotsEnd.ToUnixTimeSeconds()),
            },
            jokerBoosterPacks = Fillable.Select(book => new
            {
                bookSlug = $"book-{book.Id}",
                bookTheme = book.Theme,
                jokers = Prices[0].Jokers,
                betSize = PackBet,
                cardAmount = Prices[0].Cards,
                pricePoints = Prices.Select(price => new
                {
                    jokerAmount = price.Jokers, packageAmount = price.Packs,
                    cardAmountTotal = price.Packs * price.Cards, cardAmountPerPackage = price.Cards,
                }),
            }),
        },
    };

    private object Answer(Call call, Album album)
    {
        var data = State(call.Player, album);
        data["leaderboards"] = ShelfOf(album).Where(book => book.Status != Status.Upcoming).ToDictionary(book => book.Id.ToString(), book => Standings(call, album, book));
        return new { data };
    }

    /// <summary>Who filled the book first. The company does so in the course of its month.</summary>
    private Dictionary<string, object> Standings(Call call, Album album, Book book)
    {
        var mine = CardsOf(book.Id).Where(card => album.Has(card.Id)).Select(card => album.Cards[card.Id]).ToArray();
        var own = mine.Length == 0 ? "" : Races.First(race => mine.Min(card => card.Bet) >= race.Bet).Name;
        long start = StartOf(book.Id), now = _host.Now.ToUnixTimeMilliseconds();
        return Races.ToDictionary(race => race.Name, object (race) =>
        {
            var racers = _host.Company.Pick($"album/{book.Id}/{race.Name}", Racers)
                .Select(who => (who.Id, who.Name, who.Picture, who.Cosmetics,
                    At: start + (long)((StartOf(book.Id + 1) - start) * (0.1 + 0.9 * Company.Luck($"album/{book.Id}/{who.Id}")))))
                .Where(racer => racer.At <= now).ToList();
            var player = call.Player;
            if (race.Name == own && IsFull(album, book))
                racers.Add((player.Id, player.Name, player.Avatar, [.. _host.Feature<Account>().Worn(player)], mine.Max(card => card.Created)));
            var all = racers.OrderBy(racer => racer.At).Select((racer, place) => new
            {
                rank = place + 1, userId = racer.Id, collected = racer.At, avatarData = new { _id = racer.Id, racer.Name, avatarUrl = call.Link(racer.Picture), racer.Cosmetics },
            }).ToArray();
            return new { isCurrentUserCluster = race.Name == own, user = all.FirstOrDefault(racer => racer.userId == player.Id), all };
        });
    }

    private Dictionary<string, object> State(Player player, Album album)
    {
        var books = ShelfOf(album).Where(book => book.Status != Status.Upcoming).ToArray();
        var cards = books.SelectMany(book => CardsOf(book.Id)).Where(card => album.Cards.ContainsKey(card.Id)).ToArray();
        return new Dictionary<string, object>
        {
            ["version"] = album.Version,
            ["userBooks"] = books.Select(book => new
            {
                id = book.Id, book = $"book-{book.Id}", userChapters = book.ChapterIds, isCompleted = IsFull(album, book), isCollected = album.Paid.Contains(book.Id),
            }),
            ["userChapters"] = books.SelectMany(book => book.ChapterIds).Select(id => new
            {
                id,
                chapter = $"chapter-{id}",
                userCards = cards.Where(card => card.Chapter == id && album.Has(card.Id)).Select(card => card.Id),
                isCompleted = IsFull(album, id),
                isCollected = album.Paid.Contains(id),
            }),
            ["userCards"] = cards.Select(card => (card, owned: album.Cards[card.Id])).Select(pair => new
            {
                id = pair.card.Id,
                card = pair.card.Slug,
                assetSlug = pair.card.Motif,
                betSize = pair.owned.Bet,
                isNew = pair.owned.IsNew,
                isHighBetsize = pair.owned.IsBetter,
                isCollected = pair.owned.IsCollected,
                created = pair.owned.Created,
                source = "slot",
            }),
            ["completionRewards"] = new
            {
                userBooks = books.ToDictionary(book => book.Id.ToString(), book => PrizeFor(player, album, book.Id, BookPrize)),
                userChapters = books.SelectMany(book => book.ChapterIds).ToDictionary(id => id.ToString(), id => PrizeFor(player, album, id, ChapterPrize)),
            },
            ["boosterPacks"] = album.Packs.Select(pack => new
            {
                pack.Id, status = pack.Cards == null ? 0 : 1, betSize = PackBet,
                book = $"book-{pack.Book}", cardSlugs = (pack.Cards ?? []).Select(id => $"card-{id}"), packageAmount = 1,
            }),
            ["quickwins"] = new
            {
                progress = album.Progress,
                duplicates = album.Duplicates.Select(card => new { card = $"card-{card.Key}", betSize = card.Value, chapter = $"chapter-{card.Key / 100}" }),
                wins = album.Wins.Select(win => new { win.Id, status = win.Prize != null ? "collectable" : win.IsFound ? "open" : "pre-open", reward = win.Prize }),
            },
        };
    }

    private sealed record Book(int Id, Status Status)
    {
        public string Theme => Covers[Id % Covers.Length];
        public IEnumerable<int> ChapterIds => Enumerable.Range(Id * 10, Chapters.Length);
    }

    private sealed record Card(int Chapter, int Place, string Game, string Motif)
    {
        public int Id => Chapter * 100 + Place;
        public string Slug => $"card-{Id}";
    }

    private sealed record Owned(long Bet, long Created, bool IsNew = true, bool IsBetter = false, bool IsCollected = false);

    private sealed class Pack
    {
        public int Id { get; init; }
        public int Book { get; init; }
        public int Size { get; init; }

        /// <summary>None as long as it is closed.</summary>
        public List<int>? Cards { get; set; }
    }

    private sealed class Win
    {
        public int Id { get; init; }

        /// <summary>The player has taken it from the found cards to the machine.</summary>
        public bool IsFound { get; set; }

        /// <summary>Drawn, and not yet collected.</summary>
        public Reward? Prize { get; set; }
    }

    /// <summary>What a player has: cards by their ids, the bets of those found again, and the books and chapters that have paid.</summary>
    private sealed class Album
    {
        public Dictionary<int, Owned> Cards { get; init; } = [];
        public Dictionary<int, long> Duplicates { get; init; } = [];
        public HashSet<int> Paid { get; init; } = [];

        /// <summary>By how much full books and chapters pay more than a newcomer's. What waits to be collected stays as it was shown.</summary>
        public Dictionary<int, long> Sizes { get; init; } = [];
        public List<Pack> Packs { get; init; } = [];
        public List<Win> Wins { get; init; } = [];
        public int Progress { get; set; }

        /// <summary>Grows with every change, so that a client can tell old news from new ones.</summary>
        public long Version { get; set; }

        public int LastId { get; set; }
        public DateTimeOffset SlotsEnd { get; set; }

        public bool Has(int card) => Cards.TryGetValue(card, out var owned) && owned.IsCollected;
    }
}
