using System.Buffers;
using System.Net.WebSockets;
using System.Text;
using System.Threading.Channels;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Engine;

public enum PushState { Opening, Open, Reconnecting, Closed }

/// <summary>A message from the server. Where an argument is binary, its bytes lie among the attachments.</summary>
public sealed record PushEvent(string Name, JArray Arguments, IReadOnlyList<byte[]> Attachments);

/// <summary>
/// A socket.io connection (revision 4, default namespace, WebSocket only) that comes back by itself when it breaks.
/// Its events are raised on the main thread, in order, and never after <see cref="Close"/>.
/// </summary>
public sealed class PushSocket(Uri address, string query)
{
    private const int LongestMessage = 16 << 20, MostAttachments = 100;
    /// <summary>Tests are in a hurry.</summary>
    public static double Pace { get; set; } = 1;

    private static readonly TimeSpan ConnectLimit = TimeSpan.FromSeconds(10);
    private static readonly TimeSpan FirstWait = TimeSpan.FromSeconds(0.5), LongestWait = TimeSpan.FromSeconds(10);

    private readonly Uri _address = Join(address, $"{query}&EIO=4&transport=websocket");
    private readonly CancellationTokenSource _closing = new();
    private volatile Channel<string>? _outbox;

    public event Action? Connected;
    public event Action<string>? Disconnected;
    public event Action<PushEvent>? Received;

    /// <summary>The server refused something, or the connection failed; tells a code and a message.</summary>
    public event Action<string, string>? Failed;

    public PushState State { get; private set; } = PushState.Opening;

    public void Open() => _ = Task.Run(StayConnected);

    public void Close()
    {
        State = PushState.Closed;
        _closing.Cancel();
    }

    /// <summary>Adds parameters to an address; those that it has already stay as they are.</summary>
    private static Uri Join(Uri address, string query)
    {
        static string Name(string parameter) => parameter.Split('=')[0];
        string[] given = address.Query.TrimStart('?').Split('&', StringSplitOptions.RemoveEmptyEntries);
        var known = given.Select(Name).ToHashSet();
        var all = given.Concat(query.Split('&').Where(parameter => !known.Contains(Name(parameter))));
        return new UriBuilder(address) { Query = string.Join('&', all) }.Uri;
    }

    /// <summary>Sends a message; without a connection it is lost.</summary>
    public bool Emit(string name, params object?[] arguments) =>
        State == PushState.Open && _outbox?.Writer.TryWrite("42" + JsonConvert.SerializeObject(arguments.Prepend(name))) == true;

    private void Tell(Action change) => MainThread.Post(() =>
    {
        if (State != PushState.Closed) change();
    });

    private async Task StayConnected()
    {
        var wait = FirstWait;
        while (!_closing.IsCancellationRequested)
        {
            string reason;
            try
            {
                reason = await Connection(lasting: () => wait = FirstWait).ConfigureAwait(false);
            }
            catch (Exception e)
            {
                reason = e is OperationCanceledException ? "no sign of life" : e.Message;
                Tell(() => Failed?.Invoke("Internal", reason));
            }
            // The game hears of every break, however soon the line is back.
            var heard = new TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously);
            Tell(() =>
            {
                heard.SetResult();
                var wasOpen = State == PushState.Open;
                State = PushState.Reconnecting;
                if (wasOpen) Disconnected?.Invoke(reason);
            });
            await heard.Task.WaitAsync(_closing.Token).ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing);
            // Not all clients at the same moment, when a server comes back.
            var pause = wait * Pace * (0.75 + Random.Shared.NextDouble() / 2);
            await Task.Delay(pause, _closing.Token).ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing);
            wait = wait * 2 < LongestWait ? wait * 2 : LongestWait;
        }
    }

    /// <summary>One connection from beginning to end; tells why it ended.</summary>
    private async Task<string> Connection(Action lasting)
    {
        using var socket = new ClientWebSocket();
        socket.Options.Proxy = new OutsideProxy(HttpClient.DefaultProxy);
        socket.Options.KeepAliveInterval = Timeout.InfiniteTimeSpan; // the protocol has its own
        // Every sign of life from the server puts the end off.
        using var life = CancellationTokenSource.CreateLinkedTokenSource(_closing.Token);
        life.CancelAfter(ConnectLimit);
        await socket.ConnectAsync(_address, life.Token).ConfigureAwait(false);
        var outbox = _outbox = Channel.CreateUnbounded<string>();
        var sending = Send(socket, outbox.Reader, life.Token);
        try
        {
            return await Receive(socket, outbox.Writer, life, lasting).ConfigureAwait(false);
        }
        finally
        {
            outbox.Writer.TryComplete();
            await life.CancelAsync().ConfigureAwait(false);
            await sending.ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing);
        }
    }

    private static async Task Send(ClientWebSocket socket, ChannelReader<string> packets, CancellationToken end)
    {
        await foreach (var packet in packets.ReadAllAsync(end).ConfigureAwait(false))
            await socket.SendAsync(Encoding.UTF8.GetBytes(packet), WebSocketMessageType.Text, true, end).ConfigureAwait(false);
    }

    private async Task<string> Receive(ClientWebSocket socket, ChannelWriter<string> outbox, CancellationTokenSource life, Action lasting)
    {
        var patience = ConnectLimit;
        var message = new ArrayBufferWriter<byte>(16384);
        (JArray Arguments, int Expected, List<byte[]> Attachments)? binary = null;
        while (true)
        {
            message.ResetWrittenCount();
            // What is too long is passed over; a message without an end runs out of patience.
            bool isTooLong = false;
            ValueWebSocketReceiveResult part;
            do
            {
                part = await socket.ReceiveAsync(message.GetMemory(4096), life.Token).ConfigureAwait(false);
                message.Advance(part.Count);
                if (message.WrittenCount + (binary?.Attachments.Sum(static bytes => bytes.Length) ?? 0) <= LongestMessage) continue;
                isTooLong = true;
                message.ResetWrittenCount();
            }
            while (!part.EndOfMessage);
            life.CancelAfter(patience);
            if (part.MessageType == WebSocketMessageType.Close) return "closed by the server";
            if (isTooLong)
            {
                message.ResetWrittenCount();
                Tell(() => Failed?.Invoke("Unreadable", "A message is too long."));
            }
            if (part.MessageType == WebSocketMessageType.Binary)
            {
                if (binary is not { } waiting) continue;
                waiting.Attachments.Add(message.WrittenSpan.ToArray());
                if (waiting.Attachments.Count < waiting.Expected) continue;
                Deliver(waiting.Arguments, waiting.Attachments);
                binary = null;
                continue;
            }
            var packet = Encoding.UTF8.GetString(message.WrittenSpan);
            switch (packet)
            {
                case ['0', .. var handshake]:
                    var terms = JObject.Parse(handshake);
                    patience = TimeSpan.FromMilliseconds((int)terms["pingInterval"]! + (int)terms["pingTimeout"]!);
                    outbox.TryWrite("40");
                    break;
                case "1" or ['4', '1', ..]:
                    return "ended by the server";
                case "2":
                    // Not earlier: who is let in and sent away at once must not come back at once, for ever.
                    lasting();
                    outbox.TryWrite("3");
                    break;
                case ['4', '0', ..]:
                    Tell(() =>
                    {
                        State = PushState.Open;
                        Connected?.Invoke();
                    });
                    break;
                case ['4', '2', .. var text]:
                    Deliver(ReadArguments(text), []);
                    break;
                case ['4', '4', .. var refusal]:
                    Tell(() => Failed?.Invoke("Refused", refusal));
                    return "refused by the server";
                case ['4', '5', .. var text]:
                    binary = ReadAnnouncement(text);
                    break;
            }
        }
    }

    /// <summary>The number of binary messages that follow, a dash, the arguments. Without a sound number what follows is passed over.</summary>
    private (JArray Arguments, int Expected, List<byte[]> Attachments)? ReadAnnouncement(string text)
    {
        int dash = text.IndexOf('-');
        if (dash > 0 && int.TryParse(text[..dash], out int count) && count is > 0 and <= MostAttachments) return (ReadArguments(text[(dash + 1)..]), count, []);
        Tell(() => Failed?.Invoke("Unreadable", "A message announces no sound number of attachments."));
        return null;
    }

    private JArray ReadArguments(string text)
    {
        try
        {
            // An acknowledgement number may stand in front; nobody here asks for any.
            var list = new StringReader(text[Math.Max(text.IndexOf('['), 0)..]);
            using var reader = new JsonTextReader(list) { DateParseHandling = DateParseHandling.None };
            return JArray.Load(reader);
        }
        catch (JsonException)
        {
            // The connection is sound, and the next message may be, too.
            Tell(() => Failed?.Invoke("Unreadable", "A message is no list of JSON values."));
            return [];
        }
    }

    private void Deliver(JArray arguments, IReadOnlyList<byte[]> attachments)
    {
        if (arguments.First is not { } name) return;
        name.Remove();
        Tell(() => Received?.Invoke(new PushEvent(name.ToString(), arguments, attachments)));
    }
}
