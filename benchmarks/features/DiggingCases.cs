/*
 * Counts the frames that are drawn for 60 map messages that repeat what the dig's panel already
 * shows. The lobby runs with an event of the case's own, and a service made here passes messages
 * to that event through the same update methods. Tell sends a map, runs one frame and reports
 * whether the window showed a picture. All else that could draw is silenced before the count.
 */
using Backend.Core;
using Engine;
using MessagePack;
using Source.Core.Teasers;
using Source.Events.DinoDigger;
using Source.Events.DinoDigger.Network.Socket;
using Source.Events.DinoDigger.Teasers;

namespace Benchmarks;

/// <summary>The dig beside a game must not slow the game's page.</summary>
internal static class DiggingCases
{
    private const int Messages = 60;

    public static readonly BenchCase[] All = [new($"digging: frames drawn for {Messages} map messages without news", 0, DrawnForNothing)];

    private static double DrawnForNothing()
    {
        using var lobby = new LobbyRun(60, options => options with { Features = [new Dig()] });
        var canvas = new SceneObject("Beside a game").AddComponent<Canvas>();
        canvas.SortingOrder = 1000;
        // Perhaps the event is on just now, with news of its own.
        var dig = Event.Instance;
        // From here on the event's own request fails, so no data from the backend can come between
        // the messages.
        lobby.Backend.Faults.Add(new Fault("competitions3/initData") { Status = 503 });
        dig.Service?.Reset();
        GameTeaser? panel = null;
        dig.GetTeaser(TeaserType.Game)![0].Load(loaded =>
        {
            loaded.SetParent(canvas.SceneObject, keepWorldPlace: false);
            panel = loaded.GetComponent<GameTeaser>()!;
            panel.Activate();
        });
        // The panel arrives through a callback, so frames must run until it is there.
        LobbyRun.Until(() => panel != null);
        // Messages reach this service only through Receive below. Without the handlers that
        // follow, they would not get to the event.
        var service = new Service("ws://nowhere");
        service.OnGameStatusChanged += dig.UpdateGameStatus;
        service.OnGameDataUpdated += dig.UpdateGameData;
        service.OnUserDataUpdated += dig.UpdateUserData;
        service.OnShovelDataChanged += dig.UpdateShovelData;
        service.OnDetectorDataChanged += dig.UpdateDetectorData;
        // The first map is news and may draw, so its result is dropped. The 200 frames after it
        // let what it set moving come to rest.
        Tell(1);
        for (int i = 0; i < 200; i++) Wait();
        // What else there is would draw frames of its own.
        foreach (var other in Display.Canvases.Where(other => other != canvas).ToArray()) other.SceneObject.SetActive(false);
        Wait();

        int drawn = Enumerable.Range(0, Messages).Count(_ => Tell(1));
        // The counter-check: a second open tile must draw a frame. Otherwise a count of 0 could
        // just mean that nothing reaches the panel.
        return Tell(2) ? drawn : throw new InvalidOperationException("News are not drawn either.");

        // Whether the frame after it is drawn.
        bool Tell(int open)
        {
            // 28 places in rows of four, counted from 1: place 5 lies at x 2, y 2. Only places
            // below open carry a shape and a part, so Tell(1) has the same content each time.
            var map = Enumerable.Range(0, 28).Select(place => new
            {
                status = place < open ? "open" : "hidden", shape = place < open ? "4-1" : null, part = place < open ? $"{place + 1}" : null, x = place % 4 + 1, y = place / 4 + 1,
            });
            var message = new
            {
                status = "playing",
                gameData = new { stages = new { map = map.Chunk(4), current = 1, total = 3 } },
                userData = new { xRayAmount = 1, shovelAmount = 2 },
                gameUserData = new { xRay = new { tiles = map.Where(tile => tile.status == "open") }, shovel = new { progress = 40, amount = 1, max = 3 } },
            };
            // The count of shown pictures is compared around a single frame, so nothing else may
            // run frames in between.
            int before = lobby.Window.Shown;
            service.Receive(new PushEvent("message", [], [MessagePackSerializer.ConvertFromJson(Json.Write(message))]));
            Loop.RunFrame(1 / 60.0);
            return lobby.Window.Shown > before;
        }
    }

    private static void Wait()
    {
        Loop.RunFrame(1 / 60.0);
        Thread.Sleep(2);
    }

    /// <summary>An event without a server of its own, so that nothing happens that the case does not do.</summary>
    private sealed class Dig : IFeature
    {
        /// <summary>
        /// Runs from today to tomorrow, so the event is on whenever the benchmark is started.
        /// </summary>
        public void Register(FeatureHost host) => host.RunEvent(_ => new RunningEvent("competitions3", host.Today, host.Tomorrow, new { }) { SubType = "dino-digger" });
    }
}
