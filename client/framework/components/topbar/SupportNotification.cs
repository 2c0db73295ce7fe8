using Source.Core.Frameworks;
using Source.Network.Endpoints.Heartbeat;

namespace Source.Components.TopBar;

/// <summary>Marks unread messages of the support; a tap on it opens them.</summary>
public sealed class SupportNotification : Component
{
    public SceneObject? supportIcon;

    public bool HasMessage { get; private set; }

    protected override void OnCreate()
    {
        supportIcon?.SetActive(false);
        UpdateState();
        App.Instance.Session.SessionUpdated += OnSessionUpdated;
    }

    protected override void OnDestroy()
    {
        if (App.Instance is { Session: { } session }) session.SessionUpdated -= OnSessionUpdated;
    }

    private void OnSessionUpdated(HeartbeatRequest _) => UpdateState();

    private void UpdateState() => FrameworkManager.Instance.FreshChat?.GetUnreadMessageCount(count => MainThread.Post(() =>
    {
        if (!this.IsAlive()) return;
        HasMessage = count > 0;
        supportIcon?.SetActive(HasMessage);
    }), null);

    public void Show()
    {
        HasMessage = false;
        FrameworkManager.Instance.FreshChat?.Show();
        supportIcon?.SetActive(false);
    }
}

/// <summary>The mark itself: it leads to the messages, and not to what lies below it.</summary>
public sealed class SupportMark : DefaultButton
{
    protected override void ActualClick() => SceneObject.GetComponentInParent<SupportNotification>()?.Show();
}
