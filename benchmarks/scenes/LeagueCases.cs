/*
 * Measures how long the league screen takes to open with 300 ranked players and returns it as a
 * multiple of the time with 30. A fault in the backend rewrites the ranking on its way to the
 * client, so both sizes pass through the same request and the same screen. One lobby serves all
 * the openings, and each closes its screen before the next begins.
 */
using System.Diagnostics;
using Backend.Core;
using Engine;
using Newtonsoft.Json.Linq;
using Source.Core;
using Source.Features.League.Scenes;

namespace Benchmarks;

/// <summary>A division full of players opens nearly as fast as a small one.</summary>
internal static class LeagueCases
{
    public static readonly BenchCase[] All = [new("league: opening the ladder with 300 ranked players, against 30", 3, Opening)];

    private static double Opening()
    {
        using var lobby = new LobbyRun(60);
        lobby.Backend.Change(App.Instance.UserId, player => player.Advance(Levels.Cost(player.Level)));
        // The first time loads pictures.
        Open(lobby, 30);
        List<double> few = [], many = [];
        // Small and large take turns, so a machine that grows slower or faster meanwhile affects
        // both alike.
        for (int i = 0; i < 7; i++)
        {
            few.Add(Open(lobby, 30));
            many.Add(Open(lobby, 300));
        }
        return Middle(many) / Middle(few);
    }

    /// <summary>
    /// With seven times this is index 3, the fourth; one slow opening does not shift it far.
    /// </summary>
    private static double Middle(List<double> times) => times.Order().ElementAt(times.Count / 2);

    /// <summary>From the tap until the ranking stands there, with the player's own line.</summary>
    private static double Open(LobbyRun lobby, int players)
    {
        lobby.Backend.Faults.Clear();
        lobby.Backend.Faults.Add(new Fault("league2/division/get/path") { Spoil = text => Fill(text, players) });
        long start = Stopwatch.GetTimestamp();
        App.Instance.Scenes.ShowOverlayScene("league/scenes/League");
        LobbyRun.Until(() => Scene.FindAnywhere<LeagueScene>() is { PlayerRank: not null });
        for (int i = 0; i < 3; i++) Loop.RunFrame(1 / 60.0);
        // Read before the screen closes, so closing is not counted, but the three frames after the
        // rank appeared are.
        double time = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        Scene.FindAnywhere<LeagueScene>()!.CloseScene();
        // The old screen has to be gone, or the next opening would find it and stop its clock at
        // once.
        LobbyRun.Until(() => Scene.FindAnywhere<LeagueScene>() == null);
        return time;
    }

    private static string Fill(string text, int players)
    {
        var answer = JObject.Parse(text);
        var division = answer["data"]!["divisions"]!.Last!;
        var sent = (JArray)division["rankingUsers"]!;
        // Repeats the sent rows until the division is full, so at least one must have been sent.
        // Each is cloned, as the same row serves several places.
        division["rankingUsers"] = new JArray(Enumerable.Range(0, players).Select(place =>
        {
            // The player stands in the middle.
            var row = sent[place % sent.Count].DeepClone();
            row["rank"] = place + 1;
            // Of 30 rows the player gets place 15 and so rank 16, of 300 place 150 and rank 151.
            // The other ids differ from each other, so that one row alone is the player's.
            row["userId"] = place == players / 2 ? App.Instance.UserId : $"companion-{place}";
            return row;
        }));
        return answer.ToString();
    }
}
