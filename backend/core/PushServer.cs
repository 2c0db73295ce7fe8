using System.Text.Json;
using Microsoft.AspNetCore.Http;

namespace Backend.Core;

/// <summary>
/// Pushes messages to clients: socket.io over WebSocket (Engine.IO revision 4, default namespace). There is one main
/// socket, and features open others (<see cref="FeatureHost.OpenSocket"/>).
/// Messages wait until the work that sent them is committed, so no client hears of what never happened.
/// </summary>
public sealed class PushServer
{
    private const string Root = "/socket.io";

    private readonly List<PushConnection> _connections = [];
    private readonly List<(string Socket, string? PlayerId, Packet Packet)> _waiting = [];

    /// <summary>Players with at least one open connection.</summary>
    public IReadOnlyCollection<string> Listeners => ListenersOf("");

    /// <summary>Sends a message whose kind clients recognise by source, target and type. Some kinds have no source.</summary>
    public void Send(string playerId, string? source, string type, object payload) =>
        Add("", playerId, Event(new { s = source, target = "user", type, payload }));

    /// <summary>Sends a message to everybody who listens.</summary>
    public void Broadcast(string? source, string type, object payload) =>
        Add("", null, Event(new { s = source, target = "broadcast", type, payload }));

    /// <summary>Shows the player his chips and jokers as they are now.</summary>
    public void SendWallet(Player player) =>
        Send(player.Id, "suite", "payload", new { user = new { jackpotJoker = player.Jokers, player.Wallet } });

    internal static Packet Event(object message) => new($"42[\"message\",{Json.Write(message)}]");

    internal static Packet Event(byte[] message) => new("451-[\"message\",{\"_placeholder\":true,\"num\":0}]", message);

    /// <param name="playerId">Nothing for everybody.</param>
    internal void Add(string socket, string? playerId, Packet packet) => _waiting.Add((socket, playerId, packet));

    internal IReadOnlyCollection<string> ListenersOf(string socket)
    {
        lock (_connections) return _connections.Where(connection => connection.Name == socket).Select(connection => connection.PlayerId).ToHashSet();
    }

    /// <summary>Notes what waits now; the result takes back what came later.</summary>
    internal Action Note()
    {
        var count = _waiting.Count;
        return () => _waiting.RemoveRange(count, _waiting.Count - count);
    }

    internal void Deliver()
    {
        lock (_connections)
        {
            foreach (var (socket, playerId, packet) in _waiting)
                foreach (var connection in _connections)
                    if (connection.Name == socket && (playerId ?? connection.PlayerId) == connection.PlayerId) connection.Send(packet);
        }
        _waiting.Clear();
    }

    internal void Discard() => _waiting.Clear();

    /// <summary>Breaks every connection, as a failing network would.</summary>
    internal void CutAll()
    {
        lock (_connections) _connections.ForEach(connection => connection.Cut());
    }

    /// <summary>The path of a feature's socket ends with its player's secret, which clients keep there whatever they add.</summary>
    internal static string PathOf(string socket, string secret) => $"{Root}/{socket}/{secret}/";

    /// <summary>Takes the secret out of a socket's path before anybody writes the path down.</summary>
    internal static Task TakeSecret(HttpContext http, RequestDelegate next)
    {
        if (http.Request.Path.StartsWithSegments(Root, out var rest) && rest.Value!.Split('/') is [_, var socket, { Length: > 0 } secret, ..])
        {
            http.Request.Path = $"{Root}/{socket}";
            http.Items[Root] = secret;
        }
        return next(http);
    }

    /// <summary>Serves a client's socket from its beginning to its end.</summary>
    internal async Task Accept(HttpContext http, RequestDelegate next, Func<PushConnection, bool> join, Action<PushConnection, JsonElement> command)
    {
        if (!http.Request.Path.StartsWithSegments(Root, out var rest))
        {
            await next(http);
            return;
        }
        // A browser names the page that opens a socket; pages of other places have no business here.
        var origin = http.Request.Headers.Origin.ToString();
        var stranger = origin != "" && !(Uri.TryCreate(origin, UriKind.Absolute, out var page) && page.Authority == http.Request.Host.Value);
        if (!http.WebSockets.IsWebSocketRequest || http.Request.Query["EIO"].FirstOrDefault() != "4" || stranger)
        {
            http.Response.StatusCode = 400;
            await http.Response.WriteAsJsonAsync(new { code = 5, message = "Unsupported protocol version" });
            return;
        }
        using var socket = await http.WebSockets.AcceptWebSocketAsync();
        var secret = http.Items[Root] as string ?? http.Request.Query["key"].ToString();
        var connection = new PushConnection(socket, rest.Value!.Trim('/'), secret);
        try
        {
            await connection.Run(() => join(connection), body => command(connection, body), http.RequestAborted);
        }
        finally
        {
            Remove(connection);
        }
    }

    internal void Add(PushConnection connection)
    {
        lock (_connections)
        {
            connection.Welcome();
            if (!_connections.Contains(connection)) _connections.Add(connection);
        }
    }

    internal void Remove(PushConnection connection)
    {
        lock (_connections) _connections.Remove(connection);
    }
}
