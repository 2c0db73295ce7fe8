/*
 * Carries the winner's name, hits and chips in Data under three keys, which
 * OrvantaNotificationPrefab reads back by the same names and types.
 */
using Source.Core.Notifications;

namespace Source.Features.Orvanta;

/// <summary>Somebody has won his own jackpot.</summary>
public sealed class OrvantaNotification : NotificationBase
{
    public OrvantaNotification(string userName, int hits, long winAmount)
    {
        (PrefabAddress, IsAboutOthers) = ("orvanta/notifications/orvanta notification", true);
        (Data["userName"], Data["hits"], Data["winAmount"]) = (userName, hits, winAmount);
    }
}
