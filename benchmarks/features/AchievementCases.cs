/*
 * Compares the time of a frame while the achievements list scrolls through 600 games with the same
 * for 60. Scrolling opens one lobby and hands BenchCase.InTurns two measures that share it. Each
 * call of Frame sets a Fault that rewrites the backend's categories, opens the overlay, brings the
 * list to its full length, times 240 frames and closes the overlay, so that the next call begins
 * without it.
 */
using System.Numerics;
using Backend.Core;
using Engine;
using Newtonsoft.Json.Linq;
using Source.Core;
using Source.Features.Achievements;
using Source.Features.Achievements.Components;
using Source.Features.Achievements.Scenes;

namespace Benchmarks;

/// <summary>However many games there are, their medals scroll the same.</summary>
internal static class AchievementCases
{
    public static readonly BenchCase[] All = [new("achievements: a frame of scrolling through 600 games, against one with 60", 1.2, Scrolling)];

    private static double Scrolling()
    {
        using var lobby = new LobbyRun(60);
        return BenchCase.InTurns(() => Frame(lobby, 600), () => Frame(lobby, 60));
    }

    private static double Frame(LobbyRun lobby, int games)
    {
        // Forgotten categories have to be fetched again, and only a fetched answer passes through
        // Fill with the new number of games. The old Fault goes first, or two would rewrite the
        // same answer.
        Feature.Instance.DataController!.ForgetCategories();
        lobby.Backend.Faults.Clear();
        lobby.Backend.Faults.Add(new Fault("achievements/user/category") { Spoil = text => Fill(text, games) });
        App.Instance.Scenes.ShowOverlayScene("achievements/scenes/achievements");
        LobbyRun.Until(() => Scene.FindAnywhere<AchievementScene>() != null);
        var hall = Scene.FindAnywhere<AchievementScene>()!;
        Wait(60);
        Feature.Instance.FireSwitchCategoryBySlug("games");
        var list = hall.SceneObject.Scene!.FindAll<CategoryListView>().Single();
        // The player has seen them all.
        for (; list.ItemCount < games; Wait(1)) list.scrollRect!.NormalizedPosition = Vector2.Zero;
        Wait(60);
        var times = new List<double>();
        for (int i = 0; i < 240; i++)
        {
            // Frames 0 to 59 push by -12 and 60 to 119 by 12, so the pushes cancel out after 120
            // frames.
            list.scrollRect!.GlideBy(new Vector2(0, i % 120 < 60 ? -12 : 12));
            double start = WorkTime.Now;
            Loop.RunFrame(1 / 60.0);
            times.Add(WorkTime.Since(start));
        }
        hall.CloseScene();
        LobbyRun.Until(() => Scene.FindAnywhere<AchievementScene>() == null);
        // The median, here the 121st of 240 sorted times, so a few disturbed frames don't count.
        return times.Order().ElementAt(times.Count / 2);
    }

    private static string Fill(string text, int games)
    {
        // The rows that came are repeated in turn: with 7 of them, game 7 is a copy of row 0.
        // Without any row the answer stays as it was.
        var answer = JObject.Parse(text);
        if (answer["data"]?["categories"] is JArray { Count: > 0 } rows)
            answer["data"]!["categories"] = new JArray(Enumerable.Range(0, games).Select(i => rows[i % rows.Count].DeepClone()));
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
