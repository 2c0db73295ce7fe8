using System.Globalization;
using Newtonsoft.Json.Linq;
using Source.AssetManagement.Assets;
using Source.Core.Network.Socket;

namespace Source.Core.Notifications;

/// <summary>Passes broadcasts on to the features that care, and shows banners over whatever is on the screen.</summary>
public sealed class Notification : IMessageParser
{
    public const string Address = "notifications/scenes/Notification";

    /// <summary>By kind: when one last got through. Measured on a clock that nobody can set back.</summary>
    private readonly Dictionary<string, double> _notificationTypesToLastInvocation = [];

    public event Action<string, JToken>? NotificationReceived;

    /// <summary>The banner that shows, or showed last.</summary>
    private NotificationBase? _latest;

    /// <summary>It comes when the full screen has closed on whose title it would lie.</summary>
    private NotificationBase? _waiting;

    public Notification()
    {
        App.Instance.Socket.AddParser("suite_broadcast_notification", this);
        App.Instance.Scenes.SceneActivated += MakeWay;
        App.Instance.Scenes.SceneRemoved += _ => ShowWaiting();
    }

    public void ParseMessage(JObject data)
    {
        if (data["payload"] is not JObject payload || payload.ReadText("type") is not { } type) return;
        if (ConcernsPlayer(payload) || HasCooledDown(type)) NotificationReceived?.Invoke(type, payload);
    }

    private static bool ConcernsPlayer(JObject payload)
    {
        var user = App.Instance.Data.User;
        return payload.Descendants().OfType<JValue>().Select(v => v.ToString(CultureInfo.InvariantCulture))
            .Any(value => value != "" && (value == user.Id || value == user.UserName));
    }

    private bool HasCooledDown(string type)
    {
        double now = Time.UnscaledNow;
        if (_notificationTypesToLastInvocation.TryGetValue(type, out double last) && now - last < App.Instance.Data.RemoteConfig.NotificationCoolDown.TotalSeconds)
            return false;
        _notificationTypesToLastInvocation[type] = now;
        return true;
    }

    /// <summary>News of others make way for whatever opens, the player's own for full screens: they would lie on its title.</summary>
    private void MakeWay(string opened)
    {
        var scenes = App.Instance.Scenes;
        if (_latest is not { IsUrgent: false, IsOver: false } banner || !scenes.IsSceneOpen(Address)) return;
        if (banner.IsAboutOthers ? opened == Address : !scenes.IsOverlayVisible()) return;
        if (!banner.IsAboutOthers) _waiting ??= banner;
        scenes.CloseScene(Address);
    }

    private void ShowWaiting()
    {
        if (_waiting is not { } banner || App.Instance.Scenes.IsOverlayVisible()) return;
        _waiting = null;
        Show(banner);
    }

    public void ShowNotification(NotificationBase notificationBase)
    {
        if (string.IsNullOrEmpty(notificationBase.PrefabAddress)) Log.Error("Your NotificationBase implementation has no prefab defined!");
        else if (!AssetManager.DoesAddressableExist(notificationBase.PrefabAddress))
            Log.Error($"Your Notification Prefab addressable '{notificationBase.PrefabAddress}' is missing!");
        else if (notificationBase.IsUrgent || App.Instance.Scenes.Conductor is { Enabled: true } conductor
            && (!notificationBase.IsAboutOthers || conductor.TakeNewsOfOthers())) Show(notificationBase);
    }

    private void Show(NotificationBase banner)
    {
        var scenes = App.Instance.Scenes;
        if (!banner.IsUrgent && scenes.IsOverlayVisible())
        {
            _waiting ??= banner;
            return;
        }
        if (!scenes.IsComing(Address)) _latest = banner;
        var parameter = new SceneParameter("notification", banner);
        if (banner.IsUrgent) scenes.ShowPopupScene(Address, parameter);
        else scenes.QueuePopupScene(Address, parameter);
    }
}
