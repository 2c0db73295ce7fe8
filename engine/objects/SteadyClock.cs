using System.Runtime.InteropServices;

namespace Engine;

/// <summary>
/// The time of day that the system told at the start, and what has passed since, also while the machine slept. Who sets the system's clock
/// meanwhile, as a notebook does when it wakes up, moves no countdown.
/// </summary>
public sealed partial class SteadyClock(TimeProvider system) : TimeProvider
{
    private const int LinuxBootTime = 7, MacTimeAwakeOrAsleep = 4;

    private readonly DateTimeOffset _start = system.GetUtcNow();
    private readonly TimeSpan _startedAt = SinceBoot();

    /// <summary>The one that the whole program counts with.</summary>
    public static SteadyClock Instance { get; } = new(System);

    public override DateTimeOffset GetUtcNow() => _start + (SinceBoot() - _startedAt);

    /// <summary>The runtime's own stopwatch stands still on some systems while the machine sleeps.</summary>
    private static TimeSpan SinceBoot()
    {
        if (OperatingSystem.IsWindows()) return TimeSpan.FromMilliseconds(GetTickCount64());
        Read(OperatingSystem.IsMacOS() ? MacTimeAwakeOrAsleep : LinuxBootTime, out var time);
        return TimeSpan.FromSeconds(time.Seconds) + TimeSpan.FromMicroseconds(time.Nanoseconds / 1000);
    }

    private readonly record struct Moment(nint Seconds, nint Nanoseconds);

    [LibraryImport("libc", EntryPoint = "clock_gettime")]
    private static partial int Read(int clock, out Moment time);

    [LibraryImport("kernel32")]
    private static partial ulong GetTickCount64();
}
