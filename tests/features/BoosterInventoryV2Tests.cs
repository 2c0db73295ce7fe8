/*
 * Tests the booster shelf from the first visit's present to buying, starting and using up spins.
 * Most tests run a client with its backend, open the shelf through Open, press its buttons and
 * compare the client's boosters with what the items show. Faults stand for failed or lost answers.
 * The last two feed the feature odd data and messages directly and check which of it is kept and
 * what listeners are told.
 */
using Backend.Core;
using Engine;
using Newtonsoft.Json.Linq;
using Source.Core;
using Source.Core.Payment;
using Source.Features.BoosterInventoryV2;
using Source.Features.BoosterInventoryV2.Components;
using Source.Features.BoosterInventoryV2.Network;
using Source.Features.BoosterInventoryV2.Scenes;
using Source.Utils;
using Tests.Core;
using static Tests.Features.PlayerWorld;

namespace Tests.Features;

public class BoosterInventoryV2Tests
{
    private const string Experience = BoosterTypes.XpBooster;

    private static Feature Inventory => Feature.Instance;

    private static BoosterInventoryScene Shelf => ClientWorld.FindScreen<BoosterInventoryScene>()!;

    /// <summary>
    /// Type and factor together name an item. Hidden ones are left out, and the result is null
    /// while no shelf is open, so it can serve as a waiting condition.
    /// </summary>
    private static BoosterItemV2? Find(string type, string factor) =>
        Shelf?.SceneObject.Scene!.FindAll<BoosterItemV2>(includeInactive: false).FirstOrDefault(item => (item.Data?.Type, item.Data?.Multiplier) == (type, factor));

    /// <summary>
    /// A booster that the player does not have gives the default pair, whose Spins is null.
    /// </summary>
    private static (BoosterStatus Status, int? Spins) Held(string factor) =>
        Inventory.GetBooster(Experience, factor) is { } booster ? (booster.Status, booster.SpinCount) : default;

    private static BoosterItemV2 Open(string type, string factor)
    {
        // Marks the shelf as visited before it opens. The free boosters may still come up over it,
        // so the wait below accepts either them or the item, closes the layer if it is there, and
        // returns only when no popup covers the item.
        LocalStorage.SetPlayerPref(Feature.VisitedKey, 1);
        Inventory.OpenInventoryScene(type);
        RunUntil(() => ClientWorld.FindScreen<FreeBoostersLayer>() != null || Find(type, factor) != null);
        ClientWorld.FindScreen<FreeBoostersLayer>()?.CloseScene();
        RunUntil(() => Find(type, factor) != null && !App.Instance.Scenes.IsPopUpVisible());
        return Find(type, factor)!;
    }

    [Fact]
    public void ThePresentOfTheFirstVisitSurvivesAFailureRunsAndIsUsedUpByRounds()
    {
        using var world = new PlayerWorld(1, typeof(Feature));
        RunUntil(() => Inventory.BoosterCategories != null);
        // The notification stands until the first visit and is gone once the splash screen is
        // left.
        Assert.True(Inventory.HasNotification);
        Inventory.OpenMainLayer();
        Wait<SplashScreenLayer>().OnTapLetsGo();
        var present = Wait<FreeBoostersLayer>();
        Assert.False(Inventory.HasNotification);
        // The fault answers a single request. If the second of the two quick taps sent its own,
        // that one would meet no fault, and the error would not be the only outcome.
        world.Faults.Add(new Fault(ApiEndpoints.UserBoostersBookFreeBoosters) { Times = 1, Body = """{"status":1}""" });
        present.OnTapCollect();
        present.OnTapCollect();
        Wait<Source.Components.Scenes.ErrorScene>().CloseScene();
        // The layer takes taps again only after the failure has been handled; an earlier tap would
        // be lost.
        RunUntil(() => present.group!.Interactable);
        present.OnTapCollect();
        RunUntil(() => Find(Experience, "2") is { Status: BoosterStatus.Open });

        Find(Experience, "2")!.boosterBtn!.OnPointerClick(null!);
        RunUntil(() => Held("2") == (BoosterStatus.Active, 20) && Find(Experience, "2")!.Status == BoosterStatus.Active);
        // Counts from 1, so 19 bets take the 20 spins down to 1. The next bet uses up the last
        // one, and one more must find nothing active.
        for (int i = 1; i < 20; i++) world.Bet(100);
        RunUntil(() => Held("2") == (BoosterStatus.Active, 1));
        world.Bet(100);
        RunUntil(() => Held("2").Status == BoosterStatus.None && Find(Experience, "2")!.Status == BoosterStatus.None);
        world.Bet(100);
        Assert.Empty(Inventory.ActiveBoosters);

        // What is used up does not look as if it waited once another one runs.
        world.Let((host, player) => host.Goods.Book(player, new Reward(Experience, 1) { Multiplier = "3" }));
        RunUntil(() => Held("3").Spins == 1);
        // Not awaited: the shelf itself must show the change, and the wait below watches for it.
        _ = Inventory.SendActivateUserBoosterRequest(Experience, "3");
        RunUntil(() => Find(Experience, "3")!.Status == BoosterStatus.Active);
        Assert.Equal(BoosterStatus.None, Find(Experience, "2")!.Status);
    }

    [Fact]
    public void WhoComesForAPotionFindsItOnTheLongShelf()
    {
        using var world = new PlayerWorld(1, typeof(Feature));
        RunUntil(() => Inventory.BoosterCategories != null);
        var potion = Open("daily-bonus-calendar-booster", "2");
        // Opening with a type has to scroll the shelf there. Being found is not enough, the item
        // must lie fully in the camera's view.
        RunUntil(() => potion.Box.IsFullyVisibleFrom(Shelf.Camera!));
    }

    /// <summary>The jackpot of "sugar-fiesta" waits for level 3, and who has reached the last level rises no more.</summary>
    [Theory]
    [InlineData("jackpot-booster", "sugar-fiesta", 1, 20)]
    [InlineData("jackpot-booster", "sugar-fiesta", 3, 19)]
    [InlineData("xp-booster", "midnight-orchard", 3, 19)]
    [InlineData("xp-booster", "midnight-orchard", Levels.Last, 20)]
    public void ARoundWithNothingToMultiplyCostsNoSpin(string type, string game, int level, int left)
    {
        using var world = new PlayerWorld(level, typeof(Feature));
        world.Let((host, player) =>
        {
            // Starts with 20 spins and plays one round by hand. It costs a spin, leaving 19, only
            // where the booster has something to multiply: at level 1 the jackpot is still closed,
            // and at the last level there is no experience to gain, so all 20 remain.
            host.Goods.Book(player, new Reward(type, 20) { Multiplier = "2" });
            host.Boosters.Start(player, type, "2");
            var round = new SlotRound(player, host.Feature<global::Backend.Features.Games>().Find(game), 10_000);
            host.TellStart(round);
            host.TellRound(round);
            Assert.Equal(left, Assert.Single(host.Boosters.Of(player, type)).Spins);
        });
    }

    [Fact]
    public void JokersWhoseAnswerGotLostArePaidOnceForOneBottle()
    {
        using var world = new PlayerWorld(1, typeof(Feature));
        var item = Open(Experience, "3");
        int jokers = App.Instance.Data.User.WalletJoker, price = item.Data!.Buy!.Joker!.Value;
        // The backend does the work but its answer is lost, so the client cannot know that it has
        // paid. Neither its repeat nor the second BuySpins may charge again.
        world.Faults.Add(new Fault(ApiEndpoints.UserBoostersBuy) { Times = 1, Drop = Drop.AfterWork });
        item.moreBtn!.jokerBtn!.OnPointerClick(null!);
        var popup = Wait<BuyWithJokerLayer>();
        popup.BuySpins();
        popup.BuySpins();
        // Waits until no request is under way, so that a late second charge would be seen in the
        // checks below.
        RunUntil(() => Held("3").Spins != null && App.Instance.Data.User.WalletJoker == jokers - price && !App.Instance.Api.IsBusy);
        Assert.Equal((BoosterStatus.Open, (int?)item.Data.Buy.Spins), Held("3"));
        // Compared with the backend's balance as well, since the client's own could hide a double
        // payment.
        Assert.Equal(jokers - price, world.Client.Backend.FindPlayer(App.Instance.UserId)!.Jokers);
    }

    [Fact]
    public void MoneyIsAskedForOnceAndAFullBottleSellsNoMore()
    {
        using var world = new PlayerWorld(1, typeof(Feature));
        int asked = 0;
        // Counts how often the store is asked and agrees each time, so a double question would
        // show up as 2.
        LocalStore.Ask = (_, tell) =>
        {
            asked++;
            tell(StoreAnswer.Pay);
        };
        RunUntil(() => App.Instance.Payment.IsInitialized && !App.Instance.Api.IsBusy);
        var item = Open(Experience, "10");
        item.moreBtn!.realMoneyBtn!.OnPointerClick(null!);
        var popup = Wait<BuyWithRealMoneyLayer>();
        // Opening the popup must not ask for money yet; only its buy button does.
        Assert.Equal(0, asked);
        // The price arrives later than the popup, and the purchase is tried only when it can be
        // read.
        RunUntil(() => popup.buyBtn!.prizeLabel!.Value != "");
        popup.buyBtn!.OnPointerClick(null!);
        RunUntil(() => Held("10").Spins == 50);
        Assert.Equal(1, asked);

        int wishes = 0;
        item.OnBuy += (_, _) => wishes++;
        // A bottle with 10 of 10 spins is full, so a tap raises no wish to buy. With 9 of 10,
        // further down, the same tap raises one.
        item.Initialize(new BoosterData { Type = Experience, Multiplier = "10", StatusString = "open", SpinCount = 10, MaxCap = 10, Buy = item.Data!.Buy });
        item.moreBtn.realMoneyBtn.OnPointerClick(null!);
        Assert.Equal(0, wishes);
        // The detail view has to hide its offer of more spins for a full bottle too.
        Shelf.still!.Show(item.Data);
        Assert.False(Shelf.still.moreSpins!.SceneObject.ActiveInHierarchy);
        item.Initialize(new BoosterData { Type = Experience, Multiplier = "10", StatusString = "open", SpinCount = 9, MaxCap = 10, Buy = item.Data!.Buy });
        item.moreBtn.realMoneyBtn.OnPointerClick(null!);
        Assert.Equal(1, wishes);
    }

    [Fact]
    public void OneBadRecordCostsOnlyItselfAndUnknownNewsChangeNothing()
    {
        using var world = ClientWorld.WithFeatures(typeof(Feature));
        RunUntil(() => Inventory.BoosterCategories != null);
        // Of the two entries for factor 2 the first, with 7 spins, counts. Entry f has no type of
        // its own and takes that of its booster, and its "ACTIVE" in capitals is not read as
        // active. The entries without boosters, the null and the bare number are skipped, and a
        // sale with expire 0 is no sale.
        world.Backend.Faults.Add(new Fault(ApiEndpoints.UserBoostersGet) { Times = 1, Body = """
            {"status":200,"data":{"a":{"type":"xp-booster","enabled":true,"categoryId":1,"boosters":[{"type":"xp-booster","multiplier":"2","spinCount":7,"status":"active"},{"type":"xp-booster","multiplier":"2","spinCount":9}]},
            "b":{"type":"xp-booster","categoryId":0,"boosters":[{"type":"xp-booster","multiplier":"9"}]},"c":{"type":"lost"},"d":null,"e":5,
            "f":{"categoryId":3,"boosters":[{"type":"bingo2-booster","multiplier":"3","status":"ACTIVE"}]},"sale":{"expire":0}}}
            """ });
        // The continuation gives Await a value to wait for and completes even if the request
        // itself fails, so the checks below decide.
        ClientWorld.Await(Inventory.SendGetUserBoosterRequest(null, ModifiedBy.Get).ContinueWith(_ => true, TaskContinuationOptions.ExecuteSynchronously));
        Assert.Equal("bingo2-booster xp-booster", string.Join(' ', Inventory.BoosterCategories!.DataByType.Keys));
        Assert.Equal(((int?)7, BoosterStatus.None, false), (Held("2").Spins, Inventory.GetBooster("bingo2-booster", "3")!.Status, Feature.HasSaleBooster));

        // These name factors not held, an unknown type, updates that are an object or absent, and
        // a plain number in place of a category. The booster with 7 spins must remain the only
        // active one.
        foreach (var news in new[]
        {
            """{"event":"booster-spin-decrease","updates":[{"type":"xp-booster","multiplier":"4","spinCount":1},{"type":"moon-booster","multiplier":"2","spinCount":1}]}""",
            """{"event":"booster-spin-decrease","updates":{}}""", """{"event":"booster-spin-decrease"}""",
            """{"x":{"boosters":[{"type":"moon-booster","multiplier":"2","spinCount":1},{"type":"xp-booster","multiplier":"5","spinCount":1}]},"y":3}""",
        })
            Inventory.ParseMessage(new JObject { ["payload"] = JObject.Parse(news) });
        Assert.Equal((BoosterStatus.Active, (int?)7), Held("2"));
        Assert.Single(Inventory.ActiveBoosters);
    }

    [Fact]
    public void APushInTheSameFrameHidesNoPurchase()
    {
        using var world = ClientWorld.WithFeatures(typeof(Feature));
        RunUntil(() => Inventory.BoosterCategories != null);
        // Lets updates from loading pass first, so that they do not mix with the reasons gathered
        // below.
        ClientWorld.RunFrame();
        ModifiedBy[] heard = [];
        Inventory.Updated += inventory => heard = [.. inventory.Reasons];
        // The reason of a purchase is set, and a push follows before the next frame. Listeners are
        // told once the frame runs and must get both reasons in this order; if the later one
        // replaced the first, the purchase would go unnoticed.
        Inventory.ModifiedBy = ModifiedBy.BookFreeBoosters;
        Inventory.ParseMessage(JObject.Parse("""{"payload":{"event":"booster-spin-decrease","updates":[{"type":"xp-booster","multiplier":"2","spinCount":1}]}}"""));
        ClientWorld.RunFrame();
        Assert.Equal([ModifiedBy.BookFreeBoosters, ModifiedBy.SpinsCountChanged], heard);
    }
}
