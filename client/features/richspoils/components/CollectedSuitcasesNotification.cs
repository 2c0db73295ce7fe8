/*
 * Carries the collected and total counts to the notification's prefab through the Data entries
 * "amount" and "max", whose keys and int type both classes must share. Describe gives the count
 * the same look here and in the collecting view.
 */
using Source.Core.Notifications;

namespace Source.Events.RichSpoils.Notifications;

/// <summary>The player has one suitcase more.</summary>
public sealed class CollectedSuitcasesNotification : NotificationBase
{
    public CollectedSuitcasesNotification(int amount, int max)
    {
        PrefabAddress = "richspoils/notification/Notification";
        (Data["amount"], Data["max"]) = (amount, max);
    }

    public static string Describe(int amount, int max) => $"<color=#D483F2>{amount}</color> /{max}";
}

public sealed class CollectedNotificationPrefab : DefaultNotificationPrefab
{
    /// <summary>How many are still missing.</summary>
    public LocalizedText? elapsedTxt;
    public SkinableText? collectedTxt;

    protected override void SetupPrefab(NotificationBase notificationBase)
    {
        int amount = notificationBase.Data.GetValueAs<int>("amount"), max = notificationBase.Data.GetValueAs<int>("max");
        collectedTxt!.Value = CollectedSuitcasesNotification.Describe(amount, max);
        // The replacement called "amount" gets the missing ones: 3 of 10 gives "7".
        elapsedTxt!.SetReplacements("amount", $"{max - amount}", "", "");
    }
}
