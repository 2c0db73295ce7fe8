namespace Source.Core.Notifications;

/// <summary>One banner: its template, how long it stays, and values for it.</summary>
public class NotificationBase
{
    public string? PrefabAddress { get; init; }

    /// <summary>It tells of other players: it comes rarely, and only when it disturbs nothing.</summary>
    public bool IsAboutOthers { get; init; }

    /// <summary>It does not wait until the open popups have closed.</summary>
    public bool IsUrgent { get; init; }

    /// <summary>Seconds from the beginning of the slide in to the beginning of the slide out.</summary>
    public float DisplayTime { get; init; } = 5;
    public Dictionary<string, object?> Data { get; } = [];

    /// <summary>The player has read it, answered it or sent it away.</summary>
    internal bool IsOver { get; set; }
}

/// <summary>Tells the player that the connection is bad and the client tries again.</summary>
public sealed class BadInternetNotification : NotificationBase
{
    public BadInternetNotification() => (PrefabAddress, DisplayTime, IsUrgent) = ("notifications/prefabs/Bad Internet Notification", 10, true);
}
