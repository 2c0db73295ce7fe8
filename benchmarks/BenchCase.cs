using System.Diagnostics;

namespace Benchmarks;

/// <summary>A promise, about speed nearly always: a figure that must not pass its limit. A ratio or a count holds on any machine, a time or a size on one like the usual laptop.</summary>
internal sealed record BenchCase(string Name, double Limit, Func<double> Measure)
{
    /// <summary>What it must reach, where too little is as wrong as too much.</summary>
    public double Least { get; init; } = double.NegativeInfinity;

    /// <summary>It starts programs of its own, and keeps what they found for the cases after it.</summary>
    public bool StartsPrograms { get; init; }

    /// <summary>This program once more, with other arguments.</summary>
    public static ProcessStartInfo Again(params ReadOnlySpan<string> arguments)
    {
        var start = new ProcessStartInfo(Environment.ProcessPath!);
        if (Path.GetFileNameWithoutExtension(Environment.ProcessPath) == "dotnet") start.ArgumentList.Add(typeof(BenchCase).Assembly.Location);
        foreach (var argument in arguments) start.ArgumentList.Add(argument);
        return start;
    }

    /// <summary>How much longer one thing takes than the other. Both take turns, so that a busy machine slows both.</summary>
    /// <param name="clock">Milliseconds; the time of the day if nothing is said.</param>
    public static double Ratio(Action one, Action other, int rounds = 150, Func<double>? clock = null)
    {
        clock ??= static () => Stopwatch.GetTimestamp() * 1000.0 / Stopwatch.Frequency;
        for (int i = 0; i < 10; i++)
        {
            one();
            other();
        }
        double[] ones = new double[rounds], others = new double[rounds];
        for (int i = 0; i < rounds; i++)
        {
            ones[i] = Time(one, clock);
            others[i] = Time(other, clock);
        }
        return Typical(ones) / Typical(others);
    }

    /// <summary>
    /// The same for what takes seconds and tells its time itself. Each turn compares the two, and the middle one counts: whoever else
    /// is busy then disturbs a few turns, and not the result.
    /// </summary>
    public static double InTurns(Func<double> one, Func<double> other)
    {
        var ratios = new double[7];
        for (int i = 0; i < ratios.Length; i++)
        {
            double others = other();
            ratios[i] = one() / others;
        }
        return ratios.Order().ElementAt(ratios.Length / 2);
    }

    private static double Time(Action action, Func<double> clock)
    {
        double start = clock();
        action();
        return clock() - start;
    }

    /// <summary>The lower quarter: what it takes when nobody disturbs.</summary>
    private static double Typical(double[] times)
    {
        Array.Sort(times);
        return times[times.Length / 4];
    }
}
