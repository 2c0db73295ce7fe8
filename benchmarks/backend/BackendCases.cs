using System.Diagnostics;
using System.Net.Http.Json;
using System.Text.Json.Nodes;
using Backend.Core;

namespace Benchmarks;

/// <summary>What a played round costs the machine.</summary>
internal static class BackendCases
{
    private const int Rounds = 3000, Features = 20;

    public static readonly BenchCase[] All =
    [
        new($"backend: milliseconds of one core for a round to which {Features} features listen", 1, PlayRounds),
    ];

    /// <summary>Counts the time of the page that asks as well: it sits in the same process.</summary>
    private static double PlayRounds()
    {
        var folder = Directory.CreateTempSubdirectory("rounds").FullName;
        try
        {
            return PlayRoundsAsync(folder).GetAwaiter().GetResult();
        }
        finally
        {
            Directory.Delete(folder, recursive: true);
        }
    }

    private static async Task<double> PlayRoundsAsync(string folder)
    {
        await using var backend = await LocalBackend.StartAsync(new BackendOptions { DataFolder = folder, Features = [new Crowd()] });
        using var http = new HttpClient { BaseAddress = backend.Address };
        var device = await Post("init", new { uniqueId = "bench" });
        var session = await Post("quickSignup", new { deviceId = (string)device["deviceId"]!, password = "mossy-fin-orb", age = true });
        var sessionId = (string)session["session"]!["id"]!;
        var playerId = (string)(await Post("heartbeat", new { sessionId }))["user"]!["id"]!;
        backend.Change(playerId, player => player.Earn(Rounds * 1000));
        var token = (string)(await Post("play", new { sessionId, gameId = "koi-garden" }))["gameSession"]!["token"]!;

        await Play("warm-up", 300);
        var before = Process.GetCurrentProcess().TotalProcessorTime;
        await Play("round", Rounds);
        return (Process.GetCurrentProcess().TotalProcessorTime - before).TotalMilliseconds / Rounds;

        async Task Play(string name, int count)
        {
            for (var i = 0; i < count; i++) await Post("slot/spin", new { token, round = name + i, bet = 0 });
        }

        async Task<JsonNode> Post(string path, object body)
        {
            using var response = await http.PostAsJsonAsync(path, body);
            var answer = (await response.Content.ReadFromJsonAsync<JsonNode>())!;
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
