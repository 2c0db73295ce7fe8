using System.Diagnostics;
using System.Globalization;
using Backend.Games;

namespace Benchmarks.Economy;

/// <summary>Whether chips will still mean something next month: what players get for their bets, and what becomes of their purses.</summary>
internal static class EconomyCases
{
    public const string Switch = "--economy";

    private const int Players = 40, Days = 14;

    /// <summary>What one player is given in four hours differs by two per cent of his stakes from what the next one gets.</summary>
    private const int PlayersForABet = 10;
    private const double Hours = 4;

    private static readonly long[] Bets = [10_000, 100_000, 1_000_000];

    public static readonly BenchCase[] All =
    [
        .. Bets.Select((bet, place) => Case($"per cent of the stakes that everything pays together at a bet of {bet}", 92, 99, "bets", place)),
        Case("millions of chips that a regular player has after three days", 1, 3, "regular", 0),
        Case($"millions of chips that a regular player has after {Days} days", 10, 50, "regular", 1),
        Case($"how often in {Days} days he can pay no bet any more", 0.1, 10, "regular", 2),
        Case("minutes that he then waits", double.NegativeInfinity, 5, "regular", 3),
        .. Trick.All.Select((trick, place) => Case(trick.Name, double.NegativeInfinity, trick.Limit, "tricks", place)),
    ];

    private static BenchCase Case(string name, double least, double limit, string part, int place) =>
        new("economy: " + name, limit, () => Find(part, place)) { Least = least, StartsPrograms = true };

    private static readonly Dictionary<string, double[]> Found = [];

    /// <summary>What belongs together is measured together, by a program of its own.</summary>
    private static double Find(string part, int place)
    {
        if (!Found.TryGetValue(part, out var numbers))
        {
            using var program = Start([part], start => start.RedirectStandardOutput = true);
            Found[part] = numbers = [.. program.StandardOutput.ReadToEnd().Split('\n', StringSplitOptions.RemoveEmptyEntries)
                .Select(line => double.Parse(line, CultureInfo.InvariantCulture))];
        }
        return numbers[place];
    }

    /// <summary>The ledger knows features by the stack, and compiling for speed would take them out of it.</summary>
    private static Process Start(string[] args, Action<ProcessStartInfo> prepare)
    {
        var start = BenchCase.Again([Switch, .. args]);
        start.Environment["DOTNET_TieredPGO"] = "0";
        prepare(start);
        return Process.Start(start)!;
    }

    /// <summary>Shows tables instead of goals: "features", "days", "tricks".</summary>
    public static int Show(string[] args)
    {
        using var program = Start(["show", .. args], static _ => { });
        program.WaitForExit();
        return program.ExitCode;
    }

    public static async Task<int> RunAsync(string[] args)
    {
        switch (args)
        {
            case ["bets"]:
                var hands = await Tables.DoAsync([.. from bet in Bets from player in Enumerable.Range(0, PlayersForABet) select (Bet: bet, Player: player)], async one =>
                {
                    var ledger = await Lab.MeasureAsync(one.Bet, Hours, one.Player);
                    return (one.Bet, Returned: ledger.Percent(ledger.All()));
                });
                Write(Bets.Select(bet => hands.Where(hand => hand.Bet == bet).Average(hand => hand.Returned)));
                return 0;
            case ["regular"]:
                var lives = await Tables.DoAsync([.. Enumerable.Range(1, Players)], seed => Life.LiveAsync(Kind.Regular, seed, Days));
                Write([Typical(life => life[2].Chips), Typical(life => life[^1].Chips),
                    lives.Average(life => life[^1].Broke), lives.Sum(life => life[^1].BrokeMinutes) / Math.Max(1, lives.Sum(life => life[^1].Broke))]);
                return 0;

                // In millions. Luck multiplies a purse, and an empty one counts as the lowest bet.
                double Typical(Func<List<Evening>, double> chips) => Math.Exp(lives.Average(life => Math.Log(Math.Max(chips(life), SlotMachine.Bets[0])))) / 1e6;
            case ["tricks"]:
                Write(await Tables.DoAsync(Trick.All, trick => trick.Measure()));
                return 0;
            case ["show", .. var what]:
                return await Tables.ShowAsync(what);
            default:
                return 1;
        }
    }

    private static void Write(IEnumerable<double> numbers)
    {
        foreach (var number in numbers) Console.WriteLine(number.ToString(CultureInfo.InvariantCulture));
    }
}
