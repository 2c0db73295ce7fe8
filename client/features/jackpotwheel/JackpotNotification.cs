/*
 * Carries somebody's jackpot win from the constructor to the prefab through the shared Data
 * entries. The keys "userName", "game" and "winAmount" are written in one class and read in the
 * other, so both must change together.
 */
using Source.Core.Notifications;

namespace Source.Features.JackpotWheel;

/// <summary>Somebody has won a jackpot.</summary>
public sealed class JackpotNotification : NotificationBase
{
    public JackpotNotification(string userName, Game? game, long winAmount)
    {
        (PrefabAddress, IsAboutOthers) = ("notifications/prefabs/jackpot notification", true);
        (Data["userName"], Data["game"], Data["winAmount"]) = (userName, game, winAmount);
    }
}

public sealed class JackpotNotificationPrefab : DefaultNotificationPrefab
{
    public RemoteImage? slotImage;
    public LocalizedText? message;
    public SkinableText? chips;

    protected override void SetupPrefab(NotificationBase notificationBase)
    {
        var data = notificationBase.Data;
        // Nothing waits for the picture, so the texts below are set without it.
        if (data.TryGetValueAs("game", out Game? game)) _ = slotImage?.LoadUrl(game.RoundThumbnailUrl);
        if (data.TryGetValueAs("userName", out string? userName)) message?.AddReplacement("username", userName.AsTyped());
        if (data.TryGetValueAs("winAmount", out long amount)) chips?.Value = amount.ToChipString();
    }
}
