using System.Diagnostics;
using System.Globalization;
using System.Text.Json;
using System.Text.Json.Nodes;
using Backend.Core;

namespace Benchmarks;

/// <summary>What a played round costs the machine.</summary>
internal static class BackendCases
{
    public const string Switch = "--rounds";

    private const int Parts = 60, Rounds = 500, Features = 20;

    public static readonly BenchCase[] All =
    [
        new($"backend: milliseconds of one core for a round to which {Features} features listen", 1, PlayRounds),
    ];

    /// <summary>One processor is all that the program sees: with more, its threads would spend their time looking for work.</summary>
    private static double PlayRounds()
    {
        var start = BenchCase.Again(Switch);
        start.RedirectStandardOutput = true;
        start.Environment["DOTNET_PROCESSOR_COUNT"] = "1";
        // With one, the runtime would also wait ten times longer than for players before it improves any code.
        start.Environment["DOTNET_TC_DelaySingleProcMultiplier"] = "1";
        using var program = Process.Start(start)!;
        return double.Parse(program.StandardOutput.ReadToEnd(), CultureInfo.InvariantCulture);
    }

    /// <summary>Counts the time of the page that asks as well: it sits in the same process.</summary>
    public static int Run()
    {
        var folder = Directory.CreateTempSubdirectory("rounds").FullName;
        Console.WriteLine(PlayRoundsAsync(folder).GetAwaiter().GetResult().ToString(CultureInfo.InvariantCulture));
        Directory.Delete(folder, recursive: true);
        return 0;
    }

    private static async Task<double> PlayRoundsAsync(string folder)
    {
        await using var backend = await LocalBackend.StartAsync(new BackendOptions { DataFolder = folder, Features = [new Crowd()] });
        using var http = new HttpClient { BaseAddress = backend.Address };
        var device = await Post("init", new { uniqueId = "bench" });
        var session = await Post("quickSignup", new { deviceId = (string)device["deviceId"]!, password = "mossy-fin-orb", age = true });
        var sessionId = (string)session["session"]!["id"]!;
        var playerId = (string)(await Post("heartbeat", new { sessionId }))["user"]!["id"]!;
        backend.Change(playerId, player => player.Earn(Parts * Rounds * 20_000));
        var token = (string)(await Post("play", new { sessionId, gameId = "koi-garden" }))["gameSession"]!["token"]!;

        // The quietest part counts: for many thousand rounds the compiler still improves the code, and it needs the same core.
        var least = double.MaxValue;
        for (var part = 0; part < Parts; part++)
        {
            var before = Process.GetCurrentProcess().TotalProcessorTime;
            for (var i = 0; i < Rounds; i++) await Post("slot/spin", new { token, round = $"{part}/{i}", bet = 0 });
            least = Math.Min(least, (Process.GetCurrentProcess().TotalProcessorTime - before).TotalMilliseconds / Rounds);
        }
        return least;

        async Task<JsonNode> Post(string path, object body)
        {
            using var content = new StringContent(JsonSerializer.Serialize(body, JsonSerializerOptions.Web));
            using var response = await http.PostAsync(path, content);
            var answer = JsonNode.Parse(await response.Content.ReadAsStringAsync())!;
            return (int?)answer["status"] == 200 ? answer : throw new InvalidDataException($"{path}: {answer}");
        }
    }

    /// <summary>Twenty features that count rounds, as nearly all events do.</summary>
    private sealed class Crowd : IFeature
    {
        public void Register(FeatureHost host)
        {
            for (var i = 0; i < Features; i++)
            {
                var name = "counter-" + i;
                host.RoundPlayed += round =>
                {
                    var count = (host.Players.Recall<Progress>(round.Player, name)?.Count ?? 0) + 1;
                    host.Players.Remember(round.Player, name, new Progress(count));
                    if (count % 10 == 0) host.Push.Send(round.Player.Id, "suite", name, new { count });
                };
            }
        }

        private sealed record Progress(int Count);
    }
}
