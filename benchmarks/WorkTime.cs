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

    /// <summary>
    /// How long something took, as a multiple of a little work that always takes the same and is done right after it. Neighbours on the
    /// machine slow a core to half its speed for seconds, and both with it.
    /// </summary>
    public static double Since(double start)
    {
        double end = Now;
        for (int i = 0; i < Pixels.Length; i++)
        {
            // Blending pixels is most of what a frame does.
            uint pixel = Pixels[i], shade = 256 - (pixel >> 24);
            Pixels[i] = ((pixel & 0xFF00FF) * shade >> 8 & 0xFF00FF) + ((pixel >> 8 & 0xFF00FF) * shade & 0xFF00FF00) + 0x40302010;
        }
        return (end - start) / (Now - end);
    }

    /// <summary>About as many as a frame touches. A few would stay beside the core, where no neighbour slows them.</summary>
    private static readonly uint[] Pixels = new uint[500_000];

    [LibraryImport("libc", EntryPoint = "clock_gettime")]
    private static unsafe partial int GetTime(int clock, long* time);
}
