using Newtonsoft.Json.Linq;
using Source.Core.Network.Socket;
using Source.Network.Endpoints.Heartbeat;

namespace Source.Features.JackpotWheel;

/// <summary>Who has hit a jackpot turns a wheel for it, as soon as the reels stand or the next time he comes.</summary>
public sealed class Feature() : BaseFeature<Feature>("jackpotwheel"), IMessageParser
{
    public const string ParameterName = "JackpotWheelData";

    /// <summary>A heartbeat that was on its way may still tell of these wheels.</summary>
    private readonly HashSet<string> _collected = [];

    protected override Task InitializeAsync()
    {
        App.Instance.Socket.AddParser("suite_user_jackpotWheel", this);
        App.Instance.Notifications.NotificationReceived += OnNotificationReceived;
        App.Instance.Data.HeartbeatReceived += heartbeat => HandleResponse(heartbeat.Response?.JackpotV2);
        HandleResponse(App.Instance.Data.CurrentHeartbeat?.Response?.JackpotV2);
        return Task.CompletedTask;
    }

    public void ParseMessage(JObject data) => HandleResponse(data.SelectToken("payload.data") is JObject wheel ? wheel.ToObject<JackpotWheelResponseData>() : null);

    public void HandleResponse(JackpotWheelResponseData? data)
    {
        if (data is not { IsCollectAble: true, WheelValues.Length: > 0 } || WheelsOf(data).Any(_collected.Contains)) return;
        var address = data.Type switch
        {
            "joker" => "jackpotwheel/joker/scenes/JokerJackpotWheel",
            "jumbo" => "jackpotwheel/jumbo/scenes/JumboJackpotWheel",
            _ => "jackpotwheel/normal/scenes/JackpotWheel",
        };
        App.Instance.Scenes.Conductor.Suggest(Unasked.Win, address, new SceneParameter(ParameterName, data),
            () => !WheelsOf(data).Any(_collected.Contains), ScenesManager.SceneType.Overlay);
    }

    private static string[] WheelsOf(JackpotWheelResponseData data) => data.Wheels ?? (data.Id == null ? [] : [data.Id]);

    /// <returns>Whether the backend has booked the prize. Asking twice pays once.</returns>
    public async Task<bool> CollectAsync(JackpotWheelResponseData data)
    {
        var request = new CollectRequest(data.GameSlug?.ToGame()?.Id ?? "", WheelsOf(data));
        if (await request.RequestAsync() == null)
        {
            Log.Error("Jackpot Wheel couldn't be collected! " + request.Error?.Message);
            return false;
        }
        _collected.UnionWith(WheelsOf(data));
        App.Instance.Session.Reload(false);
        return true;
    }

    private static void OnNotificationReceived(string type, JToken payload)
    {
        // Who has won himself has just seen it.
        if (type != "jackpot" || payload.ReadText("avatarData._id") == App.Instance.UserId) return;
        App.Instance.Notifications.ShowNotification(new JackpotNotification(
            payload.ReadText("avatarData.name") ?? "", payload.ReadText("slug")?.ToGame(), payload.Read<long>("amount") ?? 0));
    }
}

/// <summary>Takes what the wheel has shown, and nothing that was hit since.</summary>
public sealed class CollectRequest : GenericRequest<BaseResponse>
{
    public CollectRequest(string gameId, string[] wheels) : base("jackpot-wheel/collect")
    {
        AddField("gameId", gameId);
        AddField("wheels", wheels);
    }
}
