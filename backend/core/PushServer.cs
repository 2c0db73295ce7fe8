using System.Net.WebSockets;
using System.Text;
using System.Threading.Channels;
using Microsoft.AspNetCore.Http;

namespace Backend.Core;

/// <summary>
/// Pushes messages to clients: socket.io over WebSocket (Engine.IO revision 4, default namespace, text packets).
/// Messages wait until the work that sent them is committed, so no client hears of what never happened.
/// </summary>
public sealed class PushServer
{
    private readonly List<PushConnection> _connections = [];
    private readonly List<(string PlayerId, string Packet)> _waiting = [];

    /// <summary>Players with at least one open connection.</summary>
    public IReadOnlyCollection<string> Listeners
    {
        get
        {
            lock (_connections) return _connections.Select(connection => connection.PlayerId).ToHashSet();
        }
    }

    /// <summary>Sends a message whose kind clients recognise by source, target and type.</summary>
    public void Send(string playerId, string source, string type, object payload) =>
        _waiting.Add((playerId, $"42[\"message\",{Json.Write(new { s = source, target = "user", type, payload })}]"));

    /// <summary>Shows the player his chips and jokers as they are now.</summary>
    public void SendWallet(Player player) =>
        Send(player.Id, "suite", "payload", new { user = new { jackpotJoker = player.Jokers, player.Wallet } });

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
            foreach (var (playerId, packet) in _waiting)
                _connections.FindAll(connection => connection.PlayerId == playerId).ForEach(connection => connection.Send(packet));
        }
        _waiting.Clear();
    }

    internal void Discard() => _waiting.Clear();

    /// <summary>Breaks every connection, as a failing network would.</summary>
    internal void CutAll()
    {
        lock (_connections) _connections.ForEach(connection => connection.Cut());
    }

    /// <param name="join">Called when a client may listen; refuses him by giving false.</param>
    internal async Task Accept(HttpContext http, Func<PushConnection, bool> join)
    {
        // A browser names the page that opens a socket; pages of other places have no business here.
        var origin = http.Request.Headers.Origin.ToString();
        var stranger = origin != "" && !(Uri.TryCreate(origin, UriKind.Absolute, out var page) && page.Authority == http.Request.Host.Value);
        if (!http.WebSockets.IsWebSocketRequest || http.Request.Query["EIO"] != "4" || stranger)
        {
            http.Response.StatusCode = 400;
            await http.Response.WriteAsJsonAsync(new { code = 5, message = "Unsupported protocol version" });
            return;
        }
        using var socket = await http.WebSockets.AcceptWebSocketAsync();
        var connection = new PushConnection(socket, http.Request.Query["userId"].ToString());
        try
        {
            await connection.Run(() => join(connection), http.RequestAborted);
        }
        finally
        {
            lock (_connections) _connections.Remove(connection);
        }
    }

    internal void Add(PushConnection connection)
    {
        lock (_connections)
        {
            if (!_connections.Contains(connection)) _connections.Add(connection);
        }
    }
}

/// <summary>One client's socket. Packets are queued, so a slow client holds up nobody; a stuck one is cut off.</summary>
internal sealed class PushConnection(WebSocket socket, string playerId)
{
    private static readonly TimeSpan PingInterval = TimeSpan.FromSeconds(25);
    private static readonly TimeSpan PingTimeout = TimeSpan.FromSeconds(20);

    private readonly Channel<string> _packets = Channel.CreateBounded<string>(1000);
    private readonly CancellationTokenSource _life = new();

    public string PlayerId => playerId;

    public void Send(string packet)
    {
        if (!_packets.Writer.TryWrite(packet)) Cut();
    }

    public void Cut() => _life.Cancel();

    public async Task Run(Func<bool> join, CancellationToken gone)
    {
        using var _ = gone.Register(Cut);
        Send("0" + Json.Write(new
        {
            sid = Tokens.Random(10),
            upgrades = Array.Empty<string>(),
            pingInterval = (int)PingInterval.TotalMilliseconds,
            pingTimeout = (int)PingTimeout.TotalMilliseconds,
            maxPayload = 1_000_000,
        }));
        var write = Write();
        var ping = Ping();
        try
        {
            await Read(join);
            _packets.Writer.TryComplete();
            await write;
            await socket.CloseOutputAsync(WebSocketCloseStatus.NormalClosure, null, _life.Token);
        }
        catch (Exception e) when (e is OperationCanceledException or WebSocketException)
        {
            // The client is gone or was cut off; he connects again by himself.
        }
        Cut();
        await Task.WhenAll(write, ping).ContinueWith(_ => { }, TaskScheduler.Default);
    }

    private async Task Read(Func<bool> join)
    {
        var buffer = new byte[64 * 1024];
        while (true)
        {
            _life.CancelAfter(PingInterval + PingTimeout);
            var length = 0;
            ValueWebSocketReceiveResult part;
            do
            {
                part = await socket.ReceiveAsync(buffer.AsMemory(length), _life.Token);
                length += part.Count;
                if (part.MessageType == WebSocketMessageType.Close || length == buffer.Length) return;
            }
            while (!part.EndOfMessage);

            var packet = Encoding.UTF8.GetString(buffer, 0, length);
            if (packet.StartsWith("40/"))
            {
                Send($"44{packet[2..].Split(',')[0]},{{\"message\":\"Invalid namespace\"}}");
            }
            else if (packet.StartsWith("40"))
            {
                Send("40" + Json.Write(new { sid = Tokens.Random(10) }));
                if (join()) continue;
                Send("41");
                return;
            }
            else if (packet is "1" or "41")
            {
                return;
            }
        }
    }

    private async Task Write()
    {
        await foreach (var packet in _packets.Reader.ReadAllAsync(_life.Token))
            await socket.SendAsync(Encoding.UTF8.GetBytes(packet), WebSocketMessageType.Text, true, _life.Token);
    }

    private async Task Ping()
    {
        using var timer = new PeriodicTimer(PingInterval);
        while (await timer.WaitForNextTickAsync(_life.Token)) Send("2");
    }
}
