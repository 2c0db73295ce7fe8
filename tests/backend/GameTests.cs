/*
 * Plays the slot games through the backend's requests and checks what is booked, what is answered
 * and what the listening client hears. A test mostly signs in a guest, opens a game for its token
 * and spins with it; the round name makes a request repeatable, and bet is a place in
 * SlotMachine.Bets, not an amount. Where chance matters, Draw is replaced so that results are
 * known beforehand. Time passes by moving the backend's clock. Other tests cover the lobby, pay
 * tables, pictures, jackpots and what a status opens.
 */
using Backend.Core;
using Backend.Features;
using Backend.Games;
using static Tests.Backend.TestBackend;

namespace Tests.Backend;

public class GameTests
{
    [Fact]
    public async Task Rounds_sent_at_once_and_twice_are_each_booked_once()
    {
        await using var backend = await Start();
        var guest = await backend.SignIn();
        var token = await backend.OpenGame(guest);

        // Neighbours share a name: requests 0 and 1 are both round "0", 58 and 59 both round "29".
        // That makes 60 requests for 30 rounds, in flight together.
        var answers = await Task.WhenAll(Enumerable.Range(0, 60)
            .Select(i => backend.Post("slot/spin", new { token, round = $"{i / 2}", bet = 3 })));

        // Both answers to a round must be the same text, so 60 answers shrink to 30. Wins are then
        // added up from the even requests alone, to count a round once.
        var rounds = answers.Select(answer => answer.ToJsonString()).Distinct().ToList();
        Assert.Equal(30, rounds.Count);
        var won = answers.Where((_, i) => i % 2 == 0).Sum(answer => (long)answer["win"]!);
        var player = backend.Server.FindPlayer(guest.PlayerId)!;
        Assert.Equal(2, player.Level);
        // Thirty stakes of 1000 also carry the guest to level 2, whose reward is part of the
        // balance.
        Assert.Equal(100_000 - 30 * 1000 + won + Levels.Reward(2), player.Chips);
    }

    [Fact]
    public async Task A_round_whose_answer_got_lost_is_told_later_even_after_a_restart()
    {
        await using var backend = await Start();
        var guest = await backend.SignIn();
        var token = await backend.OpenGame(guest);
        backend.Server.Faults.Add(new Fault("slot/spin") { Drop = Drop.AfterWork });
        await Assert.ThrowsAsync<HttpRequestException>(() => backend.Post("slot/spin", new { token, round = "a", bet = 3 }));
        // Read before the restart: the lost round is already booked by now, and sending it again
        // may change nothing.
        var chips = backend.Server.FindPlayer(guest.PlayerId)!.Chips;

        await backend.Restart();
        var win = (long)(await backend.Post("slot/spin", new { token, round = "a", bet = 3 }))["win"]!;
        // One comparison holds two claims: the balance before the restart already contained the
        // win that is told later, and the repeated request neither took another 1000 nor paid
        // twice.
        Assert.Equal((99_000 + win, 99_000 + win), (chips, backend.Server.FindPlayer(guest.PlayerId)!.Chips));
    }

    [Fact]
    public async Task No_round_is_played_that_the_player_may_not_or_cannot_pay()
    {
        await using var backend = await Start();
        var guest = await backend.SignIn();
        // A game that exists but is not open yet is refused differently from one that does not
        // exist.
        Assert.Equal(Refusal.NotAllowed, Code(await backend.Post("play", new { guest.SessionId, gameId = "pearl-lagoon" })));
        Assert.Equal(Refusal.BadRequest, Code(await backend.Post("play", new { guest.SessionId, gameId = "unheard-of" })));

        var token = await backend.OpenGame(guest);
        var tooMuch = SlotMachine.Bets.Length - 1;
        // The highest bet exists but is not allowed to a new guest; -1 and 1000 lie outside the
        // list of bets.
        foreach (var (bet, code) in new[] { (tooMuch, Refusal.NotAllowed), (-1, Refusal.BadRequest), (1000, Refusal.BadRequest) })
            Assert.Equal(code, Code(await backend.Post("slot/spin", new { token, round = "a", bet })));
        // The session id is no game token, so it cannot be used to spin.
        Assert.Equal(Refusal.SessionExpired, Code(await backend.Post("slot/spin", new { token = guest.SessionId, round = "a", bet = 0 })));
        Assert.Equal(100_000, backend.Server.FindPlayer(guest.PlayerId)!.Chips);
    }

    /// <summary>
    /// Games with fewer than two jackpots have low icons, two of which share a column; the others
    /// fill one alone. Low, low, high fits, while low, high, low would leave a hole beneath the
    /// first.
    /// </summary>
    [Fact]
    public async Task Rows_begin_with_what_the_player_can_open_and_leave_no_gap_before_a_high_icon()
    {
        await using var backend = await Start();
        var guest = await backend.SignIn();
        var games = (await backend.Post("games/getAllGames", new { guest.SessionId }))["getAllGames"]!.AsArray().ToDictionary(game => (string)game!["slug"]!);
        var rows = (await backend.Post("games/lobbyClusters", new { guest.SessionId }))["lobbyClusters"]!.AsObject();
        Assert.All(rows, row =>
        {
            var half = false;
            var slugs = row.Value!.AsArray().Select(slug => (string)slug!).ToList();
            // High games that close the row are exempt, since no later low icon could fill the
            // half column before them.
            var isLast = slugs.AsEnumerable().Reverse().TakeWhile(slug => games[slug]!["jackpots"]!.AsArray().Count > 1).ToHashSet();
            foreach (var slug in slugs)
                if (games[slug]!["jackpots"]!.AsArray().Count < 2) half = !half;
                else Assert.True(!half || isLast.Contains(slug), $"{slug} in {row.Key}");
            Assert.Equal(1, (int)games[slugs[0]]!["unlockLevel"]!);
        });
        // Together the two rows must hold as many entries as there are games, so a game that is
        // missing or listed twice in them shows up here.
        Assert.Equal(games.Count, rows["all"]!.AsArray().Count + rows["flash"]!.AsArray().Count);
    }

    /// <summary>
    /// Messages are read in the order they are sent, so the order of the assertions is part of the
    /// test: first the bet with the reduced balance, then the win, and the level after the page has
    /// reported the reels as shown.
    /// </summary>
    [Fact]
    public async Task The_client_hears_of_the_bet_then_of_the_win_and_later_of_the_new_level()
    {
        await using var backend = await Start(options => options with { Draw = _ => 0 }); // the best symbol everywhere
        var guest = await backend.SignIn();
        var token = await backend.OpenGame(guest);
        using var client = await backend.Listen(guest);
        Assert.Equal(10, (int)(await client.Next("payload"))["user"]!["jackpotJoker"]!);
        await backend.Post("slot/open", new { token });
        // A new guest begins with a bet of 1000, told when the page opens the slot.
        Assert.Equal(1000, (long)(await client.Next("payload"))["round"]!["betAmount"]!);

        var win = (long)(await backend.Post("slot/spin", new { token, round = "a", bet = 7 }))["win"]!;
        Assert.True(win > 0);

        var bet = (await client.Next("payload"));
        // While the win is not told yet, winAmount is -1; bet number 7 is 25,000, already taken
        // from the 100,000.
        Assert.Equal((-1, 25_000), ((long)bet["winAmount"]!, (long)bet["round"]!["betAmount"]!));
        Assert.Equal((75_000, 1), ((long)bet["user"]!["wallet"]!["chips"]!, (int)bet["user"]!["level"]!));
        var won = (await client.Next("payload"));
        Assert.Equal((win, 75_000 + win), ((long)won["winAmount"]!, (long)won["user"]!["wallet"]!["chips"]!));

        await backend.Post("slot/shown", new { token });
        var level = (await client.Next("payload"))["user"]!;
        // The level's reward appears in the balance with this message; the one before still showed
        // the win without it.
        Assert.Equal((2, 75_000 + win + Levels.Reward(2)), ((int)level["levelUp"]!["newLevel"]!, (long)level["wallet"]!["chips"]!));

        // A page that is closed meanwhile shows nothing, and the player learns of his level all the same.
        await backend.Post("slot/spin", new { token, round = "b", bet = 9 });
        // No slot/shown is sent this time, so the passing of time has to release the news.
        backend.Clock.Advance(TimeSpan.FromSeconds(7));
        // Messages about the bet and the win come before it and are skipped.
        do level = (await client.Next("payload"))["user"]!;
        while (level["levelUp"] == null);
        Assert.Equal(3, (int)level["levelUp"]!["newLevel"]!);
    }

    [Fact]
    public async Task A_chosen_bet_is_told_at_once_and_lasts_when_the_page_has_to_start_again()
    {
        await using var backend = await Start();
        var guest = await backend.SignIn();
        var token = await backend.OpenGame(guest);
        using var client = await backend.Listen(guest);
        await client.Next("payload");
        await backend.Post("slot/bet", new { token, bet = 0 });
        var payload = (await client.Next("payload"));
        // Choosing number 0 announces 100 chips and costs nothing; the purse stays full.
        Assert.Equal((100, 100_000), ((long)payload["round"]!["betAmount"]!, (long)payload["user"]!["wallet"]!["chips"]!));
        Assert.Equal(0, (int)(await backend.Post("slot/open", new { token }))["bet"]!);
    }

    [Fact]
    public async Task Every_game_begins_with_the_bet_that_was_last_chosen_whatever_the_purse_holds()
    {
        await using var backend = await Start();
        var guest = await backend.SignIn();
        await backend.Post("slot/bet", new { token = await backend.OpenGame(guest), bet = 2 });
        // Riches must not raise the bet: it stays at number 2, which is 500, also after a restart
        // and in another game.
        backend.Server.Change(guest.PlayerId, player => player.Earn(50_000_000));
        await backend.Restart();
        Assert.Equal((2, "200 500 1000 2500 500000"), await Begin("midnight-orchard"));

        // What was laid down in the popup counts, too; but never more than he has.
        await backend.Post("play", new { guest.SessionId, gameId = "midnight-orchard", defaultBet = 500_000 });
        Assert.Equal((11, "50000 100000 250000 500000 1000000"), await Begin("midnight-orchard"));
        // Leaves exactly 6000 chips. The 500,000 can no longer be paid, so the bet drops to 5000,
        // number 5, and no suggestion lies above that.
        backend.Server.Change(guest.PlayerId, player => player.TryPay(player.Chips - 6000));
        Assert.Equal((5, "2500 5000"), await Begin("velvet-sevens"));

        // Starts a game as the lobby does, then opens its page. The suggestions come from the
        // first answer, the number of the bet from the second.
        async Task<(int, string)> Begin(string gameId)
        {
            var session = (await backend.Post("play", new { guest.SessionId, gameId }))["gameSession"]!;
            return ((int)(await backend.Post("slot/open", new { token = (string)session["token"]! }))["bet"]!, string.Join(' ', session["suggestedBetSizes"]!.AsArray()));
        }
    }

    [Fact]
    public async Task Who_cannot_pay_his_bet_learns_which_he_can_pay_and_without_any_where_chips_come_from()
    {
        await using var backend = await Start();
        var guest = await backend.SignIn();
        var token = await backend.OpenGame(guest);
        using var client = await backend.Listen(guest);
        // With 450 chips the best bet is 200, number 1, as the next is 500. With 99 not even the
        // lowest bet of 100 can be paid, which is told as -1.
        foreach (var (chips, bet) in new[] { (450, 1), (99, -1) })
        {
            backend.Server.Change(guest.PlayerId, player => player.TryPay(player.Chips - chips));
            Assert.Equal(bet, (int)(await backend.Post("slot/afford", new { token }))["highest"]!);
        }
        // Help comes first; after it the next one has to wait.
        Assert.Equal(1, (int)(await client.Next("bailout2"))["step"]!);
        // Collecting twice pays once: 99 + 10,000 = 10,099.
        for (var i = 0; i < 2; i++) await backend.Post("bailout2/collect", new { guest.SessionId });
        Assert.Equal(10_099, backend.Server.FindPlayer(guest.PlayerId)!.Chips);
        // With the purse emptied again so soon, the client is sent to out-of-chips instead of
        // getting a second bailout.
        backend.Server.Change(guest.PlayerId, player => player.TryPay(10_099));
        await backend.Post("slot/afford", new { token });
        await client.Next("out-of-chips");
    }

    /// <summary>
    /// Reads the amount of the first jackpot of velvet-sevens from the answer to play. No spin is
    /// made, so asking adds no stake to it.
    /// </summary>
    private static async Task<long> GrandJackpot(TestBackend backend, Guest guest)
    {
        var play = await backend.Post("play", new { guest.SessionId, gameId = "velvet-sevens" });
        return (long)play["gameSession"]!["jackpots"]![0]!["amount"]!;
    }

    /// <summary>
    /// Follows one jackpot from growth to payment. The wheel's result is fixed when the round is
    /// played, but the chips are booked when the player collects, so it has to outlast a restart in
    /// between and be paid once.
    /// </summary>
    [Fact]
    public async Task A_jackpot_grows_with_time_and_a_wheel_that_waits_for_its_player_pays_a_part_of_it_once()
    {
        await using var backend = await Start(options => options with { Draw = sides => sides - 1 }); // every jackpot falls
        var guest = await backend.SignIn();
        var start = await GrandJackpot(backend, guest);
        backend.Clock.Advance(TimeSpan.FromDays(1));
        var grown = await GrandJackpot(backend, guest);
        // A day adds a tenth; the tolerance of one chip allows for rounding.
        Assert.Equal(start * 1.1, grown, 1.0);

        var token = await backend.OpenGame(guest, "velvet-sevens");
        using var client = await backend.Listen(await backend.SignIn());
        var round = await backend.Post("slot/spin", new { token, round = "a", bet = 0 });
        Assert.Equal("grand", (string?)round["jackpot"]);
        // The wheel waits for the reels, and pays when its player collects.
        await backend.Post("slot/shown", new { token });
        var wheel = (await client.Next("jackpotWheel"))["data"]!;
        var (won, all) = ((long)wheel["amount"]!, (long)wheel["jackpotAmount"]!);
        // The stake of 100 added one chip before the jackpot fell. Field 0 of the wheel shows the
        // whole jackpot; Draw picks the last side, so the field won is number 11 of twelve.
        Assert.Equal((grown + 1, all, won), (all, (long)wheel["wheelValues"]![0]!, (long)wheel["wheelValues"]![11]!));
        // What was won has left the jackpot, which still may not sink below the amount it started
        // with.
        Assert.InRange(await GrandJackpot(backend, guest), start, grown + 1 - won);
        var before = backend.Server.FindPlayer(guest.PlayerId)!.Chips;
        await backend.Restart();
        var heartbeat = await backend.Post("heartbeat", new { guest.SessionId });
        Assert.Equal(won, (long)heartbeat["jackpotV2"]!["amount"]!);
        // The second collect, a minute later, gets the same balance and books nothing more.
        for (var i = 0; i < 2; i++)
        {
            var answer = await backend.Post("jackpot-wheel/collect", new { guest.SessionId, gameId = "velvet-sevens" });
            Assert.Equal(before + won, (long)answer["balance"]!);
            backend.Clock.Advance(TimeSpan.FromMinutes(1));
        }
        Assert.Null((await backend.Post("heartbeat", new { guest.SessionId }))["jackpotV2"]);
        var winners = await backend.Post("jackpot/score", new { guest.SessionId, gameId = "velvet-sevens" });
        Assert.Equal(won, (long)winners["gameSession"]!["scores"]![0]!["winAmount"]!);
    }

    /// <summary>Whoever plays for more is not held up more often, and gets the same part of his bets back.</summary>
    [Fact]
    public async Task At_every_bet_jackpots_pay_about_three_chips_of_a_hundred_and_a_wheel_is_rare()
    {
        const int Fields = 12;
        var (inside, field) = (new RoundTasksTests.Insider(), 0);
        // The lambda reads field at each draw, so the loop below can put the wheel on a field of
        // its choice. Draws with another number of sides give 0.
        await using var backend = await Start(options => options with { Features = [inside], Draw = sides => sides == Fields ? field : 0 });
        var (guest, jackpots) = (await backend.SignIn(), inside.Host.Feature<Jackpots>());
        backend.Server.Change(guest.PlayerId, player =>
        {
            while (player.Level < 40) player.Advance(Levels.Cost(player.Level));
            foreach (var game in inside.Host.Feature<Games>().All.Where(game => game.Jackpots.Keys.Any(name => name is "grand" or "mega")))
                foreach (var bet in SlotMachine.Bets.Where(bet => jackpots.LotsOf(game, player, bet).Length > 0)) // large jackpots ask for a bet
                {
                    // Both are expected values, not results of chance. Each lot is tried on all
                    // twelve fields, and a field weighs the lot's chance divided by twelve. A win
                    // of 1200 at a chance of 0.01, for instance, would add 1 chip per field.
                    double paid = 0, wheels = 0;
                    foreach (var lot in jackpots.LotsOf(game, player, bet))
                        for (field = 0; field < Fields; field++)
                        {
                            var won = jackpots.Draw(lot, bet);
                            paid += won * lot.Chance / Fields;
                            wheels += Jackpots.IsWorthAWheel(won, bet) ? lot.Chance / Fields : 0;
                        }
                    // Measured by the bet, the return must be nearly the same for small and large
                    // stakes; and at no bet may wheels come more often than once in 80 rounds.
                    Assert.InRange(paid / bet, 0.029, 0.031);
                    Assert.InRange(wheels, 0, 1 / 80.0);
                }
        });
    }

    [Fact]
    public async Task A_jackpot_grows_as_fast_while_it_is_played_for()
    {
        await using var backend = await Start(options => options with { Draw = _ => 0 }); // none falls
        var guest = await backend.SignIn();
        var token = await backend.OpenGame(guest, "velvet-sevens");
        var start = await GrandJackpot(backend, guest);
        for (var i = 0; i < 100; i++)
        {
            backend.Clock.Advance(TimeSpan.FromSeconds(5));
            await backend.Post("slot/spin", new { token, round = $"{i}", bet = 0 });
        }
        // The 100 spins take 500 seconds, which bring their share of a tenth a day, and each stake
        // of 100 adds one chip. Fractions rounded away at every spin would add up and miss this
        // sum.
        Assert.Equal(start + start * 0.1 * 500 / 86400 + 100, await GrandJackpot(backend, guest), 1.0);
    }

    /// <summary>
    /// Computes the return of a pay table instead of playing it. Shares are percentages and must
    /// add up to 100, otherwise the chances below would be wrong.
    /// </summary>
    [Fact]
    public void Every_pay_table_returns_about_four_fifths()
    {
        foreach (var machine in SlotMachine.PayTables.Select(SlotMachine.Of))
        {
            var returned = machine.Pays.Select((pays, symbol) =>
            {
                // Three, four or five equal symbols from the left, where the next one must differ
                // unless all five match. At a share of 20 these chances are 0.0064, 0.00128 and
                // 0.00032.
                var p = machine.Shares[symbol] / 100.0;
                return Math.Pow(p, 3) * (1 - p) * pays[0] + Math.Pow(p, 4) * (1 - p) * pays[1] + Math.Pow(p, 5) * pays[2];
            }).Sum();
            Assert.Equal(100, machine.Shares.Sum());
            Assert.InRange(returned, 0.8, 0.81);
        }
    }

    [Fact]
    public async Task Every_game_has_all_its_pictures()
    {
        var insider = new RoundTasksTests.Insider();
        await using var backend = await Start(options => options with { GameCount = 61, Events = ["mega-flash-win"], Features = [insider] });
        var guest = await backend.SignIn();
        // Level, jokers and points come before the list is read, because a game that is still
        // locked could not be opened below.
        backend.Server.Change(guest.PlayerId, player =>
        {
            player.Advance(1_000_000_000);
            player.EarnJokers(10);
            // All stones, and with them the lounge.
            insider.Host.Goods.Book(player, new Reward(Loyalty.Points, 500_000));
        });
        await backend.Post("flash-wins/event/unlock/bundle", new { guest.SessionId, paymentType = "joker" });
        var games = (await backend.Post("games/getAllGames", new { guest.SessionId }))["getAllGames"]!.AsArray();
        // GameCount asks for 61, yet 74 titles are expected: the games that come on top need names
        // of their own, too.
        Assert.Equal(74, games.Select(game => (string)game!["title"]!).Distinct().Count());
        foreach (var game in games)
        {
            var opened = await backend.Post("slot/open", new { token = await backend.OpenGame(guest, (string)game!["id"]!) });
            var pictures = opened["symbols"]!.AsArray().Select(symbol => (string)symbol!).Distinct().ToList();
            // As many different pictures as there are symbols, so no two symbols of a game look
            // alike; each must also be served.
            Assert.Equal(SlotMachine.Symbols, pictures.Count);
            foreach (var picture in pictures)
                Assert.True((await backend.Get($"slot/art/{picture}.svg")).IsSuccessStatusCode, picture);
        }
    }

    /// <summary>
    /// Asks for the same things before and after booking loyalty points: a game that was refused
    /// opens, and the chat, whose reply was missing from the answer at first, replies at once.
    /// </summary>
    [Fact]
    public async Task A_status_opens_special_games_and_brings_an_adviser()
    {
        var insider = new RoundTasksTests.Insider();
        await using var backend = await Start(options => options with { Features = [insider] });
        var guest = await backend.SignIn();
        async Task<string> Ask(string path, object body) => (await backend.Post(path, body)).ToJsonString();

        Assert.Null((await backend.Post("play", new { guest.SessionId, gameId = "opal-overture" }))["gameSession"]);
        Assert.DoesNotContain("sound_answer", await Ask("support-chat/write", new { guest.SessionId, text = "No sound" }));
        backend.Server.Change(guest.PlayerId, player => insider.Host.Goods.Book(player, new Reward(Loyalty.Points, 100_000)));
        Assert.NotEmpty(await backend.OpenGame(guest, "opal-overture"));
        Assert.Contains("supportchat.adviser", await Ask("support-chat/read", new { guest.SessionId }));
        // She lets nobody wait.
        Assert.Contains("jackpot_answer", await Ask("support-chat/write", new { guest.SessionId, text = "Which jackpot?" }));
    }
}
