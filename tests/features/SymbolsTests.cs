using Backend.Core;
using Backend.Features;
using Newtonsoft.Json.Linq;
using Source.Core;
using Source.Core.Network.Request;
using Source.Features.Symbols.Network;
using Source.Features.Symbols.Network.Request;
using Source.Features.Symbols.Network.Response;
using Tests.Core;
using Album = Source.Features.Symbols.Feature;

namespace Tests.Features;

public class SymbolsTests
{
    private static Album Feature => Album.Instance;

    private static ClientWorld Start()
    {
        var world = new ClientWorld(null, new ManyRounds()) { Mode = StartUp.Mode.AutoLoadLobby, Features = { typeof(Album) } };
        ClientWorld.Start();
        ClientWorld.RunUntil(() => Feature is { HasData: true, UserBooks.Length: > 0 });
        return world;
    }

    [Fact]
    public void CardsOfRoundsFillAChapterThatPaysOnce()
    {
        using var world = Start();
        var chapter = Feature.Books.Single(book => book.Status == Source.Features.Symbols.Book.BookStatus.Active).Chapters[0];
        Assert.NotNull(ClientWorld.Await(new GenericRequest<BaseResponse>("test/rounds", true, true, false).RequestAsync()));
        Assert.False(Feature.HasNotification);                                                            // the reels still turn
        world.Clock.Advance(FeatureHost.TimeForReels);
        ClientWorld.RunUntil(() => chapter.Cards.All(card => card.UserCard != null));
        Assert.True(Feature.HasNotification);
        Assert.All(Feature.UserCards, card => Assert.Equal(chapter.Cards[0].gameSlug, Feature.GetCard(card.slug)!.gameSlug));
        Assert.Equal(0, chapter.UserChapter!.CollectedCardAmount);

        // Pushes of so many rounds at once may come after the answer; they are older than it.
        ClientWorld.Await(new CollectAllRequest().RequestAsync());
        for (int frame = 0; frame < 50; frame++) ClientWorld.RunFrame();
        Assert.True(chapter.UserChapter!.isCompleted && chapter.UserChapter.HasNewCards && !Feature.HasNotification);
        chapter.MarkCardsAsSeen();
        ClientWorld.RunUntil(() => !chapter.UserChapter.HasNewCards);

        int id = chapter.UserChapter.id;
        Assert.NotNull(ClientWorld.Await(new CollectChapterRequest(id).RequestAsync()));
        Assert.True(chapter.UserChapter.isCollected);
        Assert.Null(ClientWorld.Await(new CollectChapterRequest(id).RequestAsync()));                     // it has paid
        Assert.Null(ClientWorld.Await(new CollectBookRequest(chapter.Books[0].UserBook!.id).RequestAsync())); // it is not full
        Assert.False(chapter.Books[0].UserBook!.isCollected);
    }

    [Fact]
    public void PacksAreBoughtOpenedAndClaimedOnceAndDuplicatesBringAQuickWin()
    {
        using var world = Start();
        var pack = Feature.BoosterPacks![0];
        Assert.Equal([5, 10, 11], pack.PricePoints.Select(price => price.CardAmountPerPackage));
        Assert.Null(ClientWorld.Await(new BuyBoosterRequest(pack.BookTheme, 99).RequestAsync()));
        ClientWorld.Await(new GenericRequest<BaseResponse>("test/jokers", true, true, false).RequestAsync());
        foreach (var price in pack.PricePoints) Assert.NotNull(ClientWorld.Await(new BuyBoosterRequest(pack.BookTheme, price.PackageAmount).RequestAsync()));
        ClientWorld.Await(new GetRequest().RequestAsync());
        Assert.Equal(6, Feature.OpenUserBoosters.Length);

        foreach (int id in Feature.OpenUserBoosters.Select(bought => bought.id).ToArray())
        {
            Assert.Null(ClientWorld.Await(new ClaimBoosterRequest(id).RequestAsync()));                   // it is still closed
            ClientWorld.Await(new OpenBoosterRequest(id).RequestAsync());
            var cards = Feature.GetUserBooster(id)!.cardSlugs!;
            ClientWorld.Await(new GetRequest().RequestAsync());                                           // a restart finds the same cards
            Assert.Equal(cards, Feature.GetUserBooster(id)!.cardSlugs);
            ClientWorld.Await(new ClaimBoosterRequest(id).RequestAsync());
            Assert.Null(Feature.GetUserBooster(id));
            Assert.All(cards, card => Assert.True(Feature.GetUserCard(card)!.isCollected));
        }

        int spins = Feature.QuickWinAmount;
        Assert.Equal((58 - Feature.UserCards.Length) / 4, spins);                                         // every fourth card that he had
        ClientWorld.Await(new QuickWinDrawRequest().RequestAsync());
        var prize = Feature.QuickWinData!.Wins!.Single(win => win.Status == GetResponse.Win.QWStatus.Collectable);
        ClientWorld.Await(new GetRequest().RequestAsync());
        Assert.Equal(prize.Reward!.Amount, Feature.QuickWinData!.Wins!.Single(win => win.Id == prize.Id).Reward!.Amount);
        Assert.NotNull(ClientWorld.Await(new QuickWinCollectRequest().RequestAsync()));
        Assert.Null(ClientWorld.Await(new QuickWinCollectRequest().RequestAsync()));
        Assert.Equal(spins - 1, Feature.QuickWinAmount);

        ClientWorld.Await(new BuyExtraSlotsRequest().RequestAsync());
        Assert.Equal((13, 8), (Feature.Configuration!.MaxCollectableAmount, Feature.Configuration.FreeCollectableAmount));
    }

    [Fact]
    public void ReferencesThatLeadNowhereAreEmptyPlaces()
    {
        using var world = Start();
        Feature.SetGlobalData(JObject.Parse("""
            { "books": [{ "slug": "b", "chapters": ["gone", "c"] }], "chapters": [{ "slug": "c", "books": ["b"], "cards": ["gone", "k"] }],
              "cards": [{ "slug": "k", "chapter": "gone", "type": "collection-card" }], "config": { "leaderboards": { "clusters": { "bronze": [null], "silver": [] } } } }
            """).ToObject<ConfigResponse.Root>()!);
        new SymbolsParser().ParseMessage(JObject.Parse("""
            { "payload": { "books": null, "userBooks": [{ "id": 1, "book": "b", "userChapters": [7, 8] }], "userChapters": [{ "id": 8, "chapter": "c", "userCards": [5, 6] }],
              "userCards": [{ "id": 6, "card": "k" }, { "id": 9, "card": "gone" }], "boosterPacks": [{ "id": 2, "book": "gone", "cardSlugs": ["gone", "k"], "betSize": 30 }],
              "leaderboards": null, "completionRewards": { "userBooks": { "1": 500 } },
              "quickwins": { "wins": [{ "status": "pre-open" }, { "status": "open" }, { "status": "collectable" }] } } }
            """));

        var book = Assert.Single(Feature.Books);
        Assert.Equal((1, 1, 500L), (book.CardCount, book.UserBook!.CollectedCardAmount, book.UserBook.completionReward));
        Assert.Null(book.UserBook.GoldRace);
        Assert.Equal(("", 30L), (Feature.GetUserBooster(2)!.HeadlineUrl, Feature.GetUserCard("k")!.Duplicate!.betSize));
        Assert.Equal(["k", ""], Feature.UncollectedCards.Select(card => card.slug));                      // and the quick win
        Assert.Equal((1, "Bronze"), (Feature.QuickWinAmount, Assert.Single(Feature.Configuration!.RaceToMinBet).Key));
    }

    /// <summary>Plays until the first chapter must be full.</summary>
    private sealed class ManyRounds : IFeature
    {
        public void Register(FeatureHost host)
        {
            host.Answer("test/rounds", call =>
            {
                var first = host.Feature<Games>().All.First();
                for (int i = 0; i < 600; i++) host.TellRound(new SlotRound(call.Player, first, 10));
                return null;
            });
            host.Answer("test/jokers", call =>
            {
                host.Goods.Book(call.Player, Reward.Jokers(50));
                return null;
            });
        }
    }
}
