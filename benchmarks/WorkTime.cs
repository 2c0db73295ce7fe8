using System.Diagnostics;
using System.Runtime.InteropServices;

namespace Benchmarks;

/// <summary>
/// How long this thread has worked. Its clock stands while other programs have the core. On a busy machine they interrupt a long
/// frame nearly always and a short one hardly ever, so that a stopwatch finds the long one far too slow.
/// </summary>
internal static partial class WorkTime
{
    private const int ThisThread = 3;

    /// <summary>Milliseconds. Systems that don't tell it give the time of the day.</summary>
    public static unsafe double Now
    {
        get
        {
            if (!OperatingSystem.IsLinux()) return Stopwatch.GetTimestamp() * 1000.0 / Stopwatch.Frequency;
            var time = stackalloc long[2]; // seconds and nanoseconds
            return GetTime(ThisThread, time) == 0 ? time[0] * 1000.0 + time[1] / 1e6 : throw new InvalidOperationException("The thread's clock cannot be read.");
        }
    }

    [LibraryImport("libc", EntryPoint = "clock_gettime")]
    private static unsafe partial int GetTime(int clock, long* time);
}
