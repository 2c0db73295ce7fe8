/*
 * Plays strategies against the economy and boils each down to one number. The list All ties a name
 * and a limit to a method that measures. Most of these methods get a player from StartAsync or
 * FoundClubAsync, prepare him, clear the ledger, then alternate rounds, requests and steps of the
 * clock. At the end they divide what one feature booked, or what the purse gained, by the stakes,
 * the hours or the price. A measurement builds what it needs for itself and uses constant seeds,
 * so several can run side by side; whoever starts a world must also dispose of it.
 */
using System.Text.Json.Nodes;
using Backend.Core;
using Backend.Features;
using Backend.Games;

namespace Benchmarks.Economy;

/// <summary>A way to get more out of the house than was put in, played through at the backend.</summary>
/// <param name="Measure">Per cent that come back of what it costs; for who does it all day long the reels count as well.</param>
internal sealed record Trick(string Name, double Limit, Func<Task<double>> Measure)
{
    private const long Bet = 100_000;
    private const string Game = "koi-garden";

    /// <summary>
    /// The unit of a result stands only in its name: per cent, thousands of chips, trophies or
    /// days. A limit has to be read in that same unit.
    /// </summary>
    public static readonly Trick[] All =
    [
        new("per cent of all bets that come back in the jackpots' league, with potions", 100, JackpotLeague),
        new("per cent of large bets that come back to who climbs the ladder with small ones", 100, Ladder),
        new("per cent of all bets that come back to who always drinks the potions for chips", 100, Potions),
        new("per cent of all bets that come back where jackpots have grown for a month", 100, OldJackpots),
        new("per cent of a duel's stake that come back while the bot rides along", 100, () => Duel(withBot: true)),
        new("per cent of a duel's stake that come back by hand", 100, () => Duel(withBot: false)),
        new("per cent of a derby's stake that come back", 100, Derby),
        new("per cent of the stake that bugs bring back from the best place", 100, Wall),
        new("per cent of all bets that a club's jackpot pays to its only member, who leaves it alone for nights", 100, ClubJackpot),
        new("per cent of all bets that the best club pays for its tasks", 4, ClubTasks),
        new("thousands of chips for each joker that buys spins for a jackpot, with a potion", 20, JokerJackpot),
        new("per cent of all bets that come back to who plays two rounds for a dig and buys shovels for jokers", 100, () => Dig(2)),
        new("per cent of all bets that come back to who plays twenty rounds for a dig and buys shovels for jokers", 100, () => Dig(20)),
        new("per cent of its price that the better bingo brings", 100, Bingo),
        new("thousands of chips an hour from the raffle while the bot plays at the lowest bet", 200, Keys),
        new("trophies an hour that the workshop makes without a round", 100, Workshop),
        new("thousands of chips an hour from the lounge at the lowest bet, with a purse of ten millions", 200, Lounge),
        new("thousands of chips an hour from newsletters without a round", 10, Newsletters),
        new("thousands of chips an hour from videos at a high level and the lowest bet", 100, Videos),
        new("days out of five on which the same hour brings the same events as the day before", 1, SameHour),
    ];

    /// <summary>
    /// The reels enter as the constant Lab.FairReels and not by what they happened to pay in this
    /// run, so their luck doesn't blur the result. 3 million chips from a feature on 240 million
    /// staked add 1.25 points.
    /// </summary>
    private static double WithReels(double chips, double staked) => Lab.FairReels + 100 * chips / staked;

    /// <summary>A player whom rewards take for one who bets so much.</summary>
    private static async Task<Gamer> StartAsync(string[]? events, long bet = Bet, params string[] sockets)
    {
        // Null becomes an empty list here, because World would let events take turns on null and
        // so disturb the measurement.
        var world = await World.StartAsync(3, events ?? []);
        var gamer = await world.SignInAsync();
        gamer.Come(sockets);
        for (var round = 0; round < 500; round++) Lab.Play(gamer, Game, bet);
        // The 500 rounds before this only give the player his history of bets. Clearing drops
        // their rewards and their stakes, so that neither reaches the result. The caller gets a
        // running world with the gamer and has to dispose of it.
        world.Ledger.Clear();
        return gamer;
    }

    /// <summary>
    /// Gives the potion and starts it within one change, so no round can fall between the two. The
    /// player pays no chips for it, unlike in Potions, where he buys.
    /// </summary>
    private static void Drink(Gamer gamer, string type, string factor) => gamer.Change(player =>
    {
        gamer.World.Host.Goods.Book(player, new Reward(type, 50) { Multiplier = factor });
        gamer.World.Host.Boosters.Start(player, type, factor);
    });

    // ---- at the reels

    private static async Task<double> JackpotLeague()
    {
        var gamer = await StartAsync(["personal-jackpots-leaderboard"]);
        await using var world = gamer.World;
        var hands = new Hands(gamer, Care.Regular);
        for (var round = 0; round < 2400; round++)
        {
            // Over 2400 rounds this makes 48 potions, at rounds 0, 50, 100 and so on; the league
            // is visited 120 times.
            if (round % 50 == 0) Drink(gamer, "personal-jackpot-booster", "5");
            Lab.Play(gamer, Game, Bet, seconds: 3.5);
            if (round % 20 == 0) hands.JackpotLeague();
        }
        // Ledger.Of looks up the owner by the type name that World.OwnerOf found on the stack, so
        // nameof has to name the feature's outermost class. Chips from other features are left
        // out.
        return WithReels(world.Ledger.Of(nameof(OrvantaLeague)), world.Ledger.Staked);
    }

    private static async Task<double> Ladder()
    {
        // Compared with "greater than": rungs up to and including 6 are climbed with the lowest
        // bet, and 100,000 is bet from rung 7 on.
        const int largeFrom = 6;
        var gamer = await StartAsync(["biggest-winner2"]);
        await using var world = gamer.World;
        var (staked, paid, large) = (0.0, 0.0, 0);
        // Ends after 2000 large rounds, or after 12,000 in all if the ladder seldom gets that
        // high.
        for (var round = 0; round < 12_000 && large < 2000; round++)
        {
            var steps = gamer.Do("events/biggestWinner2Data")!["biggestWinnerData"]!["steps"]!.AsArray();
            // Single throws unless exactly one step is active, so a changed answer stops the
            // measurement instead of bending it.
            var rung = steps.Where(step => step!["status"]!.ToString() == "active").Select(step => (int)step!["step"]!).Single();
            var bet = rung > largeFrom ? Bet : SlotMachine.Bets[0];
            // Cleared before each round, so that the sum read after the spin belongs to this round
            // alone and can be added to paid.
            world.Ledger.Clear();
            // Refills to 150 bets, which is 15 million for a large one, so that an empty purse
            // doesn't end the climb.
            if (gamer.Chips < bet) gamer.SetChips(bet * 150);
            gamer.Spin("dragons-tea-hour", bet);
            world.Clock.Advance(5);
            // Prizes count from small rounds too, but only large bets go into staked. The result
            // therefore tells what the large bets get back when the cheap climb is neglected.
            paid += world.Ledger.Of(nameof(ChipOlymp));
            if (bet == Bet) (staked, large) = (staked + bet, large + 1);
        }
        return WithReels(paid, staked);
    }

    private static async Task<double> Potions()
    {
        const string game = "copper-fountain";
        string[] types = ["xp-booster", "jackpot-booster"];
        var gamer = await StartAsync([]);
        await using var world = gamer.World;
        gamer.SetLevel(50);
        // Cleared a second time, so that nothing booked by the jump to level 50 counts.
        world.Ledger.Clear();
        for (var round = 0; round < 8000; round++)
        {
            // A potion is activated only if buying it succeeded, since Do gives null for a
            // refusal. A refused purchase is simply tried again 50 rounds later.
            if (round % 50 == 0)
                foreach (var type in types)
                    if (gamer.Do("user-boosters-v2/buyV2", new { type, multiplier = "2" }) != null) gamer.Do("user-boosters-v2/activateV2", new { type, multiplier = "2" });
            Lab.Play(gamer, game, Bet);
            gamer.Do("jackpot-wheel/collect", new { gameId = game });
        }
        // Takes everything but the reels, for which WithReels puts in its constant. Prices stand
        // in the ledger as negative amounts, so what the potions cost is already off.
        return WithReels(world.Ledger.All() - world.Ledger.Of(Ledger.Reels), world.Ledger.Staked);
    }

    private static async Task<double> OldJackpots()
    {
        string[] games = ["copper-fountain", "velvet-sevens"];
        var gamer = await StartAsync([], 10_000);
        await using var world = gamer.World;
        // The order matters: one cheap spin in each game, then 30 days of 86,400 seconds, then the
        // return. The ledger is cleared last, so only the rounds after the month are measured.
        foreach (var game in games) gamer.Spin(game, 100);
        world.Clock.Advance(30 * 86400);
        gamer.Come();
        world.Ledger.Clear();
        foreach (var game in games)
            for (var round = 0; round < 1500; round++)
            {
                Lab.Play(gamer, game, 10_000);
                // Asked after every round without looking at the answer; a refusal only means that
                // there was nothing to collect.
                gamer.Do("jackpot-wheel/collect", new { gameId = game });
            }
        // The stakes are two games of 1500 rounds at 10,000, so 30 million chips.
        return WithReels(world.Ledger.Of(nameof(JackpotWheels)), world.Ledger.Staked);
    }

    /// <summary>A player with a club that nobody else may enter.</summary>
    private static async Task<Gamer> FoundClubAsync(long bet)
    {
        var gamer = await StartAsync([], bet);
        // The level has to be set before the club is founded, since the request names 5 as the
        // lowest level for members.
        gamer.SetLevel(5);
        // A refusal throws, because without a club the measurements built on this would quietly
        // report next to nothing.
        if (gamer.Do("clubs/club/create", new { name = "Alone", description = "", logo = "owls", locale = "en_GB", levelMin = 5, accessRule = "private" }) == null)
            throw new InvalidOperationException(gamer.Refused);
        return gamer;
    }

    private static async Task<double> ClubJackpot()
    {
        const int rounds = 4000, nights = 10;
        var gamer = await FoundClubAsync(Clubs.JackpotBet);
        await using var world = gamer.World;
        var hands = new Hands(gamer, Care.Regular);
        // StartAsync has cleared before the club was founded; clearing again keeps the founding
        // out of the clubs' sum.
        world.Ledger.Clear();
        for (var round = 1; round <= rounds; round++)
        {
            Lab.Play(gamer, "seven-oclock-club", Clubs.JackpotBet);
            if (round % 10 == 0) hands.Club();
            // 4000 rounds and 10 nights put a night after every 400th round, the last one after
            // round 4000.
            if (round % (rounds / nights) != 0) continue;
            // Sixty steps of 600 seconds make a night of ten hours.
            for (var minute = 0; minute < 600; minute += 10) world.Clock.Advance(600);
            gamer.Come();
        }
        // Without the reels' share, as the question is only how much of the stakes the club itself
        // pays.
        return world.Ledger.Percent(world.Ledger.Of(nameof(Clubs)));
    }

    private static async Task<double> ClubTasks()
    {
        const int roundsToTheTop = 150;
        var gamer = await FoundClubAsync(10_000);
        await using var world = gamer.World;
        var (hands, wanted) = (new Hands(gamer, Care.Regular), (string?)null);
        for (var round = 0; round < 3000 + roundsToTheTop; round++)
        {
            // The first 150 rounds lift the club with three potions, at rounds 0, 50 and 100.
            // Their stakes and rewards are dropped here, which leaves 3000 rounds at 10,000 to be
            // measured.
            if (round == roundsToTheTop) world.Ledger.Clear();
            if (round < roundsToTheTop && round % 50 == 0) Drink(gamer, "clubs-level-booster", "10");
            // Club is asked every fifth round and its answer kept in between; null means that no
            // particular game is wanted, and Game is played.
            if (round % 5 == 0) wanted = hands.Club();
            Lab.Play(gamer, wanted ?? Game, 10_000);
        }
        return world.Ledger.Percent(world.Ledger.Of(nameof(Clubs)));
    }

    private static async Task<double> JokerJackpot()
    {
        const string game = "jesters-day-off";
        const int packs = 150, price = 5, spins = 25;
        var gamer = await StartAsync([], 100);
        await using var world = gamer.World;
        for (var pack = 0; pack < packs; pack++)
        {
            // The jokers for a pack are handed out right before it is bought, so the measurement
            // never depends on earning them.
            gamer.Change(player => player.EarnJokers(price));
            gamer.Do("playJokerJackpot", new { slug = game });
            Drink(gamer, "jackpot-booster", "5");
            for (var spin = 0; spin < spins; spin++)
            {
                Lab.Play(gamer, game, 100);
                gamer.Do("jackpot-wheel/collect", new { gameId = game });
            }
        }
        // Chips in thousands for each joker spent: 15 million from the wheels over 150 packs at 5
        // jokers come to 20.
        return world.Ledger.Of(nameof(JackpotWheels)) / 1000 / packs / price;
    }

    /// <summary>A few rounds bring the bet, jokers everything else.</summary>
    private static async Task<double> Dig(int rounds)
    {
        // The socket has to be opened here, as the prize is collected through it further down. The
        // stakes are 25 digs of 100,000 a round: 5 million with two rounds, 50 million with
        // twenty.
        var gamer = await StartAsync(["competitions3"], Bet, "dino-digger");
        await using var world = gamer.World;
        gamer.Do("competitions3/initData");
        for (var dig = 0; dig < 25; dig++)
        {
            for (var round = 0; round < rounds; round++) Lab.Play(gamer, Game, Bet);
            // 200 passes over the map, two seconds apart, so a dig gets 400 seconds.
            for (var second = 0; second < 400; second += 2)
            {
                gamer.Change(player => player.EarnJokers(10));
                // One after the other, along the map; each is refused where somebody has dug.
                for (var place = 0; place < 28; place++)
                {
                    // 28 places in rows of four, counted from 1: place 0 is (1, 1), place 3 is (4,
                    // 1), place 4 is (1, 2) and place 27 is (4, 7).
                    var at = new { type = "dig-up", data = new { x = place % 4 + 1, y = place / 4 + 1 } };
                    // Goes on to the next place after a success and also after a refusal for
                    // another reason. Only "not enough" leads to buying shovels.
                    if (gamer.Do("competitions3/triggerGameAction", at) != null || !gamer.Refused.Contains("not enough")) continue;
                    // When even the shovels are refused, the rest of the map waits for the next
                    // pass, which brings 10 more jokers.
                    if (gamer.Do("competitions3/buyGameItem", new { type = "shovel-5", price = 4 }) == null) break;
                    // The same place again, now that there are shovels; without this it would be
                    // skipped until the next pass.
                    gamer.Do("competitions3/triggerGameAction", at);
                }
                world.Clock.Advance(2);
            }
            gamer.Command("dino-digger", new { type = "collect" });
            world.Clock.Advance(20);
        }
        return WithReels(world.Ledger.Of(nameof(DinoDigger)), world.Ledger.Staked);
    }

    // ---- for a stake

    /// <param name="withBot">It plays alone; else a round by hand takes five seconds.</param>
    private static async Task<double> Duel(bool withBot)
    {
        var gamer = await StartAsync([], 10_000, "highrollerduell");
        await using var world = gamer.World;
        var (staked, paid) = (0.0, 0.0);
        // No longer: a game that was opened closes after a day.
        for (var start = world.Host.Now; world.Host.Now < start.AddHours(22);)
        {
            // When the gifts are refused, the player gets the required points as a present, so
            // that entry doesn't hold up the duels. What entry costs is not part of this result.
            if (gamer.Do("highroller/gifts") == null)
                gamer.Change(player => world.Host.Goods.Book(player, new Reward(Backend.Features.Loyalty.Points, Backend.Features.Highroller.RequiredPoints)));
            // The same purse before each duel keeps wins and losses of earlier ones from shifting
            // the stakes.
            gamer.SetChips(2_000_000);
            gamer.Command("highrollerduell", new { type = "info" });
            var stake = 25 * gamer.SuggestedBet;
            var before = gamer.Chips;
            gamer.Command("highrollerduell", new { type = "bet", data = stake });
            // An unchanged purse is the sign that the bet was not taken. Such a try must not go
            // into staked.
            if (gamer.Chips == before)
            {
                // Closed for the rest of the hour.
                world.Clock.Advance(60);
                continue;
            }
            staked += stake;
            Ride(gamer, 85, withBot);
            // Only the chips that arrive with the collecting count. Wins and bets at the reels
            // during the ride fall outside both sums.
            paid += Collect(gamer, "highrollerduell");
        }
        return 100 * paid / staked;
    }

    private static async Task<double> Derby()
    {
        var gamer = await StartAsync([], 10_000, "derby");
        await using var world = gamer.World;
        var (staked, paid) = (0.0, 0.0);
        // So many that luck says little, and no more: a game that was opened closes after a day.
        for (var race = 0; race < 600; race++)
        {
            gamer.SetChips(2_000_000);
            gamer.Command("derby", new { type = "info" });
            var before = gamer.Chips;
            gamer.Command("derby", new { type = "bet", data = "" });
            // The stake isn't chosen here but read from the drop in the purse, so nothing may book
            // chips between the two readings.
            var stake = before - gamer.Chips;
            // 600 races of 105 seconds take 63,000 seconds, or 17.5 hours, and so stay within the
            // day that the game is open.
            Ride(gamer, 105, withBot: false);
            staked += stake;
            paid += Collect(gamer, "derby");
        }
        return 100 * paid / staked;
    }

    /// <summary>
    /// Lets the time of a race pass second by second while the reels turn, either by the bot or by
    /// hand. By hand that makes 17 spins in 85 seconds and 21 in 105.
    /// </summary>
    private static void Ride(Gamer gamer, int seconds, bool withBot)
    {
        if (withBot) gamer.Do("idleslot/start", new { bet = 100, spins = 50, wallet = 0 });
        for (var second = 1; second <= seconds; second++)
        {
            if (!withBot && second % 5 == 0) gamer.Spin(Game, 100);
            gamer.World.Clock.Advance(1);
        }
        if (withBot) gamer.Do("idleslot/stop");
    }

    /// <summary>
    /// Gives the change of the purse, which is 0 when nothing is paid out.
    /// </summary>
    private static long Collect(Gamer gamer, string race)
    {
        var before = gamer.Chips;
        gamer.Command(race, new { type = "collect" });
        return gamer.Chips - before;
    }

    /// <summary>
    /// Needs no backend: it drops 10,000 bugs from each place straight through the wall and keeps
    /// the best average. The factor 300 is three bugs times 100 per cent, so an average prize of
    /// 300,000 at a stake of a million gives 90.
    /// </summary>
    private static Task<double> Wall()
    {
        const long stake = 1_000_000;
        var (wall, luck, prizes) = (new BugWall(Path.Combine(AppContext.BaseDirectory, "ramsesbug", "course.xml")), new Random(1), RamsesBug.RiskPrizesOf(stake, 50));
        // Three bugs fall for one stake.
        return Task.FromResult(Enumerable.Range(0, wall.Places)
            .Max(place => 300.0 * Enumerable.Range(0, 10_000).Average(_ => prizes[wall.Drop(place, prizes, stake * RamsesBug.RiskWorth, luck.Next).Door]) / stake));
    }

    private static async Task<double> Bingo()
    {
        const int games = 2000, balls = 5;
        var (sums, price) = (new double[2], 0.0);
        // The plain and the better bingo run in worlds of their own with the same seed, so that
        // the difference between them comes from the upgrade and not from a shared history.
        foreach (var upgrade in new[] { false, true })
        {
            var gamer = await StartAsync(["bingo2"], 1000);
            await using var world = gamer.World;
            var hands = new Hands(gamer, Care.Regular);
            for (var game = 0; game < games; game++)
            {
                if (game % 10 == 0) Drink(gamer, "bingo2-booster", $"{balls}");
                // With a factor of 5, four rounds stand for the twenty that a game would take
                // without the potion.
                for (var round = 0; round < 20 / balls; round++) Lab.Play(gamer, Game, 1000);
                price = hands.Bingo(upgrade);
            }
            // Net chips for one game. If the plain one brings 4000 and the better one 3800 at a
            // price of 1000, the better one gave 800 more before its price, and the result is 80.
            sums[upgrade ? 1 : 0] = world.Ledger.Of(nameof(BlitzBingo)) / games;
        }
        // The ledger has taken the price off already.
        return 100 * (sums[1] - sums[0] + price) / price;
    }

    // ---- without a bet that is worth the name

    private static async Task<double> Keys()
    {
        var gamer = await StartAsync([], 100);
        await using var world = gamer.World;
        var hands = new Hands(gamer, Care.Eager);
        gamer.SetChips(1_000_000);
        for (var minute = 0; minute < 240; minute++)
        {
            // Started anew every minute with 250 spins, so the bot has spins left for the whole
            // four hours.
            gamer.Do("idleslot/start", new { bet = 100, spins = 250, wallet = 0 });
            for (var i = 0; i < 30; i++) world.Clock.Advance(2);
            hands.Calendar();
        }
        // Moves what is still open into the sums. Ledger.Of reads only these, so bookings since
        // the last closing would otherwise be missing.
        world.Ledger.Close();
        // Four hours times 1000, which gives thousands of chips an hour.
        return world.Ledger.Of(nameof(CalendarRaffle)) / 4000;
    }

    private static async Task<double> Workshop()
    {
        var gamer = await StartAsync([], 100);
        await using var world = gamer.World;
        var hands = new Hands(gamer, Care.Regular);
        // Ten days of play build up the workshop, with five visits to the calendar a day, at
        // rounds 0, 60, 120, 180 and 240. None of this is measured.
        for (var day = 0; day < 10; day++)
        {
            world.Clock.Advance(86400);
            gamer.Come();
            gamer.Change(player => player.EarnJokers(15));
            for (var round = 0; round < 300; round++)
            {
                Lab.Play(gamer, Game, 100);
                if (round % 60 == 0) hands.Calendar(talents: "furnace gears storage-expansion vault reels");
            }
        }
        world.Ledger.Clear();
        // 48 steps of 300 seconds make four hours in which no round is played, so the trophies
        // come without a bet; hence the division by 4.
        for (var i = 0; i < 48; i++)
        {
            world.Clock.Advance(300);
            gamer.Do("daily-bonus-calendar2/user/secondary/collect");
        }
        return world.Ledger.All(Goods.Trophies) / 4;
    }

    private static async Task<double> Lounge()
    {
        var gamer = await StartAsync([], 100);
        await using var world = gamer.World;
        var hands = new Hands(gamer, Care.Regular);
        gamer.SetChips(10_000_000);
        var start = world.Host.Now;
        world.Ledger.Clear();
        for (var stay = 0; stay < 5; stay++)
        {
            // Plays at the lowest bet until the gifts are granted. This time counts as well, since
            // start was taken before the first stay.
            while (gamer.Do("highroller/gifts") == null)
            {
                gamer.Spin(Game, 100);
                world.Clock.Advance(5);
            }
            // 13 visits, 601 seconds apart, make a stay of about two hours and ten minutes.
            for (var gift = 0; gift < 13; gift++)
            {
                hands.Loyalty();
                world.Clock.Advance(601);
            }
        }
        return world.Ledger.Of(nameof(Highroller)) / 1000 / (world.Host.Now - start).TotalHours;
    }

    private static async Task<double> Newsletters()
    {
        await using var world = await World.StartAsync(4, []);
        var gamer = await world.SignInAsync();
        // The address and the consent are set before the player comes, so they hold for the whole
        // run.
        gamer.Change(player => (player.Email, player.Newsletter) = ("a@b.example", true));
        gamer.Come();
        const int hours = 48;
        // 288 steps of ten minutes are 48 hours, with a heartbeat in each and no round at all.
        for (var i = 0; i < hours * 6; i++)
        {
            gamer.Do("heartbeat");
            world.Clock.Advance(600);
        }
        // The codes are read straight from the database, so no mail has to be opened, and redeemed
        // only once the two days are over.
        foreach (var code in gamer.Look(_ => world.Host.Database.All("select code from coupons", row => row.GetString(0)))) gamer.Do("payment/redeemCoupon", new { code });
        return world.Ledger.Of(nameof(ShopCoupons)) / 1000 / hours;
    }

    private static async Task<double> Videos()
    {
        var gamer = await StartAsync([], 100);
        await using var world = gamer.World;
        gamer.SetLevel(100);
        var hands = new Hands(gamer, Care.Eager);
        const int videos = 120;
        for (var time = 0; time < videos; time++)
        {
            hands.Video();
            world.Clock.Advance(601);
        }
        // Counts six videos to the hour, so 120 of them make 20 hours.
        return world.Ledger.Of(nameof(Backend.Features.Videos)) / 1000 / (videos / 6.0);
    }

    private static async Task<double> SameHour()
    {
        // No events are named, so they take turns, and that is what is measured here.
        await using var world = await World.StartAsync(5);
        var gamer = await world.SignInAsync();
        var (same, before) = (0, "");
        for (var day = 0; day < 6; day++)
        {
            gamer.Come();
            // Sorted, so that the same events in another order still count as the same.
            var events = string.Join(' ', gamer.Do("heartbeat")!["events"]!.AsArray().Select((JsonNode? entry) => entry!["event_type"]!.ToString()).Order());
            if (events == before) same++;
            before = events;
            // Exactly a day, which keeps the hour equal; six days allow five comparisons with the
            // day before.
            world.Clock.Advance(86400);
        }
        return same;
    }
}
