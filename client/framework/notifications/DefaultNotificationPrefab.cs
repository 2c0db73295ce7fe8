/*
 * Runs a banner from the moment its NotificationBase is set: SetupPrefab fills it, it slides in,
 * and the delayed action "out" sends it away after DisplayTime. CloseNotificationButton takes the
 * same way out early. Once the slide out is done, the scene that holds the banner closes.
 */
namespace Source.Core.Notifications;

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
            value.IsOver = false;
            SetupPrefab(value);
            AnimateIn();
            this.DelayActionWithId("out", AnimateOut, value.DisplayTime);
        }
    }

    /// <summary>Fills the banner's texts and pictures.</summary>
    protected virtual void SetupPrefab(NotificationBase notificationBase) { }

    public virtual void CloseNotification()
    {
        // Otherwise the timer could still fire during the slide out and begin it again.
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
        // Set before the slide, not after it: Notification.MakeWay passes over a banner that is
        // over, and so does not keep it to show again.
        _notificationBase?.IsOver = true;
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
