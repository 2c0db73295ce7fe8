/*
 * Checks what is left of a session played under a wrong clock once the time is right again.
 * PlayWithWrongClock is the common step: it shifts backend.Clock, restarts, asks the paths that
 * depend on time, shifts back and restarts once more. Each test then goes on from the corrected
 * time and looks at gifts, login days, events, passes, packets or slots. Since the player's state
 * outlives both restarts, times stored under the wrong clock are still there to be dealt with.
 */
using System.Text.Json.Nodes;
using Backend.Core;
using Backend.Features;
using static Tests.Backend.TestBackend;

namespace Tests.Backend;

/// <summary>The machine's clock was wrong for one session and was then put right: an empty battery, a second system.</summary>
public class ClockTests
{
    /// <summary>
    /// A positive number of days puts the clock ahead, a negative one behind. What is passed as
    /// meanwhile runs after the requests and before the clock is corrected, so it too is booked at
    /// the wrong time.
    /// </summary>
    private static async Task PlayWithWrongClock(TestBackend backend, Guest guest, int days, Action? meanwhile = null)
    {
        backend.Clock.Advance(TimeSpan.FromDays(days));
        await backend.Restart();
        foreach (var path in (string[])["heartbeat", "daily-login-bonus/userLogin", "daily-login-bonus/collectReward", "bonuses/triggerDailyShopBonus",
            "plus-calendar/calendar/get", "bonus", "prizetool/open", "match-three/get"])
        {
            await Ask(backend, guest, path);
        }
        meanwhile?.Invoke();
        // The shift is undone except for ten minutes of play: with 30 the clock goes 30 days
        // forward and 30 days less ten minutes back, with -5 the other way round. Either way it
        // ends ten minutes after the start.
        backend.Clock.Advance(TimeSpan.FromDays(-days) + TimeSpan.FromMinutes(10));
        await backend.Restart();
    }

    private static Task<JsonNode> Ask(TestBackend backend, Guest guest, string path) => backend.Post(path, new { guest.SessionId, type = "magicwheel" });

    [Fact]
    public async Task The_next_day_still_has_its_gifts()
    {
        await using var backend = await Start();
        var guest = await backend.SignIn();
        await PlayWithWrongClock(backend, guest, 30);
        // The gifts were last taken on day 30 by the wrong clock, and it is now day 2. If that
        // later date still counted, nothing would be paid for four weeks.
        backend.Clock.Advance(TimeSpan.FromDays(2));
        await Ask(backend, guest, "daily-login-bonus/userLogin");
        foreach (var path in (string[])["daily-login-bonus/collectReward", "bonuses/triggerDailyShopBonus", "bonus"])
        {
            // The balance is read anew for each path, so a gift that pays nothing can't hide
            // behind the one before it. The path is also the message of a failed assertion.
            long before = backend.Server.FindPlayer(guest.PlayerId)!.Chips;
            await Ask(backend, guest, path);
            Assert.True(backend.Server.FindPlayer(guest.PlayerId)!.Chips > before, path);
        }
    }

    [Fact]
    public async Task Days_in_a_row_stay_in_a_row()
    {
        await using var backend = await Start();
        var guest = await backend.SignIn();
        await Ask(backend, guest, "daily-login-bonus/userLogin");
        await PlayWithWrongClock(backend, guest, -5);
        backend.Clock.Advance(TimeSpan.FromDays(1));
        // This is the third userLogin: one on the first day, one five days earlier by the wrong
        // clock, and this one a day after the correction. The step back must count as a day in the
        // row and not break it.
        var chain = (await Ask(backend, guest, "daily-login-bonus/userLogin"))["data"]!;
        Assert.Equal((3, false), ((int)chain["currentDay"]!, (bool)chain["brokenChain"]!));
    }

    [Fact]
    public async Task Events_end_at_their_time()
    {
        await using var backend = await Start(options => options with { EventsTakeTurns = true });
        var guest = await backend.SignIn();
        await PlayWithWrongClock(backend, guest, 30);
        // An event planned under the wrong clock would end about 30 days from now. The limit of
        // half an hour applies to all three slugs, because the "or" belongs to the pattern and
        // binds before "&&".
        var latest = backend.Clock.GetUtcNow().AddMinutes(30).ToUnixTimeSeconds();
        Assert.DoesNotContain((await Ask(backend, guest, "heartbeat"))["events"]!.AsArray(),
            entry => (string)entry!["slug"]! is "the-wall" or "penthouse-party" or "biggest-winner2" && (long)entry["end"]! > latest);
    }

    [Theory]
    [InlineData(30)]
    [InlineData(-1)]
    public async Task A_season_pass_that_was_paid_is_still_there(int days)
    {
        // The insider is handed to the backend as a feature, and its Host then lets the test book
        // a reward straight to a player. With 30 the pass is looked at long after its purchase,
        // with -1 before it.
        var insider = new RoundTasksTests.Insider();
        await using var backend = await Start(options => options with { Features = [insider] });
        var guest = await backend.SignIn();
        backend.Server.Change(guest.PlayerId, player => insider.Host.Goods.Book(player, new Reward("season-pass")));
        await PlayWithWrongClock(backend, guest, days);
        Assert.True((bool)(await Ask(backend, guest, "plus-calendar/calendar/get"))["data"]!["plusEnabled"]!);
    }

    [Fact]
    public async Task What_comes_every_hour_is_there_within_the_hour()
    {
        await using var backend = await Start();
        var guest = await backend.SignIn();
        await PlayWithWrongClock(backend, guest, 30);
        // The last packet was opened 30 days ahead of the corrected time, yet an hour must be
        // enough for the next. The set drops repeated ids, so a packet that was not renewed leaves
        // fewer than three.
        backend.Clock.Advance(TimeSpan.FromHours(1));
        var packets = new HashSet<string>();
        for (var i = 0; i < 3; i++)
        {
            packets.Add((string)(await Ask(backend, guest, "prizetool/open"))["open"]!["id"]!);
            backend.Clock.Advance(TimeSpan.FromHours(1));
        }
        Assert.Equal(3, packets.Count);
    }

    [Fact]
    public async Task A_leap_ahead_gives_nothing_twice_and_takes_nothing_that_was_paid()
    {
        var insider = new RoundTasksTests.Insider();
        await using var backend = await Start(options => options with { Features = [insider] });
        var guest = await backend.SignIn();
        Give(new Reward("goldenslot") { SubType = "koi-garden" }, new Reward(Loyalty.Points, 2_000));
        await Ask(backend, guest, "loyalty/claimSurprise");
        await PlayWithWrongClock(backend, guest, 30, () =>
        {
            Give(new Reward("goldenslot") { SubType = "clover-lane" });
            // The callback is a plain Action, so the claim is waited for here; otherwise the clock
            // could be put back before it is done.
            Ask(backend, guest, "loyalty/claimSurprise").Wait();
        });
        // Counted after the leap, so a claim under the wrong clock may have paid, but the next one
        // at the right time must add nothing. Both slots, the one booked before and the one booked
        // during the leap, have to remain.
        var jokers = Jokers();
        await Ask(backend, guest, "loyalty/claimSurprise");
        Assert.Equal(jokers, Jokers());
        Assert.Equal(["clover-lane", "koi-garden"], (await Ask(backend, guest, "golden-slots/get"))["data"]!["slots"]!.AsObject().Select(slot => slot.Key).Order());

        int Jokers() => backend.Server.FindPlayer(guest.PlayerId)!.Jokers;
        void Give(params Reward[] rewards) => backend.Server.Change(guest.PlayerId, player => insider.Host.Goods.Book(player, rewards));
    }
}
