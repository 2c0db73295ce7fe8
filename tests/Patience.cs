using System.Diagnostics;

namespace Tests;

/// <summary>
/// How long a test waits for something. What counts is the time in which the machine worked for it: where many programs share
/// it, a moment lasts longer, and nothing is wrong.
/// </summary>
internal sealed class Patience(double seconds = 60)
{
    private const double LongestMoment = 0.01;

    private long _last = Stopwatch.GetTimestamp();

    /// <summary>Leaves the machine to others for a moment. False once the patience is at its end.</summary>
    public bool Wait(int milliseconds = 1)
    {
        Thread.Sleep(milliseconds);
        var now = Stopwatch.GetTimestamp();
        seconds -= Math.Min(Stopwatch.GetElapsedTime(_last, now).TotalSeconds, LongestMoment);
        _last = now;
        return seconds > 0;
    }
}
