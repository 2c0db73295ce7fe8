using Newtonsoft.Json.Linq;

namespace Source.Core.Network.Socket;

/// <summary>A push connection for the signed-in player. It comes back by itself when it breaks.</summary>
public class BaseSocket(string? socketUrl, string logTag)
{
    /// <summary>Commands that nobody could take yet.</summary>
    private readonly Queue<object> _waiting = [];
    private PushSocket? _connection;

    public event Action? SocketConnected;

    /// <summary>Where the next connection goes.</summary>
    public Uri? SocketUri { get; protected set; } = ReadAddress(socketUrl);

    public string LogTag => logTag;
    public PushState? SocketState => _connection?.State;
    protected bool HasWaiting => _waiting.Count > 0;

    /// <param name="onlyConnect">No messages, only the connection.</param>
    public virtual void Connect(bool onlyConnect)
    {
        Log.Breadcrumb("Request Casino Socket Connection");
        if (App.Instance.UserId.Length == 0) Log.Error("User Id is empty", logTag);
        else if (SocketUri == null) Log.Error("Empty socket url", logTag);
        else
        {
            _connection?.Close();
            _connection = new PushSocket(SocketUri, "userId=" + Uri.EscapeDataString(App.Instance.UserId));
            _connection.Connected += OnConnected;
            _connection.Connected += SendWaiting;
            _connection.Failed += OnError;
            if (!onlyConnect) _connection.Received += Receive;
            _connection.Open();
        }
    }

    public virtual void Close()
    {
        _waiting.Clear();
        _connection?.Close();
    }

    public virtual void Reconnect() => Connect(false);

    /// <summary>Connects anew and waits for it, but not longer than the seconds given (0: without end). Never fails.</summary>
    public async Task ReconnectSocketAsync(float timeout)
    {
        var connected = new TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously);
        void OnConnected() => connected.TrySetResult();
        SocketConnected += OnConnected;
        Connect(false);
        try
        {
            await connected.Task.WaitAsync(timeout > 0 ? TimeSpan.FromSeconds(timeout) : Timeout.InfiniteTimeSpan);
            Log.Print("Connection success.", logTag);
        }
        catch (TimeoutException)
        {
            Log.Error($"ReconnectSocketAsync() Timeout! (Connection took longer than {timeout} seconds)", logTag);
        }
        finally
        {
            SocketConnected -= OnConnected;
        }
    }

    /// <summary>Sends a command; without a connection it waits for the next one.</summary>
    public void SendCommand(object payload)
    {
        bool isSent = _connection?.Emit("command", payload) == true;
        if (!isSent) _waiting.Enqueue(payload);
        Log.Print((isSent ? "Command send: " : "Command waits: ") + Secrets.Mask(payload.ToJson()), logTag);
    }

    private void SendWaiting()
    {
        for (int left = _waiting.Count; left > 0; left--) SendCommand(_waiting.Dequeue());
    }

    internal void Receive(PushEvent message)
    {
        if (message.Attachments.Count > 0) OnBinaryMessageReceived(message);
        else if (message.Name is "message" or "u" or "b") OnMessageReceived(message.Arguments);
    }

    /// <summary>The path ends with a slash; a query behind it stays as it is.</summary>
    private static Uri? ReadAddress(string? address)
    {
        if (string.IsNullOrEmpty(address)) return null;
        var (path, query) = address.IndexOf('?') is >= 0 and var mark ? (address[..mark], address[mark..]) : (address, "");
        return new Uri(path.TrimEnd('/') + "/" + query);
    }

    protected virtual void OnConnected()
    {
        Log.Print("Socket connected", logTag);
        Log.Breadcrumb("Casino Socket Connected");
        SocketConnected?.Invoke();
    }

    protected virtual void OnMessageReceived(JArray args) { }
    protected virtual void OnBinaryMessageReceived(PushEvent message) { }

    protected virtual void OnError(string code, string message)
    {
        // What the connection mends by itself is no error.
        if (code == "Internal") Log.Breadcrumb($"SocketIOErrors: {code} {message}");
        else Log.Error($"Socket Server error: {code} Message: {message}", logTag);
    }
}
