/*
 * Opens as a popup, takes the notification from the scene parameter and puts the banner template
 * that it names under notificationParent. Initialize starts ShowAsync without waiting for it, so
 * it returns while the template loads. ShowAsync then hands the notification to the
 * DefaultNotificationPrefab on the template's root, or closes the scene when there is none.
 */
using Source.AssetManagement.Assets;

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
        // The popup may have gone while the template was loading, and then nothing here may be
        // touched.
        if (!this.IsAlive()) return;
        if (_prefabInstance?.GetComponent<DefaultNotificationPrefab>() is { } visual)
        {
            try
            {
                visual.NotificationBase = notification;
                jukebox?.PlayTrack("Notification");
            }
            catch (Exception e)
            {
                // It would never leave, and no popup that waits would come.
                Log.Error(e, this, ScenesManager.LogTag);
                CloseScene();
            }
            return;
        }
        // Without an instance the scene closes with no message here; this one is for a template
        // that came without the component.
        if (_prefabInstance != null)
            Log.Error("The notification you want to show doesn't derive from NotificationPrefabBase.\nPut its behaviour on the root object of its template.");
        CloseScene();
    }
}
