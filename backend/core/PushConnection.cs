using System.Net.WebSockets;
using System.Text;
using System.Text.Json;
using System.Threading.Channels;

namespace Backend.Core;

/// <summary>One message to a client: a packet of text and, where it announces them, the bytes that follow.</summary>
internal sealed record Packet(string Text, byte[]? Bytes = null);

/// <summary>One client's socket. Packets are queued, so a slow client holds up nobody; a stuck one is cut off.</summary>
/// <param name="name">Which feature's socket it is; the main one has no name.</param>
/// <param name="secret">What the client has shown to be let in.</param>
internal sealed class PushConnection(WebSocket socket, string name, string secret)
{
    private static readonly TimeSpan PingInterval = TimeSpan.FromSeconds(25);
    private static readonly TimeSpan PingTimeout = TimeSpan.FromSeconds(20);

    /// <summary>Who has more waiting is stuck. On a busy machine a thousand wait within a moment.</summary>
    private readonly Channel<Packet> _packets = Channel.CreateBounded<Packet>(20_000);
    private readonly CancellationTokenSource _life = new();

    public string Name => name;
    public string Secret => secret;

    /// <summary>Known once he was let in.</summary>
    public string PlayerId { get; set; } = "";

    public void Send(Packet packet)
    {
        if (!_packets.Writer.TryWrite(packet)) Cut();
    }

    /// <summary>Tells the client that he is connected. From then on he counts on missing nothing.</summary>
    public void Welcome() => Send("40" + Json.Write(new { sid = Tokens.Random(10) }));

    public void Cut() => _life.Cancel();

    /// <param name="join">Called when the client wants to listen; refuses him by giving false.</param>
    /// <param name="command">Called for every command of a client who was let in.</param>
    public async Task Run(Func<bool> join, Action<JsonElement> command, CancellationToken gone)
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
            await Read(join, command);
            _packets.Writer.TryComplete();
            await write;
            await socket.CloseOutputAsync(WebSocketCloseStatus.NormalClosure, null, _life.Token);
        }
        catch (Exception e) when (IsOver(e))
        {
            // He connects again by himself.
        }
        Cut();
        await Task.WhenAll(write, ping).ContinueWith(ended => ended.Exception?.Handle(IsOver), TaskScheduler.Default);
    }

    /// <summary>The client is gone or was cut off, perhaps in the middle of a word.</summary>
    private static bool IsOver(Exception e) => e is OperationCanceledException or WebSocketException;

    private void Send(string packet) => Send(new Packet(packet));

    private async Task Read(Func<bool> join, Action<JsonElement> command)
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
                if (join()) continue;
                Welcome();
                Send("41");
                return;
            }
            else if (packet.StartsWith("42") && PlayerId != "")
            {
                Obey(packet[2..], command);
            }
            else if (packet is "1" or "41")
            {
                return;
            }
        }
    }

    private static void Obey(string packet, Action<JsonElement> command)
    {
        try
        {
            using var message = JsonDocument.Parse(packet);
            if (message.RootElement is { ValueKind: JsonValueKind.Array } list && list.GetArrayLength() > 1
                && list[0].ValueKind == JsonValueKind.String && list[0].ValueEquals("command")
                && list[1].ValueKind == JsonValueKind.Object) command(list[1]);
        }
        catch (JsonException)
        {
            // Not worth a connection: the next message may be readable.
        }
    }

    private async Task Write()
    {
        await foreach (var packet in _packets.Reader.ReadAllAsync(_life.Token))
        {
            await socket.SendAsync(Encoding.UTF8.GetBytes(packet.Text), WebSocketMessageType.Text, true, _life.Token);
            if (packet.Bytes is { } bytes) await socket.SendAsync(bytes, WebSocketMessageType.Binary, true, _life.Token);
        }
    }

    private async Task Ping()
    {
        using var timer = new PeriodicTimer(PingInterval);
        while (await timer.WaitForNextTickAsync(_life.Token)) Send("2");
    }
}
