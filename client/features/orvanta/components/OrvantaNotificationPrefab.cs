/*
 * Fills the notification's texts from the Data that OrvantaNotification wrote. Each value is
 * looked up by key and type on its own, so a missing one leaves its text untouched and the others
 * still appear.
 */
using Source.Core.Notifications;

namespace Source.Features.Orvanta.Components;

/// <summary>Tells who has won his own jackpot, and how much.</summary>
public sealed class OrvantaNotificationPrefab : DefaultNotificationPrefab
{
    public LocalizedText? message;
    public SkinableText? chips;

    protected override void SetupPrefab(NotificationBase notificationBase)
    {
        var data = notificationBase.Data;
        if (data.TryGetValueAs("userName", out string? userName)) message?.Prefix = userName.AsTyped() + " ";
        if (data.TryGetValueAs("hits", out int hits)) message?.AddReplacement("amount", hits.ToString());
        if (data.TryGetValueAs("winAmount", out long amount)) chips?.Value = amount.ToNarrowChipString(withChipIcon: true);
    }
}
