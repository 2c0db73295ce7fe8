using Engine;
using Source.AssetManagement.Assets;
using Source.Components.Common;
using Source.Core.SceneManagement;
using Source.Utils;
using TavoNative;

namespace Source.Core.Notifications;

/// <summary>The popup that carries a banner; the banner itself is a template of the notification's choice.</summary>
public class NotificationScene : SceneController
{
    public SceneObject? notificationParent;
    public Jukebox? jukebox;

    private SceneObject? _prefabInstance;

    public override void Initialize(SceneParameter parameter)
    {
        if (parameter.TryGetValueAs<NotificationBase>("notification", out var notification)) _ = ShowAsync(notification);
        else
        {
            Log.Error("NotificationScene opened, but Scene Parameter: \"notification\" is missing!");
            CloseScene();
        }
    }

    private async Task ShowAsync(NotificationBase notification)
    {
        _prefabInstance = await AssetManager.InstantiateSkinnedAssetAsync(notification.PrefabAddress!, notificationParent, this);
        if (!this.IsAlive()) return;
        if (_prefabInstance?.GetComponent<DefaultNotificationPrefab>() is { } visual)
        {
            visual.NotificationBase = notification;
            jukebox?.PlayTrack("Notification");
            return;
        }
        if (_prefabInstance != null)
            Log.Error("The notification you want to show doesn't derive from NotificationPrefabBase.\nPut its behaviour on the root object of its template.");
        CloseScene();
    }
}

/// <summary>What every banner does: it slides in, stays, and slides out.</summary>
public class DefaultNotificationPrefab : Component
{
    private const float HiddenY = 100;

    private NotificationBase? _notificationBase;

    public NotificationBase? NotificationBase
    {
        get => _notificationBase;
        set
        {
            _notificationBase = value;
            if (value == null) return;
            SetupPrefab(value);
            AnimateIn();
            this.DelayActionWithId("out", AnimateOut, value.DisplayTime);
        }
    }

    /// <summary>Fills the banner's texts and pictures.</summary>
    protected virtual void SetupPrefab(NotificationBase notificationBase) { }

    public virtual void CloseNotification()
    {
        this.ClearDelayedActionWithId("out");
        AnimateOut();
    }

    protected virtual void AnimateIn()
    {
        float rest = Box.AnchoredPosition.Y;
        Box.MoveYTo(rest, 1).From(HiddenY);
    }

    protected virtual void AnimateOut()
    {
        Tween.KillAll(Box);
        Box.MoveYTo(HiddenY, 0.2).SetEase(Ease.Linear).OnComplete(RemoveNotification);
    }

    public void RemoveNotification() => SceneObject.Scene?.GetSceneController()?.CloseScene();
}

/// <summary>Sends the banner that it lies on away.</summary>
public class CloseNotificationButton : DefaultButton
{
    protected override void ActualClick()
    {
        if (SceneObject.GetComponentInParent<DefaultNotificationPrefab>() is { } notification) notification.CloseNotification();
        else Log.Error("CloseNotificationButton, didn't find its NotificationPrefabBase!");
    }
}
