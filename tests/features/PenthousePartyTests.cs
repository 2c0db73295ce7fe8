/*
 * Checks the party at both ends: the first test posts requests to a bare backend and reads its
 * JSON, the others play on the client's panel. A floor takes its terms from the bet of its first
 * round, and once its target is reached the player either collects or plays on. On the client
 * every step waits for both the data and the view, since the news arrives before the lift has
 * finished its ride.
 */
using System.Text.Json.Nodes;
using Backend.Core;
using Backend.Features;
using Engine;
using Source.Core;
using Source.Events.PenthouseParty;
using Source.Events.PenthouseParty.Network;
using Source.Events.PenthouseParty.Teasers;
using Source.Utils;
using Tests.Backend;
using Tests.Core;
using static Tests.Backend.TestBackend;

namespace Tests.Features;

public class PenthousePartyTests
{
    /// <summary>Lets a player have a round with a chosen outcome.</summary>
    private sealed class Croupier : IFeature
    {
        /// <summary>
        /// Null until the backend registers the feature, so it may be used only after Start.
        /// </summary>
        public FeatureHost Host { get; private set; } = null!;

        public void Register(FeatureHost host) => Host = host;
    }

    [Fact]
    public async Task AFloorIsDecidedOncePaysWhatItPromisedAndIsNotCheaperForHigherBets()
    {
        var croupier = new Croupier();
        await using var backend = await Start(options => options with { Events = ["penthouse-party"], Features = [croupier] });
        var guest = await backend.SignIn();

        Choose(2000);
        // Before any round the target follows the chosen bet, here 8 times 2000.
        Assert.Equal(16_000, (long)(await Ask("userData"))["winTarget"]!);
        Choose(200);
        Play(200, 0);
        Choose(2000);
        var floor = await Ask("userData");
        // The round at 200 has fixed the floor: target 8 * 200 = 1600 and reward 200, although
        // 2000 is chosen again.
        Assert.Equal((0, 1, 1600, 200), ((int)floor["level"]!, (int)floor["spinCurrent"]!, (long)floor["winTarget"]!, (long)floor["rewardChips"]!));
        Play(2000, 8000);
        // A win counts in proportion to the floor's bet: 8000 * 200 / 2000 = 800, half of the
        // target, so collecting is still refused.
        Assert.Equal(800, (long)(await Ask("userData"))["winCurrent"]!);
        await Refused("collect");
        Play(200, 800);

        var before = Chips();
        floor = await Ask("playOn");
        // Playing on turns the reward of 200 into a promise of 300 and pays nothing yet.
        Assert.Equal((1, 300, "progress"), ((int)floor["level"]!, (long)floor["rewardChips"]!, (string?)floor["status"]));
        await Refused("collect");
        Assert.Equal(before, Chips());

        // Nobody climbs with small bets to play for a large one upstairs.
        Play(2000, 0);
        Assert.Equal(300, (long)(await Ask("userData"))["rewardChips"]!);
        Play(200, 1600);
        // By then he plays for another bet.
        backend.Server.Change(guest.PlayerId, player => croupier.Host.Feature<Slot>().KeepBet(player, 100));
        // The offer for the next floor follows the bet of 100 now kept, while the 300 already
        // earned on this floor stay as they were.
        Assert.Equal(220, (long)(await Ask("userData"))["nextRewardChips"]!);
        floor = await Ask("collect");
        // Back on the ground floor, the target is again 8 times the current bet, 8 * 100.
        Assert.Equal((0, 800), ((int)floor["level"]!, (long)floor["winTarget"]!));
        await Refused("collect");
        Assert.Equal(before + 300, Chips());

        // The second floor is not finished when the party ends: what was at stake for it is paid.
        Play(200, 1600);
        await Ask("playOn");
        Play(200, 100);
        // Five hours take the clock past the end of the party. The floor begun for 300 is
        // unfinished, so only the 200 earned on the floor below are paid.
        backend.Clock.Advance(TimeSpan.FromHours(5));
        Assert.Equal(before + 300 + 200, Chips());

        // Tells the round straight to the backend's features, so only the given bet and win matter
        // and no stake is taken here.
        void Play(long bet, long win) => backend.Server.Change(guest.PlayerId, player =>
            croupier.Host.TellRound(new SlotRound(player, croupier.Host.Feature<Games>().All.First(), bet) { Win = win }));
        void Choose(long bet) => backend.Server.Change(guest.PlayerId, player => croupier.Host.TellBet(player, bet));
        long Chips() => backend.Server.FindPlayer(guest.PlayerId)!.Chips;
        async Task<JsonNode> Ask(string what) => (await backend.Post($"penthouse-party/{what}", new { guest.SessionId }))["data"]!;
        async Task Refused(string what) => Assert.Equal(Refusal.NotAllowed, Code(await backend.Post($"penthouse-party/{what}", new { guest.SessionId })));
    }

    /// <summary>The choice was made on another device: the player reads why his own does not count, and sees where he is.</summary>
    [Fact]
    public void ARefusedChoiceSaysWhy()
    {
        using var world = new PlayerWorld(level: 3, typeof(Event));
        PlayerWorld.RunUntil(() => Event.Instance.Data.MaxAttempts == 15);
        var panel = SceneFiles.Instantiate("penthouseparty/prefabs/gameteaser", null).GetComponent<GameTeaser>()!;
        panel.Activate();
        PlayerWorld.RunUntil(() => panel.progress!.SceneObject.ActiveSelf);
        // A win of 900 passes the ground floor's target of 800 for a bet of 100.
        world.Bet(100, 900);
        world.Advance(FeatureHost.TimeForReels.TotalMinutes);
        var choice = panel.levelCompleted!;
        PlayerWorld.RunUntil(() => choice.SceneObject.ActiveSelf && Event.Instance.Data.IsLevelReached);

        // This request goes past the panel, so the backend has already moved the player up while
        // the panel still offers both choices.
        Assert.NotNull(ClientWorld.Await(new ProceedRequest().RequestAsync()));
        long before = world.Chips;
        choice.OnCollectClicked();
        PlayerWorld.RunUntil(() => choice.trouble!.IsActiveAndEnabled); // it goes by itself
        PlayerWorld.RunUntil(() => Event.Instance.Data.Level == 1 && !choice.SceneObject.ActiveSelf);
        Assert.Equal(App.Instance.Localization.GetTranslatedText(Event.Refused), choice.reason!.Value);
        // The refused collect must not pay, as the reward is at stake on the next floor.
        Assert.Equal(before, world.Chips);
    }

    /// <summary>Three floors up, out with the reward, up again and down by a missed target; the news come faster than the lift rides.</summary>
    [Fact]
    public void TheLiftFollowsThePlayerOneRideAtATime()
    {
        using var world = new PlayerWorld(level: 3, typeof(Event));
        var data = Event.Instance.Data;
        PlayerWorld.RunUntil(() => data.MaxAttempts == 15);
        var panel = SceneFiles.Instantiate("penthouseparty/prefabs/gameteaser", null).GetComponent<GameTeaser>()!;
        panel.Activate();
        WaitForFloor(0);

        for (int floor = 1; floor <= 3; floor++)
        {
            Reach();
            panel.levelCompleted!.OnNextLevelClicked();
            panel.levelCompleted.OnCollectClicked(); // only the first tap counts
            PlayerWorld.RunUntil(() => data.Level == floor);
            // The win of 10 is too small to finish a floor; its news must not disturb the ride
            // under way.
            Play(10); // the lift still rides
            WaitForFloor(floor);
        }

        Reach();
        long before = world.Chips, reward = data.TargetReward;
        // Fails the first collect only. The panel has to show the trouble and accept a second tap,
        // which then pays the reward exactly once.
        world.Faults.Add(new Fault("penthouse-party/collect") { Body = """{"status":1}""", Times = 1 });
        panel.levelCompleted!.OnCollectClicked();
        PlayerWorld.RunUntil(() => panel.levelCompleted.trouble!.SceneObject.ActiveSelf);
        panel.levelCompleted.OnCollectClicked();
        WaitForFloor(0);
        Assert.Equal(before + reward, world.Chips);

        Reach();
        panel.levelCompleted.OnNextLevelClicked();
        WaitForFloor(1);
        // With 15 attempts to a floor, the first 15 lost rounds miss the target on floor 1 and the
        // other 2 already count on the ground floor, hence (1, 2).
        for (int i = 0; i < 17; i++) Play(0);
        PlayerWorld.RunUntil(() => (data.FailedAtLevel, data.Attempts) == (1, 2));
        WaitForFloor(0);

        void Play(long win)
        {
            world.Bet(100, win);
            world.Advance(FeatureHost.TimeForReels.TotalMinutes);
        }

        // Waits for the view as well as the data, because a tap on a choice that is not yet shown
        // would test nothing. Then the reward offered in the lift has to match the data.
        void Reach()
        {
            Play(900);
            PlayerWorld.RunUntil(() => panel.levelCompleted!.SceneObject.ActiveSelf && data.IsLevelReached);
            Assert.Equal(data.NextTargetReward.ToChipString(), panel.elevators!.ActiveElevator.nextRewardAmount!.Value);
        }

        // The lift's own floor and the data may differ during a ride, so arrival means that both
        // agree, the ride is over and the progress view has replaced the choice.
        void WaitForFloor(int floor) => PlayerWorld.RunUntil(() =>
            !panel.IsRiding && panel.elevators!.ActiveElevator.Level == floor && data.Level == floor
                && panel.progress!.SceneObject.ActiveSelf && !panel.levelCompleted!.SceneObject.ActiveSelf);
    }
}
