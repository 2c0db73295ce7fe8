/*
 * Tests the falling bugs event from both ends. The first tests post to the "thewall" endpoints of
 * a test backend and compare answers with the player's chips; one drops bugs on the BugWall itself
 * to measure the average return of a stake. The later ones drive the client's scene through a
 * PlayerWorld, where world.Chips is the backend's balance and WalletChips is what the client
 * shows, which may lag behind. Places count from 1 in requests and in BugPositions, but from 0 in
 * ToggleBug.
 */
using System.Text.Json.Nodes;
using Backend.Core;
using Backend.Games;
using Engine;
using Newtonsoft.Json.Linq;
using Source.Core;
using Source.Events.RamsesBug;
using Source.Events.RamsesBug.Components;
using Source.Events.RamsesBug.Scenes;
using Tests.Backend;
using Tests.Core;
using static Tests.Backend.TestBackend;
using static Tests.Features.PlayerWorld;
using RamsesBug = Backend.Features.RamsesBug;

namespace Tests.Features;

public class RamsesBugTests
{
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public async Task ThreeBugsFallOnceAndWinWhatTheirDoorsHoldEvenWhenTheEventEndsFirst(bool endsFirst)
    {
        // The seeded draw makes falls and prizes the same in each run.
        await using var backend = await Start(options => options with { Events = ["the-wall"], Draw = new Random(1).Next });
        var guest = await backend.SignIn();
        var token = await backend.OpenGame(guest);
        for (var i = 0; i < 50; i++)
        {
            // Asked before the spin, so i rounds have been played: 15 give no bug, 16 one, 32 two,
            // and from 48 on it stays at three.
            Assert.Equal(Math.Min(3, i / 16), (int)(await Ask("data"))["ballsCollected"]!);
            // After 47 rounds there are only two bugs, so even valid places are refused.
            if (i == 47) Assert.Equal(Refusal.NotAllowed, Code(await Post("play", 1, 4, 7)));
            await backend.Post("slot/spin", new { token, round = $"{i}", bet = 1 });
        }
        var before = Chips();
        if (endsFirst)
        {
            backend.Clock.Advance(TimeSpan.FromHours(5));
            // The player has sent nothing since the clock moved, yet his three bugs must have
            // brought at least 50 chips each.
            Assert.True(Chips() >= before + 3 * 50);
            return;
        }
        // In turn: no place, too few, one twice, one below 1, one above 7, and too many. None of
        // these may use up the bugs, as the next play has to succeed.
        foreach (int[] wrong in (int[][])[[], [1, 4], [1, 4, 4], [0, 4, 7], [1, 4, 8], [1, 2, 4, 7]])
            Assert.Equal(Refusal.BadRequest, Code(await Post("play", wrong)));
        var fall = await Ask("play", 7, 1, 4);
        // The places were sent as 7, 1, 4 and come back sorted.
        Assert.Equal([1, 4, 7], fall["startPositions"]!.AsArray().Select(place => (int)place!));
        var doors = (await Ask("data"))["prizes"]!.AsArray();
        // End positions count doors from 1, the prize array from 0.
        var won = fall["endPositions"]!.AsArray().Sum(door => (long)doors[(int)door! - 1]!);
        Assert.Equal((won, before + won), ((long)fall["prizeSum"]!, Chips()));
        // The win is booked at once, but the heartbeat holds it back at first, so the wallet does
        // not show it before the fall is over. Twelve seconds later it is included.
        Assert.Equal(before, await ShownChips());
        backend.Clock.Advance(TimeSpan.FromSeconds(12));
        Assert.Equal(before + won, await ShownChips());
        // The paths are JSON inside a JSON string, hence the second parse; there is one for each
        // bug.
        Assert.Equal(3, JsonNode.Parse((string)fall["paths"]!)!.AsArray().Count);
        Assert.Equal(Refusal.NotAllowed, Code(await Post("play", 1, 4, 7)));
        Assert.Equal(before + won, Chips());

        // Reads the balance straight from the server, whereas ShownChips asks for what the client
        // is told.
        long Chips() => backend.Server.FindPlayer(guest.PlayerId)!.Chips;
        async Task<long> ShownChips() => (long)(await backend.Post("heartbeat", new { guest.SessionId }))["user"]!["wallet"]!["chips"]!;
        // Without positions an empty array is sent. Post returns the whole answer, so that
        // refusals can be checked with Code; Ask takes out ballData.
        Task<JsonNode> Post(string what, params int[] positions) => backend.Post("thewall/" + what, new { guest.SessionId, positions });
        async Task<JsonNode> Ask(string what, params int[] positions) => (await Post(what, positions))["ballData"]!;
    }

    [Fact]
    public async Task AStakeIsThatOfThePlayerAndTakenOnceWhenTheBugsFall()
    {
        await using var backend = await Start(options => options with { Events = ["the-wall"], Draw = new Random(1).Next });
        var guest = await backend.SignIn();
        // No stake has been set yet. No round is played in this test, so the later success shows
        // that a stake needs no collected bugs.
        Assert.Equal(Refusal.NotAllowed, await Play());
        // The step is a percentage of the player's 100,000 chips. 60 is refused though the amount
        // fits it, 20 with 10,000 is malformed because a fifth is 20,000, and 20 with 20,000 is
        // accepted.
        Assert.Equal(Refusal.NotAllowed, await Stake(60, 60_000));
        Assert.Equal(Refusal.BadRequest, await Stake(20, 10_000));
        Assert.Equal(0, await Stake(20, 20_000));
        var held = (await backend.Post("thewall/data", new { guest.SessionId }))["ballData"]!["riskPrizes"]!.AsArray().Select(prize => (long)prize!);
        // For a stake of 20,000 the doors pay 0.2, 2, 0, 20, 0, 2 and 0.2 times the stake.
        Assert.Equal([4000, 40_000, 0, 400_000, 0, 40_000, 4000], held);

        backend.Server.Change(guest.PlayerId, player => player.TryPay(90_000));
        // Setting the stake took nothing, so paying 90,000 leaves 10,000. That is less than the
        // stake, and the refused play must leave it untouched.
        Assert.Equal((Refusal.NotAllowed, 10_000), (await Play(), Chips()));
        backend.Server.Change(guest.PlayerId, player => player.Earn(20_000));
        var answer = await backend.Post("thewall/playRiskMode", new { guest.SessionId, positions = (int[])[2, 3, 4], drop = "mine" });
        // 10,000 and 20,000 make 30,000; the stake of 20,000 goes off and the prize comes on top.
        var left = 10_000 + (long)answer["ballData"]!["prizeSum"]!;
        Assert.Equal((Refusal.NotAllowed, left), (await Play(), Chips()));
        var data = (await backend.Post("thewall/data", new { guest.SessionId }))["ballData"]!;
        // The backend keeps the name the client gave the drop, together with its win, so a client
        // can ask later what became of it.
        Assert.Equal(("mine", left - 10_000), ((string?)data["lastDrop"], (long)data["lastWin"]!));

        long Chips() => backend.Server.FindPlayer(guest.PlayerId)!.Chips;
        async Task<int> Stake(int betStep, long betAmount) => Code(await backend.Post("thewall/setRiskBet", new { guest.SessionId, betStep, betAmount }));
        async Task<int> Play() => Code(await backend.Post("thewall/playRiskMode", new { guest.SessionId, positions = (int[])[2, 3, 4] }));
    }

    /// <summary>Wherever the bugs are set, a stake is no way to print chips, and not hopeless either.</summary>
    [Theory]
    [InlineData(10)]
    [InlineData(50)]
    public void AStakeComesBackInPartOnTheAverage(int percent)
    {
        var wall = new BugWall(Path.Combine(AppContext.BaseDirectory, "ramsesbug", "course.xml"));
        var prizes = RamsesBug.RiskPrizesOf(1_000_000, percent);
        var random = new Random(1);
        // Gives each place the average prize of 4000 drops as a share of the stake. Door is used
        // here as an index from 0. Sorting puts the poorest places first and the best last.
        var shares = Enumerable.Range(0, wall.Places).Select(place =>
            Enumerable.Range(0, 4000).Average(_ => (double)prizes[wall.Drop(place, prizes, RamsesBug.RiskWorth * 1_000_000, random.Next).Door]) / 1_000_000).Order().ToArray();
        // Three bugs need three different places, so the sums of the three best and the three
        // poorest shares bound what any choice returns on average: less than the whole stake, but
        // more than half.
        Assert.True(shares[^3..].Sum() < 1 && shares[..3].Sum() > 0.5, string.Join(' ', shares.Select(share => $"{share:0.00}")));
    }

    /// <summary>
    /// What goes wrong with the first answer to a play. In the lost and unreadable cases the
    /// backend has done its work and the win stands; when refused, nothing has been played.
    /// </summary>
    public enum Trouble { None, AnswerLost, AnswerUnreadable, PathsUnreadable, Refused }

    [Theory]
    [InlineData(Trouble.None)]
    [InlineData(Trouble.AnswerLost)]
    [InlineData(Trouble.AnswerUnreadable)]
    [InlineData(Trouble.PathsUnreadable)]
    [InlineData(Trouble.Refused)]
    public void WhateverHappensToTheAnswerThePlayerSeesHisWinOrHasHisBugsBack(Trouble trouble)
    {
        using var world = new PlayerWorld(level: 3, typeof(Event));
        // A bug comes with each 16 rounds, so 48 make three.
        for (int i = 0; i < 48; i++) world.Bet(1000);
        world.Advance(0.1);
        RunUntil(() => Event.Instance.BugsCollected == 3);
        Event.Instance.OpenGameScene();
        var wall = Wait<RamsesBugScene>();
        var (game, bar) = (wall.normalGame!, wall.bugBar!);
        game.Setup();
        foreach (int place in (int[])[1, 5, 3]) bar.ToggleBug(place);
        Assert.Equal((false, "0"), (game.playButton!.Hidden, game.bugsLeft!.Value));
        long before = world.Chips;
        // Times = 1 lets the next request through, so a client that asks again gets a good answer.
        // The spoiled paths leave the outer JSON readable and break only the string within it.
        if (trouble != Trouble.None) world.Faults.Add(trouble switch
        {
            Trouble.AnswerLost => new Fault("thewall/play") { Drop = Drop.AfterWork, Times = 1 },
            Trouble.AnswerUnreadable => new Fault("thewall/play") { Spoil = _ => "what?", Times = 1 },
            Trouble.PathsUnreadable => new Fault("thewall/play") { Spoil = answer => answer.Replace("\"paths\":\"", "\"paths\":\"x"), Times = 1 },
            _ => new Fault("thewall/play") { Status = 500, Times = 1 },
        });
        game.Play();
        // A second press while the first play is under way must not start another.
        game.Play();
        if (trouble == Trouble.Refused)
        {
            RunUntil(() => !game.IsPlaying);
            Assert.Equal((true, "ramsesbug.bugs_back", before), (bar.Interactable, wall.newsText!.TranslationSlug, world.Chips));
            // The bugs are back where they were set: 1, 5, 3 from 0 are 2, 6, 4 from 1, in the
            // order of choice.
            Assert.Equal([2, 6, 4], bar.BugPositions);
            game.Play();
        }
        RunUntil(() => wall.winOverlay!.SceneObject.ActiveSelf);
        Assert.True(game.WinAmount >= 750);
        Assert.Equal(before + game.WinAmount, world.Chips);
        // While the win is on show, the wallet on screen must not yet contain it.
        Assert.True(App.Instance.Data.User.WalletChips < world.Chips);
        world.Advance(0.2);
        RunUntil(() => App.Instance.Data.User.WalletChips == world.Chips);

        wall.Restart();
        RunUntil(() => Event.Instance.BugsCollected == 0);
        Assert.Equal((false, 0, true), (game.IsPlaying, bar.BugPositions.Count, wall.menu!.playButtonNormal!.Disabled));
        // Restart has to hang the bugs back under their own parent, or the next game would find
        // them on the wall.
        Assert.All(bar.bugs, bug => Assert.Equal("bugs", bug.SceneObject.Parent!.Name));
    }

    [Fact]
    public void TheBarHoldsThreeAndTheLastOneMoves()
    {
        using var world = new PlayerWorld(level: 3, typeof(Event));
        RunUntil(() => Event.Instance.MinBugs == 3);
        Event.Instance.OpenGameScene();
        var wall = Wait<RamsesBugScene>();
        var bar = wall.bugBar!;
        foreach (int place in (int[])[0, 2, 4, 1, 2]) bar.ToggleBug(place);
        // 0, 2 and 4 fill the bar. Place 1 then moves the last bug from 4, and the second 2 takes
        // that bug off. 0 and 1 remain, which are 1 and 2 counted from 1, and their rings are
        // dark.
        Assert.Equal([1, 2], bar.BugPositions);
        Assert.Equal([false, false, true, true, true, true, true], bar.ringLights.Select(ring => ring.Enabled));

        // His chips are worth a stake only from 100 000 on, and stake and wallet go together.
        world.Let((_, player) => player.TryPay(player.Chips - 99_999));
        world.Refresh();
        RunUntil(() => wall.riskGameButton!.Disabled && wall.tooFewChips!.ActiveSelf);
        world.Give(Reward.Chips(900_001));
        RunUntil(() => !wall.riskGameButton!.Disabled);
        Assert.Equal([100_000, 200_000, 300_000, 400_000, 500_000], Event.RiskBetSteps);
        // The top prize grows faster than the stake: 10, 20, 30, 37.5 and 50 times the five steps.
        Assert.Equal([1_000_000, 4_000_000, 9_000_000, 15_000_000, 25_000_000], Event.RiskBetSteps.Select(Event.MaxWinAmountFromBetAmount));
        wall.riskGame!.Setup();
        // 7 lies beyond the five steps. After one step down and one up, the stake must be the
        // highest, 500,000.
        Event.Instance.RiskBetStep = 7;
        wall.riskGame.stake!.DecreaseRiskBet();
        wall.riskGame.stake.IncreaseRiskBet();
        long before = world.Chips;
        wall.riskGame.ConfirmRiskBet();
        RunUntil(() => wall.riskGame.setBugPrompt!.SceneObject.ActiveSelf);
        foreach (int place in (int[])[1, 2, 4]) bar.ToggleBug(place);
        Assert.Equal(before, world.Chips);

        // What he has confirmed is what he pays, though he gets chips meanwhile.
        world.Give(Reward.Chips(200_000));
        // With 1,200,000 chips the top step is now 600,000, but the confirmed 500,000 must stay on
        // display and be what is taken.
        RunUntil(() => Event.Instance.RiskBetAmount == 600_000);
        Assert.Equal(500_000L.ToChipString(), wall.riskGame.stake.betAmount!.Value);
        before += 200_000;
        wall.riskGame.Play();
        RunUntil(() => wall.winOverlay!.SceneObject.ActiveSelf);
        Assert.Equal(before - 500_000 + wall.riskGame.WinAmount, world.Chips);

        // Who gets back less than his stake has lost, however small the steps are that he could choose now.
        world.Advance(0.2);
        RunUntil(() => App.Instance.Data.User.WalletChips == world.Chips);
        wall.Restart();
        wall.riskGame.Setup();
        wall.riskGame.ConfirmRiskBet();
        RunUntil(() => wall.riskGame.setBugPrompt!.SceneObject.ActiveSelf);
        long staked = Event.Instance.RiskBetAmount;
        foreach (int place in (int[])[1, 2, 4]) bar.ToggleBug(place);
        // Changes only the answer the client reads, to one chip below the stake: the closest loss,
        // for which the rays must stay off.
        world.Faults.Add(new Fault("thewall/playRiskMode")
        {
            Spoil = answer => System.Text.RegularExpressions.Regex.Replace(answer, "\"prizeSum\":\\d+", $"\"prizeSum\":{staked - 1}"),
        });
        wall.riskGame.Play();
        RunUntil(() => wall.winOverlay!.SceneObject.ActiveSelf);
        Assert.Equal((staked - 1, false), (wall.riskGame.WinAmount, wall.winOverlay!.rays!.ActiveSelf));

        // The event ends while he looks at his win.
        HeartbeatTests.Beat(world.Client, "\"nothing\":0");
        RunUntil(() => !Event.Instance.IsActive);
        Assert.False(wall.over!.ActiveSelf);
        wall.Restart();
        Assert.True(wall.over.ActiveSelf);
    }

    [Fact]
    public void APathIsReadStepByStep()
    {
        using var world = new ClientWorld();
        var field = new SceneObject("field").AddComponent<FieldAnimator>();
        field.driver.AddRange(Enumerable.Range(0, 2).Select(_ => new SceneObject("driver", field.SceneObject).Box));
        field.PositionData = """[[[0,0],[10,20]],[[5,0],null,[5,40]]]""";
        field.MoveDriversToPosition(1);
        // Coordinates are scaled by 0.775 and y is turned round: 10, 20 becomes 7.75, -15.5. The
        // second driver's step is null, so it stays at 0.
        Assert.Equal((7.75f, -15.5f, 0), (field.driver[0].LocalPosition.X, field.driver[0].LocalPosition.Y, field.driver[1].LocalPosition.X));
        Assert.Throws<FormatException>((Action)(() => field.PositionData = "[]"));
        // The rejected data must leave the former paths in place. The first path has no step 2, so
        // its driver stays put, while the second goes to 40 × 0.775 = 31 downwards.
        field.MoveDriversToPosition(2);
        Assert.Equal((7.75f, -31), (field.driver[0].LocalPosition.X, field.driver[1].LocalPosition.Y));
    }

    [Fact]
    public void OnlyNewsOfMoreBugsAreTold()
    {
        using var world = new PlayerWorld(level: 3, typeof(Event));
        RunUntil(() => Event.Instance.MinBugs == 3);
        var parser = new Source.Events.RamsesBug.Network.RamsesBugParser();
        Push("other", 2);
        Assert.Equal(0, Event.Instance.BugsCollected);
        Push("ramses-bug", 2);
        // 57.9 percent is cut to 0.57, not rounded, and 3 - 2 bugs are missing. The message of
        // another type before it changed nothing.
        Assert.Equal((2, 0.57f, 1), (Event.Instance.BugsCollected, Event.Instance.BugProgress, Event.Instance.BugsMissing));
        RunUntil(() => App.Instance.Scenes.IsSceneOpen(Source.Core.Notifications.Notification.Address));
        Push("ramses-bug", 1);
        Assert.Equal(1, Event.Instance.BugsCollected);

        void Push(string type, int bugs) =>
            parser.ParseMessage(JObject.FromObject(new { payload = new { type, ballsCollected = bugs, ballsMin = 3, ballProgress = 57.9 } }));
    }
}
