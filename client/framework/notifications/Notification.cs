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
    private bool _isAboutOthers;

    public Notification()
    {
        App.Instance.Socket.AddParser("suite_broadcast_notification", this);
        App.Instance.Scenes.SceneActivated += MakeWay;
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

    /// <summary>News of others make way for whatever opens: it would lie on its title.</summary>
    private void MakeWay(string opened)
    {
        if (_isAboutOthers && opened != Address && App.Instance.Scenes.IsSceneOpen(Address)) App.Instance.Scenes.CloseScene(Address);
    }

    public void ShowNotification(NotificationBase notificationBase)
    {
        if (string.IsNullOrEmpty(notificationBase.PrefabAddress)) Log.Error("Your NotificationBase implementation has no prefab defined!");
        else if (!AssetManager.DoesAddressableExist(notificationBase.PrefabAddress))
            Log.Error($"Your Notification Prefab addressable '{notificationBase.PrefabAddress}' is missing!");
        else if (!notificationBase.IsAboutOthers || App.Instance.Scenes.Conductor.TakeNewsOfOthers())
        {
            _isAboutOthers = notificationBase.IsAboutOthers;
            var parameter = new SceneParameter("notification", notificationBase);
            if (notificationBase.IsUrgent) App.Instance.Scenes.ShowPopupScene(Address, parameter);
            else App.Instance.Scenes.QueuePopupScene(Address, parameter);
        }
    }
}
