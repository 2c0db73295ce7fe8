/*
 * Starts a local backend in a temporary folder and writes down who gives what in it. StartAsync
 * passes the world itself to the backend as a feature, and Register then takes the host and
 * listens to bookings and rounds. For each booking the call stack is searched for the feature
 * behind it, and the amount goes to the ledger under that name. SignInAsync comes after the start
 * and gives the player through whom the simulation acts; disposing ends the backend and removes
 * the folder.
 */
using System.Diagnostics;
using System.Net.Http.Json;
using System.Reflection;
using System.Text.Json.Nodes;
using Backend.Core;

namespace Benchmarks.Economy;

/// <summary>A real backend with a clock that only the simulation moves, and a ledger of all that it gives away.</summary>
internal sealed class World : IFeature, IAsyncDisposable
{
    private static readonly HttpClient Http = new();
    private readonly string _folder = Directory.CreateTempSubdirectory("economy").FullName;

    public FeatureHost Host { get; private set; } = null!;
    public LocalBackend Backend { get; private set; } = null!;
    public Clock Clock { get; } = new();
    public Ledger Ledger { get; } = new();

    /// <summary>The latest round that was played.</summary>
    public SlotRound? Round { get; private set; }

    /// <param name="events">Those that run all the time; with none they take turns, as in the real house.</param>
    public static async Task<World> StartAsync(int seed, string[]? events = null)
    {
        var (world, luck, gate) = (new World(), new Random(seed), new Lock());
        // Random must not be used by several threads at once, and the backend may draw from more
        // than one.
        int Draw(int below)
        {
            lock (gate) return luck.Next(below);
        }
        // Only null lets events take turns; an empty array turns that off and names none to run.
        world.Backend = await LocalBackend.StartAsync(new BackendOptions
        {
            DataFolder = world._folder, Clock = world.Clock, Draw = Draw, Features = [world],
            Events = events ?? [], EventsTakeTurns = events == null,
        });
        return world;
    }

    public void Register(FeatureHost host)
    {
        Host = host;
        // The owner has to be found inside the handler, while the feature's call is still on the
        // stack.
        host.Goods.Booking += reward => Ledger.Add(OwnerOnStack(), reward.Kind, reward.Amount);
        host.RoundPlayed += round => Round = round;
    }

    public async Task<Gamer> SignInAsync()
    {
        // Each request needs the answer before it: the device id for the signup, the session for
        // the heartbeat, which tells the user's id.
        var deviceId = (string)(await PostAsync("init", new { uniqueId = "gamer", locale = "en_GB" }))["deviceId"]!;
        var session = (string)(await PostAsync("quickSignup", new { deviceId, password = "mossy-fin-orb", age = true }))["session"]!["id"]!;
        return new Gamer(this, (string)(await PostAsync("heartbeat", new { sessionId = session }))["user"]!["id"]!, session);
    }

    private async Task<JsonNode> PostAsync(string path, object body)
    {
        using var answer = await Http.PostAsJsonAsync(new Uri(Backend.Address, path), body);
        return JsonNode.Parse(await answer.Content.ReadAsStringAsync())!;
    }

    /// <summary>The feature whose code books something.</summary>
    private string OwnerOnStack()
    {
        // Goes from the innermost call outwards, so the feature nearest to the booking wins when
        // one calls another. The two frames left out are this method and the handler.
        foreach (var frame in new StackTrace(2, false).GetFrames())
            if (OwnerOf(frame.GetMethod()) is { } owner) return owner;
        return Ledger.Caller;
    }

    public static string? OwnerOf(MethodBase? method)
    {
        // Lambdas and async methods run in nested types that the compiler makes, so the search
        // climbs to the outermost class, whose name the ledger uses.
        var type = method?.DeclaringType;
        while (type?.DeclaringType != null) type = type.DeclaringType;
        return type?.Namespace == "Backend.Features" ? type.Name : null;
    }

    public async ValueTask DisposeAsync()
    {
        // The backend has to end first, since it works in the folder that is deleted next.
        await Backend.DisposeAsync();
        Directory.Delete(_folder, recursive: true);
    }
}
