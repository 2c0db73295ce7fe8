/*
 * Tries the ground that features build on, mostly with small sample features registered for one
 * test. Features answer requests, book goods and hook into rounds and heartbeats through their
 * FeatureHost; the tests drive them by requests and by moving the clock. Some tests restart the
 * backend, or start another on the same files, to show that events end once and a failed start
 * leaves nothing behind. The last test puts a feature that throws beside one that works.
 */
using System.Text.RegularExpressions;
using Backend.Core;
using Tests.Backend.Samples;
using static Tests.Backend.TestBackend;

namespace Tests.Backend;

/// <summary>What all features stand on: rounds, goods, days and events.</summary>
public class GroundTests
{
    [Fact]
    public async Task Progress_counts_each_round_once_and_its_prize_comes_by_the_end_of_the_event()
    {
        await using var backend = await Start(options => options with { Features = [new StarTrail()], Events = ["star-trail"], Draw = Unlucky });
        var (collects, forgets) = (await backend.SignIn("a"), await backend.SignIn("b"));
        foreach (var guest in new[] { collects, forgets })
        {
            var token = await backend.OpenGame(guest);
            // Sends 29 rounds twice each. If repeats counted, the prize would be within reach long
            // before the thirtieth round, and the refusal below would fail.
            for (var i = 0; i < 58; i++) await backend.Post("slot/spin", new { token, round = $"{i / 2}", bet = 0 });
            Assert.Equal(Refusal.NotAllowed, Code(await backend.Post("star-trail/collect", new { guest.SessionId })));
            await backend.Post("slot/spin", new { token, round = "last", bet = 0 });
        }
        Assert.Equal(7000, (long)(await backend.Post("star-trail/collect", new { collects.SessionId }))["reward"]!["amount"]!);

        // The end finds nobody there; both are paid once, whoever starts the backend how often.
        backend.Clock.Advance(TimeSpan.FromHours(5));
        await backend.Restart();
        await backend.Restart();
        // Both end with the same balance: thirty stakes of 100 paid, 7000 received. One has
        // collected it himself, the other gets it at the end, and the two restarts add nothing.
        foreach (var guest in new[] { collects, forgets })
            Assert.Equal(100_000 - 30 * 100 + 7000, backend.Server.FindPlayer(guest.PlayerId)!.Chips);
    }

    /// <summary>
    /// Ten rounds at 500 make 5000 points, enough for the first of ten places. The prize needs no
    /// request: it is booked when the half hour is over, so the board is read one minute earlier.
    /// </summary>
    [Fact]
    public async Task A_leaderboard_pays_the_player_his_place_among_companions()
    {
        await using var backend = await Start(options => options with { Features = [new CloverCup()], Events = ["clover-cup"], Draw = Unlucky });
        var guest = await backend.SignIn();
        var token = await backend.OpenGame(guest);
        for (var i = 0; i < 10; i++) await backend.Post("slot/spin", new { token, round = $"{i}", bet = 2 });
        backend.Clock.Advance(TimeSpan.FromMinutes(29));
        var board = (await backend.Post("clover-cup/board", new { guest.SessionId }))["board"]!.AsArray();
        Assert.Equal((10, guest.PlayerId, 5000), (board.Count, (string?)board[0]!["id"], (long)board[0]!["points"]!));
        backend.Clock.Advance(TimeSpan.FromMinutes(1));
        Assert.Equal(95_000 + CloverCup.Prize(1).Amount, backend.Server.FindPlayer(guest.PlayerId)!.Chips);
    }

    [Fact]
    public async Task A_short_day_passes_for_everything_daily()
    {
        await using var backend = await Start(options => options with { Features = [new MorningCup()], Day = BackendOptions.ReadTime("3m") });
        var guest = await backend.SignIn();
        // Minutes to wait, then the days in a row expected. With a day of three minutes, waiting
        // six skips one, and the count begins again at 1.
        foreach (var (wait, days) in new[] { (0, 1), (3, 2), (3, 3), (6, 1) })
        {
            backend.Clock.Advance(TimeSpan.FromMinutes(wait));
            Assert.Equal(days, (int)(await backend.Post("morning-cup/drink", new { guest.SessionId }))["days"]!);
            Assert.Equal(Refusal.NotAllowed, Code(await backend.Post("morning-cup/drink", new { guest.SessionId })));
            // The shop bonus follows the same short day, so it is there again at each step.
            Assert.True((long)(await backend.Post("bonuses/triggerDailyShopBonus", new { guest.SessionId }))["bonus"]!["booked"]! > 0);
        }
    }

    [Fact]
    public async Task Every_event_has_its_turn_within_two_hours_and_keeps_its_data_meanwhile()
    {
        await using var backend = await Start(options => options with { Features = [new StarTrail(), new CloverCup()], EventsTakeTurns = true });
        var guest = await backend.SignIn();
        // Keeps, for each event, the different texts its entry had. Data that changed during a
        // turn would add more texts than there were turns.
        var turns = new Dictionary<string, HashSet<string>>();
        for (var minute = 0; minute < 120; minute++)
        {
            foreach (var entry in (await backend.Post("heartbeat", new { guest.SessionId }))["events"]!.AsArray())
            {
                var name = (string)entry!["event_type"]!;
                if (!turns.TryGetValue(name, out var seen)) turns[name] = seen = [];
                seen.Add(entry.ToJsonString());
            }
            backend.Clock.Advance(TimeSpan.FromMinutes(1));
        }
        // At least one turn, so nobody waits longer than two hours, and at most two. An event that
        // did not come at all would fail at the lookup.
        foreach (var name in new[] { "star-trail", "clover-cup" }) Assert.InRange(turns[name].Count, 1, 2);
        // A misspelt event name stops the start instead of being ignored.
        await Assert.ThrowsAsync<ArgumentException>(() => Start(options => options with { Events = ["star-trial"] }));
    }

    [Fact]
    public async Task Two_programs_on_the_same_files_end_each_turn_once()
    {
        var ended = 0;
        var log = new List<string>();
        // Kept from the first start, so that the second backend gets the very same options, and
        // with them the same files and the same counter.
        BackendOptions? options = null;
        await using var backend = await Start(usual => options = usual with
        {
            Features = [new Feature(host => host.TakeTurns("tide", static _ => new { }).Ended += () => ended++)], EventsTakeTurns = true, LogFailure = log.Add,
        });
        await using var other = await LocalBackend.StartAsync(options!);
        for (var minute = 0; minute < 1000; minute += 5) backend.Clock.Advance(TimeSpan.FromMinutes(5));
        // Ten turns end in 1000 minutes. Both programs count into ended, so a turn ended by each
        // of them would show as more; the joined log names the failure if there was one.
        Assert.Equal((10, ""), (ended, string.Join('\n', log)));
    }

    /// <summary>
    /// The first start creates a table and then fails; the second creates the same table and must
    /// succeed. That works only if the failed start has taken its table back.
    /// </summary>
    [Fact]
    public async Task A_start_that_breaks_off_leaves_the_files_as_they_were()
    {
        await using var backend = await Start();
        foreach (var isFull in new[] { true, false })
        {
            var feature = new Feature(host =>
            {
                host.Database.Run("create table halves (id integer)"); // fails when it is there
                if (isFull) throw new IOException("The disk is full.");
            });
            var start = LocalBackend.StartAsync(new BackendOptions { DataFolder = backend.Folder, Features = [feature] });
            if (isFull) await Assert.ThrowsAsync<IOException>(() => start);
            else await (await start).DisposeAsync();
        }
    }

    [Fact]
    public async Task Goods_are_offered_only_when_somebody_can_use_them_and_nobody_owes_any()
    {
        FeatureHost host = null!;
        await using var backend = await Start(options => options with
        {
            Features = [new JokerStall(), new Feature(its =>
            {
                // Filled in while the backend starts, so host may be used only after Start has
                // returned.
                host = its;
                its.Answer("test/book", call =>
                {
                    // Nobody has a use for a moonstone here, so the offer passes to the two
                    // jokers, which the stall takes. With the moonstone alone there is nothing to
                    // fall back on, and Offer throws.
                    var reward = its.Goods.Offer(new Reward("moonstone"), new Reward("currency", 2) { Currency = "jackpotJoker" });
                    its.Goods.Book(call.Player, reward, tellAfter: TimeSpan.FromSeconds(3));
                    return reward;
                });
            })],
        });
        Assert.Throws<ArgumentException>(() => host.Goods.Offer(new Reward("moonstone")));
        var guest = await backend.SignIn();
        using var client = await backend.Listen(guest);
        Assert.Equal(10, await Jokers());
        await backend.Post("test/book", new { guest.SessionId });
        // Booked at once but told three seconds later, so the next message shows 10 + 2.
        backend.Clock.Advance(TimeSpan.FromSeconds(3));
        Assert.Equal(12, await Jokers());
        // Six purchases at two jokers each lead from 12 to 0; the seventh is refused.
        for (var jokers = 10; jokers >= 0; jokers -= 2)
        {
            Assert.Equal(jokers, (int)(await backend.Post("joker-stall/buy", new { guest.SessionId }))["jokers"]!);
            while (await Jokers() != jokers) ;
        }
        Assert.Equal(Refusal.NotAllowed, Code(await backend.Post("joker-stall/buy", new { guest.SessionId })));

        // Takes the next message from the client, so each call uses one up. That is why the loop
        // above reads on until the expected number comes.
        async Task<int> Jokers() => (int)(await client.Next())!.Value.Payload["user"]!["jackpotJoker"]!;
    }

    [Fact]
    public async Task A_faulty_feature_is_named_and_keeps_nobody_from_playing()
    {
        var log = new List<string>();
        var wins = new List<SlotRound>();
        await using var backend = await Start(options => options with
        {
            Features = [new FaultyFeature(), new Feature(host =>
            {
                host.WritingHeartbeat += (_, heartbeat) => heartbeat["user"]!["mood"] = "good";
                // Doubles as a check of the undoing: had the faulty feature's bet of 1,000,000
                // stayed, this would not see 500 and the round would cost chips.
                host.RoundStarting += round => round.IsFree = round.Bet == 500;
                host.RoundPlayed += wins.Add;
                host.Answer("memory", call => new { isKept = host.Players.Recall<string>(call.Player, nameof(FaultyFeature)) != null });
            })],
            LogFailure = log.Add,
        });
        var guest = await backend.SignIn();
        var heartbeat = await backend.Post("heartbeat", new { guest.SessionId });
        Assert.Equal(("good", guest.PlayerId), ((string?)heartbeat["user"]!["mood"], (string?)heartbeat["user"]!["id"]));
        Assert.NotNull(heartbeat["dailyShopBonus"]);
        // Picks the exception's text out of each line that begins with the faulty feature's name;
        // repeated failures count once.
        Assert.Equal(["event", "heartbeat", "settings"], log.Select(line => Regex.Match(line, $"^{nameof(FaultyFeature)} .*: (\\w+)").Groups[1].Value).Distinct().Order());

        log.Clear();
        var token = await backend.OpenGame(guest);
        var win = (long)(await backend.Post("slot/spin", new { token, round = "a", bet = 2 }))["win"]!;
        var round = Assert.Single(wins);
        Assert.Equal((500, win, 15, "koi-garden"), (round.Bet, round.Win, round.Picture.Count, round.Game.Slug));
        // The round was free, and what the faulty feature did before it fell is undone.
        Assert.Equal(100_000 + win, backend.Server.FindPlayer(guest.PlayerId)!.Chips);
        Assert.False((bool)(await backend.Post("memory", new { guest.SessionId }))["isKept"]!);
        // One failure at the start of the round and one after it was played.
        Assert.Equal(2, log.Count);
    }

    /// <summary>The last symbol everywhere wins nothing but the smallest prize; these draws win nothing at all.</summary>
    private static Func<int, int> Unlucky
    {
        // Each use gets a counter of its own, so one backend's draws do not shift another's.
        get
        {
            var drawn = 0;
            // Of a hundred sides, three draws in a row give the same number: 0, 0, 0, 20, 20, 20
            // and so on to 80, then from 0 again after fifteen, the size of a picture. Other draws
            // give 0, so no jackpot falls.
            return sides => sides == 100 ? drawn++ / 3 % 5 * 20 : 0;
        }
    }

    /// <summary>
    /// Lets a test write a feature as a lambda, next to what it expects of it.
    /// </summary>
    private sealed class Feature(Action<FeatureHost> register) : IFeature
    {
        public void Register(FeatureHost host) => register(host);
    }

    /// <summary>
    /// Throws at each place it hooks into, with a text of its own by which the log tells them
    /// apart. In rounds it changes something first, so that the test can see whether a failure
    /// takes the change back.
    /// </summary>
    private sealed class FaultyFeature : IFeature
    {
        public void Register(FeatureHost host)
        {
            host.RunEvent(_ => throw new InvalidOperationException("event"));
            host.WritingHeartbeat += (_, _) => throw new InvalidOperationException("heartbeat");
            host.WritingSettings += _ => throw new InvalidOperationException("settings");
            host.RoundStarting += round =>
            {
                if (round.IsFree) return;
                (round.IsFree, round.Bet) = (true, 1_000_000);
                throw new InvalidOperationException("start");
            };
            host.RoundPlayed += round =>
            {
                // Chips and a remembered word are both written before the exception, and both have
                // to be gone afterwards.
                host.Goods.Book(round.Player, Reward.Chips(5));
                host.Players.Remember(round.Player, nameof(FaultyFeature), "gone");
                throw new InvalidOperationException("round");
            };
        }
    }
}
