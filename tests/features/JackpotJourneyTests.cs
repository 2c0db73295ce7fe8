/*
 * Runs the journey over a map of games, from choosing the map to its treasure, and checks that
 * stars, presents and chips are counted once. The tests with a PlayerWorld drive the client
 * feature, its scenes and its requests; those with a TestBackend post to the server directly and
 * move its clock. Begin selects a map and refreshes the client, PlayAt then earns the stars of the
 * running stop, and the tasks have to be collected before the next stop is looked for. Injected
 * faults stand for lost or refused answers. The last tests check the map view and the parser of
 * news alone.
 */
using System.Text.Json.Nodes;
using Backend.Core;
using Backend.Features;
using Engine;
using Newtonsoft.Json.Linq;
using Source.Core;
using Source.Core.Payment;
using Source.Features.JackpotJourney;
using Source.Features.JackpotJourney.Components;
using Source.Features.JackpotJourney.Network.Request;
using Source.Features.JackpotJourney.Network.Response;
using Source.Features.JackpotJourney.Network.Socket;
using Source.Features.JackpotJourney.Scenes;
using Tests.Backend;
using Tests.Core;
using static Source.Features.JackpotJourney.Feature.Enums;
using static Tests.Core.ClientWorld;
using Feature = Source.Features.JackpotJourney.Feature;
using Task = Source.Features.JackpotJourney.Components.Task;

namespace Tests.Features;

public class JackpotJourneyTests
{
    private static Feature Journey => Feature.Instance;

    /// <summary>
    /// The map is selected by a bare request, so Refresh has to follow before a test reads
    /// Journey.Nodes or its status.
    /// </summary>
    private static void Begin(string map, int price = 0)
    {
        Assert.NotNull(Await(new SelectMapRequest(map, price).RequestAsync()));
        Refresh();
    }

    private static void Refresh()
    {
        // The refresh needs running frames to complete, so the frames are run until its task is
        // done instead of blocking on it.
        var refresh = Feature.RefreshJourneyData(null);
        RunUntil(() => refresh.IsCompleted);
    }

    /// <summary>Plays rounds that fulfil any task of a stop, and waits until the client has heard.</summary>
    private static void PlayAt(PlayerWorld world, Feature.NodeData stop)
    {
        // The rounds are told to the server directly, without opening the game on the client. The
        // client hears of them afterwards, hence the wait for exactly 3 collectable stars on its
        // own copy of the stop. A stop whose stars were already collected would never end that
        // wait.
        world.Let((host, player) =>
        {
            for (int i = 0; i < 12; i++) host.TellRound(new SlotRound(player, host.Feature<Games>().Find(stop.gameSlug), 1_000_000) { Win = 3_000_000 });
        });
        world.Advance(0.1);
        RunUntil(() => Journey.Nodes[stop.index].starsCollectable == 3);
    }

    private static List<Feature.TaskData> TasksAt(Feature.NodeData stop) => Await(new GetNodeTasksRequest(stop.index).ForceRequestAsync())!.Tasks!;

    [Fact]
    public void TheWayLeadsFromGameToGameToATreasureThatPaysOnce()
    {
        using var world = new PlayerWorld(1, typeof(Feature));
        // Before a map is chosen the journey is locked and there is no game to point to.
        Assert.Equal((JourneyStatus.Locked, false, null), (Journey.Status, Journey.IsUnderWay, Journey.LatestGameTask));
        Begin("pearls");
        for (int games = 0; games < 7; games++)
        {
            // Find gives null when no game is running, so every pass relies on the one before
            // having collected its tasks and thereby opened the next stop.
            var stop = Journey.Nodes.Find(node => node is { Type: NodeType.Game, status: NodeStatus.Running })!;
            Assert.Equal(stop.Game, Journey.LatestGameTask);
            // Of what he earns while the line is cut nobody tells him twice.
            if (games == 2) world.Client.Backend.CutSockets();
            // In the third pass the sockets have just been cut, so the wait inside PlayAt ends
            // only if the client learns of the stars in spite of that.
            PlayAt(world, stop);
            Assert.True(Journey.HasNotification);
            foreach (var task in TasksAt(stop)) Assert.True(Await(Journey.CollectTask(stop.index, task.id)));
        }
        var present = Journey.Nodes.Find(node => node.Type == NodeType.RewardMilestone)!;
        long before = world.Chips;
        // The second call succeeds as well but adds nothing: the chips rise by 4000, not by 8000.
        for (int i = 0; i < 2; i++) Assert.True(Await(Feature.CollectNode(present.index)));
        Assert.Equal(before + 4000, world.Chips);

        // Who has all stars may take his time.
        world.Advance(120);
        Refresh();
        // The time of the map has run out by now, yet the full set of stars keeps the journey
        // collectable instead of failed.
        Assert.Equal(JourneyStatus.Collectable, Journey.Status);
        Journey.ContinueJourney();
        var treasure = PlayerWorld.Wait<TreasureScene>();
        // Times = 1 spends the fault on the first collect request, so the click after the opening
        // fails and a later one can succeed.
        world.Faults.Add(new Fault("journey3/node/reward/collect") { Status = 500, Times = 1 });
        treasure.ScreenClicked(); // too early
        treasure.OpenTreasure();
        PlayerWorld.RunUntil(() => treasure.tapToCollect!.ActiveSelf);
        // Read again here, because the present has raised the chips since the first reading; the
        // failed collect must leave this amount as it is.
        before = world.Chips;
        treasure.ScreenClicked();
        PlayerWorld.Wait<Source.Components.Scenes.ErrorScene>().CloseScene();
        PlayerWorld.WaitForEnd<Source.Components.Scenes.ErrorScene>();
        Assert.Equal(before, world.Chips);
        // Clicks again and again until the scene is gone, so several clicks may fall into the time
        // of one request. The exact 12,000 afterwards shows that they pay once.
        PlayerWorld.RunUntil(() =>
        {
            treasure.ScreenClicked();
            return FindScreen<TreasureScene>() == null;
        });
        Assert.Equal(before + 12_000, world.Chips);
        // One more collect after the treasure has been paid; its result is not looked at, only
        // that the chips stay at 12,000 above the earlier reading.
        Await(Journey.CollectFinalReward());
        Refresh();
        Assert.Equal((before + 12_000, JourneyStatus.Finished, false), (world.Chips, Journey.Status, Journey.IsUnderWay));
    }

    [Fact]
    public void ASecondTapOnAMapIsNoTrouble()
    {
        using var world = new PlayerWorld(1, typeof(Feature));
        // The first call activates the map and returns true. The second finds it taken and returns
        // false, which must not bring up an error screen.
        Assert.True(Await(Journey.ActivateMap("pearls", 0)));
        Assert.False(Await(Journey.ActivateMap("pearls", 0)));
        Assert.Null(FindScreen<Source.Components.Scenes.ErrorScene>());
    }

    [Fact]
    public void APresentLeftOnTheWayComesWithTheTreasure()
    {
        using var world = new PlayerWorld(1, typeof(Feature));
        Begin("pearls");
        for (int games = 0; games < 7; games++)
        {
            var stop = Journey.Nodes.Find(node => node is { Type: NodeType.Game, status: NodeStatus.Running })!;
            PlayAt(world, stop);
            foreach (var task in TasksAt(stop)) Assert.True(Await(Journey.CollectTask(stop.index, task.id)));
        }
        // The milestone is deliberately not collected in the loop above, so its 4000 must already
        // be part of the amount that the final node shows: 12,000 + 4000 = 16,000.
        var (before, shown) = (world.Chips, Journey.FinalNode!.Rewards[0].Amount);
        // Both calls report success, but only one payment may arrive, as the next line checks.
        for (int i = 0; i < 2; i++) Assert.True(Await(Journey.CollectFinalReward()));
        Assert.Equal((12_000 + 4000, shown), (world.Chips - before, world.Chips - before));
    }

    /// <summary>Earns all stars up to there.</summary>
    private static async System.Threading.Tasks.Task SailToThePresent(TestBackend backend, Guest guest)
    {
        // TakeWhile ends at the first stop that is no game, so the games behind the present stay
        // unplayed and the journey is left unfinished. With three stars a stop, the 15 stars
        // expected by the callers mean five games.
        foreach (var stop in (await backend.Post("journey3/journey/get-v2", new { guest.SessionId }))["data"]!["nodes"]!.AsArray()
            .TakeWhile(stop => (string)stop!["type"]! == "task-game"))
        {
            var token = await backend.OpenGame(guest, (string)stop!["game"]!);
            // The round name joins the slug of the stop and the counter, so the twelve spins of a
            // stop differ from each other and from those of other stops.
            for (var i = 0; i < 12; i++) await backend.Post("slot/spin", new { token, round = $"{stop["slug"]}-{i}", bet = 3 });
        }
    }

    /// <summary>
    /// An unfinished journey can end in two ways, by taking another map or by running out of time.
    /// Either way the present that was reached but not collected is paid, 4000 chips, and only
    /// once.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public async System.Threading.Tasks.Task WhatWasReachedIsPaidOnceWhenTheJourneyEnds(bool byAnotherMap)
    {
        // The same symbol everywhere: each round wins.
        await using var backend = await TestBackend.Start(options => options with { Draw = most => most - 1 });
        var guest = await backend.SignIn();
        await backend.Post("journey3/map-selector/select", new { guest.SessionId, map = "pearls", price = 0 });
        await SailToThePresent(backend, guest);

        var before = Chips();
        // With another map the first pass offers a price of 1, which is refused, and the second
        // pays 5. With the clock the price is unused and the passes add up to 31 and then 62
        // minutes.
        foreach (var price in new[] { 1, 5 })
        {
            if (byAnotherMap) await backend.Post("journey3/map-selector/select", new { guest.SessionId, map = "dunes", price });
            else backend.Clock.Advance(TimeSpan.FromMinutes(31));
            // In the clock case nothing else reaches the server after the time has moved, so this
            // request gives it the occasion to end the journey and pay before the chips are
            // compared.
            await Look();
            Assert.Equal(before + (price == 5 ? 4000 : 0), Chips()); // the first price is wrong, the first half hour too short
        }
        var journey = await Look();
        // The other map starts under way (2) without stars, while the expired one is over (0) and
        // still tells the 15 stars that were achieved.
        Assert.Equal(byAnotherMap ? ("dunes", 2, 0) : ("pearls", 0, 15), ((string?)journey["map"], (int)journey["status"]!, (int)journey["starsAchieved"]!));
        Assert.Equal(before + 4000, Chips());

        long Chips() => backend.Server.FindPlayer(guest.PlayerId)!.Chips;
        async Task<JsonNode> Look() => (await backend.Post("journey3/journey/get-v2", new { guest.SessionId }))["data"]!;
    }

    /// <summary>
    /// The server's clock is 30 days wrong for a while and is then set right. If it runs ahead
    /// after the purchase, the journey seems over and is paid early; if it was ahead during the
    /// purchase, the start lies in the future once the clock is right. In both cases the player
    /// keeps the journey he paid for.
    /// </summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public async System.Threading.Tasks.Task AWrongClockTakesNoJourneyThatWasPaidFor(bool isAhead)
    {
        await using var backend = await TestBackend.Start(options => options with { Draw = most => most - 1 });
        var guest = await backend.SignIn();
        backend.Server.Change(guest.PlayerId, player => player.EarnJokers(10));
        // Moved before the purchase here, so that setting the clock back leaves the journey with a
        // start 30 days ahead.
        if (!isAhead) backend.Clock.Advance(TimeSpan.FromDays(30));
        await backend.Post("journey3/map-selector/select", new { guest.SessionId, map = "dunes", price = 5 });
        await SailToThePresent(backend, guest);
        if (isAhead)
        {
            backend.Clock.Advance(TimeSpan.FromDays(30));
            // This look lets the server end the journey and pay for what was reached, so that the
            // later comparison can tell whether it pays twice.
            Assert.Equal(0, (int)(await Look())["status"]!);
        }
        backend.Clock.Advance(TimeSpan.FromDays(-30));
        // Taken after the early payment of the case that ran ahead, which therefore expects 0 more
        // chips at the end; the other case has not been paid yet and expects 7000.
        var chips = backend.Server.FindPlayer(guest.PlayerId)!.Chips;
        // Under way again in both cases. The 15 stars count as collected only where the journey
        // had already been settled by the jump ahead.
        Assert.Equal((2, isAhead ? 15 : 0), ((int)(await Look())["status"]!, (int)(await Look())["starsCollected"]!));
        // It lasts as long as any other, and what it has paid is not paid again.
        backend.Clock.Advance(TimeSpan.FromMinutes(46));
        Assert.Equal(0, (int)(await Look())["status"]!);
        Assert.Equal(chips + (isAhead ? 0 : 7000), backend.Server.FindPlayer(guest.PlayerId)!.Chips);

        async Task<JsonNode> Look() => (await backend.Post("journey3/journey/get-v2", new { guest.SessionId }))["data"]!;
    }

    /// <summary>
    /// Skipping a task costs 2 jokers. With 2 the skip goes through and leaves 0, with 1 the
    /// bailout opens, and with 2 and a failed request an error is shown, nothing is paid and no
    /// bailout appears.
    /// </summary>
    [Theory]
    [InlineData(2, false)]
    [InlineData(1, false)]
    [InlineData(2, true)]
    public void OnlyWhoHasTooFewJokersIsOfferedMore(int jokers, bool isCut)
    {
        using var world = new PlayerWorld(1, typeof(Feature));
        Begin("pearls");
        // Pays away all but the wanted number: a player with 10 jokers who shall keep 2 pays 8.
        world.Let((_, player) => player.TryPayJokers(player.Jokers - jokers));
        world.Refresh();
        if (isCut) world.Faults.Add(new Fault("journey3/node/task/finish") { Status = 503, Times = 1 });
        // The card is put straight under the lobby and given its task by hand, so it is tested
        // without opening the scene of the journey.
        var card = SceneFiles.Instantiate("jackpotjourney/task", App.Instance.Scenes.LobbyScene!.Scene!.Roots[0]).GetComponent<Task>()!;
        card.TaskData = TasksAt(Journey.Nodes[0])[0];
        card.SkipTask();
        if (isCut) PlayerWorld.Wait<Source.Components.Scenes.ErrorScene>();
        else if (jokers < 2) PlayerWorld.Wait<Source.Features.JokerBailout.JokerBailoutScene>();
        else RunUntil(() => card.ActiveSubView == Task.SubView.Collectable);
        Assert.Equal(isCut || jokers < 2 ? jokers : 0, world.Client.Backend.FindPlayer(App.Instance.UserId)!.Jokers);
        Assert.Equal(jokers < 2, FindScreen<Source.Features.JokerBailout.JokerBailoutScene>() != null);
    }

    [Fact]
    public void AMapIsBoughtOnceItIsPaidEvenWhenThatComesThroughAfterARestart()
    {
        using var world = WithFeatures(typeof(Feature));
        // Waits for the payment service, because the purchases below go through it.
        RunUntil(() => App.Instance.Payment.IsInitialized);
        var map = Await(new GetMapsRequest().RequestAsync())!.Data!.Maps!.Find(map => map.IsForMoney)!;
        // The store asks through this delegate, so the test decides how the player answers: first
        // he cancels, and no map may be current afterwards.
        LocalStore.Ask = (_, tell) => tell(StoreAnswer.Cancel);
        Buy(map);
        Refresh();
        Assert.Null(Journey.CurrentMap);

        LocalStore.Ask = (_, tell) => tell(StoreAnswer.Pay);
        // The closing request is lost before the server works on it. No Times is given, so the
        // test itself lifts the fault with Clear once a request has been counted.
        world.Backend.Faults.Add(new Fault("purchase/playstore/close") { Drop = Drop.BeforeWork });
        // Not called through Buy, which returns only when Ended has fired: the restart has to come
        // while the purchase is paid but not yet closed.
        Journey.PurchaseMap(map);
        RunUntil(() => world.CountRequests("purchase/playstore/close") > 0);
        world.Backend.Faults.Clear();
        // Forgetting the payment manager and starting again plays the restart. No second purchase
        // is made, so the map can only come from the payment left open before.
        PaymentManager.Forget();
        Start();
        RunUntilStarted();
        RunUntil(() => Journey.CurrentMap == map.Slug, 0.05);
        Assert.True(Journey.IsUnderWay);
    }

    private static void Buy(GetMapsResponse.Map map)
    {
        bool hasEnded = false;
        // The handler is attached before the purchase begins, because an answer that comes at once
        // would otherwise end the payment unheard.
        App.Instance.Payment.Ended += _ => hasEnded = true;
        Journey.PurchaseMap(map);
        RunUntil(() => hasEnded, 0.05);
    }

    [Fact]
    public void WithoutAnyMapThePlayerCanTryAgain()
    {
        using var world = new PlayerWorld(1, typeof(Feature)); // its content host has no maps
        Journey.ContinueJourney();
        var choice = PlayerWorld.Wait<MapSelectScene>();
        // Two passes show that a try which fails again offers yet another. Load has to hide the
        // message at once, before any frame runs, and the next pass waits until it is back.
        for (int i = 0; i < 2; i++)
        {
            PlayerWorld.RunUntil(() => choice.failed!.ActiveSelf);
            choice.Load();
            Assert.False(choice.failed!.ActiveSelf);
        }
    }

    /// <summary>The choice of maps may still lie under the treasure: nobody pays there without having seen the price.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AMapHasItsPriceAgainWhenItsJourneyIsOver(bool isCut)
    {
        using var world = new PlayerWorld(1, typeof(Feature));
        world.Let((_, player) => player.EarnJokers(5));
        Begin("dunes", 5);
        var map = Await(new GetMapsRequest().RequestAsync())!.Data!.Maps!.Find(map => map.Slug == "dunes")!;
        Assert.Equal((true, false), (map.IsUnderWay, map.IsForSale));
        // Counted before the time moves, so that a later rise proves the client asked of its own
        // accord.
        int asked = CountQuestions();
        if (isCut) world.Faults.Add(new Fault("journey3/journey/get-v2") { Status = 503, Times = 1 });
        world.Advance(46);
        if (isCut)
        {
            // The first question is answered with 503, and only after it has been sent does the
            // test refresh; refreshing earlier could spend the fault on the wrong request.
            RunUntil(() => CountQuestions() > asked);
            world.Refresh();
        }
        RunUntil(() => Journey.Status == JourneyStatus.Failed); // nobody asked
        // This is the map object fetched while its journey was under way. No new list is
        // requested, so the object itself has to change back to being for sale.
        Assert.True(map.IsForSale);

        int CountQuestions() => world.Client.CountRequests("journey3/journey/get-v2");
    }

    [Fact]
    public void WhatFitsOfAMapIsShown()
    {
        using var world = new PlayerWorld(1, typeof(Feature));
        var map = SceneFiles.Instantiate("dlc/jackpotjourney/pearls/map_prefab", App.Instance.Scenes.LobbyScene!.Scene!.Roots[0]).GetComponentInChildren<Map>()!;
        // One stop fits; the other has index 40 on a map of 9 nodes and must be left out without
        // an exception. The first also claims 9 collected stars out of 3, which must not stop it
        // from being shown.
        map.NodeDatas = [new() { index = 1, type = "task-game", gameSlug = "koi-garden", status = NodeStatus.Running, starsTotal = 3, starsCollected = 9 },
            new() { index = 40, type = "reward-final" }];
        Assert.Equal([1], map.Nodes.Where(node => node.SceneObject.ActiveSelf).Select(node => node.nodeIndex));
        Assert.Contains(world.Client.Lines, line => line.Contains("Nodes in map: 9. Nodes from Server: 2."));
        // Starts at 0 so that the 1 expected below can only come from the event.
        int chosen = 0;
        map.OnNodeSelected += index => chosen = index;
        map.Nodes[1].button!.OnPointerClick(new PointerEvent(0));
        Assert.Equal(1, chosen);
    }

    [Fact]
    public void EachTaskInTheNewsIsTold()
    {
        var parser = new JackpotJourneyParser();
        var told = new List<(int, int)>();
        parser.TaskProgressed += (id, progress) => told.Add((id, progress));
        // A task whose id is no number and a 5 in place of a node are passed over, and the tasks
        // behind them are still told in their order.
        parser.ParseMessage(JObject.Parse("""
            { "payload": { "event": "task-progress", "nodes": [ { "tasks": [ { "id": 1, "progress": 10 }, { "id": "odd" }, { "id": 2, "progress": 20 } ] }, 5, { "tasks": [ { "id": 3, "progress": 30 } ] } ] } }
            """));
        // News without nodes raises nothing, so the list keeps its three entries.
        parser.ParseMessage(JObject.Parse("""{ "payload": { "event": "task-progress" } }"""));
        Assert.Equal([(1, 10), (2, 20), (3, 30)], told);
    }
}
