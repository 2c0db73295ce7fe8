using System.Diagnostics;
using System.Globalization;

namespace Tests;

/// <summary>
/// How long a test waits for something. What counts is the time that the machine had for it: where many programs share it,
/// everything takes longer, browsers above all, and nothing is wrong.
/// </summary>
internal sealed class Patience(double seconds = 60)
{
    private static readonly TimeSpan BetweenLooks = TimeSpan.FromSeconds(1);

    private long _last = Stopwatch.GetTimestamp();

    /// <summary>Leaves the machine to others for a moment. False once the patience is at its end.</summary>
    public bool Wait(int milliseconds = 1)
    {
        Thread.Sleep(milliseconds);
        if (Stopwatch.GetElapsedTime(_last) > BetweenLooks) Look();
        return seconds > 0;
    }

    /// <summary>Ends with the patience, or when nobody needs it any more.</summary>
    public async Task EndAsync(CancellationToken over)
    {
        for (; seconds > 0 && !over.IsCancellationRequested; Look()) await Task.Delay(BetweenLooks, over).ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing);
    }

    private void Look()
    {
        var now = Stopwatch.GetTimestamp();
        seconds -= Stopwatch.GetElapsedTime(_last, now).TotalSeconds * Share;
        _last = now;
    }

    /// <summary>The part of a processor that each program gets which wants one now.</summary>
    private static double Share
    {
        get
        {
            if (!OperatingSystem.IsLinux()) return 1;
            // "0.20 0.18 0.12 1/80 11206": behind the averages stands how many want to run.
            var running = double.Parse(File.ReadAllText("/proc/loadavg").Split(' ', '/')[3], CultureInfo.InvariantCulture);
            return Math.Min(1, Environment.ProcessorCount / running);
        }
    }
}
