using Source.Core.SceneManagement;

namespace Source.Core.Notifications;

/// <summary>Shows small banners over whatever is on the screen.</summary>
public sealed class Notification
{
    public void ShowNotification(NotificationBase notification) =>
        App.Instance.Scenes.ShowPopupScene("notifications/scenes/Notification", new SceneParameter("notification", notification));
}

/// <summary>One banner: its template, how long it stays, and values for it.</summary>
public class NotificationBase
{
    public string? PrefabAddress { get; init; }
    public float DisplayTime { get; init; } = 5;
    public Dictionary<string, object?> Data { get; } = [];
}

/// <summary>Tells the player that the connection is bad and the client tries again.</summary>
public sealed class BadInternetNotification : NotificationBase
{
    public BadInternetNotification() => (PrefabAddress, DisplayTime) = ("notifications/prefabs/Bad Internet Notification", 10);
}
