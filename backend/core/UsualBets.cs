using Backend.Games;

namespace Backend.Core;

/// <summary>
/// How large rewards and prices are for a player: they follow the bet that he usually makes. It is learnt from round to round,
/// as a mean in which a few high bets weigh hardly more than low ones, and chips that are not played with nothing at all. Nobody gets
/// more for betting high now and then than he pays for it.
/// </summary>
public sealed class UsualBets
{
    private const string Name = "usual-bet";

    /// <summary>So many rounds he is judged by.</summary>
    private const double Memory = 200;

    /// <summary>A new bet becomes the usual one when the mean is near it, and stays so until the mean is well below.</summary>
    private const double Near = 0.8, Below = 0.6;

    /// <summary>
    /// By how much sums are larger from this bet on. The highest ones grow more slowly than the bets: gifts also come to who hardly
    /// plays, and would raise him for ever.
    /// </summary>
    private static readonly (long Bet, int Factor)[] Steps = [(25_000, 2), (50_000, 5), (100_000, 9), (250_000, 20), (500_000, 35), (1_000_000, 60)];

    private readonly FeatureHost _host;

    /// <param name="Mean">The geometric one of his latest bets.</param>
    private sealed record Habit(long Bet, double Mean);

    internal UsualBets(FeatureHost host)
    {
        _host = host;
        host.RoundPlayed += round =>
        {
            if (!round.IsFree) Learn(round.Player, round.Bet);
        };
    }

    /// <summary>The one of the offered bets that he usually makes.</summary>
    public long Of(Player player) => HabitOf(player).Bet;

    /// <summary>By how much rewards and prices are larger for him than for newcomers.</summary>
    public int FactorFor(Player player) => Of(player) is var bet ? Steps.LastOrDefault(step => step.Bet <= bet, (0, 1)).Factor : 1;

    /// <summary>Whoever has not played yet, or not since bets are noted, is known by his purse and his level.</summary>
    private Habit HabitOf(Player player)
    {
        if (_host.Players.Recall<Habit>(player, Name) is { } habit) return habit;
        var bet = SlotMachine.NearestBet(Math.Min(player.Chips / 100, 1000 + 200 * player.Level));
        return new Habit(bet, bet);
    }

    internal void Learn(Player player, long bet)
    {
        var (usual, mean) = HabitOf(player);
        mean *= Math.Pow(bet / mean, 1 / Memory);
        var place = SlotMachine.Bets.IndexOf(usual);
        if (place < SlotMachine.Bets.Length - 1 && mean >= Near * SlotMachine.Bets[place + 1]) place++;
        else if (mean < Below * usual && place > 0) place--;
        _host.Players.Remember(player, Name, new Habit(SlotMachine.Bets[place], mean));
    }
}
