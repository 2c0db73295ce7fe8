using System.Diagnostics;
using System.Globalization;
using ContentBuild;
using Engine;

namespace Benchmarks;

/// <summary>What the lobby promises: it is there soon, needs little room, and scrolls like silk however many games there are.</summary>
internal static class LobbyCases
{
    private const int Few = 60, Many = 600, Runs = 3;

    /// <summary>A steady scroll, in units a second.</summary>
    private const float Speed = 900;

    public static readonly BenchCase[] All =
    [
        new("lobby: a frame while scrolling through 600 games against 60", 1.25, ManyAgainstFew),
        new("lobby: the slowest frame but one in a hundred of a long fling, in median frames", 2, Fling),
        new("lobby: megabytes of the program after scrolling through 60 games", 400, () => RunProgram("memory")),
        new("lobby: from the program's start to the lobby, in starts of an empty window", 10, Start),
    ];

    private static double ManyAgainstFew()
    {
        var few = new List<double>();
        var many = new List<double>();
        for (int run = 0; run < Runs; run++)
        {
            few.AddRange(Scroll(Few, Speed, 600));
            many.AddRange(Scroll(Many, Speed, 600));
        }
        return Part(many, 0.5) / Part(few, 0.5);
    }

    private static double Fling()
    {
        // Others may disturb one run, but not all.
        return Enumerable.Range(0, Runs).Min(_ =>
        {
            var times = Scroll(Few, 6000, 180);
            return Part(times, 0.99) / Part(times, 0.5);
        });
    }

    /// <summary>Milliseconds of each frame while the list flies.</summary>
    private static List<double> Scroll(int games, float speed, int frames)
    {
        using var lobby = new LobbyRun(games);
        lobby.List.Velocity = new System.Numerics.Vector2(-speed, 0);
        var times = new List<double>();
        for (int i = 0; i < frames; i++)
        {
            long start = Stopwatch.GetTimestamp();
            Loop.RunFrame(1 / 60.0);
            double time = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
            times.Add(time);
            // Pictures arrive in real time, so frames must not come faster than players see them.
            if (time < 1000 / 60.0) Thread.Sleep((int)(1000 / 60.0 - time));
        }
        return times;
    }

    private static double Part(List<double> times, double part)
    {
        var sorted = times.Order().ToArray();
        return sorted[(int)(sorted.Length * part)];
    }

    private static double Start()
    {
        // The first start fetches the content.
        RunProgram("start");
        var starts = Enumerable.Range(0, 5).Select(_ => (Lobby: RunProgram("start"), Empty: RunProgram("empty"))).ToArray();
        return starts.Min(start => start.Lobby) / starts.Min(start => start.Empty);
    }

    /// <summary>Starts the program afresh and reads the number that it tells.</summary>
    private static double RunProgram(string what)
    {
        LobbyRun.BuildContent();
        var start = new ProcessStartInfo(Environment.ProcessPath!, [LobbyProgram.Switch, what]) { RedirectStandardOutput = true };
        if (Path.GetFileNameWithoutExtension(Environment.ProcessPath) == "dotnet") start.ArgumentList.Insert(0, typeof(LobbyCases).Assembly.Location);
        start.Environment["SDL_VIDEO_DRIVER"] = start.Environment["SDL_AUDIO_DRIVER"] = "dummy";
        using var program = Process.Start(start)!;
        var lines = program.StandardOutput.ReadToEnd().Split('\n', StringSplitOptions.RemoveEmptyEntries);
        program.WaitForExit();
        return double.Parse(lines[^1], CultureInfo.InvariantCulture);
    }
}
