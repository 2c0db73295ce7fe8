/*
 * Plays purchases from end to end: a test signs a guest in, reads the shelves with Look or waits
 * for a pushed offer, pays with Buy, and compares the goods of the receipt with what was shown.
 * Buy takes three calls in a fixed order, which open the order, pay in the local store and close
 * with the signed receipt. Time moves only when a test advances backend.Clock, and several tests
 * sign in again after a leap to go on with a new session. Every run starts a backend of its own,
 * so no purchase reaches another test.
 */
using System.Text.Json.Nodes;
using Backend.Core;
using Backend.Features;

namespace Tests.Backend;

public class ShopTests
{
    private static Task<JsonNode> Look(TestBackend backend, Guest guest) => backend.Post("shop/initData", new { guest.SessionId });

    /// <summary>
    /// Only the default product name is made from price, so 199 becomes offer_199_windows; the
    /// order itself is sent with a price of 1 whatever the argument. What is bought is told by
    /// product, item and cart. Item and cart may be null, as a card can lack either.
    /// </summary>
    private static async Task<JsonNode> Buy(TestBackend backend, Guest guest, int price, string? item = null, string? cart = null, string? product = null, int minutes = 0)
    {
        product ??= $"offer_{price}_windows";
        var order = await backend.Post("purchase/playstore/open", new
        {
            guest.SessionId, guest.DeviceId, product_id = product, price = 1,
            currency = "EUR", shop_item_slug = item, shopping_cart_id = cart,
        });
        // A refused order stops the test here. Closing is not checked, so a refusal there shows
        // only in the answer that the caller reads.
        Assert.Equal(0, TestBackend.Code(order));
        var paid = await backend.Post("localstore/pay", new { customer = Guid.NewGuid().ToString(), product, attempt = Guid.NewGuid().ToString() });
        // The payment is made but not yet closed when time passes. The new sign-in is for the same
        // machine, so the receipt arrives in another session than the one that ordered. Only the
        // local guest changes; the caller keeps his old one.
        if (minutes > 0)
        {
            backend.Clock.Advance(TimeSpan.FromMinutes(minutes));
            guest = await backend.SignIn();
        }
        return await backend.Post("purchase/playstore/close", new { guest.SessionId, guest.DeviceId, receipt = (string)paid["receipt"]!, signature = (string)paid["signature"]! });
    }

    /// <summary>What stands on a card is what the player gets, also during a happy hour, and nothing is without use.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(5)]
    [InlineData(65)]
    public async Task EveryCardBringsWhatItSays(int minutes)
    {
        await using var backend = await TestBackend.Start();
        var guest = await backend.SignIn();
        backend.Clock.Advance(TimeSpan.FromMinutes(minutes));
        guest = await backend.SignIn();
        var shelves = await Look(backend, guest);
        int sold = 0;
        // The shelves are read once, before the first purchase, so each card must still hold after
        // the ones before it were bought.
        foreach (var shelf in (string[])["chips", "others", "specialSpins", "freeSpins", "customShopItems"])
            foreach (var pack in shelves[shelf]!.AsArray())
            {
                bool isDeal = shelf == "customShopItems";
                // Deals carry their price under another key than the cards of the other shelves.
                var receipt = await Buy(backend, guest, (int)pack![isDeal ? "mobilepriceid" : "usdPrice"]!, (string?)pack["itemSlug"], (string?)pack["shoppingCartId"]);
                var goods = receipt["goods"]!.AsArray();
                Assert.Equal((long)pack["amount"]!, (long)goods[0]!["amount"]!);
                // The first of the goods is the pack itself and the rest are its extras in the
                // same order. Without extras the receipt must hold exactly one.
                Assert.Equal(pack["extras"]!.AsArray().Select(extra => (long)extra!["amount"]!), goods.Skip(1).Select(good => (long)good!["amount"]!));
                sold++;
            }
        // The count keeps the loop from passing on empty shelves.
        Assert.Equal(14, sold);
        // A deal can be bought once: after the loop a fresh look finds none.
        Assert.Empty((await Look(backend, guest))["customShopItems"]!.AsArray());
        // Whole division leaves the tens of millions: the first pack gives 1 at minutes 0 and 65,
        // and 2 at minute 5, when amounts are doubled.
        Assert.Equal(minutes == 5 ? 2 : 1, (long)shelves["chips"]![0]!["amount"]! / 10_000_000);
    }

    /// <summary>Somebody pays, his computer dies, and the receipt comes when the happy hour is long over; and the other way round.</summary>
    [Theory]
    [InlineData(5, 60, 440_000)]
    [InlineData(1, 5, 220_000)]
    public async Task TheAmountOnTheCardHoldsHoweverLateTheReceiptComes(int ordered, int later, long chips)
    {
        await using var backend = await TestBackend.Start();
        await backend.SignIn();
        backend.Clock.Advance(TimeSpan.FromMinutes(ordered));
        // Ordered at minute 5 and closed at 65, the pile brings the doubled 440,000; ordered at 1
        // and closed at 6, it stays at 220,000. The moment of the order decides, not that of the
        // receipt.
        var receipt = await Buy(backend, await backend.SignIn(), 199, "shop-pile-1", minutes: later);
        Assert.Equal(chips, (long)receipt["goods"]![0]!["amount"]!);
    }

    /// <summary>Who plays for more gets more for his money, and what he saw holds when he begins to play for less.</summary>
    [Fact]
    public async Task WhatMoneyBuysIsAsLargeAsTheBetsOfWhoSawIt()
    {
        // As a feature the insider gets at the host, so the test can teach bets and book goods
        // directly instead of playing over HTTP.
        var insider = new RoundTasksTests.Insider();
        await using var backend = await TestBackend.Start(options => options with { Features = [insider] });
        var guest = await backend.SignIn();
        // A thousand rounds are needed because the usual bet follows slowly; a handful would leave
        // the sums as they were.
        void Play(long bet) => backend.Server.Change(guest.PlayerId, player =>
        {
            for (var i = 0; i < 1000; i++) insider.Host.UsualBets.Learn(player, bet);
        });
        Play(100_000);
        // The points are booked before Look, so the shelves are read as a player with the lounge's
        // required points sees them.
        backend.Server.Change(guest.PlayerId, player => insider.Host.Goods.Book(player, new Reward(Loyalty.Points, Highroller.RequiredPoints)));
        var shelves = await Look(backend, guest);
        // From here on he bets 100, yet all purchases below use the shelves read at 100,000.
        Play(100);

        var offer = shelves["highroller"]![0]!["data"]!["pricePoints"]![0]!;
        var lounge = await Buy(backend, guest, (int)offer["priceMobile"]!, (string?)offer["uniqueOfferId"], (string?)offer["shoppingCartId"]);
        Assert.Equal((27_000_000, 27_000_000), ((long)offer["primary"]!["amount"]!, (long)lounge["goods"]![0]!["amount"]!));
        var pack = shelves["freeSpins"]![0]!;
        var spins = await Buy(backend, guest, (int)pack["usdPrice"]!, (string?)pack["itemSlug"]);
        // The card gives the bet as a number, the receipt as text, hence the two forms of 50,000.
        Assert.Equal((50_000, "50000"), ((long)pack["meta"]!["betAmount"]!, (string?)spins["goods"]![0]!["extra"]));
        var before = backend.Server.FindPlayer(guest.PlayerId)!.Chips;
        // The balance is taken just before, so the difference is the subscription's first day
        // alone, which is paid at once.
        await Buy(backend, guest, 499, "dlb-chips", product: "daily_login_bonus_chips_medium");
        Assert.Equal((before + 900_000, 900_000), (backend.Server.FindPlayer(guest.PlayerId)!.Chips, (long)shelves["subscriptions"]![0]!["meta"]!["perDay"]!));
    }

    /// <summary>He has just been made another offer, but now he has tapped on something and waits.</summary>
    [Fact]
    public async Task WhoAsksForAnOfferGetsItAndWhatItSays()
    {
        await using var backend = await TestBackend.Start();
        var guest = await backend.SignIn();
        backend.Clock.Advance(TimeSpan.FromMinutes(3));
        using var client = await backend.Listen(guest);
        await client.Next("payload"); // now it listens
        // The first request brings one price point and the second, after a purchase, two. The last
        // one is bought each time.
        foreach (var points in new[] { 1, 2 })
        {
            await backend.Post("offers/trigger", new { guest.SessionId, slug = "anything", globalDelay = false });
            var offer = (await client.Next("offer"))["pricePoints"]!.AsArray();
            Assert.Equal(points, offer.Count);
            var best = offer[^1]!;
            var receipt = await Buy(backend, guest, (int)best["priceMobile"]!, (string?)best["uniqueOfferId"], (string?)best["shoppingCartId"]);
            Assert.Equal((long)best["primary"]!["amount"]!, (long)receipt["goods"]![0]!["amount"]!);
            backend.Clock.Advance(TimeSpan.FromSeconds(2));
        }
    }

    [Theory]
    [InlineData("card-packs")]
    [InlineData("highroller_loyaltypoints")]
    public async Task WhoAsksAtTheAlbumOrAtTheLoungeIsOfferedWhatOpensIt(string slug)
    {
        await using var backend = await TestBackend.Start();
        var guest = await backend.SignIn();
        using var client = await backend.Listen(guest);
        await client.Next("payload"); // now it listens
        backend.Clock.Advance(TimeSpan.FromMinutes(4)); // the shop has its happy hour
        await backend.Post("offers/trigger", new { guest.SessionId, slug, globalDelay = false });
        var offer = (await client.Next("offer"))["pricePoints"]![0]!;
        var price = (int)offer["priceMobile"]!;
        var shelf = (await Look(backend, guest))["chips"]!.AsArray();
        var receipt = await Buy(backend, guest, price, (string?)offer["uniqueOfferId"], (string?)offer["shoppingCartId"]);
        // The chips of the offer, added up, must reach the largest pack that costs the same or
        // less. The shelf was read at the same standing time, so both sides fall into the happy
        // hour.
        Assert.True(receipt["goods"]!.AsArray().Where(good => (string?)good!["type"] == Goods.Chips).Sum(good => (long)good!["amount"]!)
            >= shelf.Where(pack => (int)pack!["usdPrice"]! <= price).Max(pack => (long)pack!["amount"]!), "The shop sells more for this money.");
        // Each slug must open its own door only: five booster packs for the album and none for the
        // lounge, and the lounge active only for the other slug.
        Assert.Equal(slug == "card-packs" ? 5 : 0, (await backend.Post("symbols/get", new { guest.SessionId }))["data"]!["boosterPacks"]!.AsArray().Count);
        Assert.Equal(slug != "card-packs", (bool)(await backend.Post("heartbeat", new { guest.SessionId }))["highroller"]!["active"]!);
    }

    [Fact]
    public async Task SpendingBringsEachGiftOnceAndKeepsItBeyondTheBarsEnd()
    {
        await using var backend = await TestBackend.Start();
        var guest = await backend.SignIn();
        var receipt = await Buy(backend, guest, 1999, "shop-pile-4");
        // One payment of 1999 completes two steps, takes the third to 20 and leaves the fourth at
        // 0.
        Assert.Equal([100, 100, 20, 0], receipt["paymentBar"]!["thresholds"]!.AsArray().Select(step => (int)step!["progress"]!));
        Assert.Equal("20.00", (string?)receipt["paymentBar"]!["thresholds"]![2]!["diff"]);
        backend.Clock.Advance(TimeSpan.FromDays(4));
        guest = await backend.SignIn();
        var bar = (await Look(backend, guest))["paymentBar"]!;
        // Four days later the bar stands at 0 again, while the two gifts already earned still
        // wait.
        Assert.Equal((2, 0), (bar["rewards"]!.AsArray().Count, (int)bar["thresholds"]![0]!["progress"]!));
        long before = backend.Server.FindPlayer(guest.PlayerId)!.Chips;
        var answers = new List<int>();
        // Two gifts can be collected, so the third request must be refused with 403. Together they
        // bring the 150,000 chips checked below.
        for (int i = 0; i < 3; i++) answers.Add(TestBackend.Code(await backend.Post("payment-bar/reward/collect", new { guest.SessionId })));
        Assert.Equal([0, 0, 403], answers);
        Assert.Equal(before + 150_000, backend.Server.FindPlayer(guest.PlayerId)!.Chips);
    }

    [Fact]
    public async Task ASubscriptionPaysEveryDayOfItsMonthOnce()
    {
        await using var backend = await TestBackend.Start();
        var guest = await backend.SignIn();
        long before = backend.Server.FindPlayer(guest.PlayerId)!.Chips;
        await Buy(backend, guest, 499, "dlb-chips", product: "daily_login_bonus_chips_medium");
        Assert.Equal(before + 100_000, backend.Server.FindPlayer(guest.PlayerId)!.Chips);
        // Each pair is the days to move on and the payments made in all, counting the day of
        // purchase. Three days later there are 4, though nobody signed in between; a second
        // sign-in on the same day adds none; 40 more days stop at 30, which ends the subscription.
        foreach (var (days, paid) in new[] { (3, 4), (0, 4), (40, 30) })
        {
            backend.Clock.Advance(TimeSpan.FromDays(days));
            guest = await backend.SignIn();
            var heartbeat = await backend.Post("heartbeat", new { guest.SessionId });
            Assert.Equal(paid < 30 ? "active" : "inactive", (string?)heartbeat["subscriptions"]!["dlb-chips"]!["status"]);
            Assert.Equal(before + paid * 100_000, (long)heartbeat["user"]!["wallet"]!["chips"]!);
        }
    }
}
