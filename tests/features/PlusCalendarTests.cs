/*
 * Plays through the season of the plus calendar: eight stages, one for each day, the last holding
 * the special reward. Rounds and the passing of days happen at the backend; the client learns of
 * them by pushes, heartbeats and fresh loads of the season, and the tests check both its data and
 * its panel. Many cases turn on the order in which these arrive, so answers are held back or
 * awaited on purpose. After moving the clock, a test refreshes or loads before it reads the
 * stages.
 */
using Backend.Core;
using Newtonsoft.Json.Linq;
using Outdated.BookedRewards;
using Source.Components.Scenes;
using Source.Core;
using Source.Core.Payment;
using Source.Data;
using Source.Events.PlusCalendar;
using Source.Events.PlusCalendar.Components;
using Source.Events.PlusCalendar.Network;
using Source.Events.PlusCalendar.Scenes;
using Source.Utils;
using Tests.Core;
using Tests.Play;
using static Source.Events.PlusCalendar.Network.Stage.StageStatus;
using static Tests.Features.PlayerWorld;

namespace Tests.Features;

public class PlusCalendarTests
{
    /// <summary>
    /// Rounds at a bet of 100 that reach a day's goal, so each round is one percent.
    /// </summary>
    private const int RoundsForAGoal = 100;

    private static Event Season => Event.Instance;

    /// <summary>
    /// The number starts at 1 and must be in the loaded season, otherwise the caller gets null in
    /// spite of the exclamation mark.
    /// </summary>
    private static Stage Stage(int number) => Season.GetStage(number)!;

    private static string States => string.Join(' ', Season.Data!.Stages.Select(stage => stage.Status));

    /// <summary>
    /// Finds only rows that are visible in the current game scene, in the order in which the list
    /// shows them, so index 0 is the top row.
    /// </summary>
    private static T[] Rows<T>() where T : DefaultListItem =>
        [.. PlayWorld.Scene.SceneObject.Scene!.FindAll<T>(includeInactive: false).OrderBy(row => row.SceneObject.SiblingIndex)];

    private static void Load()
    {
        // An answer that is on its way already tells how things were before.
        RunUntil(() => Season.Data != null && !App.Instance.Api.IsBusy);
        // Arrival is recognised by a new object in Data, not by its content, so this works even
        // when nothing has changed in the season.
        var before = Season.Data;
        Season.RequestData();
        RunUntil(() => Season.Data != before);
        ClientWorld.RunFrame();
    }

    private static void PlayGoal(PlayerWorld world, int rounds = RoundsForAGoal)
    {
        for (int i = 0; i < rounds; i++) world.Bet(100);
    }

    /// <summary>
    /// The teaser needs both the season's data and an open game. Eight visible rows, one for each
    /// stage, mean that the list is built.
    /// </summary>
    private static void OpenPanel()
    {
        RunUntil(() => Season.Data != null);
        PlayWorld.Play("midnight-orchard");
        PlayWorld.Scene.ShowGameTeaser(Season);
        RunUntil(() => Rows<DefaultListItem>().Length == 8);
    }

    [Fact]
    public void RoundsMoveTheDayAndItsRewardsComeOnceWhileItsRowStays()
    {
        using var world = new PlayerWorld(1, typeof(Event));
        OpenPanel();
        RunUntil(() => !App.Instance.Api.IsBusy);
        // Kept to show later that progress updates this very row instead of building a new one.
        var today = Assert.Single(Rows<TodayListItem>());
        PlayGoal(world, 40);
        RunUntil(() => Stage(1).ProgressInt == 40 && today.todayProgressDisplay!.progressbar!.Progress == 0.4f);
        Assert.Same(today, Assert.Single(Rows<TodayListItem>()));
        PlayGoal(world, 60);
        RunUntil(() => Rows<TodayListItem>() is [{ collectButtonDisplay.button.ActiveSelf: true }]);
        Assert.True(Season.HasNotification);
        // Fetched anew, since reaching the goal may have replaced the row.
        today = Rows<TodayListItem>()[0];

        long before = world.Chips;
        // The backend's answer is replaced once by a failure. Nothing may be paid, and after the
        // error is closed the same button must open the popup again.
        world.Faults.Add(new Fault("plus-calendar/calendar/reward/collect") { Times = 1, Body = """{"status":1}""" });
        today.collectButtonDisplay!.OnTapCollect();
        Wait<CollectRewardScene>().OnTapCollectButton();
        Wait<ErrorScene>().CloseScene();
        RunUntil(() => !App.Instance.Scenes.IsPopUpVisible());
        Assert.Equal(before, world.Chips);

        today.collectButtonDisplay.OnTapCollect();
        var popup = Wait<CollectRewardScene>();
        popup.OnTapCollectButton();
        // The second tap has to be without effect; the sum below allows for one payment of 10 000.
        popup.OnTapCollectButton();
        RunUntil(() => Stage(1).CollectedRewardsFree);
        Assert.Equal(before + 10_000, world.Chips);
        // Forced past the client's own state, so here it is the backend that must not pay a second
        // time.
        ClientWorld.Await(new RewardCollectRequest(1).ForceRequestAsync());
        Assert.Equal(before + 10_000, world.Chips);
        // The collected day keeps its place at the top but is shown by a new row with a check
        // mark.
        RunUntil(() => Rows<TodayListItem>() is [var row] && row != today && row.checkMark!.SceneObject.ActiveSelf && row.SceneObject.SiblingIndex == 0);
        Assert.Empty(world.Client.Failures);
    }

    [Fact]
    public void MissedDaysCostJokersALatePassPaysAfterwardsAndAtTheEndTheChestOpens()
    {
        using var world = new PlayerWorld(1, typeof(Event));
        LocalStore.Ask = (_, tell) => tell(StoreAnswer.Pay);
        world.Client.Backend.Change(App.Instance.UserId, player => player.EarnJokers(90));
        PlayGoal(world);
        Load();
        ClientWorld.Await(new RewardCollectRequest(1).ForceRequestAsync());
        world.Advance(24 * 60);
        // One round makes the difference between a failed day and a missed one: day 2 was begun,
        // while day 3 passes without any round.
        PlayGoal(world, 1);
        world.Advance(2 * 24 * 60);
        world.Refresh();
        Load();
        // Three days have gone by, so day 4 is running: day 1 is collected, day 2 failed, day 3
        // missed and the rest still locked.
        Assert.Equal($"{Finished} {Failed} {Missed} {Running} {Locked} {Locked} {Locked} {Locked}", States);
        // Who has collected once is offered the pass, when it disturbs nobody.
        RunUntil(() => App.Instance.Scenes.Conductor.IsWaiting(Season.GetAssetAddressVariant("scenes/PlusScene")));

        int jokers = App.Instance.Data.User.WalletJoker;
        Season.ShowUnlockRewardScene(Stage(3));
        Wait<UnlockRewardScene>().OnTapUnlockButton();
        RunUntil(() => Stage(3).Collectable && App.Instance.Data.User.WalletJoker != jokers);
        // Opening a missed day costs 4 jokers and makes its reward collectable.
        Assert.Equal(jokers - 4, App.Instance.Data.User.WalletJoker);
        // A price that the client makes up opens nothing.
        new RewardBuyRequestRequest(2, 0).Request();
        Wait<ErrorScene>().CloseScene();
        Assert.Equal(Failed, Stage(2).Status);

        RunUntil(() => App.Instance.Payment.IsInitialized && !App.Instance.Api.IsBusy);
        // The free reward of day 1 is taken, so there is nothing to collect until the pass adds a
        // second one.
        Assert.False(Stage(1).Collectable);
        Season.ShowPlusScene();
        var offer = Wait<PlusScene>();
        // The button can be tapped only once its price has come from the store.
        RunUntil(() => offer.box1!.buyButton!.prizeLabel!.Value != "");
        offer.box1!.buyButton!.OnPointerClick(null!);
        RunUntil(() => Season.Data!.PlusEnabled && offer.box1.checkmark!.SceneObject.ActiveSelf);
        // One purchase settles the offer, so the other box must no longer be for sale.
        Assert.False(offer.box2!.buyButton!.SceneObject.ActiveSelf);
        Assert.True(Stage(1).Collectable);
        long before = world.Chips;
        ClientWorld.Await(new PlusRewardCollectRequest(1).ForceRequestAsync());
        Assert.Equal(before + 100_000, world.Chips);

        world.Advance(4 * 24 * 60);
        world.Refresh();
        Load();
        var gift = Season.GetSpecialRewardStage()!;
        // On day 8 five stages are still missing, namely 2, 4, 5, 6 and 7, at 4 jokers each: 20.
        // Day 1 was finished and day 3 already bought.
        Assert.Equal((5 * 4, false), (gift.JokerPrice, gift.Collectable));
        Season.SendUnlockAllRequest(gift.JokerPrice);
        RunUntil(() => Season.GetSpecialRewardStage()!.Collectable);
        before = world.Chips;
        ClientWorld.Await(new RewardsCollectRequest().ForceRequestAsync());
        RunUntil(() => !Season.HasNotification);
        // A lower bound only, because everything left over from all stages is paid together.
        Assert.True(world.Chips >= before + 1_200_000);
        Assert.All(Season.Data!.Stages, stage => Assert.True(stage is { CollectedRewardsFree: true, CollectedRewardsPlus: true }));
    }

    [Fact]
    public void MissingStagesCanBeUnlockedAtOnceAsSoonAsTheBackendEndsTheSeason()
    {
        using var world = new PlayerWorld(1, typeof(Event));
        OpenPanel();
        var panel = PlayWorld.Scene.SceneObject.Scene!.FindAll<GameTeaser>(includeInactive: false).Single();
        Assert.False(panel.footerUnlockAllButton!.ActiveSelf);
        int soon = UnixTime.ToTimestamp(App.Instance.Data.ServerTime) + 5; // the clock here is behind
        string stages = """{"number":1,"type":"default","status":"missed","jokerPrice":4},{"number":2,"type":"special-reward","status":"running","jokerPrice":4}""";
        // Three dollar signs make three braces the mark for a value, so the braces of the JSON can
        // stand as they are.
        world.Faults.Add(new Fault("plus-calendar/calendar/get") { Body = $$$"""{"status":200,"data":{"expireLastGoal":{{{soon}}},"stages":[{{{stages}}}]}}""" });
        Load();
        // The last goal still has 5 seconds by the client's clock, yet the special stage is
        // already running; the stages' status decides, not the clock.
        Assert.Equal((true, false), (panel.footerUnlockAllButton.ActiveSelf, panel.footerRunningState!.ActiveSelf));
    }

    [Fact]
    public void ANewDayBeginsAlsoForWhoHasNoPanelOpen()
    {
        using var world = new PlayerWorld(1, typeof(Event));
        RunUntil(() => Season.Data != null);
        // One minute more than a day, so the clock is surely past the change to day 2.
        world.Advance(24 * 60 + 1);
        world.Refresh();
        RunUntil(() => Season.GetCurrentStage()!.Number == 2);
    }

    /// <summary>
    /// Covers a collect sent after the season's end and an open panel, alone and together. Only
    /// together do they count as seen by the player, so only then is no present announced.
    /// </summary>
    [Theory]
    [InlineData(false, true)]
    [InlineData(true, false)]
    [InlineData(true, true)]
    public void WhatWasReachedAndNotCollectedIsPaidWhenTheNextSeasonBegins(bool isTappedLate, bool isPanelOpen)
    {
        // The booked rewards feature has to run as well, since its waiting scene is where the
        // present is looked for.
        using var world = new PlayerWorld(1, typeof(Event), typeof(Source.Features.BookedRewards.Feature));
        PlayGoal(world);
        if (isPanelOpen) OpenPanel();
        Load();
        Season.ShowHelpScene();
        Wait<HelpScene>();
        Season.CollectStage(1);
        var popup = Wait<CollectRewardScene>();
        long before = world.Chips;
        // Ten days go beyond the season's eight, so the popup opened above now belongs to a season
        // that is over.
        world.Advance(10 * 24 * 60);
        if (isTappedLate) Assert.NotNull(ClientWorld.Await(new RewardCollectRequest(1).ForceRequestAsync()));
        // Takes in the pushes first, because a late one would replace what the load below brings.
        world.HearAll();
        Load();
        world.Refresh();
        Assert.Equal((Running, 0), (Stage(1).Status, Stage(1).ProgressInt));
        // The upper end leaves no room for a second 10 000.
        Assert.InRange(world.Chips, before + 10_000, before + 19_999); // other events may pay, too
        // A present tells of it, unless he has just seen in the panel what he tapped for.
        var told = App.Instance.Scenes.Conductor.FindWaiting(BookedRewardsScene.Address)?.GetValueAs<List<RewardHelper.Reward>>("rewards") ?? [];
        // If no scene is waiting, the list is empty and its sum is 0, which counts as not told.
        Assert.Equal(!(isTappedLate && isPanelOpen), told.Sum(reward => reward.Amount) >= 10_000);
        // What he had before him is of the last season.
        RunUntil(() => popup.IsClosing);
    }

    /// <summary>A heartbeat from before does not know yet what the season's end has paid.</summary>
    [Fact]
    public void WhatHeTapsForInTheLastMomentIsToldOnceHoweverLateAHeartbeatComes()
    {
        using var world = new PlayerWorld(1, typeof(Event), typeof(Source.Features.BookedRewards.Feature));
        PlayGoal(world);
        OpenPanel();
        Load();
        using (var late = new HeldAnswer(world.Client.Backend, "heartbeat"))
        {
            App.Instance.Session.Reload(true);
            // The heartbeat must be answered before the clock moves, otherwise it would already
            // know of the season's end.
            RunUntil(() => late.IsMade);
            world.Advance(10 * 24 * 60);
            // Collects while the old heartbeat is still held, so the client hears of the payment
            // first and of the older state afterwards.
            Assert.NotNull(ClientWorld.Await(new RewardCollectRequest(1).ForceRequestAsync()));
        }
        RunUntil(() => !App.Instance.Api.IsBusy);
        world.Refresh();
        var told = App.Instance.Scenes.Conductor.FindWaiting(BookedRewardsScene.Address)?.GetValueAs<List<RewardHelper.Reward>>("rewards") ?? [];
        Assert.DoesNotContain(told, reward => reward.Amount >= 10_000);
    }

    [Fact]
    public void WhatHeCollectsIsCelebratedOnceWheneverTheSeasonIsLoadedAnew()
    {
        using var world = new PlayerWorld(1, typeof(Event));
        // With the pass a day pays both rewards at once, 10 000 and 100 000, which makes the 110
        // 000 expected below.
        world.Let((host, player) => host.Goods.Book(player, [new Reward("season-pass")]));
        PlayGoal(world);
        Load();
        long told = 0;
        // Adds up the amounts whatever their type, so a reward celebrated twice shows as a doubled
        // sum.
        Season.Collected += won => told += won.Sum(reward => reward.Amount);
        var before = Season.Data;
        // The collect is answered, but its answer arrives only after the season has been loaded
        // anew, when the stage already counts as collected.
        world.Overtake("plus-calendar/calendar/reward/collect", () => new RewardCollectRequest(1).Request(), () =>
        {
            Season.RequestData();
            RunUntil(() => Season.Data != before);
        });
        // A window that he opened before the season was loaded still offers it.
        Assert.NotNull(ClientWorld.Await(new RewardCollectRequest(1).ForceRequestAsync()));
        Assert.Equal(110_000, told);

        world.Advance(24 * 60);
        PlayGoal(world);
        Load();
        // The season can no longer be loaded after a collect, so the client must remember by
        // itself that day 2 was celebrated: the second request adds nothing to the 40.
        world.Faults.Add(new Fault("plus-calendar/calendar/get") { Status = 500 });
        for (int i = 0; i < 2; i++) Assert.NotNull(ClientWorld.Await(new RewardCollectRequest(2).ForceRequestAsync()));
        Assert.Equal(110_000 + 40, told);
    }

    [Fact]
    public void WhoClosesThePanelAsTheSeasonEndsIsRidOfIt()
    {
        using var world = new PlayerWorld(1, typeof(Event));
        OpenPanel();
        var panel = PlayWorld.Scene.SceneObject.Scene!.FindAll<GameTeaser>(includeInactive: false).Single();
        RunUntil(() => !App.Instance.Api.IsBusy);
        // Lets the panel settle first, so that the heartbeat alone brings the change.
        ComeToRest();
        world.Advance(10 * 24 * 60);
        var before = Season.EventEndTime;
        using (var answer = new HeldAnswer(world.Client.Backend, "heartbeat"))
        {
            App.Instance.Session.Reload(true);
            RunUntil(() => answer.IsMade);
            // The panel closes after the backend has answered and before the client hears of the
            // new season; this overlap is what is tested.
            panel.Close();
        }
        // Runs frames without letting time pass, so the new end time is noticed as soon as it is
        // there.
        ClientWorld.RunUntil(() => Season.EventEndTime != before, 0);
        RunUntil(() => App.Instance.Teasers.Features.Contains(Season));
        Assert.Null(PlayWorld.Scene.gameTeaser!.Shown);
    }

    [Fact]
    public void TheSeasonComesAfterAFailedStartAndUnknownThingsHurtNobody()
    {
        using var world = ClientWorld.WithFeatures(typeof(Event));
        RunUntil(() => Season.Data != null);
        // Each stage has its own oddity: progress beyond 100, an unknown status, an unknown type
        // and a null list of rewards.
        string stages = """{"number":1,"type":"default","status":"running","progress":150},{"number":2,"type":"default","status":"asleep"},{"number":3,"type":"moon"},{"number":4,"type":"default","status":"locked","rewardsFree":null}""";
        world.Backend.Faults.Add(new Fault("plus-calendar/calendar/get") { Body = $$$"""{"status":200,"data":{"stages":[{{{stages}}}],"plusShopItems":null}}""" });
        Load();
        // Progress is capped at 1 although 150 was sent, and a full bar alone does not make a
        // stage collectable: its status is still running.
        Assert.Equal((1f, false), (Stage(1).Progress, Stage(1).Collectable));
        Assert.Same(Stage(1), Season.GetCurrentStage());
        int told = 0;
        // Counts only updates that bring news, so plain redraws do not matter.
        Season.Updated += season => told += season.HasNews ? 1 : 0;
        // Covers an unknown stage, a missing number, an unknown event, a number that is text and
        // an empty payload; the message after the loop has no payload at all.
        foreach (var news in new[]
        {
            """{"event":"stage-progress","number":99,"progress":5}""", """{"event":"stage-progress","progress":5}""", """{"event":"stage-achieved"}""",
            """{"event":"moon-landing","number":1}""", """{"event":"stage-progress","number":"x"}""", "{}",
        })
            Season.ParseMessage(new JObject { ["payload"] = JObject.Parse(news) });
        Season.ParseMessage([]);
        ClientWorld.RunFrame();
        // The raw 150 is kept uncapped, and none of the messages has changed it or counted as
        // news.
        Assert.Equal((150, 0), (Stage(1).ProgressInt, told));
    }
}
