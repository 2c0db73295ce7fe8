/*
 * Runs the economy simulations that the first argument names and prints their results as text.
 * ShowAsync picks one of three reports: a ledger for each of five bets, the days of several kinds
 * of players, or the tricks listed in Trick. The reports hand their work to DoAsync, which limits
 * how many simulations run together and returns results in the order of the items, so that columns
 * and rows can be matched by place. The exit value is 0 after a report and 1 after the usage line.
 */
using System.Globalization;
using Backend.Core;

namespace Benchmarks.Economy;

/// <summary>The same measurements in full, for whoever changes a price or a reward.</summary>
internal static class Tables
{
    private const int MostAtOnce = 3;

    private static readonly long[] Bets = [100, 1_000, 10_000, 100_000, 1_000_000];
    /// <summary>
    /// The last day is printed as well, so a run of 10 days shows days 1, 3, 7 and 10.
    /// </summary>
    private static readonly int[] Marks = [1, 3, 7, 14, 30];

    public static async Task<int> ShowAsync(string[] args)
    {
        switch (args)
        {
            case ["features", .. var rest]:
                await ShowFeaturesAsync(Number(rest, 0, 4.5));
                return 0;
            case ["days", .. var rest]:
                await ShowDaysAsync((int)Number(rest, 0, 30), (int)Number(rest, 1, 2), rest.ElementAtOrDefault(2) ?? "");
                return 0;
            case ["tricks", .. var names]:
                // One matching part of a name is enough, in exact case. A line is printed when its
                // trick is done, so the order can differ from the list; the 0 is there only
                // because DoAsync wants a result.
                await DoAsync([.. Trick.All.Where(trick => names.Length == 0 || names.Any(trick.Name.Contains))], async trick =>
                {
                    Console.WriteLine($"{await trick.Measure(),8:0.0}  {trick.Name}");
                    return 0;
                });
                return 0;
            default:
                Console.WriteLine("features [hours] | days [days] [players of each kind] [kind] | tricks [parts of names]");
                return 1;
        }

        static double Number(string[] args, int place, double otherwise) => place < args.Length ? double.Parse(args[place], CultureInfo.InvariantCulture) : otherwise;
    }

    /// <summary>As many at once as leave the machine to others, too.</summary>
    public static async Task<TResult[]> DoAsync<T, TResult>(T[] items, Func<T, Task<TResult>> work)
    {
        var results = new TResult[items.Length];
        // A task writes only to the slot of its own item, so the array needs no lock.
        await Parallel.ForEachAsync(items.Index(), new ParallelOptions { MaxDegreeOfParallelism = MostAtOnce }, async (item, _) => results[item.Index] = await work(item.Item));
        return results;
    }

    private static async Task ShowFeaturesAsync(double hours)
    {
        var ledgers = await DoAsync(Bets, bet => Lab.MeasureAsync(bet, hours));
        Console.WriteLine($"{"per cent of all stakes at a bet of",-36}" + string.Concat(Bets.Select(bet => $"{bet,10}")));
        foreach (var owner in OwnersOf(Goods.Chips)) Row(owner, ledger => ledger.Percent(ledger.Of(owner)));
        Row("all", ledger => ledger.Percent(ledger.All()));
        foreach (var kind in new[] { Goods.Jokers, Goods.Trophies })
        {
            Console.WriteLine($"-- {kind} an hour");
            foreach (var owner in OwnersOf(kind)) Row(owner, ledger => ledger.Of(owner, kind) / hours);
        }

        // An owner found at one bet gets a row for all five; where he has no entry, Ledger.Of
        // gives 0.
        List<string> OwnersOf(string kind) => [.. ledgers.SelectMany(ledger => ledger.Sums.Keys).Where(key => key.Kind == kind).Select(key => key.Owner).Distinct().Order()];

        void Row(string name, Func<Ledger, double> value) => Console.WriteLine($"{name,-36}" + string.Concat(ledgers.Select(ledger => $"{value(ledger),10:0.0}")));
    }

    /// <summary>
    /// The name is matched as a beginning: "casual" takes two kinds, and with 2 players each that
    /// makes four lives, with seeds 1 and 2 for either kind.
    /// </summary>
    private static async Task ShowDaysAsync(int days, int players, string name)
    {
        (Kind Kind, int Seed)[] all = [.. from kind in Kind.All where kind.Name.StartsWith(name, StringComparison.Ordinal)
            from seed in Enumerable.Range(1, players) select (kind, seed)];
        var lives = await DoAsync(all, one => Life.LiveAsync(one.Kind, one.Seed, days));
        Console.WriteLine("player              day           chips  jokers trophies level      bet  % back  broke minutes   euros");
        foreach (var ((kind, _), life) in all.Zip(lives))
            foreach (var evening in life.Where(evening => Marks.Contains(evening.Day) || evening.Day == days))
                Console.WriteLine($"{kind.Name,-20}{evening.Day,3}{evening.Chips,16:#,0}{evening.Jokers,8}{evening.Trophies,9:0}{evening.Level,6}{evening.Bet,9}{evening.Returned,8:0.0}{evening.Broke,7}{evening.BrokeMinutes,8:0}{evening.Euros,8:0.00}");
    }
}
