/*
 * Compares the frame time of a season panel with 60 stages to that of one with 7, both in the same
 * lobby. For each turn a fault in the backend rewrites the calendar's answer to the wanted length,
 * the season asks for it anew, and its teaser is loaded onto the lobby's canvas. Progress messages
 * are then pushed straight into the season, one a frame, and LobbyRun.Watch times them.
 */
using Backend.Core;
using Engine;
using Newtonsoft.Json.Linq;
using Source.Core.Teasers;
using Source.Events.PlusCalendar;
using Source.Events.PlusCalendar.Components;

namespace Benchmarks;

/// <summary>However long a season is, a round beside its panel costs the same.</summary>
internal static class SeasonCases
{
    private const int Pushes = 160;

    public static readonly BenchCase[] All = [new("season: a pushed progress and its frame with 60 stages in the panel, against 7", 1.1, LongAgainstShort)];

    private static double LongAgainstShort()
    {
        using var lobby = new LobbyRun(60);
        LobbyRun.Uncover();
        // The children are switched off before a panel is loaded, so the panel itself stays
        // active.
        var canvas = lobby.List.SceneObject.GetComponentInParent<Canvas>()!.SceneObject;
        // What the lobby costs would hide the difference.
        foreach (var part in canvas.Children) part.SetActive(false);
        return BenchCase.InTurns(() => Push(lobby, canvas, 60), () => Push(lobby, canvas, 7));
    }

    /// <summary>The time that it takes when nobody disturbs.</summary>
    private static double Push(LobbyRun lobby, SceneObject canvas, int stages)
    {
        // The rewrite of the turn before must go first, or two lengths would be in force.
        lobby.Backend.Faults.Clear();
        lobby.Backend.Faults.Add(new Fault("plus-calendar/calendar/get") { Spoil = text => Fill(text, stages) });
        var season = Event.Instance;
        season.RequestData();
        LobbyRun.Until(() => season.Data?.Stages.Count == stages);
        GameTeaser? panel = null;
        season.GetTeaser(TeaserType.Game)![0].Load(loaded =>
        {
            loaded.SetParent(canvas, keepWorldPlace: false);
            panel = loaded.GetComponent<GameTeaser>()!;
            panel.Activate();
        });
        LobbyRun.Until(() => panel?.SceneObject.GetComponentsInChildren<DefaultListItem>().Count == stages);
        for (int i = 0; i < 120; i++) Wait();
        // Parsed ahead, so that reading JSON stays out of the measured frames. Progress runs from
        // 0 to 98 and starts over at push 99, so no two neighbours are equal and each push brings
        // a change. Three braces mark the inserted value; the last two of the five closing ones
        // belong to the JSON.
        JObject[] news = [.. Enumerable.Range(0, Pushes).Select(i => JObject.Parse($$$"""{"payload":{"event":"stage-progress","number":1,"progress":{{{i % 99}}}}}"""))];
        var times = LobbyRun.Watch(Pushes, i => season.ParseMessage(news[i]));
        panel!.SceneObject.Destroy();
        Wait();
        // Index 40 of 160 sorted times: a quarter of the frames were quicker, and slow outliers
        // have no say.
        return times.Order().ElementAt(Pushes / 4);
    }

    private static string Fill(string text, int stages)
    {
        var answer = JObject.Parse(text);
        var known = (JArray)answer["data"]!["stages"]!;
        // Keeps the first stage as sent and copies the second for numbers 2 to the wanted count,
        // so 7 gives one original and six copies. The answer must therefore hold at least two
        // stages.
        answer["data"]!["stages"] = new JArray(known[0], Enumerable.Range(2, stages - 1).Select(number =>
        {
            var stage = known[1].DeepClone();
            stage["number"] = number;
            return stage;
        }));
        return answer.ToString();
    }

    private static void Wait()
    {
        Loop.RunFrame(1 / 60.0);
        Thread.Sleep(1);
    }
}
