/*
 * Routes JSON messages from the push connection to parsers and keeps the connection's address
 * current. Heartbeats set SocketUri, which BaseSocket uses when it next connects. Messages come
 * from BaseSocket.Receive through OnMessageReceived to Handle, which looks up a parser and then
 * raises MessageReceived, whether or not one was found.
 */
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Source.Network.Endpoints.Heartbeat;

namespace Source.Core.Network.Socket;

/// <summary>The main push connection: hands every message to the one parser that understands its kind.</summary>
public sealed class CasinoSocket : BaseSocket
{
    private readonly Dictionary<string, IMessageParser> _parser = new()
    {
        ["suite_user_payload"] = new PayloadParser(),
        ["suite_user_wallet"] = new WalletParser(),
    };

    /// <summary>
    /// The base gets no address, so Connect only logs an error until a heartbeat has brought a
    /// usable one.
    /// </summary>
    public CasinoSocket() : base(null, "mainsocket") => App.Instance.Data.HeartbeatReceived += OnHeartbeatReceived;

    /// <summary>Every message, after its parser has had it.</summary>
    public event Action<JObject>? MessageReceived;

    /// <param name="matcher">Source, target and type of the messages, joined by "_".</param>
    public void AddParser(string matcher, IMessageParser parser)
    {
        // The first parser for a matcher stays; to replace it, call RemoveParser before adding.
        if (_parser.TryAdd(matcher, parser)) Log.Print($"Parser {matcher} added.", LogTag);
        else Log.Warning($"Parser {matcher} already added.", LogTag);
    }

    public void RemoveParser(string matcher)
    {
        _parser.Remove(matcher);
        Log.Print($"Parser {matcher} removed.", LogTag);
    }

    private void OnHeartbeatReceived(HeartbeatRequest heartbeat)
    {
        if (heartbeat.Response?.SocketConfigs?.CasinoSocket is not { Host.Length: > 0 } socket) return;
        var address = $"{(socket.Ssl ? "wss" : "ws")}://{socket.Host}:{socket.Port}/socket.io/";
        // Escaping keeps the key one value: "a&b" becomes "?key=a%26b".
        var query = string.IsNullOrEmpty(socket.Key) ? "" : "?key=" + Uri.EscapeDataString(socket.Key);
        if (!Uri.TryCreate(address + query, UriKind.Absolute, out var uri))
        {
            // Logs the address without the query, which carries the key.
            Log.Error("Unusable socket address: " + address, LogTag);
            return;
        }
        // Must be compared before SocketUri is overwritten. A connection in any state but
        // Reconnecting is left as it is.
        bool isNew = uri != SocketUri;
        SocketUri = uri;
        // Where it was before, nobody lets this player in any more.
        if (isNew && SocketState == PushState.Reconnecting) Connect(false);
    }

    protected override void OnMessageReceived(JArray args)
    {
        if (args.FirstOrDefault() is JObject data) Handle(data);
        else Log.Warning("A message is no JSON object.", LogTag);
    }

    internal void Handle(JObject data)
    {
        var text = Secrets.Mask(data.ToString(Formatting.None));
        Log.Print("message: " + text, LogTag);
        // A missing field counts as empty text: with only the type "wallet" the key is "__wallet".
        var key = $"{data["s"]}_{data["target"]}_{data["type"]}";
        if (_parser.TryGetValue(key, out var parser))
        {
            Log.Print("parsing data with: " + key, LogTag);
            // A parser that throws is logged here, so MessageReceived is still raised.
            try
            {
                parser.ParseMessage(data);
            }
            catch (Exception e)
            {
                Log.Error($"{key}: {Secrets.Describe(e)}", LogTag);
            }
        }
        else Log.Print($"parser for: {key} not defined in data: {text}", LogTag);
        MessageReceived?.Invoke(data);
    }
}
