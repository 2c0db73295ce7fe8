/*
 * Measures the middle frame time while the level road scrolls, with 200 levels and with 20, in
 * turns within one lobby. The backend's answer is rewritten to the wanted length before the road
 * is opened, and scrolling starts only when enough stops exist and the screen has had 120 frames
 * to settle. The road is closed after each turn, so that the next one builds its own.
 */
using System.Numerics;
using Backend.Core;
using Engine;
using Newtonsoft.Json.Linq;
using Source.Features.LevelRoadmap;
using Source.Features.LevelRoadmap.Components;

namespace Benchmarks;

/// <summary>However long the road of the levels is, it scrolls the same.</summary>
internal static class RoadmapCases
{
    public static readonly BenchCase[] All = [new("roadmap: a frame of scrolling with 200 levels, against one with 20", 1.2, Scrolling)];

    private static double Scrolling()
    {
        using var lobby = new LobbyRun(60);
        return BenchCase.InTurns(() => Frame(lobby, 200), () => Frame(lobby, 20));
    }

    private static double Frame(LobbyRun lobby, int levels)
    {
        lobby.Backend.Faults.Clear();
        lobby.Backend.Faults.Add(new Fault("road-to-rivaz/get") { Spoil = text => Fill(text, levels) });
        Feature.Instance.OpenRoadmap();
        LobbyRun.Until(() => Scene.FindAnywhere<LevelRoadmapScene>()?.SceneObject.Scene!.FindAll<RoadStop>().Count() >= levels);
        var road = Scene.FindAnywhere<LevelRoadmapScene>()!;
        Wait(120);
        var times = new List<double>();
        for (int i = 0; i < 240; i++)
        {
            // Sixty frames of 12 one way and sixty back make 720 each way, and 240 frames do this
            // twice. The push comes before the clock starts, so only the frame is timed.
            road.list!.scrollRect!.GlideBy(new Vector2(i % 120 < 60 ? -12 : 12, 0));
            double start = WorkTime.Now;
            Loop.RunFrame(1 / 60.0);
            times.Add(WorkTime.Since(start));
        }
        road.CloseScene();
        // Until the old road has gone, the search for the scene in the next turn could find it and
        // measure the wrong length.
        LobbyRun.Until(() => Scene.FindAnywhere<LevelRoadmapScene>() == null);
        return times.Order().ElementAt(times.Count / 2);
    }

    /// <summary>Every fifth level is an island.</summary>
    private static string Fill(string text, int levels)
    {
        var answer = JObject.Parse(text);
        var island = answer["data"]!["milestones"]![0]!;
        // Copies the first milestone to levels 5, 10 and so on: 200 levels get 40 islands, 20 get
        // 4. The count should be a multiple of five, as the division drops the rest and the last
        // island would lie before the end.
        answer["data"]!["milestones"] = new JArray(Enumerable.Range(1, levels / 5).Select(i =>
        {
            var copy = island.DeepClone();
            copy["level"] = i * 5;
            return copy;
        }));
        return answer.ToString();
    }

    private static void Wait(int frames)
    {
        for (int i = 0; i < frames; i++)
        {
            Loop.RunFrame(1 / 60.0);
            Thread.Sleep(2);
        }
    }
}
