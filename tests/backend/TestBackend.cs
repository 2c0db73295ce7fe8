using System.Net.Http.Json;
using System.Net.WebSockets;
using System.Text;
using System.Text.Json.Nodes;
using Backend.Core;

namespace Tests.Backend;

/// <summary>A real backend on a free port with a clock that stands still until a test moves it.</summary>
public sealed class TestBackend : IAsyncDisposable
{
    private static readonly HttpClient Http = new();

    private readonly BackendOptions _options;

    private TestBackend(LocalBackend server, TestClock clock, BackendOptions options) => (Server, Clock, _options) = (server, clock, options);

    public LocalBackend Server { get; private set; }
    public TestClock Clock { get; }
    public string Folder => _options.DataFolder;

    /// <summary>Unless a test asks for events none runs, since they pay for rounds, too. Unless it asks for levels, nothing waits for them.</summary>
    public static async Task<TestBackend> Start(Func<BackendOptions, BackendOptions>? change = null)
    {
        var clock = new TestClock();
        var options = new BackendOptions { DataFolder = Directory.CreateTempSubdirectory("backend").FullName, Clock = clock, EventsTakeTurns = false, OpensByLevel = false };
        options = change?.Invoke(options) ?? options;
        return new TestBackend(await LocalBackend.StartAsync(options), clock, options);
    }

    public async Task Restart()
    {
        await Server.DisposeAsync();
        Server = await LocalBackend.StartAsync(_options);
    }

    public async Task<JsonNode> Post(string path, object body)
    {
        using var answer = await Http.PostAsJsonAsync(new Uri(Server.Address, path), body);
        return JsonNode.Parse(await answer.Content.ReadAsStringAsync())!;
    }

    public Task<HttpResponseMessage> Get(string path) => Http.GetAsync(new Uri(Server.Address, path));

    /// <summary>Signs the guest of a machine in.</summary>
    public async Task<Guest> SignIn(string machine = "machine")
    {
        var deviceId = (string)(await Post("init", new { uniqueId = machine, locale = "de_DE" }))["deviceId"]!;
        var session = await Post("quickSignup", new { deviceId, password = "mossy-fin-orb", age = true });
        return await Enter(deviceId, session);
    }

    /// <summary>Follows a successful log-in to its player.</summary>
    public async Task<Guest> Enter(string deviceId, JsonNode logIn)
    {
        var sessionId = (string)logIn["session"]!["id"]!;
        var heartbeat = await Post("heartbeat", new { sessionId });
        return new Guest(deviceId, sessionId, (string)heartbeat["user"]!["id"]!, (string)heartbeat["socketConfigs"]!["casinoSocket"]!["key"]!);
    }

    public async Task<string> OpenGame(Guest guest, string gameId = "koi-garden") =>
        (string)(await Post("play", new { guest.SessionId, gameId }))["gameSession"]!["token"]!;

    public async Task<PushClient> Listen(Guest guest, string? origin = null)
    {
        var socket = new ClientWebSocket();
        if (origin != null) socket.Options.SetRequestHeader("Origin", origin);
        var address = $"ws://{Server.Address.Authority}/socket.io/?EIO=4&transport=websocket&userId={guest.PlayerId}&key={guest.PushKey}";
        await socket.ConnectAsync(new Uri(address), default);
        await socket.SendAsync("40"u8.ToArray(), WebSocketMessageType.Text, true, default);
        var client = new PushClient(socket);
        while (await client.Read() is { } packet && !packet.StartsWith("40")) ;
        return client;
    }

    public async ValueTask DisposeAsync()
    {
        await Server.DisposeAsync();
        Directory.Delete(Folder, recursive: true);
    }

    /// <summary>The code of a refused answer; 0 for a successful one.</summary>
    public static int Code(JsonNode answer) => (int?)answer["errors"]?[0]?["code"] ?? 0;
}

public sealed record Guest(string DeviceId, string SessionId, string PlayerId, string PushKey);

/// <summary>Reads pushed messages one by one.</summary>
public sealed class PushClient(ClientWebSocket socket) : IDisposable
{
    private readonly byte[] _buffer = new byte[1 << 20];

    /// <summary>The next packet of any kind; nothing once the connection has ended.</summary>
    public async Task<string?> Read()
    {
        using var patience = new CancellationTokenSource(TimeSpan.FromSeconds(60));
        var length = 0;
        ValueWebSocketReceiveResult part;
        try
        {
            do
            {
                part = await socket.ReceiveAsync(_buffer.AsMemory(length), patience.Token);
                length += part.Count;
            }
            while (!part.EndOfMessage);
        }
        catch (WebSocketException)
        {
            return null;
        }
        return part.MessageType == WebSocketMessageType.Close ? null : Encoding.UTF8.GetString(_buffer, 0, length);
    }

    /// <summary>The next message's type and payload; nothing once the connection has ended.</summary>
    public async Task<(string Type, JsonNode Payload)?> Next()
    {
        while (await Read() is { } packet)
        {
            if (!packet.StartsWith("42")) continue;
            var message = JsonNode.Parse(packet[2..])![1]!;
            return ((string)message["type"]!, message["payload"]!);
        }
        return null;
    }

    /// <summary>The payload of the next message of a type, past all others.</summary>
    public async Task<JsonNode> Next(string type)
    {
        while (true)
            if (await Next() is not var (next, payload)) throw new InvalidOperationException($"The connection ended without '{type}'.");
            else if (next == type) return payload;
    }

    public void Dispose() => socket.Dispose();
}

/// <summary>A clock whose timers run while a test moves it on.</summary>
public sealed class TestClock : TimeProvider
{
    private readonly List<Timer> _timers = [];
    private DateTimeOffset _now = new(2026, 5, 1, 12, 0, 0, TimeSpan.Zero);

    public override DateTimeOffset GetUtcNow() => _now;

    /// <summary>Moves on in one leap, as a machine that slept: a timer that was due many times runs once.</summary>
    public void Advance(TimeSpan time)
    {
        _now += time;
        List<Timer> due;
        lock (_timers) due = _timers.FindAll(timer => timer.Due <= _now);
        due.ForEach(timer => timer.Fire());
    }

    public override ITimer CreateTimer(TimerCallback callback, object? state, TimeSpan dueTime, TimeSpan period)
    {
        var timer = new Timer(this, () => callback(state));
        timer.Change(dueTime, period);
        lock (_timers) _timers.Add(timer);
        return timer;
    }

    private sealed class Timer(TestClock clock, Action callback) : ITimer
    {
        private TimeSpan _period;

        public DateTimeOffset Due { get; private set; }

        public void Fire()
        {
            Change(_period, _period);
            callback();
        }

        public bool Change(TimeSpan dueTime, TimeSpan period)
        {
            Due = dueTime < TimeSpan.Zero ? DateTimeOffset.MaxValue : clock._now + dueTime;
            _period = period;
            return true;
        }

        public void Dispose()
        {
            lock (clock._timers) clock._timers.Remove(this);
        }

        public ValueTask DisposeAsync()
        {
            Dispose();
            return default;
        }
    }
}
