/*
 * Measures two parts of the client's way to the backend: reading the text of a heartbeat, as a
 * ratio to a bare parse, and the engine frames that pass before a callback runs. Both cases hold a
 * Client while they work, which sets up the loop, a temporary storage folder and a scene, and
 * takes them down again. The second also starts a backend in this process and turns the loop by
 * hand, since frames pass here only when RunFrame is called.
 */
using Backend.Core;
using Engine;
using Newtonsoft.Json.Linq;
using Source.Core;
using Source.Core.Network;
using Source.Core.Network.Request;
using Source.Core.SceneManagement;
using Source.Network.Endpoints.Heartbeat;
using Source.Utils;

namespace Benchmarks;

/// <summary>What the road to the backend costs.</summary>
internal static class CoreCases
{
    public static readonly BenchCase[] All =
    [
        new("core: reading a heartbeat with 70 events, in bare parses of its text", 6, ReadHeartbeat),
        new("core: frames from an answer's arrival to its callback", 1, FramesToCallback),
    ];

    private static double ReadHeartbeat()
    {
        using var client = new Client();
        var text = Heartbeat();
        var request = new HeartbeatRequest();
        return BenchCase.Ratio(() =>
        {
            // The check belongs to the timed work and keeps a quick failure from counting as a
            // good result. The 70 has to match the number of events that Heartbeat makes.
            bool isRead = request.SetRawJson(text) && MapiResponse.Read(request.ObjectResponse!).StatusCode == 200
                && request.GetFinalizedResponse()?.Events.Count == 70;
            if (!isRead) throw new InvalidDataException("The heartbeat was not read.");
            Secrets.Mask(text[..ApiError.LoggedAnswerLength]);
        }, () => JObject.Parse(text));
    }

    private static string Heartbeat()
    {
        var events = Enumerable.Range(0, 70).Select(i => new JObject
        {
            ["slug"] = "event-" + i,
            ["event_type"] = "race",
            ["sub_type"] = "round-" + i,
            ["start"] = 1_700_000_000 + i,
            ["end"] = 1_900_000_000 + i,
            ["order"] = i,
            ["outputData"] = new JObject { ["levels"] = new JArray(Enumerable.Range(0, 20)), ["asset"] = "races/" + i, ["prizes"] = new JArray() },
            ["settings"] = new JObject { ["rounds"] = 5, ["pause"] = 30 },
            ["mobileTeasers"] = new JObject { ["teasers"] = new JArray(new JObject { ["type"] = "Lobby", ["priority"] = i }) },
        });
        return new JObject
        {
            ["status"] = 200,
            ["user"] = JObject.Parse("""{"id":"5f3a","name":"Bobby","wallet":{"chips":100000},"level":7,"inventory":{"active":{}}}"""),
            ["events"] = new JArray(events),
            ["socketConfigs"] = JObject.Parse("""{"casinoSocket":{"ssl":false,"host":"127.0.0.1","port":80}}"""),
        }.ToString(Newtonsoft.Json.Formatting.None);
    }

    private static double FramesToCallback()
    {
        using var client = new Client();
        using var answered = new ManualResetEventSlim();
        var start = LocalBackend.StartAsync(new BackendOptions { DataFolder = LocalStorage.Root + "/backend", Log = _ => answered.Set() });
        // Wait runs frames until the task ends, so that work queued for the loop can go on
        // meanwhile.
        client.Wait(start);
        var address = start.Result.Address.ToString();
        ApiServiceConfig.Current = new ApiServiceConfig { LiveUrl = address };
        int frames = 0;
        bool called = false;
        new HeartbeatRequest().Request(null, _ => called = true);
        // No frame runs during this wait, so the ones that the callback needs are still there to
        // be counted.
        answered.Wait();
        // The log call does not prove that the client already holds the answer; the pause keeps
        // that time out of the count.
        Thread.Sleep(200);
        // A callback that comes within the first frame gives 1, one that had already come gives 0.
        for (; !called; frames++) Loop.RunFrame(0);
        client.Wait(start.Result.DisposeAsync().AsTask());
        return frames;
    }

    /// <summary>An application object without screens.</summary>
    private sealed class Client : IDisposable
    {
        public Client()
        {
            Loop.Reset();
            MainThread.Claim();
            LogConsole.WriteToTerminal = false;
            LocalStorage.Root = Directory.CreateTempSubdirectory("pellora-bench-").FullName;
            LobbyRun.UseContent();
            AppScene.Build(Scene.Open("App"), [typeof(ScenesManager)], StartUp.Mode.SkipStartup);
        }

        public void Wait(Task task)
        {
            for (; !task.IsCompleted; Thread.Sleep(1)) Loop.RunFrame(0);
        }

        public void Dispose()
        {
            Loop.Reset();
            LogConsole.WriteToTerminal = true;
            SynchronizationContext.SetSynchronizationContext(null);
            // Root is read again here, so it must still name the folder that the constructor made.
            Directory.Delete(LocalStorage.Root, recursive: true);
        }
    }
}
