/*
 * Compares the time of a frame while a calendar of 31 days is dragged with the same for 5 days,
 * once for each of two looks. Dragging starts a lobby whose heartbeat is rewritten to the wanted
 * look and waits until the event has taken it. Drag then fetches the calendar anew, shortens it,
 * opens the scene, moves a scripted pointer over the list and closes the scene for the next turn.
 */
using System.Numerics;
using Backend.Core;
using Engine;
using Source.Core;
using Source.Events.DailyBonusCalendar;
using Source.Events.DailyBonusCalendar.Components.Layout;
using Source.Events.DailyBonusCalendar.Scenes;

namespace Benchmarks;

/// <summary>Days that nobody sees must cost nothing.</summary>
internal static class CalendarCases
{
    private const int Frames = 90;

    public static readonly BenchCase[] All =
    [
        new("calendar: a frame with 31 days being dragged, against one with 5", 1.2, () => Dragging("lane")),
        new("calendar: the same among the chambers of the tomb", 1.6, () => Dragging("egypt")),
    ];

    /// <summary>
    /// Each variant named in the answer is replaced by the wanted one, so it doesn't matter which
    /// of the three the backend chose.
    /// </summary>
    private static double Dragging(string look)
    {
        // The calendar takes its look from the first heartbeat and keeps it.
        var dressed = new Fault("heartbeat")
        {
            Spoil = answer => new[] { "lane", "egypt", "halloween" }.Aggregate(answer, (text, other) => text.Replace($"\"variant\":\"{other}\"", $"\"variant\":\"{look}\"")),
        };
        using var lobby = new LobbyRun(60, options => options with { Faults = [dressed] });
        LobbyRun.Until(() => Event.Instance is { Data: not null } calendar && calendar.Variant == look);
        return BenchCase.InTurns(() => Drag(31), () => Drag(5));
    }

    /// <summary>The time of a frame while the hand moves the third day to and fro.</summary>
    private static double Drag(int days)
    {
        // The data must be fetched each time, since the last call may have cut it to 5 days and 31
        // could not be had from that.
        var asked = Event.Instance.RequestInitData();
        LobbyRun.Until(() => asked.IsCompleted);
        // Of 31 rewards, 5 days remove the 26 from index 5 on, and 31 days remove none. Fewer
        // rewards than days would make the count negative and throw.
        Event.Instance.Data!.Calendar.Rewards.RemoveRange(days, Event.Instance.Data.Calendar.Rewards.Count - days);
        Event.Instance.ShowCalendar(true);
        LobbyRun.Until(() => Scene.FindAnywhere<MainScene>() is { Loader.OrderIndex: > 0 });
        var screen = Scene.FindAnywhere<MainScene>()!;
        var list = screen.calendarView!.DaysManager.parallaxList!;
        LobbyRun.Until(() => list.IsInitialized);
        Wait(60);
        list.ScrollToItem(list.Content!.SceneObject.Children[2].GetComponent<ParallaxItem>()!, 0, false);
        // Pictures may still be on their way.
        Wait(120);
        var middle = ScriptedInput.PlaceOf(list.Box);
        Input.PressPointer(middle);
        var times = new double[Frames];
        for (int i = 0; i < Frames; i++)
        {
            // The sine swings 150 units to each side, and one swing takes about 50 frames, so 90
            // frames hold nearly two.
            Input.MovePointer(middle + new Vector2(150 * MathF.Sin(i / 8f), 0));
            double start = WorkTime.Now;
            Loop.RunFrame(1 / 60.0);
            times[i] = WorkTime.Since(start);
        }
        Input.ReleasePointer(middle);
        screen.CloseScene();
        LobbyRun.Until(() => Scene.FindAnywhere<MainScene>() == null);
        // Index 22 of 90 sorted times, the lower quartile, which leaves out the disturbed frames.
        return times.Order().ElementAt(Frames / 4);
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
