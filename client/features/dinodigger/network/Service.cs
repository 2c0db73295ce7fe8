using System.Collections;
using MessagePack;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Source.Core.Network;
using Source.Core.Network.Socket;
using Source.Events.DinoDigger.Network.Responses;

namespace Source.Events.DinoDigger.Network.Socket;

/// <summary>The dig's own connection. The server tells piece by piece how the game stands; what cannot be read costs only itself.</summary>
public sealed class Service(string socketUrl) : BaseSocket(socketUrl, "dino-digger")
{
    /// <summary>A whole game has some 4,000 bytes and is five levels deep.</summary>
    private const int LongestDocument = 1 << 18, DeepestDocument = 30;

    private static readonly MessagePackSerializerOptions Untrusted =
        MessagePackSerializerOptions.Standard.WithSecurity(MessagePackSecurity.UntrustedData.WithMaximumObjectGraphDepth(DeepestDocument));

    private static readonly JsonSerializer Reader = MakeReader();

    /// <summary>As last told; none on a new connection, whose first status is always news.</summary>
    private GameStatus? _currentStatus;

    public event Action<DetectorData>? OnDetectorDataChanged;
    public event Action<LastGameData>? OnLastGameDataUpdated;
    public event Action<GameStatus>? OnGameStatusChanged;
    public event Action<ShovelData>? OnShovelDataChanged;
    public event Action<GameData>? OnGameDataUpdated;
    public event Action<UserData>? OnUserDataUpdated;

    public GameStatus Status { get; private set; }

    /// <summary>Nobody listens any more.</summary>
    public void Reset()
    {
        OnDetectorDataChanged = null;
        OnLastGameDataUpdated = null;
        OnGameStatusChanged = null;
        OnShovelDataChanged = null;
        OnGameDataUpdated = null;
        OnUserDataUpdated = null;
    }

    public void SendRequestInfoCommand() => SendCommand(new { type = "info" });
    public void SendCollectCommand() => SendCommand(new { type = "collect" });

    protected override void OnConnected()
    {
        base.OnConnected();
        // Meanwhile one game may have ended and another begun.
        _currentStatus = null;
        SendRequestInfoCommand();
    }

    protected override void OnBinaryMessageReceived(PushEvent message)
    {
        foreach (var attachment in message.Attachments)
        {
            if (ReadDocument(attachment) is not { } data) continue;
            if (data.Count == 0) return; // the server has nothing more to say
            StatusProcessing(data);
            if (ReadRecord<GameData>(data, "gameData") is { } game) OnGameDataUpdated?.Invoke(game);
            if (ReadRecord<LastGameData>(data, "lastGame") is { } last) OnLastGameDataUpdated?.Invoke(last);
            if (ReadRecord<UserData>(data, "userData") is { } bought) OnUserDataUpdated?.Invoke(bought);
            if (ReadRecord<GameUserData>(data, "gameUserData") is not { } earned) continue;
            if (earned.Detector != null) OnDetectorDataChanged?.Invoke(earned.Detector);
            if (earned.Shovel != null) OnShovelDataChanged?.Invoke(earned.Shovel);
        }
    }

    private void StatusProcessing(JObject data)
    {
        if (data["status"] is not { } status) return;
        Status = GetStatus(status.ToString());
        if (Status == _currentStatus) return;
        _currentStatus = Status;
        OnGameStatusChanged?.Invoke(Status);
    }

    public static GameStatus GetStatus(string status) => status switch
    {
        "pending" => GameStatus.Pending,
        "playing" => GameStatus.Playing,
        "game-quit" => GameStatus.GameQuit,
        "reward-open" => GameStatus.RewardOpen,
        "reward-collected" => GameStatus.RewardCollected,
        _ => GameStatus.Inactive,
    };

    private JObject? ReadDocument(byte[] bytes)
    {
        if (bytes.Length > LongestDocument)
        {
            Log.Warning($"A message of {bytes.Length} bytes is passed over.", LogTag);
            return null;
        }
        try
        {
            using var reader = new JsonTextReader(new StringReader(MessagePackSerializer.ConvertToJson(bytes, Untrusted))) { DateParseHandling = DateParseHandling.None };
            return JObject.Load(reader);
        }
        catch (Exception e) when (e is MessagePackSerializationException or JsonException or InsufficientExecutionStackException or EndOfStreamException)
        {
            Log.Warning($"A message is unreadable: {e.GetType().Name}", LogTag);
            return null;
        }
    }

    /// <summary>None when it is missing or unreadable: then the last one stays.</summary>
    private T? ReadRecord<T>(JObject data, string key) where T : class
    {
        if (data[key] is not JObject record) return null;
        foreach (var nothing in record.Descendants().Where(static value => value is { Type: JTokenType.Null, Parent: JArray }).ToArray()) nothing.Remove();
        try
        {
            return record.ToObject<T>(Reader);
        }
        catch (JsonException e)
        {
            Log.Warning($"'{key}' is passed over: {Secrets.Describe(e)}", LogTag);
            return null;
        }
    }

    /// <summary>A list loses what it cannot read and keeps the rest: one bad tile is no reason to show no map.</summary>
    private static JsonSerializer MakeReader()
    {
        var reader = new JsonSerializer();
        reader.Error += static (_, error) => error.ErrorContext.Handled = error.CurrentObject is IList;
        return reader;
    }
}
