using System.Diagnostics;
using System.Globalization;
using System.Numerics;
using Engine;
using Source.Features.Lobby.Components;

namespace Benchmarks;

/// <summary>What the lobby promises: it is there soon, needs little room, and scrolls like silk however many games there are.</summary>
internal static class LobbyCases
{
    private const int Few = 60, Many = 600, Runs = 3, Frames = 150;

    /// <summary>A steady scroll, in units a second.</summary>
    private const float Speed = 900;

    public static readonly BenchCase[] All =
    [
        new("lobby: a frame while scrolling through 600 games against 60", 1.25, ManyAgainstFew),
        new("lobby: megabytes of the program after scrolling through 60 games", 400, () => RunProgram("memory")),
        new("lobby: megabytes of the program as soon as it is there", 300, () => RunProgram("size")),
        new("lobby: from the program's start to the lobby, in starts of an empty window", 5, Start),
        new("lobby: methods that are compiled until it is there", 3000, () => RunProgram("methods")),
        new("lobby: megabytes of the program after 60 screens without a pause", 400, () => RunProgram("tour")),
        new("lobby: milliseconds of the main thread for the slowest frame while screens open", 33, () => RunProgram("opening")),
        new("lobby: milliseconds of the main thread for the slowest frame while heartbeats come", 33, () => RunProgram("heartbeat")),
        new("lobby: milliseconds of the main thread for the slowest frame while the games are flung", 33, () => RunProgram("fling")),
        new("lobby: milliseconds from the choice of a game to its reels, of which the curtain takes 1000", 1100, () => RunProgram("game")),
        new("lobby: milliseconds from a larger window to a picture that fills it", 100, () => RunProgram("growing")),
        new("lobby: percent of one core that the program uses while nobody sees it", 2, () => RunProgram("unseen")),
    ];

    private static double ManyAgainstFew()
    {
        double[] Steady(int games) => Scroll(games, list => list.Velocity = new Vector2(-Speed, 0));
        double[][] few = new double[Runs][], many = new double[Runs][];
        for (int run = 0; run < Runs; run++) (few[run], many[run]) = (Steady(Few), Steady(Many));
        return Part(Undisturbed(many), 0.5) / Part(Undisturbed(few), 0.5);
    }

    /// <summary>The time of each frame while the list moves; every time it is a fresh lobby.</summary>
    private static double[] Scroll(int games, Action<LobbyScrollRect> push)
    {
        using var lobby = new LobbyRun(games);
        LobbyRun.Uncover();
        return LobbyRun.Watch(Frames, _ => push(lobby.List));
    }

    /// <summary>Other programs disturb now this frame and now that one: what most runs agree on is the lobby's own.</summary>
    private static double[] Undisturbed(double[][] runs) =>
        [.. Enumerable.Range(0, Frames).Select(frame => Part([.. runs.Select(run => run[frame])], 0.4))];

    private static double Part(double[] times, double part) => times.Order().ElementAt((int)(times.Length * part));

    private static double Start()
    {
        // The first start fetches the content.
        RunProgram("start");
        var starts = Enumerable.Range(0, 10).Select(_ => (Lobby: RunProgram("start"), Empty: RunProgram("empty"))).ToArray();
        var (lobby, empty) = (starts.Min(start => start.Lobby), starts.Min(start => start.Empty));
        Console.Error.WriteLine($"  {lobby:0} ms to the lobby, {empty:0} to an empty window");
        return lobby / empty;
    }

    /// <summary>Starts the program afresh and reads the number that it tells.</summary>
    private static double RunProgram(string what)
    {
        LobbyRun.BuildContent();
        var start = BenchCase.Again(LobbyProgram.Switch, what);
        start.RedirectStandardOutput = true;
        start.Environment["SDL_AUDIO_DRIVER"] = "dummy";
        using var program = Process.Start(start)!;
        var lines = program.StandardOutput.ReadToEnd().Split('\n', StringSplitOptions.RemoveEmptyEntries);
        program.WaitForExit();
        return double.Parse(lines[^1], CultureInfo.InvariantCulture);
    }
}
