using Backend.Core;
using Backend.Features;
using Backend.Games;

namespace Benchmarks.Economy;

/// <summary>What each feature pays at a fixed bet, for somebody who takes all there is. What comes once a day, as the gallery's chips, is none of it.</summary>
internal static class Lab
{
    private const double SecondsForARound = 5;

    /// <summary>Medals and gifts for newcomers come once in a life, and by then they have come.</summary>
    private const double HoursToSettle = 1.5;

    /// <summary>What features give a newcomer for one.</summary>
    private const long ChipsForAJoker = 5000;

    /// <summary>What the pay tables give back on average, in per cent.</summary>
    public static double FairReels => 100 * SlotMachine.PayTables.Select(SlotMachine.Of).Average(machine => machine.Shares.Zip(machine.Pays).Sum(symbol =>
    {
        var (share, pays) = (symbol.First / 100.0, symbol.Second);
        return Math.Pow(share, 3) * (1 - share) * pays[0] + Math.Pow(share, 4) * (1 - share) * pays[1] + Math.Pow(share, 5) * pays[2];
    }));

    /// <summary>Keeps his purse at 150 bets, so that everything is made for this bet.</summary>
    public static void Play(Gamer gamer, string game, long bet, double seconds = SecondsForARound)
    {
        if (gamer.Chips < bet || gamer.SuggestedBet != bet) gamer.SetChips(bet * 150);
        if (!gamer.Spin(game, bet)) throw new InvalidOperationException(gamer.Refused);
        gamer.World.Clock.Advance(seconds);
    }

    /// <param name="player">Each one has his own luck.</param>
    /// <param name="events">Those that run all the time; with none they take turns.</param>
    public static async Task<Ledger> MeasureAsync(long bet, double hours, int player = 0, string[]? events = null)
    {
        await using var world = await World.StartAsync((int)(bet % 97) + 97 * player, events);
        var gamer = await world.SignInAsync();
        var hands = new Hands(gamer, Care.Eager);
        var games = world.Host.Feature<Games>().All.Where(game => game.UnlockLevel <= 1).ToArray();
        hands.Come();
        gamer.SetLevel(Math.Max(1, (int)Math.Log10(bet) * 12 - 22));
        hands.DailyBonus();
        var settled = RoundsIn(HoursToSettle);
        var (game, wanted, jokers, ownJackpots) = ("", (string?)null, 0L, 0.0);
        for (var round = 0; round < settled + RoundsIn(hours); round++)
        {
            if (round == settled)
            {
                world.Ledger.Clear();
                (jokers, ownJackpots) = (gamer.Jokers, hands.OwnJackpots);
            }
            if (round % 12 == 0) wanted = hands.Look();
            if (round % 60 == 0) game = games[round / 60 % games.Length].Slug;
            // Tasks may ask for a game that is closed to him.
            if (wanted != null && gamer.Do("play", new { gameId = wanted }) == null) wanted = null;
            Play(gamer, wanted ?? game, bet);
        }
        // Luck with these evens out only after many more hours, so what they are made for stands in for it.
        world.Ledger.Close();
        world.Ledger.Sums[(Ledger.Reels, Goods.Chips)] = world.Ledger.Staked * FairReels / 100;
        world.Ledger.Sums[(nameof(JackpotWheels), Goods.Chips)] = world.Ledger.Staked * games.Average(game => game.Jackpots.Count > 0 ? Jackpots.PaidBack : 0);
        world.Ledger.Sums[(nameof(Orvanta), Goods.Chips)] = hands.OwnJackpots - ownJackpots;
        // He may buy what he likes for those that are left.
        world.Ledger.Sums[(Ledger.LeftJokers, Goods.Chips)] = (gamer.Jokers - jokers) * gamer.Look(player => world.Host.Goods.Fit(player, ChipsForAJoker));
        return world.Ledger;

        static int RoundsIn(double hours) => (int)(hours * 3600 / SecondsForARound);
    }
}
