using Source.Features.Achievements.Network.Model;

namespace Source.Features.Achievements.Components;

/// <summary>The medal itself: its metal is the stage, and a check says that its first reward was collected.</summary>
public sealed class AchievementIcon : Component
{
    private static readonly string[] Metals = ["empty", "bronze", "silver", "gold", "crystal"];

    public SkinableImage? achievementIcon, medal;
    public SceneObject? lockIcon;

    /// <summary>Says in which game the goal is reached, where goals of several games stand together.</summary>
    public RemoteImage? gamePicture;
    public bool showsGame;

    private Achievement? _achievement;

    public Achievement? AchievementData
    {
        get => _achievement;
        set
        {
            if (value == null) return;
            if (_achievement == null)
            {
                achievementIcon?.Address = "achievements/images/icons/achievements/ico-" + value.AchievementSlug.ToLowerInvariant();
                if (showsGame && value.GameSlug?.ToString()?.ToGame() is { } game) _ = gamePicture?.LoadUrl(game.RoundThumbnailUrl);
            }
            _achievement = value;
            medal?.Address = "achievements/medals/" + Metals[Math.Clamp(value.Stage, 0, Metals.Length - 1)];
            lockIcon?.SetActive(value.IsFirstStageCollected);
        }
    }
}
