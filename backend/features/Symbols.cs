using Backend.Core;

namespace Backend.Features;

/// <summary>An album of cards from the games. Every month has a book of its own; full chapters and books pay once.</summary>
public sealed class Symbols : IFeature
{
    private const string Name = "symbols";
    private const int RoundsForACard = 6, FoundCards = 8, ChaptersInABook = 5, CardsInAChapter = 9;
    private const long ChapterPrize = 50_000, BookPrize = 500_000;

    private static readonly (string Theme, string Title)[] Covers =
        [("violet", "Moonlit Menagerie"), ("orange", "Golden Desert"), ("green", "The Old Fair"), ("lagoon", "Songs of the Reef"), ("ruby", "Festival of Lanterns"), ("night", "Time for Tea")];

    private static readonly string[] Chapters = ["First Finds", "Night Garden", "Water Garden", "Summer Days", "Old Recipes"];

    private FeatureHost _host = null!;

    private enum Status { Upcoming, Active, Expired, Closed }

    /// <summary>The months since the year 0: the number of the book that cards drop for now.</summary>
    private int Month => _host.Now.Year * 12 + _host.Now.Month - 1;

    /// <summary>The next one, this month's, the last one, which can still be filled, one that has closed, and one from last year.</summary>
    private Book[] Shelf => [.. new[] { 1, 0, -1, -2, -12 }.Select(months => new Book(Month + months, StatusOf(months)))];

    public void Register(FeatureHost host)
    {
        _host = host;
        host.Answer("symbols/config", _ => new { data = Describe() });
        host.Answer("symbols/get", call => Answer(Recall(call.Player)));
        host.Answer("symbols/view-cards", call => Change(call.Player, album =>
        {
            foreach (var id in call.Numbers("cardIds"))
                if (album.Cards.TryGetValue((int)id, out var card)) album.Cards[(int)id] = card with { IsNew = false, IsBetter = false };
        }));
        host.Answer("symbols/collect-all", call => Change(call.Player, album =>
        {
            foreach (var (id, card) in album.Cards.ToArray()) album.Cards[id] = card with { IsCollected = true };
        }));
        host.Answer("symbols/collect-chapter-completion", call => Pay(call.Player, call.Number("userChapterId"), ChapterPrize,
            (album, id) => Shelf.SelectMany(book => book.ChapterIds).Contains(id) && IsFull(album, id)));
        host.Answer("symbols/collect-user-book", call => Pay(call.Player, call.Number("userBookId"), BookPrize,
            (album, id) => Shelf.Any(book => book.Id == id && IsFull(album, book))));
        host.RoundPlayed += round =>
        {
            if (host.Options.Draw(RoundsForACard) == 0) Drop(round.Player, round.Game.Slug, round.Bet);
        };
    }

    /// <summary>The cards of the played game drop, and in every game those of the short first chapter.</summary>
    private void Drop(Player player, string game, long bet)
    {
        var album = Recall(player);
        if (album.Cards.Values.Count(card => !card.IsCollected) >= FoundCards) return;
        var cards = CardsOf(Month).Where(card => card.Game == game || card.Chapter == Month * 10).ToArray();
        var found = cards[_host.Options.Draw(cards.Length)];
        if (album.Cards.TryGetValue(found.Id, out var owned))
        {
            if (bet <= owned.Bet) return;
            album.Cards[found.Id] = owned with { Bet = bet, IsBetter = true };
        }
        else
        {
            album.Cards[found.Id] = new Owned(bet, _host.Now.ToUnixTimeMilliseconds());
        }
        _host.Players.Remember(player, Name, album);
        _host.Push.Send(player.Id, null, "symbols:states", State(album));
    }

    private object Change(Player player, Action<Album> change)
    {
        var album = Recall(player);
        change(album);
        _host.Players.Remember(player, Name, album);
        return Answer(album);
    }

    private object? Pay(Player player, long id, long chips, Func<Album, int, bool> isFull)
    {
        var album = Recall(player);
        if (!isFull(album, (int)id)) throw new Refusal(Refusal.NotAllowed, "Some cards are still missing.");
        if (!album.Paid.Add((int)id)) throw new Refusal(Refusal.NotAllowed, "This reward was collected before.");
        _host.Players.Remember(player, Name, album);
        _host.Goods.Book(player, Reward.Chips(chips));
        return null;
    }

    private Album Recall(Player player) => _host.Players.Recall<Album>(player, Name) ?? new Album([], []);

    // ---- what a book consists of

    /// <summary>The first chapter holds the three motifs of one game; the others a card each of many games.</summary>
    private IEnumerable<Card> CardsOf(int book)
    {
        var games = _host.Feature<Games>().All.ToArray();
        var first = games[0];
        string[] motifs = [first.Motif, .. first.Companions];
        for (int i = 0; i < motifs.Length; i++) yield return new Card(book * 10, i, first.Slug, motifs[i]);
        for (int i = 0; i < (ChaptersInABook - 1) * CardsInAChapter; i++)
        {
            var game = games[(i + 1) % games.Length];
            yield return new Card(book * 10 + 1 + i / CardsInAChapter, i % CardsInAChapter, game.Slug, game.Motif);
        }
    }

    private bool IsFull(Album album, int chapter) => CardsOf(chapter / 10).Where(card => card.Chapter == chapter).All(card => album.Has(card.Id));
    private bool IsFull(Album album, Book book) => CardsOf(book.Id).All(card => album.Has(card.Id));

    private static Status StatusOf(int months) => months switch { > 0 => Status.Upcoming, 0 => Status.Active, -1 => Status.Expired, _ => Status.Closed };

    private static long StartOf(int month) => new DateTimeOffset(month / 12, month % 12 + 1, 1, 0, 0, 0, TimeSpan.Zero).ToUnixTimeMilliseconds();

    // ---- what clients read

    private object Describe() => new
    {
        books = Shelf.Select(book => new
        {
            slug = $"book-{book.Id}",
            title = Covers[book.Id % Covers.Length].Title,
            theme = Covers[book.Id % Covers.Length].Theme,
            start = StartOf(book.Id),
            end = StartOf(book.Id + 1),
            closeAt = StartOf(book.Id + 2),
            status = (int)book.Status,
            chapters = book.ChapterIds.Select(id => $"chapter-{id}"),
        }),
        chapters = Shelf.SelectMany(book => book.ChapterIds.Select((id, place) => new
        {
            orderBy = place,
            slug = $"chapter-{id}",
            title = Chapters[place],
            theme = place % 3,
            books = new[] { $"book-{book.Id}" },
            cards = CardsOf(book.Id).Where(card => card.Chapter == id).Select(card => card.Slug),
        })),
        cards = Shelf.SelectMany(book => CardsOf(book.Id)).Select(card => new
        {
            orderBy = card.Place,
            card.Slug,
            assetSlug = card.Motif,
            rarity = 1 + card.Id % 5,
            type = "collection-card",
            chapter = $"chapter-{card.Chapter}",
            gameSlug = card.Game,
        }),
        config = new { limits = new { maxCollectableAmount = FoundCards } },
    };

    private object Answer(Album album) => new { data = State(album) };

    private object State(Album album)
    {
        var books = Shelf.Where(book => book.Status != Status.Upcoming).ToArray();
        var cards = books.SelectMany(book => CardsOf(book.Id)).Where(card => album.Cards.ContainsKey(card.Id)).ToArray();
        return new
        {
            userBooks = books.Select(book => new
            {
                id = book.Id, book = $"book-{book.Id}", userChapters = book.ChapterIds, isCompleted = IsFull(album, book), isCollected = album.Paid.Contains(book.Id),
            }),
            userChapters = books.SelectMany(book => book.ChapterIds).Select(id => new
            {
                id,
                chapter = $"chapter-{id}",
                userCards = cards.Where(card => card.Chapter == id && album.Has(card.Id)).Select(card => card.Id),
                isCompleted = IsFull(album, id),
                isCollected = album.Paid.Contains(id),
            }),
            userCards = cards.Select(card => (card, owned: album.Cards[card.Id])).Select(pair => new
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
            completionRewards = new
            {
                userBooks = books.ToDictionary(book => book.Id.ToString(), _ => BookPrize),
                userChapters = books.SelectMany(book => book.ChapterIds).ToDictionary(id => id.ToString(), _ => ChapterPrize),
            },
            quickwins = new { progress = 0, duplicates = Array.Empty<object>(), wins = Array.Empty<object>() },
        };
    }

    private sealed record Book(int Id, Status Status)
    {
        public IEnumerable<int> ChapterIds => Enumerable.Range(Id * 10, ChaptersInABook);
    }

    private sealed record Card(int Chapter, int Place, string Game, string Motif)
    {
        public int Id => Chapter * 10 + Place;
        public string Slug => $"card-{Id}";
    }

    private sealed record Owned(long Bet, long Created, bool IsNew = true, bool IsBetter = false, bool IsCollected = false);

    /// <summary>Cards by their ids, and the ids of the books and chapters that have paid.</summary>
    private sealed record Album(Dictionary<int, Owned> Cards, HashSet<int> Paid)
    {
        public bool Has(int card) => Cards.TryGetValue(card, out var owned) && owned.IsCollected;
    }
}
