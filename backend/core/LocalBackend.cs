using System.Diagnostics;
using System.Net;
using System.Text.Json;
using Backend.Store;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Hosting;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Http.Features;
using Microsoft.AspNetCore.Server.Kestrel.Transport.Sockets;
using Microsoft.Extensions.DependencyInjection;
using Microsoft.Extensions.Hosting;

namespace Backend.Core;

/// <summary>
/// The server behind the client, in small: POST requests are API calls, GET requests fetch files, and one socket pushes.
/// It runs inside the client program or alone for several clients.
/// </summary>
public sealed class LocalBackend : IAsyncDisposable
{
    private const int LargestCall = 256 << 10, LargestUpload = 8 << 20;

    private readonly BackendOptions _options;
    private readonly Database _database;
    private readonly PushServer _push = new();
    private readonly FeatureHost _host;
    private readonly KeptAnswers _keptAnswers;
    private readonly LocalStore _store;
    private readonly Lock _gate = new();
    private readonly SemaphoreSlim _longWork = new(Math.Max(1, Environment.ProcessorCount / 2)), _uploads = new(2);
    private readonly RegularWork _regular;
    private readonly List<ITimer> _timers = [];
    private WebApplication? _server;

    private LocalBackend(BackendOptions options)
    {
        _options = options;
        _database = new Database(Path.Combine(options.DataFolder, "players.db"));
        if (Damage is { } damage) options.LogFailure($"The players' database was damaged; {damage.SavedRows} rows were saved. The old file is {damage.KeptFile}.");
        _keptAnswers = new KeptAnswers(_database, options.Clock);
        _store = new LocalStore(options.StoreFolder, options.Clock, options.LogFailure);
        Faults = new FaultSwitch(options.Faults);
        _regular = new RegularWork(options.Clock, Try);
        // What a start changes in older files it changes as a whole: one that breaks off leaves them to the next as they were.
        lock (_gate) _host = _database.Transact(() =>
        {
            // Who finds a full disk only when he signs in looks for the fault in his connection.
            _database.Run("pragma user_version = 1");
            return new FeatureHost(options, _database, _push, _regular, Schedule);
        });
        // Nothing runs before the start has succeeded.
        _regular.Begin();
        // Whose account's time was over while the backend was closed must not play in it until the regular work comes to it.
        Try(() => _host.Players.DueForDeletion().ForEach(_host.Players.Delete));
    }

    /// <summary>Where clients reach the backend, for example http://127.0.0.1:41234/.</summary>
    public Uri Address { get; private set; } = null!;

    public FaultSwitch Faults { get; }

    /// <summary>The players' database was found damaged at this start: some of them may miss something.</summary>
    public Damage? Damage => _database.Damage;

    public static async Task<LocalBackend> StartAsync(BackendOptions options)
    {
        MakeDataFolder(options.DataFolder);
        // Server and features take equally long to get ready: side by side.
        var server = Task.Run(() => BuildServer(options));
        var backend = new LocalBackend(options);
        try
        {
            await backend.Listen(await server);
            return backend;
        }
        catch
        {
            await backend.DisposeAsync();
            throw;
        }
    }

    /// <summary>Everything that players can get here.</summary>
    internal string[] RewardKinds => Work(() => _host.Goods.Kinds.ToArray());

    /// <summary>What a feature remembers of a player.</summary>
    internal T? Recall<T>(string playerId, string name) where T : class => Work(() => _host.Players.Recall<T>(Known(playerId), name));

    public Player? FindPlayer(string idOrName) => Work(() => _host.Players.Find(idOrName) ?? _host.Players.FindByName(idOrName));

    /// <summary>Changes a player from outside: gives chips, bans him, lets him back in. Connected clients see the new wallet.</summary>
    public void Change(string playerId, Action<Player> change) => Work(() =>
    {
        var player = Known(playerId);
        change(player);
        _push.SendWallet(player);
    });

    public void Delete(string playerId) => Work(() => _host.Players.Delete(Known(playerId)));

    /// <summary>Ends the sessions of one player, or of all.</summary>
    public void ExpireSessions(string? playerId = null) => Work(() =>
    {
        _host.Tokens.Expire(TokenKind.Session, playerId);
        _host.Tokens.Expire(TokenKind.Push, playerId);
    });

    /// <summary>Makes a secret that lets its bearer in as this player: a link's direct log-in or an old client's migration.</summary>
    public string Invite(TokenKind kind, string playerId) =>
        Work(() => _host.Tokens.Issue(kind, Known(playerId).Id, TimeSpan.FromDays(1)));

    /// <summary>Breaks the push connections of all clients.</summary>
    public void CutSockets() => _push.CutAll();

    public async ValueTask DisposeAsync()
    {
        _push.CutAll();
        if (_server != null) await _server.DisposeAsync();
        await _regular.DisposeAsync();
        ITimer[] timers;
        lock (_timers) timers = [.. _timers];
        foreach (var timer in timers) await timer.DisposeAsync(); // waits for work that has begun
        _store.Dispose();
        lock (_gate) _database.Dispose();
    }

    /// <summary>Mails with log-in codes lie in it, so other users of the machine stay out.</summary>
    private static void MakeDataFolder(string folder)
    {
        if (OperatingSystem.IsWindows()) Directory.CreateDirectory(folder);
        else Directory.CreateDirectory(folder, UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute);
    }

    private static WebApplication BuildServer(BackendOptions options)
    {
        var builder = WebApplication.CreateEmptyBuilder(new WebApplicationOptions { ContentRootPath = options.DataFolder });
        builder.WebHost.UseKestrelCore().ConfigureKestrel(kestrel =>
        {
            kestrel.AddServerHeader = false;
            kestrel.Limits.MaxRequestBodySize = LargestCall;
            kestrel.Listen(IPAddress.Parse(options.Address), options.Port);
        });
        if (options.Socket is { } socket) builder.Services.Configure<SocketTransportOptions>(transport => transport.CreateBoundListenSocket = _ => socket);
        builder.Services.AddSingleton<IHostLifetime, QuietLifetime>();
        builder.Services.Configure<HostOptions>(host => host.ShutdownTimeout = TimeSpan.FromSeconds(1));
        return builder.Build();
    }

    private async Task Listen(WebApplication server)
    {
        _server = server;
        _server.Use(PushServer.TakeSecret);
        _server.Use(Log);
        _server.Use(RefuseOtherNames);
        _server.Use((http, next) => Faults.Apply(http, () => next(http)));
        _server.Use(_store.Serve);
        _server.UseWebSockets();
        _server.Use((http, next) => _push.Accept(http, next, Join, (connection, body) => Obey(connection, body, AddressOf(http))));
        _server.Use((http, next) => HttpMethods.IsPost(http.Request.Method) ? Answer(http) : next(http));
        _server.UseContent(_options.ContentFolder, _host.Folders);
        await _server.StartAsync();

        var address = new UriBuilder(_server.Urls.Single());
        if (IPAddress.Parse(_options.Address).Equals(IPAddress.Any)) address.Host = "127.0.0.1";
        Address = address.Uri;
    }

    /// <summary>
    /// The one way to read or change anything: one piece of work at a time, kept as a whole or not at all, and its
    /// pushes leave in the order in which things happened.
    /// </summary>
    private T Work<T>(Func<T> work)
    {
        lock (_gate)
        {
            _host.Timetable.Follow(TurnEvent);
            return Transact(work);
        }
    }

    private T Transact<T>(Func<T> work)
    {
        try
        {
            var result = _database.Transact(() =>
            {
                var done = work();
                _host.Players.SaveChanges();
                return done;
            });
            _push.Deliver();
            return result;
        }
        finally
        {
            _push.Discard();
            _host.Players.Release();
        }
    }

    private bool TurnEvent(string name, Action work)
    {
        try
        {
            return Transact(() =>
            {
                work();
                return true;
            });
        }
        catch (Exception e)
        {
            _options.LogFailure($"The event \"{name}\" could not begin or end: {e}");
            return false;
        }
    }

    private void Work(Action work) => Work(() =>
    {
        work();
        return true;
    });

    private void Schedule(TimeSpan delay, Action work)
    {
        ITimer? timer = null;
        lock (_timers) _timers.Add(timer = _options.Clock.CreateTimer(_ => Run(), null, delay, Timeout.InfiniteTimeSpan));

        void Run()
        {
            Try(work);
            lock (_timers) _timers.Remove(timer!);
            timer!.Dispose();
        }
    }

    /// <summary>Work that nobody waits for.</summary>
    private void Try(Action work)
    {
        try
        {
            Work(work);
        }
        catch (Exception e)
        {
            _options.LogFailure($"Scheduled work failed: {e}");
        }
    }

    private bool Join(PushConnection connection) => Work(() =>
    {
        var token = _host.Tokens.Find(TokenKind.Push, connection.Secret);
        if (token?.Note != connection.Name || _host.Players.Find(token.PlayerId) is not { Status: PlayerStatus.Active } player) return false;
        connection.PlayerId = player.Id;
        _push.Add(connection);
        if (connection.Name == "") _push.SendWallet(player); // he may have missed changes while he was away
        return true;
    });

    /// <summary>Does what a client wants of a feature through its socket. A refusal needs no answer: nothing changes for him.</summary>
    private void Obey(PushConnection connection, JsonElement command, Uri address)
    {
        if (!_host.Sockets.TryGetValue(connection.Name, out var socket)) return;
        try
        {
            Work(() =>
            {
                if (_host.Players.Find(connection.PlayerId) is { Status: PlayerStatus.Active } player) socket.Obey(new Call(command, address, player));
            });
        }
        catch (Refusal)
        {
        }
        catch (Exception e)
        {
            _options.LogFailure($"A command for {connection.Name} failed: {e}");
        }
    }

    private async Task Answer(HttpContext http)
    {
        var path = http.Request.Path.Value!.Trim('/');
        if (!_host.Endpoints.TryGetValue(path, out var endpoint))
        {
            http.Response.StatusCode = 404;
            return;
        }
        if (!endpoint.IsUpload)
        {
            await Answer(http, path, endpoint);
            return;
        }
        // Each takes several times its size in memory.
        await _uploads.WaitAsync(http.RequestAborted);
        try
        {
            http.Features.GetRequiredFeature<IHttpMaxRequestBodySizeFeature>().MaxRequestBodySize = LargestUpload;
            await Answer(http, path, endpoint);
        }
        finally
        {
            _uploads.Release();
        }
    }

    private async Task Answer(HttpContext http, string path, FeatureHost.Endpoint endpoint)
    {
        try
        {
            using var text = new MemoryStream();
            await http.Request.Body.CopyToAsync(text, http.RequestAborted);
            using var body = JsonDocument.Parse(text.GetBuffer().AsMemory(0, (int)text.Length));
            if (body.RootElement.ValueKind != JsonValueKind.Object) throw new JsonException("An object is expected.");
            var call = http.Request.Query["call"] is [{ Length: > 0 } number] ? new NumberedCall(number, path, text.GetBuffer().AsSpan(0, (int)text.Length)) : null;
            await Send(http, await Answer(endpoint, body.RootElement, AddressOf(http), call));
        }
        catch (Refusal refusal)
        {
            await SendError(http, 200, refusal.Code, refusal.Message);
        }
        catch (JsonException)
        {
            await SendError(http, 400, Refusal.BadRequest, "The request is no JSON object.");
        }
        catch (Exception e) when (e is not (OperationCanceledException or BadHttpRequestException))
        {
            _options.LogFailure($"{path} failed: {e}");
            await SendError(http, 500, 500, "The backend failed.");
        }
    }

    /// <param name="call">Calls without a number are always done.</param>
    private async Task<byte[]> Answer(FeatureHost.Endpoint endpoint, JsonElement body, Uri address, NumberedCall? call)
    {
        while (true)
        {
            LongWork? first = null;
            var answer = Work(() =>
            {
                if (call != null && _keptAnswers.Find(call) is { } known) return known;
                var changes = _database.Changes;
                var done = Do(endpoint, body, address, out first);
                if (call != null && first == null && (_database.Changes != changes || _host.Players.HaveChanged)) _keptAnswers.Keep(call, done);
                return done;
            });
            if (first == null) return answer;
            await _longWork.WaitAsync();
            try
            {
                endpoint = endpoint with { Answer = first.Run() };
            }
            finally
            {
                _longWork.Release();
            }
        }
    }

    /// <param name="first">What has to be done before there is an answer.</param>
    private byte[] Do(FeatureHost.Endpoint endpoint, JsonElement body, Uri address, out LongWork? first)
    {
        var player = SignedIn(new Call(body, address, null).Text("sessionId"), endpoint.NeedsPlayer);
        var answer = endpoint.Answer(new Call(body, address, player));
        first = answer as LongWork;
        return answer == null || first != null ? "{}"u8.ToArray() : Json.WriteBytes(answer);
    }

    private Player? SignedIn(string? sessionId, bool needed)
    {
        var player = _host.Players.Find(_host.Tokens.Find(TokenKind.Session, sessionId)?.PlayerId);
        if (!needed) return player is { Status: PlayerStatus.Active } ? player : null;
        return player?.Status switch
        {
            PlayerStatus.Active => player,
            PlayerStatus.Banned => throw new Refusal(Refusal.Banned, "This account is banned."),
            PlayerStatus.Deleted => throw new Refusal(Refusal.AccountDeleted, "This account was deleted."),
            _ => throw new Refusal(Refusal.SessionExpired, "The session has expired."),
        };
    }

    /// <summary>The backend as this client reaches it.</summary>
    private static Uri AddressOf(HttpContext http) => new($"{http.Request.Scheme}://{http.Request.Host}/");

    private static async Task Send(HttpContext http, byte[] answer)
    {
        // The common member goes in front of the feature's own; an empty object has none to part it from.
        var start = answer.Length > 2 ? "{\"status\":200,"u8 : "{\"status\":200"u8;
        var whole = new byte[start.Length + answer.Length - 1];
        start.CopyTo(whole);
        answer.AsSpan(1).CopyTo(whole.AsSpan(start.Length));
        http.Response.ContentType = "application/json; charset=UTF-8";
        http.Response.ContentLength = whole.Length;
        await http.Response.Body.WriteAsync(whole);
    }

    private static Task SendError(HttpContext http, int httpStatus, int code, string message)
    {
        http.Response.StatusCode = httpStatus;
        return http.Response.WriteAsJsonAsync(new { status = 400, r = false, errors = new[] { new { code, message } } });
    }

    /// <summary>
    /// A page in a browser on this machine can point its own name here, and the browser then takes the backend for a part of
    /// that page. Numbers can't be pointed elsewhere.
    /// </summary>
    private Task RefuseOtherNames(HttpContext http, RequestDelegate next)
    {
        var name = http.Request.Host.Host;
        if (IPAddress.TryParse(name, out IPAddress? _) || _options.HostNames.Append("localhost").Append(Environment.MachineName).Contains(name, StringComparer.OrdinalIgnoreCase))
            return next(http);
        http.Response.StatusCode = StatusCodes.Status421MisdirectedRequest;
        return Task.CompletedTask;
    }

    private async Task Log(HttpContext http, RequestDelegate next)
    {
        var start = Stopwatch.GetTimestamp();
        _options.Arrived?.Invoke(http.Request.Path);
        try
        {
            await next(http);
        }
        finally
        {
            // Also when the client has gone away in the middle.
            var time = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
            _options.Log?.Invoke($"{http.Request.Method} {http.Request.Path} {http.Response.StatusCode} {time:0.0} ms");
        }
    }

    private Player Known(string playerId) =>
        _host.Players.Find(playerId) ?? throw new ArgumentException($"There is no player \"{playerId}\".", nameof(playerId));

    /// <summary>The server lives inside somebody's program; the usual lifetime would take Ctrl+C and the end signal away from it.</summary>
    private sealed class QuietLifetime : IHostLifetime
    {
        public Task WaitForStartAsync(CancellationToken cancellationToken) => Task.CompletedTask;

        public Task StopAsync(CancellationToken cancellationToken) => Task.CompletedTask;
    }
}
