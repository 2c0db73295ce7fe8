using Backend.Core;
using Backend.Features;
using Backend.Games;

namespace Benchmarks.Economy;

/// <summary>Somebody as he is.</summary>
/// <param name="Minutes">That he plays a day.</param>
/// <param name="Bet">None for the one that suits his purse.</param>
/// <param name="Part">Of his purse that he dares to bet.</param>
internal sealed record Kind(string Name, double Minutes, Care Care, double SecondsForARound = 5, long? Bet = null, bool Pays = false, int Part = 100)
{
    public static readonly Kind Regular = new("regular", 45, Care.Regular);

    public static readonly Kind[] All =
    [
        new("casual, lowest bet", 10, Care.Casual, 6, Bet: 100),
        new("casual", 10, Care.Casual, 6),
        Regular,
        new("eager", 120, Care.Eager),
        new("payer", 45, Care.Regular, Pays: true),
        new("bold", 45, Care.Casual, Part: 15),
    ];
}

/// <summary>How a player stands in the evening of a day.</summary>
/// <param name="Returned">Per cent of all his stakes that have come back to him, from wherever.</param>
/// <param name="Broke">How often he could pay no bet until now, and for how many minutes in all.</param>
internal sealed record Evening(int Day, long Chips, long Jokers, double Trophies, int Level, long Bet, double Returned, int Broke, double BrokeMinutes, double Euros);

/// <summary>A player's days, one after the other.</summary>
internal static class Life
{
    private const int RoundsInAGame = 100, RoundsBetweenLooks = 12, BetsThatHurt = 20;

    public static async Task<List<Evening>> LiveAsync(Kind kind, int seed, int days)
    {
        await using var world = await World.StartAsync(seed * 31);
        var gamer = await world.SignInAsync();
        var (hands, luck, evenings) = (new Hands(gamer, kind.Care), new Random(seed), new List<Evening>());
        var (bet, broke, brokeMinutes, cents) = (0L, 0, 0.0, 0);
        var start = world.Host.Now;
        for (var day = 1; day <= days; day++)
        {
            world.Clock.Advance(luck.Next(4 * 3600));
            hands.Come();
            hands.DailyBonus();
            if (kind.Pays && day % 3 == 1) cents += gamer.Buy("shop-pile-3") + (day == 1 ? gamer.Buy("calendar-pass") : 0);
            var (game, wanted, round) = ("", (string?)null, 0);
            for (var end = world.Host.Now.AddMinutes(kind.Minutes); world.Host.Now < end; round++)
            {
                if (round % RoundsInAGame == 0)
                {
                    var open = world.Host.Feature<Games>().All.Where(game => game.UnlockLevel <= gamer.Level).ToArray();
                    game = open[luck.Next(open.Length)].Slug;
                    bet = Choose();
                }
                if (round % RoundsBetweenLooks == 0) wanted = hands.Look();
                // The page takes a smaller bet when he can't pay his own.
                if (gamer.Chips < bet) bet = SlotMachine.Bets.LastOrDefault(smaller => smaller <= gamer.Chips);
                if (bet == 0)
                {
                    broke++;
                    for (; gamer.Chips < SlotMachine.Bets[0] && !IsHelped(); brokeMinutes++) world.Clock.Advance(60);
                    bet = SlotMachine.NearestBet(gamer.Chips / kind.Part);
                }
                if (!(wanted != null && gamer.Spin(wanted, bet)) && !gamer.Spin(game, bet)) throw new InvalidOperationException(gamer.Refused);
                world.Clock.Advance(kind.SecondsForARound);
            }
            hands.Leave();
            evenings.Add(new(day, gamer.Chips, gamer.Jokers, world.Ledger.All(Goods.Trophies), gamer.Level, bet,
                world.Ledger.Percent(world.Ledger.All()), broke, brokeMinutes, cents / 100.0));
            world.Clock.Advance((start.AddDays(day) - world.Host.Now).TotalSeconds);
        }
        return evenings;

        // Nobody lowers his bet before it hurts.
        long Choose() => kind.Bet ?? (SlotMachine.NearestBet(gamer.Chips / kind.Part) is var fitting && (fitting > bet || gamer.Chips < BetsThatHurt * bet) ? fitting : bet);

        bool IsHelped() => gamer.Look(world.Host.Feature<Bailout>().TryHelp) && gamer.Do("bailout2/collect") != null;
    }
}
