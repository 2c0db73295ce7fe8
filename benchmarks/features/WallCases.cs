/*
 * Holds two measures for the wall event. FallingAsync starts a backend of its own, signs a player
 * up over HTTP and divides the time of a play request by that of a data request. Bubbling needs no
 * such server: it shows the event's panel beside a texture that changes each frame, and divides
 * the frame time with the panel by the time without. Both take their two sides in turns, so that a
 * slow spell of the machine falls on both.
 */
using System.Diagnostics;
using System.Text.Json;
using System.Text.Json.Nodes;
using Backend.Core;
using Backend.Features;
using Engine;
using Source.Events.RamsesBug.Network;
using Source.Events.RamsesBug.Teasers;
using Wall = Source.Events.RamsesBug.Event;

namespace Benchmarks;

/// <summary>Bugs that fall keep nobody waiting, and those that gather beside a game don't make it jerk.</summary>
internal static class WallCases
{
    private const int Falls = 150, Frames = 25, Turns = 30;

    public static readonly BenchCase[] All =
    [
        new("wall: an answer with the fall of three bugs against one with how many there are", 5, () => FallingAsync().GetAwaiter().GetResult()),
        new("wall: a frame of a running game with the bubbling bowl beside it against one without", 1.3, Bubbling),
    ];

    private static async Task<double> FallingAsync()
    {
        // A fresh folder, so that no player or progress of an earlier run counts.
        var folder = Directory.CreateTempSubdirectory("wall").FullName;
        var croupier = new Croupier();
        double[] falls = new double[Falls], questions = new double[Falls];
        await using (var backend = await LocalBackend.StartAsync(new BackendOptions
        {
            DataFolder = folder, Events = ["the-wall"], EventsTakeTurns = false, OpensByLevel = false, Features = [croupier],
        }))
        {
            using var http = new HttpClient { BaseAddress = backend.Address };
            // Each request needs something from the one before: the device id for the signup, the
            // session id for the heartbeat, and from that the player's id for the change below.
            var device = await Post("init", new { uniqueId = "bench" });
            var session = await Post("quickSignup", new { deviceId = (string)device["deviceId"]!, password = "mossy-fin-orb", age = true });
            var sessionId = (string)session["session"]!["id"]!;
            var playerId = (string)(await Post("heartbeat", new { sessionId }))["user"]!["id"]!;
            for (int i = 0; i < Falls; i++)
            {
                backend.Change(playerId, player =>
                {
                    // 48 rounds at a bet of 100 are told straight to the host before each pair of
                    // requests, outside the clock and without playing them over HTTP.
                    for (int round = 0; round < 48; round++) croupier.Host.TellRound(new SlotRound(player, croupier.Host.Feature<Games>().All.First(), 100));
                });
                questions[i] = await Time("thewall/data", new { sessionId });
                falls[i] = await Time("thewall/play", new { sessionId, positions = (int[])[2, 4, 6] });
            }

            async Task<double> Time(string path, object body)
            {
                // The time runs until the answer is read and parsed, as Post does both. That share
                // is in both kinds of request.
                long start = Stopwatch.GetTimestamp();
                await Post(path, body);
                return Stopwatch.GetElapsedTime(start).TotalMilliseconds;
            }

            async Task<JsonNode> Post(string path, object body)
            {
                using var content = new StringContent(JsonSerializer.Serialize(body, JsonSerializerOptions.Web));
                using var response = await http.PostAsync(path, content);
                var answer = JsonNode.Parse(await response.Content.ReadAsStringAsync())!;
                // The status is read from the answer's body. Anything but 200, also a missing one,
                // throws, so a refused request can't pass for a quick one.
                return (int?)answer["status"] == 200 ? answer : throw new InvalidDataException($"{path}: {answer}");
            }
        }
        // Only after the block above has ended the backend, which keeps its data in this folder.
        Directory.Delete(folder, recursive: true);
        // The median of each, index 75 of 150: falls of 6 ms against questions of 2 ms give 3.
        return falls.Order().ElementAt(Falls / 2) / questions.Order().ElementAt(Falls / 2);
    }

    private sealed class Croupier : IFeature
    {
        /// <summary>
        /// Null until Register has run, so it is used only once the backend has started.
        /// </summary>
        public FeatureHost Host { get; private set; } = null!;

        public void Register(FeatureHost host) => Host = host;
    }

    /// <summary>The game is a picture that changes as often as its page does. Both take turns, so that a busy machine slows both.</summary>
    private static double Bubbling()
    {
        using var lobby = new LobbyRun(60, options => options with { Features = [new Running()] });
        while (!Wall.Instance.IsActive) Loop.RunFrame(1 / 60.0);
        var screen = new SceneObject("Screen");
        screen.AddComponent<Canvas>().SortingOrder = 1000;
        SceneFiles.Instantiate("samples/running-game", screen);
        var page = new SceneObject("Page", screen).AddComponent<RawImage>();
        page.Texture = Texture.Create(1280, 720);
        var panel = SceneFiles.Instantiate("ramsesbug/prefabs/gameview teaser", screen).GetComponent<GameTeaser>()!;
        panel.Activate();
        // The bowl gets a partial filling and two seconds of frames to show it. If it isn't more
        // than half full then, the case throws, because an idle panel would make the comparison
        // worthless.
        Wall.Instance.SetData(new DataResponse.Data { BallsMin = 3, BallsMax = 3, BallsCollected = 1, BallProgress = 60 });
        for (int i = 0; i < 60; i++) Loop.RunFrame(1 / 30.0);
        if (panel.manaBowl is not { Progress: > 0.5f }) throw new InvalidOperationException("The bowl does not fill.");
        List<double> with = [], without = [];
        for (int turn = 0; turn < Turns; turn++)
        {
            // Even turns show the panel and odd ones hide it, 15 of each. The first 5 of 25 frames
            // are skipped, as they follow the change of layout, which leaves 300 times for each
            // side.
            panel.SceneObject.SetActive(turn % 2 == 0);
            // The panel takes its place from the page.
            page.Box.Size = turn % 2 == 0 ? new(906, 510) : new(946, 532);
            page.Box.AnchoredPosition = new(turn % 2 == 0 ? 156 : 0, 0);
            (turn % 2 == 0 ? with : without).AddRange(Watch(page.Texture).Skip(5));
        }
        // The lower quartile of each side, index 75 of 300; 1 means that the panel costs nothing.
        return with.Order().ElementAt(with.Count / 4) / without.Order().ElementAt(without.Count / 4);
    }

    /// <summary>Milliseconds of some frames.</summary>
    private static double[] Watch(Texture game)
    {
        // Four bytes for each pixel, and the same buffer is used for all frames.
        var pixels = new byte[game.Width * game.Height * 4];
        var times = new double[Frames];
        for (int i = 0; i < Frames; i++)
        {
            // A new shade each frame, from 100 to 124, so the picture really changes. Filling lies
            // outside the clock, while the upload and the frame lie within it.
            Array.Fill(pixels, (byte)(i + 100));
            double start = WorkTime.Now;
            game.Update(pixels, game.Width * 4, opaque: true);
            Loop.RunFrame(1 / 30.0);
            times[i] = WorkTime.Now - start;
        }
        return times;
    }

    private sealed class Running : IFeature
    {
        /// <summary>
        /// Open from today to tomorrow, so that the wait for IsActive in Bubbling comes to an end
        /// on any day.
        /// </summary>
        public void Register(FeatureHost host) => host.RunEvent(_ => new RunningEvent("the-wall", host.Today, host.Tomorrow, new { }));
    }
}
