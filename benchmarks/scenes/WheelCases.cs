/*
 * Sets the slowest frame against the median one while the jackpot wheel turns. Turning queues the
 * wheel's scene with made-up data, runs frames until it spins, then measures stretches of 100
 * frames for as long as it goes on; Run times each frame.
 */
using Engine;
using Source.Core;
using Source.Core.SceneManagement;
using Source.Features.JackpotWheel;
using Source.Network.Endpoints.Heartbeat;

namespace Benchmarks;

/// <summary>A wheel that stutters looks as if it were cheating.</summary>
internal static class WheelCases
{
    public static readonly BenchCase[] All = [new("wheels: the slowest of 100 frames against the median, while the jackpot wheel turns", 2, Turning)];

    private const int Frames = 100;

    /// <summary>The quietest of several stretches: others may use the machine, too.</summary>
    private static double Turning()
    {
        using var lobby = new LobbyRun(60);
        var data = new JackpotWheelResponseData
        {
            JackpotStatus = "NEW", Amount = 70_000, JackpotAmount = 1_000_000,
            WheelValues = [.. Enumerable.Range(1, 12).Select(i => i * 10_000L)],
        };
        // The wheel is only queued here; the loop below runs the frames in which it appears and
        // begins to spin.
        App.Instance.Scenes.QueueOverlayScene("jackpotwheel/normal/scenes/JackpotWheel", new SceneParameter(Feature.ParameterName, data));
        while (Scene.FindAnywhere<JackpotWheel>() is not { IsSpinning: true }) Run();
        var stretches = new List<double>();
        while (Scene.FindAnywhere<JackpotWheel>() is { IsSpinning: true })
        {
            // ToList makes the lazy query run its 100 frames here, once. Spinning is checked only
            // between stretches, so the last one may run on past the wheel's stop.
            var times = Enumerable.Range(0, Frames).Select(_ => Run()).Order().ToList();
            stretches.Add(times[^1] / times[Frames / 2]);
        }
        // Never empty: the first loop ends only when the wheel spins, so at least one stretch is
        // measured.
        return stretches.Min();
    }

    private static double Run()
    {
        double start = WorkTime.Now;
        Loop.RunFrame(1 / 60.0);
        double milliseconds = WorkTime.Now - start;
        // The pause lies outside the measured time.
        Thread.Sleep(2);
        return milliseconds;
    }
}
