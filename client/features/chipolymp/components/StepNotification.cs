using Source.Core.Notifications;
using Source.Events.ChipOlymp.Network;

namespace Source.Events.ChipOlymp.Components;

/// <summary>Tells where the chips of a step come from while neither the stairs nor the panel beside the game are seen.</summary>
public sealed class StepNotification : NotificationBase
{
    public StepNotification(StageUpResponse step)
    {
        (PrefabAddress, DisplayTime) = ("chipolymp/notifications/step", 3); // the next spin may bring another one
        Data["chips"] = step.Win;
    }
}

public sealed class StepNotificationPrefab : DefaultNotificationPrefab
{
    public SkinableText? chips;

    protected override void SetupPrefab(NotificationBase notification)
    {
        if (notification.Data.TryGetValueAs("chips", out long won)) chips?.Value = "+" + won.ToChipString(withChipIcon: true);
    }
}
