/*
 * Follows the level road from a player's first visit to its last unlocked feature, partly in a
 * running client and partly against the server alone. In the client tests Own is the feature, Open
 * and Close drive its screen, and RunUntil runs frames until the screen or the data shows the
 * expected state. Levels are raised in the backend behind the client's back, so a test has to
 * refresh or reload the session before the client can react. The tests with OpensByLevel, or
 * opensByLevel in the client, check which features, events and goods stay shut below their level.
 * Those on TestBackend need no screen and read the server's JSON answers.
 */
using System.Text.Json.Nodes;
using Backend.Core;
using Engine;
using Source.Core;
using Source.Core.Localization;
using Source.Core.Teasers;
using Source.Features.LevelRoadmap;
using Source.Features.LevelRoadmap.Components;
using Source.Utils;
using Player = Source.Features.LevelRoadmap.Components.Player;
using Tests.Backend;
using Tests.Core;
using Tests.Play;
using static Tests.Features.PlayerWorld;
using IBackendFeature = Backend.Core.IFeature;
using Games = Backend.Features.Games;
using Road = Backend.Features.LevelRoadmap;
using LoginBonus = Source.Features.DailyLoginBonus.Feature;

namespace Tests.Features;

public class LevelRoadmapTests
{
    private static Feature Own => Feature.Instance;

    /// <summary>
    /// Returns when the token stands on the road, not merely when the screen exists, so callers may
    /// use Token(list)! at once. It would wait in vain where the road's data cannot be loaded.
    /// </summary>
    private static RoadmapList Open()
    {
        Own.OpenRoadmap();
        var list = Wait<LevelRoadmapScene>().list!;
        RunUntil(() => Token(list) != null);
        return list;
    }

    /// <summary>
    /// Null until the road has put its token into the scene, which is what Open waits for.
    /// </summary>
    private static Player? Token(RoadmapList list) => list.SceneObject.Scene!.FindAll<Player>().FirstOrDefault();
    /// <summary>
    /// Single throws if the level has no stop of type T or more than one. Each call therefore also
    /// checks the kind of stop: 11 has to be a dot, 12 a milestone.
    /// </summary>
    private static T Stop<T>(RoadmapList list, int level) where T : RoadStop => list.SceneObject.Scene!.FindAll<T>().Single(stop => stop.Level == level);

    /// <summary>
    /// Waits until the screen is really gone, so that the next Open cannot pick up the one that is
    /// still closing.
    /// </summary>
    private static void Close()
    {
        ClientWorld.FindScreen<LevelRoadmapScene>()!.OnTapClose();
        WaitForEnd<LevelRoadmapScene>();
    }

    /// <summary>
    /// Two visits are needed: the first at level 8 sets the place from which the token starts, the
    /// second at level 12 shows it moving. After that the milestone of level 1 is collected through
    /// a failure, a double tap and one more request.
    /// </summary>
    [Fact]
    public void TheTokenHopsOverGainedLevelsAndAMilestonePaysOnceAndLeadsToItsFeature()
    {
        using var world = new PlayerWorld(level: 8, typeof(Feature), typeof(LoginBonus));
        RunUntil(() => Own.DataController!.IsRoadmapActive());
        Assert.True(Own.HasNotification);
        Open();
        Close();

        // Four levels later.
        world.Client.Backend.Change(App.Instance.UserId, player => player.Reach(12));
        // The change above reached the server only. Without this the client would still draw the
        // road for level 8.
        world.Refresh();
        var list = Open();
        // Read before the hops begin, as the later comparison needs the place where the token set
        // out.
        float start = Token(list)!.Box.LocalPosition.X;
        // Level 11 lies between 8 and 12, so its dot is still dark now and has to light up on the
        // token's way.
        Assert.False(Stop<DotItem>(list, 11).activeBg!.SceneObject.ActiveSelf);
        RunUntil(() => Stop<DotItem>(list, 11).activeBg!.SceneObject.ActiveSelf && Stop<MilestoneItem>(list, 12).collectBtn!.SceneObject.ActiveSelf);
        // Four levels are gained. The 300 is a lower bound for the distance, not the exact spacing
        // of the stops.
        Assert.True(Token(list)!.Box.LocalPosition.X > start + 300);
        Assert.Equal(12, LocalStorage.GetPlayerPref("RoadmapLastLevelShown", 0));

        var bonus = Stop<MilestoneItem>(list, 1);
        // Until the reward is taken, the button that leads to the feature must not catch taps.
        Assert.False(bonus.toFeatureBtn!.BlocksInput);
        int before = world.Client.Backend.FindPlayer(App.Instance.UserId)!.Jokers;
        // Fails the first collect request and no further one, so the same button can be used again
        // for the successful try.
        world.Faults.Add(new Fault("road-to-rivaz/collect") { Status = 503, Times = 1 });
        Button(bonus, "take").Ask();
        RunUntil(() => !Button(bonus, "take").IsAsking);
        // A failed collect must end the button's asking without opening the way to the feature.
        Assert.False(bonus.toFeatureBtn.BlocksInput);
        // Asked twice in a row, like a hasty double tap. The reward may still be paid once only.
        Button(bonus, "take").Ask();
        Button(bonus, "take").Ask();
        RunUntil(() => bonus.toFeatureBtn.Alpha > 0);
        // The button fades in: it is already visible here, but takes taps only later. Testing both
        // moments keeps a tap meant for the collect button from leading away.
        Assert.False(bonus.toFeatureBtn.BlocksInput);
        RunUntil(() => bonus.toFeatureBtn.BlocksInput);
        ClientWorld.Await(Own.DataController!.RequestCollect(1));
        // One payment is 2 jokers. Had both taps and the direct request above been paid, the
        // difference would be 6.
        Assert.Equal(before + 2, world.Client.Backend.FindPlayer(App.Instance.UserId)!.Jokers);
        // Leads to the login bonus screen, which is why that feature was loaded into this world as
        // well.
        bonus.OnClick();
        Wait<Source.Features.DailyLoginBonus.Scenes.MainLayer>();
    }

    /// <summary>
    /// The badge has to follow what can be collected, not the level as such: it goes once levels 1
    /// to 10 are cleared and returns when level 12 brings something new.
    /// </summary>
    [Fact]
    public void ALevelAtWhichSomethingWaitsGivesTheRoadABadgeAndAnOldFeatureHasNoButton()
    {
        using var world = new PlayerWorld(level: 11, typeof(Feature));
        RunUntil(() => Own.DataController!.IsRoadmapActive());
        // Stops before 11, the player's own level, which is a plain dot on the road. That the
        // badge goes out all the same shows that nothing waits there.
        for (int level = 1; level < 11; level++) ClientWorld.Await(Own.DataController!.RequestCollect(level));
        RunUntil(() => !Own.HasNotification);
        Assert.Equal((false, false, true), (Feature.CanOpen("idle-slot"), Feature.CanOpen("something-new"), Feature.CanOpen("league2")));
        // There is no assertion here because the call just has to return. An exception for the
        // unknown name would fail the test.
        Own.OpenFeatureBySlug("something-new");

        // From 11 to 12, the next stop with a reward.
        world.Client.Backend.Change(App.Instance.UserId, player => player.Reach(player.Level + 1));
        world.Refresh();
        Own.OnLevelUpCheck();
        RunUntil(() => Own.HasNotification);
    }

    /// <summary>
    /// Guards against an outdated answer: the list is requested, a reward is collected before that
    /// answer arrives, and the late list must not turn the reward back into an uncollected one.
    /// </summary>
    [Fact]
    public void ARewardThatWasCollectedWhileTheRoadWasAskedForIsNotOfferedAgain()
    {
        using var world = new PlayerWorld(level: 2, typeof(Feature));
        RunUntil(() => Own.DataController!.IsRoadmapActive());
        // Assigned inside the callback that Overtake runs, hence null until then and awaited only
        // afterwards.
        Task<bool>? late = null;
        world.Overtake("road-to-rivaz/get", () => late = Own.DataController!.RequestGet(), () => ClientWorld.Await(Own.DataController!.RequestCollect(1)));
        Assert.True(ClientWorld.Await(late!));
        // Milestones is addressed by level, so this is the reward of level 1, the one collected in
        // between.
        Assert.True(Own.DataController!.Milestones![1].Items![0].Collected);
    }

    [Fact]
    public void AnotherLanguageIsSpokenOnTheRoadAtOnce()
    {
        using var world = new PlayerWorld(level: 2, typeof(Feature));
        // Reads the milestones afresh at each call, as they are null before loading and have to
        // change with the language. A name kept in a variable would never turn German.
        string? Harbour() => Own.DataController!.Milestones?[12].Items![0].Name;
        RunUntil(() => Harbour() == "The golden harbour");
        // Nothing else is called after this: the change of language alone has to bring the new
        // names.
        LocalizationManager.ChangeLanguage("de_DE");
        RunUntil(() => Harbour() == "Der goldene Hafen");
    }

    [Fact]
    public void WithoutTheBackendTheRoadOffersAnotherTryAndCloses()
    {
        using var world = new PlayerWorld(level: 2, typeof(Feature));
        world.Faults.Add(new Fault("road-to-rivaz/get") { Status = 503 });
        // Does not use Open, which waits for a token that cannot appear without the road's data.
        Own.OpenRoadmap();
        var list = Wait<LevelRoadmapScene>().list!;
        RunUntil(() => list.failed!.ActiveSelf);
        Close();
    }

    /// <summary>
    /// Starts a client with all features of the app and raises the player level by level, comparing
    /// what is unlocked with the levels that the server announced in its heartbeat.
    /// </summary>
    [Fact]
    public void WhatTheRoadPromisesIsThereAndOpensWithItsLevelInAClientThatRuns()
    {
        using var world = new ClientWorld(null, opensByLevel: true) { Mode = StartUp.Mode.AwakeAfterStartup };
        world.Features.AddRange(AppScene.Features);
        ClientWorld.Start();
        ClientWorld.RunUntilStarted();
        var waiting = App.Instance.Data.CurrentHeartbeat!.Response!.FeatureUnlockConfig!;
        // Events are left out because they are not judged by IsUnlocked here; the derby stands for
        // them and is checked through IsActive.
        var features = App.Instance.Features.Where(feature => waiting.ContainsKey(feature.FeatureName) && feature is not Source.Core.Feature.IEvent).ToList();
        // Spelt out so that a feature which disappears, or whose name no longer matches the
        // server's key, is noticed instead of silently dropping out of the loop below.
        Assert.Equal(["boosterinventory", "clubs", "jackpotjourney", "league2", "magicbonuswheel", "personal-jackpots", "piggybank", "ruvezezchest", "symbols", "threeluckysymbols", "trophyshop"],
            features.Select(feature => feature.FeatureName).Order());
        Assert.DoesNotContain(features, feature => feature.IsActive);
        Assert.False(Source.Events.Derby.Event.Instance.IsActive);

        for (int level = 2; level <= 10; level++)
        {
            // Paying the cost of the present level lifts the player by one, so his level equals
            // the loop variable from here on.
            world.Backend.Change(App.Instance.UserId, player => player.Advance(Levels.Cost(player.Level)));
            // Lets running requests end before the session is loaded with the new level.
            RunUntil(() => !App.Instance.Api.IsBusy);
            ClientWorld.Await(App.Instance.Session.LoadSessionDataAsync());
            // Both sides filter the same list, so their order agrees. A feature with UnlockLevel 8
            // must be missing at 7 and present at 8.
            Assert.Equal(features.Where(feature => waiting[feature.FeatureName].UnlockLevel <= level), features.Where(feature => feature.IsUnlocked));
            Assert.Equal(level >= waiting["competitions2DERBY"].UnlockLevel, Source.Events.Derby.Event.Instance.IsActive);
        }
        Assert.Empty(world.Failures);

        // Whoever has a place on the shelf has a sign to put there.
        Assert.All(App.Instance.PriorityConfig.BarTeaser.SelectMany(place => place.Order),
            feature => Assert.NotEqual(typeof(BaseTeaserable), feature!.GetType().GetMethod(nameof(BaseTeaserable.GetBarTeaser))!.DeclaringType));
        // A feature whose name is misspelt there would stand last.
        Assert.DoesNotContain(null, App.Instance.PriorityConfig.FeatureTeaser.Concat(App.Instance.PriorityConfig.TabTeaser));
    }

    /// <summary>
    /// Tries three ways into locked features: a queued scene, a scene shown by its path and a
    /// feature's own method. The latter two must end in the popup that names the feature.
    /// </summary>
    [Fact]
    public void NoDoorLeadsIntoAFeatureThatStillWaits()
    {
        using var world = new ClientWorld(PlayWorld.ReadLayouts(), opensByLevel: true) { Mode = StartUp.Mode.AutoLoadLobby };
        world.Features.AddRange([typeof(Feature), typeof(Source.Features.Piggybank.Feature), typeof(Source.Features.TrophyShop.Feature)]);
        ClientWorld.Start();
        ClientWorld.RunUntilStarted();
        RunUntil(() => Own.DataController!.IsRoadmapActive());
        // Nothing waits for this one. The last assertion, that no overlay is open, covers it.
        App.Instance.Scenes.QueueOverlayScene(Source.Features.Piggybank.Feature.MainScenePath);
        foreach (var (open, name) in ((Action, string)[])
        [
            (() => App.Instance.Scenes.ShowOverlayScene(Source.Features.Piggybank.Feature.MainScenePath), "Piggy bank"),
            (Source.Features.TrophyShop.Feature.Instance.OpenMainLayer, "Trophy Gallery"),
        ])
        {
            open();
            var popup = Wait<LockedFeatureScene>();
            Assert.Equal(name, popup.featureName!.Value);
            popup.CloseScene();
            // The popup must be gone before the next round, or Wait could find the previous one
            // with the wrong name.
            WaitForEnd<LockedFeatureScene>();
        }
        Assert.Null(App.Instance.Scenes.CurrentOverlayScene);
    }

    /// <summary>Makes players forget that they have begun with little.</summary>
    private sealed class EarlierDays : IBackendFeature
    {
        /// <summary>
        /// Set when the server registers its features, so Return works only after the server has
        /// started.
        /// </summary>
        private FeatureHost _host = null!;

        public void Register(FeatureHost host) => _host = host;
        public void Return() => _host.Players.Forget(Road.Opened);
    }

    /// <summary>
    /// A player without the note Road.Opened counts as one from before the locks: nothing waits for
    /// him and the derby is there.
    /// </summary>
    [Fact]
    public async Task WhoWasThereBeforeAnythingWaitedKeepsIt()
    {
        var earlier = new EarlierDays();
        await using var backend = await TestBackend.Start(options => options with { OpensByLevel = true, Features = [earlier] });
        var guest = await backend.SignIn();
        // Reads from one heartbeat how many features still wait and whether the derby is among the
        // events.
        async Task<(int Waiting, bool HasDerby)> Look()
        {
            var heartbeat = await backend.Post("heartbeat", new { guest.SessionId });
            return (heartbeat["featureList"]!.AsObject().Count, heartbeat["events"]!.AsArray().Any(entry => (string)entry!["sub_type"]! == "DERBY"));
        }
        Assert.True(await Look() is (> 10, false));
        // Change serves to run Return within the server; the player it hands over is ignored,
        // since Forget takes just the key.
        backend.Server.Change(guest.PlayerId, _ => earlier.Return());
        Assert.Equal((0, true), await Look());
        // Asked again to show that the heartbeat before did not turn him into a newcomer.
        Assert.Equal((0, true), await Look());
    }

    /// <summary>
    /// Both players play the same rounds at the same times, so their level alone decides whether an
    /// event takes note of them.
    /// </summary>
    [Fact]
    public async Task OnlyEventsThatThePlayerSeesCountHisRounds()
    {
        var insider = new RoundTasksTests.Insider();
        await using var backend = await TestBackend.Start(options => options with { OpensByLevel = true, EventsTakeTurns = true, Features = [insider] });
        var (newcomer, regular) = (await backend.SignIn(), await backend.SignIn());
        backend.Server.Change(regular.PlayerId, player => player.Reach(10));
        string[] events = ["board-game", "DEAL-OR-NO-DEAL", "penthouse-party", "the-wall"];
        // A set, as an event may come round repeatedly within the 20 steps of five minutes, 100
        // minutes in all.
        var counted = new HashSet<(string, string)>();
        // Once through the whole timetable.
        for (var i = 0; i < 20; i++, backend.Clock.Advance(TimeSpan.FromMinutes(5)))
            foreach (var guest in new[] { newcomer, regular })
                backend.Server.Change(guest.PlayerId, player =>
                {
                    insider.Host.TellRound(new SlotRound(player, insider.Host.Feature<Games>().All[0], 100));
                    // An event that counted the round has left a note about the player under its
                    // name; null means that it passed him over.
                    counted.UnionWith(events.Where(name => insider.Host.Players.Recall<JsonObject>(player, name) != null).Select(name => (guest.PlayerId, name)));
                });
        // A single pair with the newcomer would break the equality. Sorting ignores case to match
        // the array above, since by plain ordinal order DEAL-OR-NO-DEAL would come before
        // board-game.
        Assert.Equal(events.Select(name => (regular.PlayerId, name)), counted.OrderBy(note => note.Item2, StringComparer.OrdinalIgnoreCase));
    }

    /// <summary>Else the first that he heard of the league would be how a season ended.</summary>
    [Fact]
    public async Task NobodyPlaysInTheLeagueBeforeItOpens()
    {
        var insider = new RoundTasksTests.Insider();
        await using var backend = await TestBackend.Start(options => options with { OpensByLevel = true, Features = [insider] });
        var guest = await backend.SignIn();
        // Sets the level, plays one round and returns what the next heartbeat says of the league,
        // or null if it says nothing.
        async Task<JsonNode?> Play(int level)
        {
            backend.Server.Change(guest.PlayerId, player =>
            {
                player.Reach(level);
                insider.Host.TellRound(new SlotRound(player, insider.Host.Feature<Games>().All[0], 100));
            });
            return (await backend.Post("heartbeat", new { guest.SessionId }))["league2"];
        }
        Assert.Null(await Play(7));
        // Gives a season time to end. Had the round at level 7 counted, it could now show up as
        // seasonPrevious.
        backend.Clock.Advance(TimeSpan.FromMinutes(20));
        var league = (await Play(8))!;
        // The 10 points stem from the one round at level 8; a counted round from before would show
        // in the score or in the previous season.
        Assert.Equal((10, null), ((int)league["user"]!["score"]!, league["seasonPrevious"]));
    }

    [Fact]
    public async Task PotionsAreSoldWhenTheirFeatureIsOpen()
    {
        await using var backend = await TestBackend.Start(options => options with { OpensByLevel = true });
        var guest = await backend.SignIn();
        foreach (var (level, isSold) in new[] { (3, false), (9, true) })
        {
            backend.Server.Change(guest.PlayerId, player => player.Reach(level));
            var shelf = (await backend.Post("user-boosters-v2/getV2", new { guest.SessionId }))["data"]!.AsObject();
            // The piggy bank booster is on the shelf at both levels, which shows that the shelf
            // itself was delivered and just the clubs booster was held back.
            Assert.Equal((true, isSold), (shelf.ContainsKey("piggy-bank-booster"), shelf.ContainsKey("clubs-level-booster")));
            // Bought even when it is not on the shelf, because hiding an item is not enough: the
            // server has to refuse the order too.
            var answer = await backend.Post("user-boosters-v2/buyV2", new { guest.SessionId, type = "clubs-level-booster", multiplier = "2" });
            Assert.Equal(isSold ? 0 : Refusal.BadRequest, TestBackend.Code(answer));
        }
    }
}
