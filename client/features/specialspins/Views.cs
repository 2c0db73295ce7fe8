/*
 * Shows a player's spins in three places: on a game's icon, in a reward and in a notification. The
 * overlay reads the counts from Feature, drawing once at the start and handing Show to
 * KeepInformed for later changes. The other two take all they show from the reward or notification
 * they are given.
 */
using Source.Components.GameIcons;
using Source.Core.Notifications;

namespace Source.Features.SpecialSpins;

/// <summary>How many spins wait in a game, on its icon.</summary>
public sealed class SpecialSpinsGameIconOverlay : GameIconOverlayBase
{
    public SkinableImage? spinBadge;
    public SkinableText? spinCount;

    public override void Initialize(GameIcon parentGameIcon)
    {
        Feature.Instance.KeepInformed(this, Show);
        Show(Feature.Instance);
    }

    private void Show(Feature feature)
    {
        if (GameIcon?.Game is not { } game) return;
        // Special spins come last and win when a game has both kinds: with 5 free and 3 special
        // spins the badge shows the special picture and 3. The counts are not added up.
        foreach (var (open, picture) in new[] { (feature.OpenFreeSpins, "rewards/freespins"), (feature.OpenSpecialSpins, "rewards/special-spins") })
        {
            if (!open.TryGetValue(game, out int count)) continue;
            if (spinBadge?.Address != picture) spinBadge?.Address = picture;
            spinCount?.Value = count.ToCountText();
        }
    }
}

/// <summary>Spins as a reward, with the game for which they are.</summary>
public sealed class SpecialSpinRewardPrefab : RewardPrefabExtension
{
    public SimpleGameIcon? gameIcon;
    public SkinableImage? rewardIcon;
    public SkinableText? amountLabel;

    protected override void SetReward(RewardHelper.Reward reward)
    {
        var original = reward.SerializedReward;
        gameIcon?.SceneObject.SetActive(!string.IsNullOrEmpty(original.SubType));
        // Feature.HandleReward has put the game into SubType and the kind into Theme. Any kind but
        // "special-spins", also a missing one, gets the picture of free spins.
        gameIcon?.Game = original.SubType?.ToGame();
        rewardIcon?.Address = original.Theme == "special-spins" ? "rewards/special-spins" : "rewards/freespins";
        amountLabel?.Value = original.Amount.ToLong().ToCountText();
    }
}

/// <summary>Tells where new free spins wait.</summary>
public sealed class PrizeNotificationPrefab : DefaultNotificationPrefab
{
    public RemoteImage? gameIcon;
    public LocalizedText? message;
    public SkinableText? gameName;

    protected override void SetupPrefab(NotificationBase notificationBase)
    {
        if (notificationBase.Data.TryGetValueAs("spins", out int spins)) message?.AddReplacement("amount", spins.ToString());
        // The amount is filled in before this check, so the message has it even when no game is
        // found; picture and name then stay as they are.
        if (!notificationBase.Data.TryGetValueAs("game", out Game? game)) return;
        _ = gameIcon?.LoadUrl(game.RoundThumbnailUrl);
        gameName?.Value = game.Name;
    }
}
