/*
 * Checks purchases from the click to the goods, above all that a paid purchase brings its chips
 * exactly once, whatever fails or is killed on the way. Start builds a world with the wanted store
 * answer and faults, and Restart plays a killed program that has just its files left. A purchase
 * runs through four requests: open at the backend, pay at the store, close at the backend and
 * confirm at the store. Results are read from the backend's player record and from the popups
 * shown. LocalStore.Ask and PaymentManager.StorePatience are static, so a test that changes them
 * affects what runs after it.
 */
using Backend.Core;
using Engine;
using Source.Components.Touch;
using Source.Core;
using Source.Core.Network.Request;
using Source.Core.Payment;
using Source.Network.Endpoints.Purchase;
using Source.Network.Endpoints.Purchase.Response;
using Source.Utils;
using Tests.Backend.Samples;

namespace Tests.Core;

public class PurchaseTests
{
    private const string Bag = "offer_299_windows";
    private const long Chips = 50_000;

    /// <summary>
    /// The faults are planted before the client starts, so they also meet requests sent during the
    /// start, such as the one for the products.
    /// </summary>
    private static ClientWorld Start(StoreAnswer answer = StoreAnswer.Pay, params ReadOnlySpan<string> faults)
    {
        var world = new ClientWorld(null, new CloverStall()) { Mode = StartUp.Mode.AwakeAfterStartup };
        LocalStore.Ask = (_, tell) => tell(answer);
        foreach (var fault in faults) world.Backend.Faults.Add(Fault.Parse(fault));
        Restart();
        return world;
    }

    /// <summary>The program was killed and runs again: only files are left.</summary>
    private static void Restart()
    {
        // What PaymentManager keeps in static memory would survive a new start within the same
        // process, unlike after a real kill.
        PaymentManager.Forget();
        ClientWorld.Start();
        ClientWorld.RunUntilStarted();
    }

    private static void Buy() => App.Instance.Payment.Purchase(Bag, "stall-bag", "", true, false);

    /// <summary>
    /// Asks the backend and not the client, whose own number could be ahead or behind.
    /// </summary>
    private static long ChipsOf(ClientWorld world) => world.Backend.FindPlayer(App.Instance.UserId)!.Chips;

    /// <summary>What the player was told last.</summary>
    private static string? Told => ((string?)ClientWorld.Scenes.Shown.LastOrDefault(shown => shown.Address == "payment/scenes/news").Parameter?["ErrorMessage"])?.Trim('#');

    /// <summary>
    /// Each case breaks one step of the purchase, some of them several times in a row. Whether the
    /// step had already taken effect or not, the player must end up with the same chips.
    /// </summary>
    [Theory]
    [InlineData("localstore/pay drop=after times=1")]
    [InlineData("""localstore/pay times=1 body={"id":null}""")]
    [InlineData("purchase/playstore/open drop=after times=1")]
    [InlineData("purchase/playstore/close drop=before times=1")]
    [InlineData("purchase/playstore/close drop=after times=1")]
    [InlineData("purchase/playstore/close drop=after times=4")]
    [InlineData("purchase/playstore/close status=400 times=1")]
    [InlineData("purchase/playstore/close status=500 times=2")]
    [InlineData("localstore/confirm drop=before times=1")]
    public void WhateverGetsLostTheGoodsComeOnce(string fault)
    {
        using var world = Start(StoreAnswer.Pay, fault);
        ClientWorld.RunUntil(() => App.Instance.Payment.IsInitialized);
        long before = ChipsOf(world);
        Buy();
        ClientWorld.RunUntil(() =>
        {
            // Some faults lead to an error page that waits for the player. It has to be dismissed
            // within the wait, or the purchase would not go on.
            if (ClientWorld.Scenes.Shown.Exists(shown => shown.Address == "common/scenes/Error")) ClientWorld.Scenes.ContinueAfterError();
            return ChipsOf(world) > before && !App.Instance.Payment.IsPurchasing;
        }, 0.2);
        // Goods given twice would show after a restart, when leftover purchases are taken up
        // again. Each of the three rounds leaves 100 frames of 0.05, five seconds, for that.
        for (int i = 0; i < 3; i++)
        {
            Restart();
            ClientWorld.RunUntil(() => App.Instance.Payment.IsInitialized);
            for (int frames = 0; frames < 100; frames++) ClientWorld.RunFrame(0.05);
        }
        Assert.Equal(before + Chips, ChipsOf(world));
        // The lines are also written from elsewhere while the client runs, hence the lock.
        // Receipts contain an orderId, and none may reach the log.
        lock (world.Lines) Assert.DoesNotContain(world.Lines, line => line.Contains("orderId"));
    }

    [Theory]
    [InlineData("purchase/playstore/open")]
    [InlineData("localstore/pay")]
    [InlineData("purchase/playstore/close")]
    [InlineData("localstore/confirm")]
    public void AKilledClientFindsItsPurchase(string lastRequest)
    {
        using var world = Start();
        ClientWorld.RunUntil(() => App.Instance.Payment.IsInitialized);
        long before = ChipsOf(world);
        Buy();
        // Stops as soon as the backend has counted the request, so the client may be killed before
        // it has handled the answer.
        ClientWorld.RunUntil(() => world.CountRequests(lastRequest) > 0);
        // Killed at the opening, nothing has been paid yet, so nothing may arrive later. From the
        // payment on the chips are owed.
        bool isPaid = lastRequest != "purchase/playstore/open";
        Restart();
        if (isPaid) ClientWorld.RunUntil(() => ChipsOf(world) > before, 0.05);
        // Five more seconds, in which a second delivery, or one for an unpaid purchase, would
        // show.
        for (int frames = 0; frames < 100; frames++) ClientWorld.RunFrame(0.05);
        Assert.Equal(before + (isPaid ? Chips : 0), ChipsOf(world));
    }

    /// <summary>
    /// A player who cancels knows it and is told nothing; a failure and a silent store each have
    /// their own message.
    /// </summary>
    [Theory]
    [InlineData(StoreAnswer.Cancel, null)]
    [InlineData(StoreAnswer.Fail, "payment.failed")]
    [InlineData(StoreAnswer.Silence, "payment.no_answer")]
    public void EveryOtherEndIsToldAndTheButtonWorksAgain(StoreAnswer answer, string? told)
    {
        using var world = Start(answer);
        long before = ChipsOf(world);
        var button = new SceneObject("buy").AddComponent<BuyButton>();
        button.SetBaseDataAndRetrievePrice(299, "stall-bag", "");
        ClientWorld.RunUntil(() => App.Instance.Payment.GetProduct(Bag) != null);
        int failed = 0;
        App.Instance.Payment.Fail += _ => failed++;
        // Only the silent store should run out of patience. For the other answers the limit is
        // practically switched off, so that it cannot add a failure of its own.
        PaymentManager.StorePatience = answer == StoreAnswer.Silence ? 15 : int.MaxValue;
        button.OnPointerClick(new PointerEvent(0));
        // The second click comes while the first purchase is running and must not start another,
        // which would make two failures.
        button.OnPointerClick(new PointerEvent(0));
        ClientWorld.RunUntil(() => failed == 1 && !App.Instance.Payment.IsPurchasing, 0.2);
        PaymentManager.StorePatience = int.MaxValue;
        Assert.Equal(told, Told);
        Assert.Equal(before, ChipsOf(world));
        // The same button now meets a paying store. The chips arrive only if the failed attempt
        // has left nothing locked.
        LocalStore.Ask = (_, tell) => tell(StoreAnswer.Pay);
        button.OnPointerClick(new PointerEvent(0));
        ClientWorld.RunUntil(() => ChipsOf(world) == before + Chips, 0.05);
        Assert.Equal(1, failed);
    }

    [Theory]
    [InlineData("status=503")]
    [InlineData("""body={"products":{}}""")]
    public void ManyPricesAreOneQuestionAndAFailedStoreFillsThemInLater(string failure)
    {
        // The store's first three product requests fail, so the buttons ask for their prices
        // before there are any.
        using var world = Start(StoreAnswer.Pay, "localstore/products times=3 " + failure);
        var shown = new List<string>();
        for (int i = 0; i < 40; i++)
        {
            var button = new SceneObject("buy").AddComponent<BuyButton>();
            button.ProductRetrieved += product => shown.Add(product.Definition.Id);
            // Prices 399 to 438 give forty different products, so no answer can be shared between
            // buttons.
            button.SetBaseDataAndRetrievePrice(399 + i, "", "");
        }
        ClientWorld.RunUntil(() => App.Instance.Payment.IsInitialized, 0.1);
        int asked = world.CountRequests("localstore/products");
        ClientWorld.RunUntil(() => shown.Count == 40);
        // One more request has served all forty, and each product was reported once.
        Assert.Equal((40, asked + 1), (shown.Distinct().Count(), world.CountRequests("localstore/products")));

        // This time it comes up, and fails when the buttons ask; they would have given up.
        world.Backend.Faults.Add(Fault.Parse("localstore/products times=6 " + failure));
        // The price 1299 was not among the forty, so this button needs a new request, and that one
        // fails six times before it succeeds.
        var late = new SceneObject("buy").AddComponent<BuyButton>();
        late.ProductRetrieved += product => shown.Add(product.Definition.Id);
        late.SetBaseDataAndRetrievePrice(1299, "", "");
        ClientWorld.RunUntil(() => shown.Count == 41, 0.2);
    }

    [Fact]
    public void EachStoresOwnRequestsBringTheGoodsOnce()
    {
        // The silent store keeps the client's own purchase out of the way; the test sends each
        // request by hand.
        using var world = Start(StoreAnswer.Silence);
        ClientWorld.RunUntil(() => App.Instance.Payment.IsInitialized);
        long before = ChipsOf(world);
        var product = App.Instance.Payment.GetProduct(Bag)!;
        // Both kinds open the same product. The Apple request also carries price and currency,
        // which the expected endings of the IDs below make visible.
        GenericRequest<BaseResponse>[] opens = [new PurchaseWindowsOpenRequest(product, "stall-bag", ""), new PurchaseAppleOpenRequest(product, "stall-bag", null)];
        Assert.EndsWith(""","product_id":"offer_299_windows","shop_item_slug":"stall-bag"}""", opens[0].ID);
        Assert.EndsWith(""","product_id":"offer_299_windows","price":2.99,"currency":"EUR","shop_item_slug":"stall-bag"}""", opens[1].ID);
        foreach (var open in opens) Assert.NotNull(ClientWorld.Await(open.RequestAsync()));

        var paid = ClientWorld.Await(Http.Shared.PostAsync(new Uri(world.Backend.Address, "localstore/pay"),
            System.Text.Encoding.UTF8.GetBytes($$"""{"customer":"c","attempt":"1","product":"{{Bag}}"}"""), "application/json", TimeSpan.FromSeconds(7)));
        var record = Newtonsoft.Json.Linq.JObject.Parse(paid.Text);
        // The receipt is JSON within JSON: the inner object is turned into text first and then set
        // as the Payload of the outer one, so the inner quotes arrive escaped.
        var bought = new StoreProduct(product.Definition)
        {
            Receipt = new { Payload = new { json = (string?)record["receipt"], signature = (string?)record["signature"] }.ToJson() }.ToJson(),
        };
        // Both requests close the same payment and both are answered with the goods, but the chips
        // may be added once, as the check after the loop shows.
        foreach (var close in new GenericRequest<ClosePurchaseResponse>[] { new PurchaseWindowsCloseRequest(bought), new PurchaseAppleCloseRequest(bought) })
            Assert.Equal("chips", ClientWorld.Await(close.RequestAsync())!.Goods[0].Type);
        Assert.Equal(before + Chips, ChipsOf(world));
    }

    /// <summary>
    /// Most stores append a name of their own to the tier, Amazon also puts the package in front,
    /// and Apple uses the bare tier except on an iPhone.
    /// </summary>
    [Theory]
    [InlineData("offer_299", Config.VendorStore.Google, "offer_299_playstore")]
    [InlineData("offer_299", Config.VendorStore.Windows, "offer_299_windows")]
    [InlineData("offer_299", Config.VendorStore.Huawai, "offer_299_huawei")]
    [InlineData("offer_299", Config.VendorStore.Amazon, "com.tavo.pellora.offer_299_amazon_appstore")]
    [InlineData("offer_299", Config.VendorStore.Apple, "offer_299")]
    [InlineData("offer_299", Config.VendorStore.Apple, "offer_299_2_appstore_pellora", true)]
    public void EachStoreHasItsOwnNames(string tier, Config.VendorStore store, string product, bool isIphone = false)
    {
        const string package = "com.tavo.pellora";
        Assert.Equal(product, StoreHelper.Name(tier, store, package, isIphone, StoreHelper.IosExtension(isIphone, Config.BundleName.AndroidPellora)));
        // The way back: each of these names must yield 299, even where another number follows it
        // as in offer_299_2_appstore_pellora.
        Assert.Equal(299, StoreHelper.TierOf(product, true, store, package));
    }
}
