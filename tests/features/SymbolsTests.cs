/*
 * Tests the card album from the backend's answers up to its scenes. Rounds drop cards that are at
 * first uncollected, collect-all puts them into their chapters, a full chapter pays once, packs
 * bring more cards, and duplicates earn quick-win spins. Start gives a plain client with the
 * ManyRounds helper, while Open gives a PlayerWorld with the album on the screen. Tests either
 * send the requests themselves or press the scenes' buttons, often after Refuse has made the next
 * answer fail. Feature is shared static state and has its data only after the waits in these
 * helpers.
 */
using System.Numerics;
using Backend.Core;
using Backend.Features;
using Engine;
using Newtonsoft.Json.Linq;
using Source.Core;
using Source.Core.Network.Request;
using Source.Core.SceneManagement;
using Source.Features.JokerBailout;
using Source.Features.Symbols.Components;
using Source.Features.Symbols.Network;
using Source.Features.Symbols.Network.Request;
using Source.Features.Symbols.Network.Response;
using Source.Features.Symbols.Scenes;
using Source.Features.Symbols.Scenes.SubViews;
using Tests.Backend;
using Tests.Core;
using static Tests.Features.PlayerWorld;
using Album = Source.Features.Symbols.Feature;

namespace Tests.Features;

public class SymbolsTests
{
    /// <summary>
    /// Read anew at each use, so that a test always sees the current instance, also after it has
    /// started the client a second time.
    /// </summary>
    private static Album Feature => Album.Instance;

    private static ClientWorld Start()
    {
        var world = new ClientWorld(null, new ManyRounds()) { Mode = StartUp.Mode.AutoLoadLobby, Features = { typeof(Album) } };
        ClientWorld.Start();
        ClientWorld.RunUntilConnected();
        // The pattern is false while Feature is null, so the wait may begin before the album
        // exists. Both the common data and the player's own books must be there, because the tests
        // index into them. The caller disposes the world.
        ClientWorld.RunUntil(() => Feature is { HasData: true, UserBooks.Length: > 0 });
        return world;
    }

    [Fact]
    public void CardsOfRoundsFillAChapterThatPaysOnce()
    {
        using var world = Start();
        var chapter = Feature.Books.Single(book => book.Status == Source.Features.Symbols.Book.BookStatus.Active).Chapters[0];
        Assert.NotNull(ClientWorld.Await(new GenericRequest<BaseResponse>("test/rounds").RequestAsync()));
        Assert.False(Feature.HasNotification);                                                            // the reels still turn
        // The backend keeps the found cards back until the reels would have stopped. Moving its
        // clock by that time lets the news go out.
        world.Clock.Advance(FeatureHost.TimeForReels);
        ClientWorld.RunUntil(() => chapter.Cards.All(card => card.UserCard != null));
        Assert.True(Feature.HasNotification);
        // Who has the game's three cards and each once more finds others, until the places are full.
        Assert.Equal(5, Feature.UserCards.Length);
        // Found is not collected: each card of the chapter has its UserCard by now, but the
        // chapter counts none before collect-all.
        Assert.Equal(0, chapter.UserChapter!.CollectedCardAmount);

        // Pushes of so many rounds at once may come after the answer; they are older than it.
        ClientWorld.Await(new CollectAllRequest().RequestAsync());
        // Gives late pushes fifty frames to arrive before the state is checked, so that one which
        // undid the collection would be noticed.
        for (int frame = 0; frame < 50; frame++) ClientWorld.RunFrame();
        Assert.True(chapter.UserChapter!.isCompleted && chapter.UserChapter.HasNewCards && Feature is { HasNotification: true, HasUncollectedCards: false });
        chapter.MarkCardsAsSeen();
        ClientWorld.RunUntil(() => !chapter.UserChapter.HasNewCards);

        int id = chapter.UserChapter.id;
        // RequestAsync gives null when the backend refuses. Here and below, NotNull therefore
        // means that the request was granted, and Null that it changed nothing.
        Assert.NotNull(ClientWorld.Await(new CollectChapterRequest(id).RequestAsync()));
        Assert.True(chapter.UserChapter.isCollected);
        // Both reasons for a notification are gone: the new cards have been marked as seen, and
        // the chapter has paid.
        Assert.False(Feature.HasNotification);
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
        // No price point sells 99 packs, so the backend must refuse instead of working out a
        // price.
        Assert.Null(ClientWorld.Await(new BuyBoosterRequest(pack.BookTheme, 99).RequestAsync()));
        ClientWorld.Await(new GenericRequest<BaseResponse>("test/jokers").RequestAsync());
        foreach (var price in pack.PricePoints) Assert.NotNull(ClientWorld.Await(new BuyBoosterRequest(pack.BookTheme, price.PackageAmount).RequestAsync()));
        ClientWorld.Await(new GetRequest().RequestAsync());
        // The three price points sell 1, 2 and 3 packs, six together. With 5, 10 and 11 cards in a
        // pack that makes 5 + 20 + 33 = 58 cards, the number used further down.
        Assert.Equal(6, Feature.OpenUserBoosters.Length);

        // The ids are copied first, because each claim in the loop takes a pack out of the open
        // ones.
        foreach (int id in Feature.OpenUserBoosters.Select(bought => bought.id).ToArray())
        {
            Assert.Null(ClientWorld.Await(new ClaimBoosterRequest(id).RequestAsync()));                   // it is still closed
            ClientWorld.Await(new OpenBoosterRequest(id).RequestAsync());
            var cards = Feature.GetUserBooster(id)!.cardSlugs!;
            ClientWorld.Await(new GetRequest().RequestAsync());                                           // a restart finds the same cards
            Assert.Equal(cards, Feature.GetUserBooster(id)!.cardSlugs);
            ClientWorld.Await(new ClaimBoosterRequest(id).RequestAsync());
            Assert.Null(Feature.GetUserBooster(id));
            // Claiming a pack also collects its cards; no collect-all is needed for them.
            Assert.All(cards, card => Assert.True(Feature.GetUserCard(card)!.isCollected));
        }

        int spins = Feature.QuickWinAmount;
        // Cards that did not add to the collection were duplicates. With 18 different cards, 58 -
        // 18 = 40 duplicates would give 10 spins; the division drops a remainder of up to three.
        Assert.Equal((58 - Feature.UserCards.Length) / 4, spins);                                         // every fourth card that he had
        ClientWorld.Await(new QuickWinDrawRequest().RequestAsync());
        var prize = Feature.QuickWinData!.Wins!.Single(win => win.Status == GetResponse.Win.QWStatus.Collectable);
        ClientWorld.Await(new GetRequest().RequestAsync());
        // The prize is settled when it is drawn. Loading the album again must show the same win
        // with the same amount, or a restart could change it.
        Assert.Equal(prize.Reward!.Amount, Feature.QuickWinData!.Wins!.Single(win => win.Id == prize.Id).Reward!.Amount);
        Assert.NotNull(ClientWorld.Await(new QuickWinCollectRequest().RequestAsync()));
        Assert.Null(ClientWorld.Await(new QuickWinCollectRequest().RequestAsync()));
        // One spin is gone after the draw and both collect requests, so the refused second one has
        // cost nothing.
        Assert.Equal(spins - 1, Feature.QuickWinAmount);

        ClientWorld.Await(new BuyExtraSlotsRequest().RequestAsync());
        // The bought places raise the limit from 8 to 13, while the free share stays at 8.
        Assert.Equal((13, 8), (Feature.Configuration!.MaxCollectableAmount, Feature.Configuration.FreeCollectableAmount));
    }

    [Fact]
    public async Task APackThatAQuickWinBringsLiesInTheAlbum()
    {
        // Draw stands in for chance: a choice among eight gives 6, any other gives 0. With these
        // numbers the quick win's first prize is a booster pack, as the check below confirms.
        await using var backend = await TestBackend.Start(options => options with { Features = [new ManyRounds()], Draw = count => count == 8 ? 6 : 0 });
        var guest = await backend.SignIn();
        // It takes four duplicates to earn a spin, and one visit may bring fewer, so the cards are
        // found and collected twice.
        for (int i = 0; i < 2; i++)
        {
            await backend.Post("test/rounds", new { guest.SessionId });
            await backend.Post("symbols/collect-all", new { guest.SessionId });
        }
        var drawn = await backend.Post("symbols/quick-win/draw", new { guest.SessionId });
        Assert.Equal("symbolsboosterpack", (string?)drawn["data"]!["quickwins"]!["wins"]![0]!["reward"]!["type"]);
        var album = await backend.Post("symbols/quick-win/collect", new { guest.SessionId });
        // The pack now lies among the album's packs and the win has left the list, both in the
        // same answer.
        Assert.Equal((1, 0), (album["data"]!["boosterPacks"]!.AsArray().Count, album["data"]!["quickwins"]!["wins"]!.AsArray().Count));
    }

    [Fact]
    public void WhatIsFullWaitsForYearsAndOldNewsBringNothingBack()
    {
        using var world = Start();
        ClientWorld.Await(new GenericRequest<BaseResponse>("test/rounds").RequestAsync());
        ClientWorld.Await(new CollectAllRequest().RequestAsync());
        var full = Feature.UserChapters.Single(chapter => chapter.isCompleted);
        // Version 1 is older than what the client has by now, so the whole message must be
        // dropped: its empty lists would delete the cards and its 99 would replace the progress.
        new SymbolsParser().ParseMessage(JObject.Parse("""{ "payload": { "version": 1, "userCards": [], "userChapters": [], "quickwins": { "progress": 99 } } }"""));
        // Five cards, the same chapter object and a progress of 75 are still there. The 75 fits
        // three duplicates at 25 each, one short of a spin.
        Assert.Equal((5, full, 75), (Feature.UserCards.Length, Feature.GetUserChapter(full.id), Feature.QuickWinData!.Progress));

        ClientWorld.Await(new BuyExtraSlotsRequest().RequestAsync());
        Assert.True(Feature.Configuration!.CardSlotExtension!.Active);
        world.Clock.Advance(TimeSpan.FromHours(25));
        // The extension ends by the clock alone, without an answer from the backend. The limit
        // itself falls back to 8 only when the album has been loaded again.
        Assert.False(Feature.Configuration.CardSlotExtension.Active);
        // The next heartbeat notices that the album is out of date.
        ClientWorld.Await(App.Instance.Session.LoadSessionDataAsync());
        ClientWorld.RunUntil(() => Feature.Configuration.MaxCollectableAmount == 8 && !Feature.IsLoading);

        world.Clock.Advance(TimeSpan.FromDays(400));
        ClientWorld.Start();
        ClientWorld.RunUntil(() => Feature is { HasData: true, UserBooks.Length: > 0 });
        // After 400 days the book is closed, yet the chapter that was filled in time can still be
        // collected by its id.
        Assert.Equal(Source.Features.Symbols.Book.BookStatus.Closed, Feature.GetChapter(full.slug)!.Books.Single().Status);
        Assert.NotNull(ClientWorld.Await(new CollectChapterRequest(full.id).RequestAsync()));
    }

    [Fact]
    public void ReferencesThatLeadNowhereAreEmptyPlaces()
    {
        using var world = Start();
        // Mixes nulls and slugs that nothing defines, such as "gone", with one valid chain from
        // book "b" through chapter "c" to card "k". The valid chain must survive.
        Feature.SetGlobalData(JObject.Parse("""
            { "books": [null, { "slug": "b", "chapters": ["gone", "c"] }], "chapters": [{ "slug": "c", "books": ["b"], "cards": ["gone", "k"] }],
              "cards": [{ "slug": "k", "chapter": "gone", "type": "collection-card" }], "config": { "jokerBoosterPacks": [null], "leaderboards": { "clusters": { "bronze": [null], "silver": [] } } } }
            """).ToObject<ConfigResponse.Root>()!);
        // The same for the player's data, where the links are ids: book 1 leads to chapter 8 and
        // on to card 6, while 7 and 5 lead nowhere. Even whole sections are null.
        new SymbolsParser().ParseMessage(JObject.Parse("""
            { "payload": { "books": null, "userBooks": [null, { "id": 1, "book": "b", "userChapters": [7, 8] }], "userChapters": [{ "id": 8, "chapter": "c", "userCards": [5, 6] }],
              "userCards": [{ "id": 6, "card": "k" }, { "id": 9, "card": "gone" }], "boosterPacks": [{ "id": 2, "book": "gone", "cardSlugs": ["gone", "k"], "betSize": 30 }],
              "leaderboards": null, "completionRewards": { "userBooks": { "1": 500 } },
              "quickwins": { "wins": [{ "status": "pre-open" }, { "status": "open" }, { "status": "collectable" }] } } }
            """));

        var book = Assert.Single(Feature.Books);
        // Of the cards only "k" can be resolved, and it is owned, hence 1 and 1. The 500 is found
        // in completionRewards under "1", the id of the player's book.
        Assert.Equal((1, 1, 500L), (book.CardCount, book.UserBook!.CollectedCardAmount, book.UserBook.completionReward));
        Assert.Null(book.UserBook.GoldRace);
        // A pack whose book is unknown has an empty headline instead of failing. Its betSize of 30
        // turns up at the duplicate of "k", because the pack holds that card as well.
        Assert.Equal(("", 30L), (Feature.GetUserBooster(2)!.HeadlineUrl, Feature.GetUserCard("k")!.Duplicate!.betSize));
        Assert.Equal(["k", ""], Feature.UncollectedCards.Select(card => card.slug));                      // and the quick win
        // Three quick wins with different statuses make only one spin. Of the two clusters only
        // bronze gives a minimum bet; the empty silver one is left out.
        Assert.Equal((1, "Bronze"), (Feature.QuickWinAmount, Assert.Single(Feature.Configuration!.RaceToMinBet).Key));
    }

    /// <summary>The games of the thunderstorm have no cards.</summary>
    [Fact]
    public void ABoosterIsNotUsedUpWhereNoCardCanDrop()
    {
        using var world = new PlayerWorld(1, typeof(Album));
        world.Give(new Reward("symbols-booster", 20));
        world.Let((host, player) =>
        {
            host.Boosters.Start(player, "symbols-booster", "2");
            var games = host.Feature<Games>();
            // Three rounds run with the booster active, but only the middle one is in a game with
            // cards. That uses one spin, 20 - 1 = 19; counting all three would leave 17.
            foreach (var game in new[] { games.Flash[0], games.All.First(), games.Flash[0] })
            {
                var round = new SlotRound(player, game, 10);
                host.TellStart(round);
                host.TellRound(round);
            }
            Assert.Equal(19, host.Boosters.Of(player, "symbols-booster").Single().Spins);
        });
    }

    // ---- the screens

    private static PlayerWorld Open(out SymbolsScene album, int jokers = 0)
    {
        // Jokers are changed in the backend, so the refresh must come before the album opens, or
        // the client would still show the old number. The caller disposes the world that is
        // returned.
        var world = new PlayerWorld(1, typeof(Album));
        RunUntil(() => Feature is { HasData: true, UserBooks.Length: > 0 });
        world.Client.Backend.Change(App.Instance.UserId, player => player.EarnJokers(jokers));
        world.Refresh();
        Feature.OpenMainLayer();
        album = Wait<SymbolsScene>();
        return world;
    }

    /// <summary>
    /// Fails one single answer for this path. A test can therefore see the failure and then repeat
    /// the same action, which succeeds.
    /// </summary>
    private static void Refuse(PlayerWorld world, string path) => world.Faults.Add(new Fault(path) { Times = 1, Status = 500 });

    /// <summary>The player reads why, and goes on.</summary>
    private static void CloseError()
    {
        // Waiting for the scene is a check as well: without an error on the screen the test goes
        // no further.
        Wait<SymbolsErrorScene>().CloseScene();
        WaitForEnd<SymbolsErrorScene>();
    }

    [Fact]
    public void FoundCardsGoIntoTheirPlacesAndTheFullChapterPaysOnceWhateverFails()
    {
        using var world = Open(out var album);
        for (int i = 0; i < 300; i++) world.Bet(10);
        world.Advance(0.1);
        world.HearAll();
        var found = Wait<CardsFoundScene>();
        RunUntil(() => found.collectButton!.SceneObject.ActiveSelf);
        // All found cards must have turned their faces up before the button is tried, so the count
        // is held against the album's own list.
        RunUntil(() => found.SceneObject.GetComponentsInChildren<CollectingCard>().Count(card => card.Sides.FaceUp) == Feature.UncollectedCards.Count);

        Refuse(world, "symbols/collect-all");
        ScriptedInput.Click(found.collectButton!.Box);
        RunUntil(() => Button(found, "collectButton").HasTrouble);
        // After the failure the button is still there and the cards are still uncollected, so
        // nothing is lost and the player can tap again.
        Assert.True(found.collectButton.SceneObject.ActiveSelf && Feature.HasUncollectedCards);
        ScriptedInput.Click(found.collectButton.Box);
        // Every card has to move over to the book before the scene ends; a scene that closed too
        // early would never meet this condition.
        RunUntil(() => found.SceneObject.GetComponentsInChildren<CollectingCard>().All(card => card.Pivot.SceneObject.Parent == found.bookAnim!.SceneObject));
        WaitForEnd<CardsFoundScene>();

        long before = world.Chips;
        var full = Wait<ChapterCompleteScene>();
        Feature.SetDirty();
        Refuse(world, "symbols/collect-chapter-completion");
        Button(full, "collect").Ask();
        RunUntil(() => Button(full, "collect").HasTrouble);
        // A refused collection leaves the button in place and the chips unchanged.
        Assert.Equal((true, before), (full.collectButton!.ActiveSelf, world.Chips));
        Assert.False(full.chapterCards[0].completedBadge!.ActiveSelf);                                    // the popup has one of its own
        full.CloseScene();
        WaitForEnd<ChapterCompleteScene>();
        RunUntil(() => album.waiting!.ActiveSelf);
        Assert.Null(ClientWorld.FindScreen<ChapterCompleteScene>());                                      // it was put off
        // Closing the popup only put the reward off. The album shows a sign for it and opens the
        // popup again on request, not by itself.
        album.ShowWhatWaits();
        full = Wait<ChapterCompleteScene>();
        Button(full, "collect").Ask();
        // The second press comes before the first is answered. The chapter must pay 50,000 once,
        // which the exact sum below checks.
        Button(full, "collect").Ask();
        WaitForEnd<ChapterCompleteScene>();
        RunUntil(() => world.Chips != before);
        Assert.Equal(before + 50_000, world.Chips);

        var book = album.bookView!.LobbyBooks[0];
        album.OpenLobbyBook(book);
        album.bookView.OpenChapterView(book.Chapters[0]);
        var page = album.bookView.chapterView!.bookChapter!;
        // Opening the page takes time, so this waits until the three cards found at a bet of 10
        // lie in it.
        RunUntil(() => page.SceneObject.GetComponentsInChildren<CollectingCard>().Count(card => card.BetSize == 10) == 3);

        // The Escape key puts a card back, and the album stays.
        RunUntil(() => !album.mainView!.SceneObject.ActiveSelf);
        var lifted = album.bookView.chapterView.cardView!;
        album.bookView.chapterView.OpenCardView(page.SceneObject.GetComponentsInChildren<CollectingCard>()[0]);
        ScriptedInput.Press(Key.Escape);
        RunUntil(() => !lifted.SceneObject.ActiveSelf);
        Assert.False(album.IsClosing);
        Assert.Null(ClientWorld.FindScreen<ChapterCompleteScene>());

        // Nothing may lie down on the news of a better card: what comes next waits for the end of the found ones.
        RunUntil(() => !App.Instance.Api.IsBusy); // else the answer to the cards just seen tells of half of what is found now
        // The same game at five times the bet finds cards that the player already has, now with a
        // higher bet. That is what brings up the news of a better card.
        for (int i = 0; i < 300; i++) world.Bet(50);
        world.Advance(0.1);
        world.HearAll();
        found = Wait<CardsFoundScene>();
        RunUntil(() => found.collectButton!.SceneObject.ActiveSelf);
        ScriptedInput.Click(found.collectButton!.Box);
        var better = Wait<BetterBetsizeInfoScene>();
        ComeToRest();
        ComeToRest();
        // Even after everything has come to rest twice, the scene below must stay open. It may go
        // only when the player has closed the news on top of it.
        Assert.False(found.IsClosing);
        better.CloseScene();
        WaitForEnd<CardsFoundScene>();
    }

    [Fact]
    public void PacksAreCutOpenOneAfterTheOtherAndNothingIsLostOnTheWay()
    {
        using var world = Open(out var album, jokers: 20);
        var book = album.bookView!.LobbyBooks[0];
        App.Instance.Scenes.ShowPopupScene("symbols/scenes/BuyBooster", new SceneParameter("booster", book.BoosterPack));
        var shop = Wait<BuyBoosterScene>();
        Refuse(world, "symbols/buy-joker-booster-pack");
        Button(shop.buyCards[2], "price").Ask();
        RunUntil(() => Button(shop.buyCards[2], "price").HasTrouble);
        // Set before the purchase succeeds, because the bought pack is opened without a further
        // tap and would otherwise escape the fault.
        Refuse(world, "symbols/open-booster-pack");
        Button(shop.buyCards[2], "price").Ask();
        RunUntil(() => shop.IsClosing);
        foreach (var card in shop.buyCards) Button(card, "price").Ask();                                                   // quick taps while it closes
        WaitForEnd<BuyBoosterScene>();
        // Two requests: the refused one and the one that succeeded. The quick taps on the closing
        // shop must not buy again.
        Assert.Equal(2, world.Client.CountRequests("symbols/buy-joker-booster-pack"));

        var pack = Wait<BoosterOpenFoundScene>();
        RunUntil(() => pack.failed!.ActiveSelf);
        // Cutting does nothing while the pack's contents are missing. OpenBooster asks for them
        // again, and only when the cutter is ready does the same movement open the pack.
        Cut(pack);
        Assert.False(pack.collectButton!.SceneObject.ActiveSelf);                                         // there is nothing in it yet
        pack.OpenBooster();
        RunUntil(() => pack.cutter!.IsReady);
        Cut(pack);
        RunUntil(() => pack.collectButton.SceneObject.ActiveSelf);
        Refuse(world, "symbols/claim-booster-pack");
        Button(pack, "collectButton").Ask();
        RunUntil(() => Button(pack, "collectButton").HasTrouble);
        // The refused claim has put no card into the book; the repeated one puts in all 11.
        Assert.Equal(0, book.UserBook!.CollectedCardAmount);
        Button(pack, "collectButton").Ask();
        RunUntil(() => book.UserBook!.CollectedCardAmount == 11);

        // The second one follows; put off, it and the third wait until the player asks for them.
        RunUntil(() => ClientWorld.FindScreen<BoosterOpenFoundScene>() is { } next && next != pack);
        Wait<BoosterOpenFoundScene>().CloseScene();
        WaitForEnd<BoosterOpenFoundScene>();
        RunUntil(() => album.waiting!.ActiveSelf);
        // The third offer sold three packs. One has been claimed, so two wait, the one just put
        // off among them.
        Assert.Equal("2", album.waitingAmount!.Value);
        album.ShowWhatWaits();
        Wait<BoosterOpenFoundScene>();
    }

    /// <summary>The pointer passes from the left to the right through the pack's top.</summary>
    private static void Cut(BoosterOpenFoundScene scene)
    {
        // Aims at the second detector, a little below its centre. The drag starts 400 to the left
        // of it and ends 400 to the right, in 20 frames, so that the pointer is seen along the way
        // and not only at both ends.
        var middle = ScriptedInput.PlaceOf(scene.cutter!.openDetectors[1]) - new Vector2(0, 40);
        ScriptedInput.Drag(middle - new Vector2(400, 0), new Vector2(800, 0), frames: 20);
        for (int i = 0; i < 60; i++) ClientWorld.RunFrame(0.02);
    }

    [Fact]
    public void TheShelfHasABookOfEveryStatusAndThoseOfEarlierYearsStandApart()
    {
        using var world = Open(out var album);
        Assert.Equal(["Upcoming", "Active", "Expired"], album.mainView!.SceneObject.GetComponentsInChildren<BookListEntry>().Select(entry => $"{entry.BookData!.Status}").Take(3));
        // Each book stands in exactly one of the two places, the list or the history. Inactive
        // entries are included, since not all of them need be in view.
        Assert.Equal(Feature.Books.Length, album.SceneObject.GetComponentsInChildren<BookListEntry>(includeInactive: true).Count
            + album.SceneObject.GetComponentsInChildren<HistoryBook>(includeInactive: true).Count);
        album.OpenLobbyBook(Feature.Books.Single(book => book.Status == Source.Features.Symbols.Book.BookStatus.Upcoming));
        CloseError();
        // A book that is still to come leads to an error to read, and the book view stays shut.
        Assert.False(album.bookView!.IsActive);

        album.OpenLobbyBook(album.bookView.LobbyBooks[0]);
        // Who turns to a chapter before all have risen finds them all when he comes back.
        album.bookView.OpenChapterView(album.bookView.CurrentBook!.Chapters[0]);
        RunUntil(() => !album.bookView.SceneObject.ActiveSelf);
        album.Back();
        RunUntil(() => album.bookView.IsActive);
        // The cards rise by growing. Turning away in the middle of that must not leave some of
        // them small, so all have to come near full size.
        RunUntil(() => album.bookView.chapterCardHolder!.SceneObject.GetComponentsInChildren<ChapterCard>().TrueForAll(card => card.Transform.LocalScale.X > 0.9f));
        album.bookView.DisplayPreviousBook();
        // Going back from the first book leads round to the last one.
        Assert.Equal(album.bookView.LobbyBooks[^1], album.bookView.CurrentBook);
        album.bookView.raceOverview!.NextDivision();
        Assert.Equal(RaceOverview.Division.Bronze, album.bookView.raceOverview.DivisionToDisplay);
        album.Back();
        RunUntil(() => album.mainView.IsActive);

        // Fresh data, such as bought places bring, make all books anew.
        ClientWorld.Await(new ConfigRequest().RequestAsync());
        ClientWorld.RunFrame();
        // The reload has made new objects, so the book is looked up again; one kept from before
        // would no longer belong to the album.
        album.OpenLobbyBook(Feature.Books.Single(book => book.Status == Source.Features.Symbols.Book.BookStatus.Active));
        album.bookView.DisplayNextBook();
        Assert.Equal(Source.Features.Symbols.Book.BookStatus.Expired, album.bookView.CurrentBook!.Status);
    }

    [Fact]
    public void AnAlbumThatCannotLoadOffersAnotherTry()
    {
        using var world = new PlayerWorld(1, typeof(Album));
        RunUntil(() => Feature is { HasData: true, IsLoading: false });
        // Two failures cover the load on opening and the first try by hand. The third load
        // succeeds and must take the failure notice away.
        world.Faults.Add(new Fault("symbols/config") { Times = 2, Status = 500 });
        // As if the first load had failed, too.
        typeof(Album).GetField("_books", System.Reflection.BindingFlags.NonPublic | System.Reflection.BindingFlags.Instance)!.SetValue(Feature, null);
        Feature.OpenMainLayer();
        var album = Wait<SymbolsScene>();
        RunUntil(() => album.failed!.ActiveSelf);
        album.Load();
        RunUntil(() => album.failed!.ActiveSelf);
        album.Load();
        RunUntil(() => album.mainView!.SceneObject.GetComponentsInChildren<BookListEntry>().Count > 0);
        Assert.False(album.failed!.ActiveSelf);
    }

    [Fact]
    public void WhoHasTooFewJokersIsOfferedMoreAndBuysNothing()
    {
        using var world = Open(out var album);
        // Pays away all jokers but two, too few for either of the purchases below.
        world.Client.Backend.Change(App.Instance.UserId, player => player.TryPayJokers(player.Jokers - 2));
        world.Refresh();
        App.Instance.Scenes.ShowPopupScene("symbols/scenes/BuyBooster", new SceneParameter("booster", album.bookView!.LobbyBooks[0].BoosterPack));
        Button(Wait<BuyBoosterScene>().buyCards[2], "price").Ask();
        WaitForEnd<BuyBoosterScene>();
        Wait<JokerBailoutScene>().CloseScene();
        WaitForEnd<JokerBailoutScene>();
        Album.ShowBuyCardSlotsPopup();
        Button(Wait<BuyCardSlotsScene>(), "buy").Ask();
        WaitForEnd<BuyCardSlotsScene>();
        Wait<JokerBailoutScene>();
        // The client itself sees that the jokers do not suffice: no purchase request goes out, and
        // the two jokers are still there.
        Assert.Equal((2, 0, 0), (App.Instance.Data.User.WalletJoker, world.Client.CountRequests("symbols/buy-joker-booster-pack"),
            world.Client.CountRequests("symbols/buy-card-extension")));
    }

    [Fact]
    public void AQuickWinIsShownUntilItIsCollectedAndWithoutSpinsThePlayerReadsWhy()
    {
        using var world = new PlayerWorld(1, typeof(Album));
        RunUntil(() => Feature is { HasData: true, UserBooks.Length: > 0 });
        App.Instance.Scenes.ShowPopupScene("symbols/scenes/QuickWinSlot");
        var scene = Wait<QuickWinScene>();
        var slot = scene.quickWinSlot!;
        RunUntil(() => slot.rewardSpawner!.SpawnedRewards.Count == slot.symbolCount);
        slot.Draw();
        CloseError();
        Assert.True(slot.spinButton!.Interactable && scene.spinButton!.ActiveSelf);
        // Without a spin the client explains itself at once and does not ask the backend.
        Assert.Equal(0, world.Client.CountRequests("symbols/quick-win/draw"));

        // The three cards of one game, again and again.
        for (int visit = 0; visit < 4; visit++)
        {
            for (int i = 0; i < 200; i++) world.Bet(10);
            ClientWorld.Await(new CollectAllRequest().RequestAsync());
        }
        Assert.Equal(3, Feature.QuickWinAmount);
        // Draws behind the scene's back, so that a prize is already waiting when the player taps.
        ClientWorld.Await(new QuickWinDrawRequest().RequestAsync());                                      // and then the program was closed
        Assert.True(Feature.HasNotification);
        Assert.Equal("3x", slot.spinsLeft!.Value);
        slot.Draw();
        slot.Draw();
        RunUntil(() => scene.collectButton!.ActiveSelf);
        // Two more calls of Draw have sent no second request: the scene shows the waiting prize
        // instead. It joins the reel as one more symbol, and of three spins two are left.
        Assert.Equal((2, slot.symbolCount + 1, 1), (Feature.QuickWinAmount, slot.rewardSpawner!.SpawnedRewards.Count, world.Client.CountRequests("symbols/quick-win/draw")));
        Refuse(world, "symbols/quick-win/collect");
        scene.Collect();
        CloseError();
        // The blocker keeps taps away while the answer is awaited. It must be lifted after a
        // failure too, or the second try could not be tapped.
        Assert.False(scene.collectRaycastBlocker!.ActiveSelf);
        scene.Collect();
        RunUntil(() => scene.spinButton.ActiveSelf && slot.rewardSpawner.SpawnedRewards.Count == slot.symbolCount);
        Assert.Equal((2, 2), (Feature.QuickWinAmount, Feature.QuickWinData!.Wins!.Count));

        // Who taps before the reel is full sees his prize all the same.
        scene.CloseScene();
        WaitForEnd<QuickWinScene>();
        App.Instance.Scenes.ShowPopupScene("symbols/scenes/QuickWinSlot");
        scene = Wait<QuickWinScene>();
        scene.quickWinSlot!.Draw();
        RunUntil(() => scene.collectButton!.ActiveSelf);
        Assert.Equal(slot.symbolCount + 1, scene.quickWinSlot.rewardSpawner!.SpawnedRewards.Count);

        // Without new prizes for the reel the old one goes all the same, and the next is seen.
        Refuse(world, "symbols/quick-win/init");
        scene.Collect();
        RunUntil(() => scene.spinButton!.ActiveSelf && scene.quickWinSlot.spinButton!.Interactable);
        scene.quickWinSlot.Draw();
        RunUntil(() => scene.collectButton!.ActiveSelf);
        // With the old symbols gone and no new ones loaded, the drawn prize is alone on the reel.
        Assert.Single(scene.quickWinSlot.rewardSpawner.SpawnedRewards);
    }

    [Fact]
    public void ACardThatIsFoundAgainAndAgainKeepsItsHighestBet()
    {
        using var world = new PlayerWorld(1, typeof(Album));
        RunUntil(() => Feature is { HasData: true, UserBooks.Length: > 0 });
        for (int i = 0; i < 200; i++) world.Bet(10);
        ClientWorld.Await(new CollectAllRequest().RequestAsync());
        // The first 200 rounds are at a bet of 10, the next 200 at 50, and they are collected
        // together. The three cards that were already owned at 10 must end up at 50, whichever
        // find comes first.
        for (int i = 0; i < 400; i++) world.Bet(i < 200 ? 10 : 50);
        ClientWorld.Await(new CollectAllRequest().RequestAsync());
        Assert.Equal(3, Feature.UserCards.Count(card => card.betSize == 50));
    }

    /// <summary>Plays until the first chapter must be full.</summary>
    private sealed class ManyRounds : IFeature
    {
        /// <summary>
        /// Adds two routes that the tests call like any other request. Both return null as their
        /// data, yet the client still gets a response object, so a test can tell success from
        /// refusal.
        /// </summary>
        public void Register(FeatureHost host)
        {
            host.Answer("test/rounds", call =>
            {
                // Rounds are reported as finished without a start or a payment, all in the same
                // game, so its few cards soon come up twice and the cards fill the free places in
                // one call.
                var first = host.Feature<Games>().All.First();
                // So lucky that each of them drops a card.
                for (int i = 0; i < 80; i++) host.TellRound(new SlotRound(call.Player, first, 10) { Boosts = { ["symbols-booster"] = 100 } });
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
