/*
 * Takes purchases through the store's three steps and checks what the backend credits for them.
 * Open tells the backend which product is wanted, Pay gets a receipt with its signature from the
 * local store, and Close hands both to the backend, which books the goods. A test that swaps,
 * repeats or forges one of these steps expects an error code instead. The stall registered as a
 * feature records in Heard which sales it was told of.
 */
using System.Text.Json.Nodes;
using Tests.Backend.Samples;

namespace Tests.Backend;

public class PurchaseTests
{
    private const string Bag = "offer_299_windows";

    /// <summary>
    /// The tests keep the instance that they register, so that they can read afterwards what it
    /// heard.
    /// </summary>
    private readonly CloverStall _stall = new();

    private Task<TestBackend> Start() => TestBackend.Start(options => options with { Features = [_stall] });

    /// <summary>
    /// The price sent is 1 for every product, yet the stall hears 299 for the bag: what the client
    /// claims here does not set the amount.
    /// </summary>
    private static Task<JsonNode> Open(TestBackend backend, Guest guest, string product, string? item = null, string? cart = null) =>
        backend.Post("purchase/playstore/open", new
        {
            guest.SessionId, guest.DeviceId, product_id = product, price = 1,
            currency = "EUR", shop_item_slug = item, shopping_cart_id = cart,
        });

    /// <summary>Pays in the store.</summary>
    private static async Task<JsonNode> Pay(TestBackend backend, string product, string attempt = "1", string customer = "somebody") =>
        await backend.Post("localstore/pay", new { customer, product, attempt });

    /// <summary>
    /// Only the receipt and the signature are taken from the payment, so a test can pass a made-up
    /// object with just these two.
    /// </summary>
    private static Task<JsonNode> Close(TestBackend backend, Guest guest, JsonNode paid) =>
        backend.Post("purchase/playstore/close", new { guest.SessionId, guest.DeviceId, receipt = (string)paid["receipt"]!, signature = (string)paid["signature"]! });

    [Fact]
    public async Task AReceiptIsWorthItsGoodsOnce()
    {
        await using var backend = await Start();
        var guest = await backend.SignIn();
        long before = backend.Server.FindPlayer(guest.PlayerId)!.Chips;
        await Open(backend, guest, Bag, "stall-bag");
        var paid = await Pay(backend, Bag);
        // The answer got lost, and the backend was started anew.
        var first = await Close(backend, guest, paid);
        // After this the second Close can only be recognised by what was stored. It must give the
        // same answer word for word, while chips and Heard show a single booking.
        await backend.Restart();
        var second = await Close(backend, guest, paid);
        Assert.Equal(first.ToJsonString(), second.ToJsonString());
        Assert.Equal(["chips", "joker"], second["goods"]!.AsArray().Select(good => (string)good!["type"]!));
        Assert.Equal(before + 50_000, backend.Server.FindPlayer(guest.PlayerId)!.Chips);
        Assert.Equal([(guest.PlayerId, 299, "stall-bag")], _stall.Heard);

        // Somebody else has no use for it.
        var thief = await backend.SignIn("another machine");
        // The receipt is genuine but already used by the guest. It is refused, and the other
        // player does not become a paying one by trying.
        Assert.Equal(422, TestBackend.Code(await Close(backend, thief, paid)));
        Assert.Equal((true, false), (await HasPaid(guest), await HasPaid(thief)));

        async Task<bool> HasPaid(Guest who) => (bool)(await backend.Post("heartbeat", new { who.SessionId }))["user"]!["isPayUser"]!;
    }

    [Fact]
    public async Task ACartIsPaidAtItsOwnPrice()
    {
        await using var backend = await Start();
        var guest = await backend.SignIn();
        var cart = (string)(await backend.Post("clover-stall/buy", new { guest.SessionId }))["data"]!["shoppingCartId"]!;
        // The cart asks for the product at 499, so opening it with the bag at 299 is refused.
        Assert.Equal(400, TestBackend.Code(await Open(backend, guest, Bag, cart: cart)));
        await Open(backend, guest, "offer_499_windows", cart: cart);
        // Close does not name the cart; the Open before it has tied the cart to the product. The
        // ten spins show that it was delivered, and the last line that a paid cart cannot be
        // opened again.
        await Close(backend, guest, await Pay(backend, "offer_499_windows"));
        Assert.Equal(10, (int)(await backend.Post("clover-stall/spins", new { guest.SessionId }))["spins"]!);
        Assert.Equal(400, TestBackend.Code(await Open(backend, guest, "offer_499_windows", cart: cart)));
    }

    [Fact]
    public async Task NoOtherReceiptCounts()
    {
        await using var backend = await Start();
        var guest = await backend.SignIn();
        // The dear product is opened and the cheap one paid, so that a valid receipt meets the
        // wrong purchase.
        await Open(backend, guest, "offer_9999_windows");
        var cheap = await Pay(backend, "offer_99_windows");
        Assert.Equal(421, TestBackend.Code(await Close(backend, guest, new JsonObject { ["receipt"] = "{}", ["signature"] = "AAAA" })));
        // Properly signed, but for a product that was not opened, hence another code than for a
        // bad signature.
        Assert.Equal(436, TestBackend.Code(await Close(backend, guest, cheap)));
        // Turns offer_99_windows into offer_9999_windows and keeps the old signature, which no
        // longer fits the changed text.
        var forged = new JsonObject { ["receipt"] = ((string)cheap["receipt"]!).Replace("99", "9999"), ["signature"] = (string)cheap["signature"]! };
        Assert.Equal(421, TestBackend.Code(await Close(backend, guest, forged)));
        Assert.Empty(_stall.Heard);
    }

    /// <summary>As every real clock, it is later at each look.</summary>
    private sealed class RunningClock : TimeProvider
    {
        private long _ticks = new DateTime(2026, 5, 1, 12, 0, 0).Ticks;

        /// <summary>
        /// Each call moves the time on by 7 ticks, which is 0.7 microseconds, and returns the new
        /// value. Interlocked keeps two threads from getting the same time.
        /// </summary>
        public override DateTimeOffset GetUtcNow() => new(Interlocked.Add(ref _ticks, 7), TimeSpan.Zero);
    }

    [Fact]
    public async Task WhatIsSpentAddsUp()
    {
        await using var backend = await TestBackend.Start(options => options with { Features = [_stall], Clock = new RunningClock() });
        var guest = await backend.SignIn();
        JsonNode? bar = null;
        foreach (var attempt in new[] { "1", "2" })
        {
            await Open(backend, guest, Bag, "stall-bag");
            var paid = await Pay(backend, Bag, attempt);
            bar = (await Close(backend, guest, paid))["paymentBar"];
            await backend.Post("localstore/confirm", new { customer = "somebody", purchase = (string)paid["id"]! });
        }
        // The bar comes from the second Close, so both purchases must be in the sum from which the
        // rest up to this threshold is reckoned.
        Assert.Equal("9.00", (string)bar!["thresholds"]![1]!["diff"]!);
    }
}
