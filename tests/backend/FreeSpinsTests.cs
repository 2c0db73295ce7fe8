/*
 * Plays free spins against a whole backend, from the booking to the last one used. A small feature
 * books them at the test's request; slot/open or the answer of a round then shows them under an
 * id, and a spin has to send that id to use one. The tests follow the ids, what is left and the
 * player's chips through lost answers, a restart, several batches that wait in turn, and the bot.
 */
using System.Text.Json.Nodes;
using Backend.Core;
using Backend.Features;
using static Tests.Backend.TestBackend;

namespace Tests.Backend;

public class FreeSpinsTests
{
    /// <summary>
    /// Books the spins through Goods, so they reach the player as a reward does, while the test
    /// chooses count, bet and game.
    /// </summary>
    private sealed class Giver : IFeature
    {
        public void Register(FeatureHost host) => host.Answer("test/give", call =>
        {
            host.Goods.Book(call.Player, host.Feature<SpecialSpins>().Spins((int)call.Number("count"), call.Number("bet"), game: call.Text("game")));
            return new { };
        });
    }

    private static Task<TestBackend> StartGiving() => Start(options => options with { Features = [new Giver()] });

    [Fact]
    public async Task They_are_played_as_shown_and_summed_up_over_lost_answers_and_restarts_and_then_the_own_bet_counts_again()
    {
        await using var backend = await StartGiving();
        var guest = await backend.SignIn();
        // Looks the player up at each call, so that after Restart the figure comes from the server
        // that runs then.
        long Chips() => backend.Server.FindPlayer(guest.PlayerId)!.Chips;
        await backend.Post("test/give", new { guest.SessionId, count = 3, bet = 10_000, game = "koi-garden" });
        var token = await backend.OpenGame(guest);
        var free = (await backend.Post("slot/open", new { token }))["free"]!;
        Assert.Equal((10_000, 3, 3), ((long)free["bet"]!, (int)free["left"]!, (int)free["total"]!));

        long won = 0, before = Chips();
        for (var spin = 1; spin <= 3; spin++)
        {
            var wanted = new { token, round = $"{spin}", bet = 2, free = (long)free["id"]! };
            // The fault lets the spin be played and loses its answer. The same request after the
            // restart must then tell the stored result: two left, and its win counted once.
            if (spin == 2)
            {
                backend.Server.Faults.Add(new Fault("slot/spin") { Times = 1, Drop = Drop.AfterWork });
                await Assert.ThrowsAsync<HttpRequestException>(() => backend.Post("slot/spin", wanted));
                await backend.Restart();
            }
            var round = await backend.Post("slot/spin", wanted);
            won += (long)round["win"]!;
            Assert.Equal((3 - spin, won), ((int)round["free"]!["left"]!, (long)round["free"]!["won"]!));
            Assert.Equal(spin < 3, round["next"] != null);
        }
        // No stake is missing here, neither the 500 of the bet sent along nor the 10,000 the spins
        // are worth.
        Assert.Equal(before + won, Chips());

        // Who still shows them elsewhere doesn't pay for it unawares.
        Assert.Equal(Refusal.NotAllowed, Code(await backend.Post("slot/spin", new { token, round = "4", bet = 2, free = (long)free["id"]! })));
        Assert.Null((await backend.Post("slot/afford", new { token }))["free"]);
        // Without an id the own bet counts again: number 2 stands for 500 chips.
        var paid = await backend.Post("slot/spin", new { token, round = "5", bet = 2 });
        Assert.Equal(before + won - 500 + (long)paid["win"]!, Chips());
    }

    [Fact]
    public async Task None_is_used_that_no_page_shows_and_what_was_begun_goes_on_first()
    {
        await using var backend = await StartGiving();
        var guest = await backend.SignIn();
        var token = await backend.OpenGame(guest);
        // Leaving out the id sends 0, as a page does that shows no free spins.
        async Task<JsonNode> Spin(string round, long free = 0) => await backend.Post("slot/spin", new { token, round, bet = 0, free });

        // They come while the page shows the player's own bet: this round is still his, and the page hears of them.
        await backend.Post("test/give", new { guest.SessionId, count = 2, bet = 500 });
        // Round "a" sends no id, so both spins must still be there afterwards, announced under
        // next.
        var round = await Spin("a");
        Assert.Null(round["free"]);
        var next = round["next"]!;
        Assert.Equal((500, 2), ((long)next["bet"]!, (int)next["left"]!));

        await Spin("b", (long)next["id"]!);
        await backend.Post("test/give", new { guest.SessionId, count = 5, bet = 5000, game = "koi-garden" });
        await backend.Post("test/give", new { guest.SessionId, count = 9, bet = 9000, game = "velvet-sevens" });
        // One spin of the first batch is left, and later batches may not push it aside. Once round
        // "c" has used it, the 5000 batch for this game follows.
        Assert.Equal((long)next["id"]!, (long)(await backend.Post("slot/open", new { token }))["free"]!["id"]!);
        round = await Spin("c", (long)next["id"]!);
        Assert.Equal((0, 5000), ((int)round["free"]!["left"]!, (long)round["next"]!["bet"]!));

        // The bot uses them only when it is told to, then all of them, whichever game they are for, and says how many.
        await backend.Post("test/give", new { guest.SessionId, count = 4, bet = 500 });
        // Waiting are 5 + 9 + 4 = 18 spins. The first run must leave them alone; the second uses
        // them up within its 25 spins, not on top of these.
        foreach (var useFreeSpins in new[] { false, true })
        {
            await backend.Post("idleslot/start", new { guest.SessionId, bet = 100, spins = 25, useFreeSpins });
            for (var i = 0; i < 27; i++) backend.Clock.Advance(TimeSpan.FromSeconds(2));
            var run = (await backend.Post("idleslot/stats", new { guest.SessionId }))["data"]!;
            Assert.Equal((25, useFreeSpins ? 18 : 0), ((int)run["spins"]!, (int)run["freeSpins"]!));
        }
        Assert.Null((await backend.Post("slot/open", new { token }))["free"]);
    }
}
