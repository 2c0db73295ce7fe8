/*
 * Compares how long the open album takes to read and show a message about 2,000 owned cards with
 * the same for 200. Update replaces the album's contents with made-up books, chapters and cards,
 * opens the scene, times 40 rounds of parsing and one frame, and closes the scene again. Contents
 * describes what can be collected and Owned what the player has; they must be built for the same
 * number of cards, because the second names the slugs of the first.
 */
using Engine;
using Newtonsoft.Json.Linq;
using Source.Features.Symbols;
using Source.Features.Symbols.Network;
using Source.Features.Symbols.Network.Response;
using Source.Features.Symbols.Scenes;

namespace Benchmarks;

/// <summary>Years of collecting must not make the album slow.</summary>
internal static class AlbumCases
{
    private const int CardsInAChapter = 10, ChaptersInABook = 10, Runs = 40;

    public static readonly BenchCase[] All = [new("album: an update with 2,000 cards while it is open, against one with 200", 12, Updating)];

    private static double Updating()
    {
        using var lobby = new LobbyRun(60);
        return BenchCase.InTurns(() => Update(2000), () => Update(200));
    }

    /// <summary>How long reading the news and showing them takes.</summary>
    private static double Update(int cards)
    {
        var album = Feature.Instance;
        // The album's own loading must be over first, or its answer could replace the contents
        // that are set next.
        LobbyRun.Until(() => album is { HasData: true, IsLoading: false });
        album.SetGlobalData(JObject.FromObject(Contents(cards)).ToObject<ConfigResponse.Root>()!);
        album.OpenMainLayer();
        LobbyRun.Until(() => Scene.FindAnywhere<SymbolsScene>() is { Loader.OrderIndex: > 0 });
        // The sequences in Owned are lazy and run during this conversion, so building the message
        // is no part of the measured time.
        var news = JObject.FromObject(new { payload = Owned(cards) });
        var parser = new SymbolsParser();
        var times = new double[Runs];
        for (int i = 0; i < Runs; i++)
        {
            // The clock covers the parsing and the frame after it, so work that the parser leaves
            // to the next frame counts, too.
            double start = WorkTime.Now;
            parser.ParseMessage(news);
            Loop.RunFrame(1 / 60.0);
            times[i] = WorkTime.Since(start);
        }
        Scene.FindAnywhere<SymbolsScene>()!.CloseScene();
        LobbyRun.Until(() => Scene.FindAnywhere<SymbolsScene>() == null);
        // Index 10 of 40 sorted times, the lower quartile: runs that something else slowed down
        // lie behind it.
        return times.Order().ElementAt(Runs / 4);
    }

    private static object Contents(int cards)
    {
        // 2,000 cards make 200 chapters and 20 books, 200 cards make 20 and 2. The divisions drop
        // the rest, so the number must be a multiple of 100: with 250, chapters 20 to 24 would
        // belong to no book.
        int chapters = cards / CardsInAChapter, books = chapters / ChaptersInABook;
        // Times are in milliseconds. Each book has begun by now and ends in 20 days, so it is
        // running during the measurement.
        long now = DateTimeOffset.UtcNow.ToUnixTimeMilliseconds(), day = 86_400_000;
        return new
        {
            books = Enumerable.Range(0, books).Select(book => new
            {
                slug = $"b{book}", title = "symbols.book_violet", theme = "violet", status = 1, start = now, end = now + 20 * day, closeAt = now + 50 * day,
                chapters = Enumerable.Range(book * ChaptersInABook, ChaptersInABook).Select(chapter => $"c{chapter}"),
            }),
            chapters = Enumerable.Range(0, chapters).Select(chapter => new
            {
                slug = $"c{chapter}", title = "symbols.chapter_magic", theme = 1, cards = Enumerable.Range(chapter * CardsInAChapter, CardsInAChapter).Select(card => $"k{card}"),
            }),
            cards = Enumerable.Range(0, cards).Select(card => new
            {
                slug = $"k{card}", assetSlug = "owl", rarity = 3, type = "collection-card", chapter = $"c{card / CardsInAChapter}",
            }),
        };
    }

    private static object Owned(int cards)
    {
        int chapters = cards / CardsInAChapter, books = chapters / ChaptersInABook;
        // Books point to chapters and chapters to cards by id, while the slug ties each to the
        // contents: chapter 3 is "c3" and holds cards 30 to 39.
        return new
        {
            userBooks = Enumerable.Range(0, books).Select(book => new { id = book, book = $"b{book}", userChapters = Enumerable.Range(book * ChaptersInABook, ChaptersInABook) }),
            userChapters = Enumerable.Range(0, chapters).Select(chapter => new
            {
                id = chapter, chapter = $"c{chapter}", userCards = Enumerable.Range(chapter * CardsInAChapter, CardsInAChapter),
            }),
            userCards = Enumerable.Range(0, cards).Select(card => new { id = card, card = $"k{card}", betSize = 100, isCollected = true }),
        };
    }
}
