/*
 * Measures what a race panel beside a game page costs: the frame time with many racers, the
 * pictures that the page misses, and the client's load. Run builds the same stage for all three, a
 * screen for the page and a canvas in front with the panel, and then calls the measure it was
 * given. The racers' places don't come from a backend but from Tell, which hands written messages
 * to the event's service.
 */
using System.Globalization;
using Backend.Core;
using Competitions2;
using Engine;
using Source.AssetManagement.Assets;
using Source.Core;
using Source.Core.SceneManagement;
using Source.Events.SlotRace;
using Source.Events.SlotRace.Components;
using Source.Events.SlotRace.Teasers;

namespace Benchmarks;

/// <summary>A race beside the game: more racers cost little, and the game runs as well as without it.</summary>
internal static class RaceCases
{
    private const double FrameTime = 1 / 30.0;

    public static readonly BenchCase[] All =
    [
        new("race: beside a game page, a frame with 20 racers against one with 4", 2, () => Run(screen => WebCases.Play(screen, Crowd))),
        new("race: beside it a game page, of 30 frames a second those without a new picture", 3, () => Run(screen => WebCases.Play(screen, WebCases.PicturesMissed))),
        new("race: beside a game page, percent of one core that the client takes for it", 6, () => Run(screen => WebCases.Play(screen, Beside))),
    ];

    /// <summary>
    /// Set by Run before it calls the measure; Beside and Start rely on that. Each Run puts in the
    /// panel of its own lobby.
    /// </summary>
    private static GameTeaser _panel = null!;

    private static double Run(Func<SceneObject, double> measure)
    {
        using var lobby = new LobbyRun(60);
        // Lobby, bonus and offers would move, too.
        App.Instance.Scenes.PreventSceneLoading();
        Wait(90);
        // What the open scenes show is switched off, so that only the page and the race are left
        // to measure.
        foreach (var handle in App.Instance.Scenes.SceneHandles) handle.Controller?.Loader?.DisableChildren();
        var screen = new SceneObject("Screen");
        screen.AddComponent<Canvas>();
        // The page fills the window, so the race lies above it.
        var front = new SceneObject("Front");
        front.AddComponent<Canvas>().SortingOrder = 1;
        var loading = AssetManager.InstantiateSkinnedAssetAsync<GameTeaser>("slotrace/teaser/gameviewteaser", front, screen);
        LobbyRun.Until(() => loading.IsCompleted);
        _panel = loading.Result!;
        // The track gets the service before any race is told, because Start sends its messages
        // through that same service.
        _panel.raceTrack!.Initialize(Event.Instance.Service!);
        _panel.SceneObject.SetActive(true);
        _panel.connectingView!.Deactivate(true);
        Start(6);
        Wait(60);
        return measure(screen);
    }

    private static double Beside()
    {
        // The smallest load of two rounds counts for each side, as other work on the machine can
        // only add to it.
        double with = double.MaxValue, without = double.MaxValue;
        for (int round = 0; round < 2; round++)
        {
            _panel.SceneObject.SetActive(false);
            without = Math.Min(without, WebCases.ClientLoad());
            _panel.SceneObject.SetActive(true);
            // The race is told afresh, so that the racers move while the load is taken and don't
            // stand where the last race left them.
            Start(6);
            with = Math.Min(with, WebCases.ClientLoad());
        }
        // Only the panel's share is left: 9 percent with it and 5 without would give 4.
        return with - without;
    }

    /// <summary>All racers are on their way.</summary>
    private static double Crowd() => BenchCase.InTurns(() => Frame(20), () => Frame(4));

    private static double Frame(int racers)
    {
        Start(racers);
        Wait(60);
        var times = new double[40];
        for (int i = 0; i < times.Length; i++)
        {
            // Only the frame is timed; the sleep of 33 ms after it is not.
            double start = WorkTime.Now;
            Loop.RunFrame(FrameTime);
            times[i] = WorkTime.Since(start);
            // The page moves with the client, if that leaves it the time.
            Thread.Sleep((int)(1000 * FrameTime));
        }
        Array.Sort(times);
        return times[times.Length / 2];
    }

    /// <summary>What the backend would say: first where all racers stand, spread over the track, and then that each goes on.</summary>
    private static void Start(int racers)
    {
        // The old race is cleared first, since the number of racers changes between 20, 4 and 6.
        _panel.raceTrack!.ClearRace();
        Tell(GameStatus.PREPARING, racers, 0);
        Tell(GameStatus.RUNNING, racers, 40);
    }

    private static void Tell(GameStatus status, int racers, int further)
    {
        // The first racer is the player. Places are whole numbers: 4 racers stand at 0, 15, 30 and
        // 45, and 20 stand three apart up to 57. With the 40 of the second message the foremost
        // gets to 97, and no number of racers reaches 100.
        object?[][] users = [.. Enumerable.Range(0, racers).Select(i =>
            (object?[])[i == 0 ? App.Instance.UserId : "racer " + i, "1", "0", (60 * i / racers + further).ToString(CultureInfo.InvariantCulture)])];
        // The message is positional, so the nulls must stay to keep the fields behind them in
        // their places.
        Event.Instance.Service!.Receive(new PushEvent("race", [], [FlatMessage.Write([null, (byte)ClientPayload.ClientGame,
            new object?[] { null, null, (byte)status, new object?[][] { [null, users] } }])]));
    }

    private static void Wait(int frames)
    {
        // The short sleep gives loading on other threads time to get on between the frames.
        for (; frames > 0; frames--)
        {
            Loop.RunFrame(FrameTime);
            Thread.Sleep(2);
        }
    }
}
