/*
 * Fills one card of the level-up popup from a reward's type, slug and amount. A feature whose slug
 * is a valid game goes to ShowGame; other rewards build their icon address and text keys from the
 * slug.
 */
namespace Source.Features.LevelUp.Components;

/// <summary>One thing that the new level brings. Its parts stay hidden until it is its turn.</summary>
public class LevelUpReward : Component
{
    public SkinableImage? rewardIcon;
    public SkinableText? rewardTitle, rewardSubtitle;

    /// <summary>Takes the icon's place when the level opens a game.</summary>
    public RemoteImage? gamePicture;

    public void DisplayReward(RewardHelper.LevelUpRewardParams parameters)
    {
        if (parameters.rewardType == RewardHelper.RewardType.Feature && parameters.slug.ToGame() is { IsValid: true } game)
        {
            ShowGame(game);
            return;
        }
        // The slug picks both icon and text: "chips" gives the icon
        // "levelup/icons/lvlup_stat_icon_chips", the title "levelup.chips" and the amount as
        // subtitle. A feature has no amount to show, so its name takes the subtitle.
        rewardIcon!.Address = "levelup/icons/lvlup_stat_icon_" + parameters.slug;
        rewardIcon.SceneObject.Parent!.SetActive(true);
        rewardTitle!.SceneObject.Parent!.SetActive(true);
        bool isFeature = parameters.rewardType == RewardHelper.RewardType.Feature;
        rewardTitle.SetSlug(isFeature ? "levelup.newFeature" : "levelup." + parameters.slug);
        if (isFeature) rewardSubtitle!.SetSlug("levelup." + parameters.slug);
        else rewardSubtitle!.Value = parameters.amount.ToChipString();
    }

    private void ShowGame(Game game)
    {
        rewardIcon!.SceneObject.Parent!.SetActive(true);
        rewardTitle!.SceneObject.Parent!.SetActive(true);
        // Not awaited: title and name stand at once, and the picture follows when it has loaded.
        _ = gamePicture?.LoadUrl(game.RoundThumbnailUrl);
        rewardTitle.SetSlug("levelup.new_game");
        rewardSubtitle!.Value = game.Name;
    }
}
