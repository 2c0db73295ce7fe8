using System.Text.Json.Nodes;
using Backend.Core;
using Backend.Features;
using Engine;
using Newtonsoft.Json.Linq;
using Source.Components.TopBar;
using Source.Core;
using Source.Core.Payment;
using Source.Core.SceneManagement;
using Source.Features.RuvezezsChest;
using Source.Features.RuvezezsChest.Components;
using Source.Features.RuvezezsChest.Network.Socket;
using Source.Features.RuvezezsChest.Scenes;
using Source.Features.RuvezezsChest.Teasers;
using Tests.Backend;
using Tests.Core;
using static Tests.Backend.TestBackend;
using static Tests.Features.PlayerWorld;
using Task = System.Threading.Tasks.Task;

namespace Tests.Features;

public class RuvezezChestTests
{
    private static Feature Magpie => Feature.Instance;

    /// <summary>Twelve lucky rounds in the game of each task do for all of them.</summary>
    private static void EarnKeys(PlayerWorld world)
    {
        foreach (var task in Magpie.Chest.Tasks.Cast<GameTask>().ToArray())
            for (int i = 0; i < 12; i++)
                world.Let((host, player) =>
                {
                    var game = host.Feature<Games>().Find(task.Slug);
                    host.TellRound(new SlotRound(player, game, 1_000_000) { Win = 3_000_000, Picture = [.. Enumerable.Repeat(game.Motif, 15)] });
                });
        world.Advance(0.1);
        RunUntil(() => Magpie.HasNotification);
    }

    private static RuvezezsChestScene Open(SceneParameter? parameter = null)
    {
        Magpie.OpenMainLayer(parameter);
        var scene = Wait<RuvezezsChestScene>();
        RunUntil(() => scene.challenges[0].SceneObject.ActiveInHierarchy);
        return scene;
    }

    /// <summary>The first is opened early for jokers, the next, a red one, for nothing. A failed try costs nothing, and each pays once.</summary>
    [Fact]
    public void ThreeTasksOpenTheChestAndTheNextOneComes()
    {
        using var world = new PlayerWorld(level: 3, typeof(Feature));
        RunUntil(() => Magpie.Chest.Tasks.Count == 3);
        var scene = Open(new SceneParameter("goto", "open"));
        scene.OpenChest(true);
        Assert.Equal(0, world.Client.CountRequests("treasurehunt/claimChest"));
        EarnKeys(world);
        RunUntil(() => scene.chest!.jokerOpen!.ActiveSelf);

        int jokers = App.Instance.Data.User.WalletJoker;
        long before = world.Chips;
        world.Faults.Add(new Fault("treasurehunt/claimChest") { Status = 503, Times = 1 });
        scene.OpenChest(true);
        scene.OpenChest(true);
        RunUntil(() => scene.trouble!.SceneObject.ActiveSelf);
        Assert.Equal(before, world.Chips);
        scene.OpenChest(true);
        RunUntil(() => scene.openSequence!.collectButton!.SceneObject.ActiveSelf);
        Assert.Equal(Magpie.Rewards.Count, scene.openSequence!.rewards!.SpawnedRewards.Count);
        long won = Magpie.Rewards.Find(reward => reward.Key == "chips")!.Amount;
        Assert.Equal((before + won, won), (world.Chips, App.Instance.Purse.HeldBack(Money.Chips)));
        world.Refresh();
        Assert.Equal(jokers - 2 + 1, App.Instance.Data.User.WalletJoker);

        scene.CollectRewards();
        Assert.Equal(0, App.Instance.Purse.HeldBack(Money.Chips));
        RunUntil(() => ClientWorld.FindScreen<RuvezezsChestScene>() is { } next && next != scene);
        scene = Wait<RuvezezsChestScene>();
        RunUntil(() => Magpie.Chest is { Id: 2, CompletedTasksCount: 0 });

        world.Faults.Add(new Fault("treasurehunt/rewardIncrease") { Status = 503, Times = 1 });
        scene.upgradeChest!.UpgradeToRedChest();
        RunUntil(() => scene.trouble!.SceneObject.ActiveSelf);
        Assert.Equal((0, false), (Magpie.Chest.IsUpgraded, Magpie.IsUpgrade));
        scene.upgradeChest.UpgradeToRedChest();
        scene.upgradeChest.UpgradeToRedChest();
        RunUntil(() => ClientWorld.FindScreen<RuvezezsChestScene>() is { chest.Skin: ChestSkins.RedChest });
        scene = Wait<RuvezezsChestScene>();

        world.Advance(3);
        // In place of one that leads away from the reels another such may come.
        while (Magpie.Chest.Tasks.Find(task => task is not GameTask) is { } away)
        {
            scene.SwapTask(away.Id, useJoker: false);
            RunUntil(() => !Magpie.Chest.Tasks.Exists(task => task.Id == away.Id));
            world.Advance(3);
        }
        EarnKeys(world);
        world.Advance(3);
        RunUntil(() => scene.chest!.freeOpen!.ActiveSelf);
        before = world.Chips;
        world.Faults.Add(new Fault("treasurehunt/claimChest") { Drop = Drop.AfterWork, Times = 1 });
        scene.OpenChest(false);
        RunUntil(() => scene.openSequence!.collectButton!.SceneObject.ActiveSelf);
        Assert.Equal(before + Magpie.Rewards[0].Amount, world.Chips);
    }

    /// <summary>A cancelled purchase and other goods change nothing; what was paid comes through after a restart.</summary>
    [Fact]
    public void OnlyItsOwnPurchaseTurnsTheChestToGold()
    {
        using var world = new PlayerWorld(level: 3, typeof(Feature));
        RunUntil(() => App.Instance.Payment.IsInitialized);
        var scene = Open();
        scene.OnTapUpgrade();
        var buy = scene.upgradeChest!.goldButton!;
        LocalStore.Ask = (_, tell) => tell(StoreAnswer.Cancel);
        buy.OnPointerClick(null!);
        RunUntil(() => !App.Instance.Payment.IsPurchasing);

        LocalStore.Ask = (_, tell) => tell(StoreAnswer.Pay);
        long before = world.Chips;
        App.Instance.Payment.Purchase(StoreHelper.GetProductIdentifier(199, true), "shop-pile-1", "", false, false);
        RunUntil(() => world.Chips > before && !App.Instance.Payment.IsPurchasing);
        Assert.Equal((0, scene), (Magpie.Chest.IsUpgraded, ClientWorld.FindScreen<RuvezezsChestScene>()));

        world.Faults.Add(new Fault("purchase/playstore/close") { Status = 503 });
        buy.OnPointerClick(null!);
        RunUntil(() => world.Client.CountRequests("purchase/playstore/close") > 1 && !App.Instance.Payment.IsPurchasing);
        Assert.Equal(0, Magpie.Chest.IsUpgraded);
        world.Faults.Clear();
        scene.CloseScene();
        WaitForEnd<RuvezezsChestScene>();
        ClientWorld.Start();
        ClientWorld.RunUntilStarted();
        RunUntil(() => Magpie.Chest.IsUpgraded == 2);
        Assert.Equal(ChestSkins.GoldChest, Open().chest!.Skin);
    }

    /// <summary>It opens at the first task that is left.</summary>
    [Fact]
    public void ThePanelLeafsThroughTheTasks()
    {
        using var world = new PlayerWorld(level: 3, typeof(Feature));
        RunUntil(() => Magpie.Chest.Tasks.Count == 3);
        long later = world.Client.Clock.GetUtcNow().AddHours(26).AddMinutes(5.5).ToUnixTimeSeconds();
        Push("{ 'state': 1 }, { 'options': { 'gameSlug': 'koi-garden' } }, { 'state': 1 }", later);
        var panel = SceneFiles.Instantiate("ruvezezchest/event/ruvezezgameviewteaser", null)!.GetComponent<GameTeaser>()!;
        panel.Activate();
        Assert.Equal((1, "2/3", "26h 5m"), (panel.CurrentTaskIndex, panel.progressText!.Value, panel.lockTime!.Value));
        Assert.True(panel.playButton!.ActiveSelf);
        panel.NextTask();
        panel.NextTask();
        Assert.Equal(0, panel.CurrentTaskIndex);
        panel.PreviousTask();
        Assert.Equal((2, true, false), (panel.CurrentTaskIndex, panel.doneMarker!.ActiveSelf, panel.playButton.ActiveSelf));
        Push("{ 'state': 1 }, { 'state': 1 }, { 'state': 1 }", 1);
        RunUntil(() => panel.freeOpen!.ActiveSelf);
        panel.SceneObject.Destroy();

        static void Push(string tasks, long lockedUntil) => new RuvezezParser().ParseMessage(JObject.Parse(
            $"{{ 'payload': {{ 'user': {{ 'chest': {{ 'lockedUntil': {lockedUntil}, 'tasks': [{tasks}] }} }} }} }}".Replace("{ 'state'", "{ 'type': 'level-up', 'state'").Replace("{ 'options'", "{ 'type': 'win-streak', 'options'")));
    }

    [Fact]
    public async Task TasksAreSwappedForNothingOnceInAWhileAndForAJokerInBetween()
    {
        await using var backend = await Start();
        var guest = await backend.SignIn();
        backend.Server.Change(guest.PlayerId, player => player.EarnJokers(1));
        int jokers = backend.Server.FindPlayer(guest.PlayerId)!.Jokers;
        var first = (await Ask("tasks"))["treasureHunt"]!["user"]!["chest"]!["tasks"]!.AsArray().Select(Id).ToArray();
        Assert.Equal(Refusal.NotAllowed, Code(await Ask("rerollTask", first[0])));
        Assert.Equal(Refusal.NotAllowed, Code(await Ask("claimChest")));
        var swapped = (await Ask("rerollTask", first[0], joker: true))["treasureHunt"]!["user"]!["chest"]!["tasks"]!.AsArray().Select(Id).ToArray();
        Assert.Equal((4, first[1], first[2]), (swapped[0], swapped[1], swapped[2]));
        Assert.Equal(Refusal.NotAllowed, Code(await Ask("rerollTask", first[0], joker: true)));
        backend.Clock.Advance(TimeSpan.FromMinutes(3));
        Assert.Equal(0, Code(await Ask("rerollTask", first[1], joker: true)));
        Assert.Equal(jokers - 1, backend.Server.FindPlayer(guest.PlayerId)!.Jokers);

        static int Id(JsonNode? task) => (int)task!["id"]!;
        Task<JsonNode> Ask(string what, int taskId = 0, bool joker = false) => backend.Post($"treasurehunt/{what}", new { guest.SessionId, taskId, joker });
    }

    /// <summary>Each kind of key, and the requests that earn it.</summary>
    [Theory]
    [InlineData("magic-bonus-wheel", 1, "bonus")]
    [InlineData("watch-video", 1, "video/bookRandom")]
    [InlineData("watch-videos", 2, "video/bookRandom", "video/bookRandom")]
    [InlineData("verify-email", 1, "signup")]
    [InlineData("collect-treasure-cards", 5, "symbols/open-booster-pack", "symbols/claim-booster-pack")]
    [InlineData("collect-stars", 2, "journey3/node/task/finish", "journey3/node/task/finish")]
    [InlineData("collect-daily-league-bonus", 1, "league2/season/reward/collect")]
    [InlineData("level-up", 1)]
    public async Task KeysAreEarnedAwayFromTheReelsToo(string kind, int amount, params string[] requests)
    {
        var door = new Door();
        await using var backend = await Start(options => options with { Features = [door] });
        var guest = await backend.SignIn();
        backend.Server.Change(guest.PlayerId, player =>
        {
            player.EarnJokers(10);
            door.Host.Players.Remember(player, "treasureHunt", new { Id = 2, Keys = new[] { new { Id = 4, Kind = kind, player.Level, Amount = amount } } });
            door.Host.Goods.Book(player, new Reward("symbolsboosterpack", 1));
            door.Host.Database.Run("insert or replace into league values ($1, 11, 0, 0, $2)", player.Id, Json.Write(new { Reward = 500, Collected = false }));
        });
        await backend.Post("journey3/map-selector/select", new { guest.SessionId, map = "pearls", price = 0 });
        int task = 100;
        foreach (var request in requests)
        {
            Assert.Equal(0, await State());
            var answer = await backend.Post(request, new
            {
                guest.SessionId, type = "magicwheel", boosterPackId = 1, slug = 0, taskId = task++,
                username = "Magpie", email = "magpie@pellora.example", password = "three keys", age = true,
            });
            Assert.Equal(0, Code(answer));
            backend.Clock.Advance(TimeSpan.FromMinutes(11));
        }
        if (kind == "level-up")
            backend.Server.Change(guest.PlayerId, player =>
            {
                player.Reach(player.Level + 1);
                door.Host.TellRound(new SlotRound(player, door.Host.Feature<Games>().All.First(), 100));
            });
        Assert.Equal(1, await State());

        async Task<int> State() => (int)(await backend.Post("treasurehunt/tasks", new { guest.SessionId }))["treasureHunt"]!["user"]!["chest"]!["tasks"]![0]!["state"]!;
    }

    private sealed class Door : IFeature
    {
        public FeatureHost Host { get; private set; } = null!;
        public void Register(FeatureHost host) => Host = host;
    }

    [Fact]
    public void EveryKindOfTaskIsUnderstood()
    {
        using var world = ClientWorld.WithFeatures(typeof(Feature));
        ClientWorld.RunUntil(() => Magpie.Chest.Tasks.Count == 3);
        new RuvezezParser().ParseMessage(JObject.Parse("""
            { "payload": { "user": { "chest": { "progress": 99.9, "tasks": [
                { "type": "collect-symbols", "progress": 50, "options": { "gameSlug": "koi-garden", "amount": 7, "symbolName": "Golden Bell" } },
                { "type": "watch-video", "state": 1, "options": { "amount": 9 } },
                { "type": "unheard-of" }, null,
                { "type": "unheard-of", "options": { "gameSlug": "koi-garden" } },
                { "type": "unheard-of", "options": { "amount": 3 } },
                { "type": "win-streak" }] } } } }
            """));
        var chest = Magpie.Chest;
        Assert.Equal([typeof(CollectSymbols), typeof(WatchVideos), typeof(GenericGameTask), typeof(GenericTask), typeof(WinStreak)], chest.Tasks.Select(task => task.GetType()));
        Assert.Equal((99, 1, false), (chest.ProgressInPercent, chest.CompletedTasksCount, chest.Completed));
        Assert.Equal([false, true, false], chest.CompletedTasksOrdered);
        Assert.Equal(("golden-bell", 0.5f, 1L), (((CollectSymbols)chest.Tasks[0]).SymbolName, chest.Tasks[0].Progress, chest.Tasks[1].Amount));
        new RuvezezParser().ParseMessage(JObject.Parse("""{ "payload": { "user": {} } }"""));
        Assert.Equal(5, chest.Tasks.Count);
    }
}
