/*
 * Types ten different letters, one at a time, into the search over a lobby of 600 games and
 * returns the middle delay until another icon leads the grid. The case runs the frames itself, so
 * the delay is counted in frames and not in milliseconds. Each letter is deleted and the grid left
 * to settle before the next, so no search builds on the one before.
 */
using System.Diagnostics;
using Engine;
using Source.Core;
using Source.Features.LobbyGameSearch;

namespace Benchmarks;

/// <summary>Whoever searches a game sees each letter's answer at once, however many games there are.</summary>
internal static class SearchCases
{
    private const int Games = 600;
    private const double FrameTime = 1000 / 60.0;

    public static readonly BenchCase[] All =
    [
        new("search: from a key to the changed grid with 600 games, in frames of a sixtieth of a second", 2, KeyToGrid),
    ];

    private static double KeyToGrid()
    {
        using var lobby = new LobbyRun(Games);
        App.Instance.Scenes.ShowOverlayScene("lobbygamesearch/LobbyGameSearch");
        LobbyRun.Until(() => Scene.FindAnywhere<GameList2>() is { } found && First(found) != null);
        var list = Scene.FindAnywhere<GameList2>()!;
        Wait(60);
        var times = new List<double>();
        foreach (var letter in "mselcbtpgh")
        {
            var before = First(list);
            ScriptedInput.Type(letter.ToString());
            long start = Stopwatch.GetTimestamp();
            int frames = 0;
            // Only a different first icon ends this loop, so each letter has to bring another game
            // to the front.
            for (; First(list) == before; frames++) Loop.RunFrame(1 / 60.0);
            // What was changed after the last frame's picture is seen with the next one.
            Loop.RunFrame(1 / 60.0);
            // The larger of two counts: an answer within the first frame gives 1 + 1 = 2, however
            // quick it was, but if 100 ms went by, it counts as 100 / 16.67 = 6.
            times.Add(Math.Max(frames + 1, Stopwatch.GetElapsedTime(start).TotalMilliseconds / FrameTime));
            Wait(20);
            ScriptedInput.Press(Key.Backspace);
            Wait(60);
        }
        return times.Order().ElementAt(times.Count / 2);
    }

    private static RectGameIcon? First(GameList2 list) => list.content!.SceneObject.GetComponentInChildren<RectGameIcon>();

    private static void Wait(int frames)
    {
        for (int i = 0; i < frames; i++)
        {
            Loop.RunFrame(1 / 60.0);
            Thread.Sleep(2);
        }
    }
}
