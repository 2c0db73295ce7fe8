using Engine;

namespace Benchmarks;

/// <summary>How long frames keep the main thread busy.</summary>
internal static class FrameWatch
{
    private const int Heartbeats = 10;

    /// <summary>Milliseconds of the slowest frame while something is done several times.</summary>
    public static async Task<double> SlowestAsync(Func<Task> work)
    {
        double slowest = 0;
        for (int i = 0; i < Heartbeats; i++) slowest = Math.Max(slowest, await SlowestOnceAsync(work));
        return slowest;
    }

    /// <summary>Milliseconds of the slowest frame from now until half a second after it is done.</summary>
    public static async Task<double> SlowestOnceAsync(Func<Task> work)
    {
        double slowest = 0, before = WorkTime.Now;
        Loop.ReadInput += Look;
        await work();
        await Task.Delay(500);
        Loop.ReadInput -= Look;
        return slowest;

        void Look()
        {
            double now = WorkTime.Now;
            (slowest, before) = (Math.Max(slowest, now - before), now);
        }
    }
}
