/*
 * Hands two counts through Data from the notification to its prefab, under keys that both classes
 * must spell alike. SetupPrefab turns them into visible bugs and a text; OpenEvent closes the
 * notification and opens the game's scene.
 */
using Source.Core.Notifications;

namespace Source.Events.RamsesBug;

public sealed class BugsCollectedNotification : NotificationBase
{
    public BugsCollectedNotification(int bugsCollected, int bugsNeeded)
    {
        PrefabAddress = "ramsesbug/notification/Notification";
        (Data["bugsCollected"], Data["bugsNeeded"]) = (bugsCollected, bugsNeeded);
    }
}

/// <summary>Shows the bugs that the player has, and leads to the wall.</summary>
public sealed class BugsCollectedNotificationPrefab : DefaultNotificationPrefab
{
    public List<Image> bugs = [];
    public LocalizedText? description;

    protected override void SetupPrefab(NotificationBase notification)
    {
        notification.Data.TryGetValueAs("bugsCollected", out int collected);
        notification.Data.TryGetValueAs("bugsNeeded", out int needed);
        // With 2 collected, the first two pictures show and the rest are hidden.
        for (int i = 0; i < bugs.Count; i++) bugs[i].SceneObject.SetActive(i < collected);
        // Only the counts 1 to 3 choose a text; 0 or 4 leaves the one already there.
        if (collected == 3) description?.TranslationSlug = "ramsesbug.notification_spin_desc";
        else if (collected == 2) description?.TranslationSlug = "ramsesbug.notification_need_desc";
        else if (collected == 1)
        {
            description?.TranslationSlug = "ramsesbug.notification_need_multi_desc";
            description?.AddReplacement("amount", needed.ToString());
        }
    }

    public void OpenEvent()
    {
        CloseNotification();
        Event.Instance.OpenGameScene();
    }
}
