using Engine;
using Source.AssetManagement.Assets.Skinable;
using Source.Core;
using Source.Data;

namespace Source.Features.LevelUp.Components;

/// <summary>One thing that the new level brings. Its parts stay hidden until it is its turn.</summary>
public class LevelUpReward : Component
{
    public SkinableImage? rewardIcon;
    public SkinableText? rewardTitle, rewardSubtitle;

    public void DisplayReward(RewardHelper.LevelUpRewardParams parameters)
    {
        rewardIcon!.Address = "levelup/icons/lvlup_stat_icon_" + parameters.slug;
        rewardIcon.SceneObject.Parent!.SetActive(true);
        rewardTitle!.SceneObject.Parent!.SetActive(true);
        bool isFeature = parameters.rewardType == RewardHelper.RewardType.Feature;
        rewardTitle.SetSlug(isFeature ? "levelup.newFeature" : "levelup." + parameters.slug);
        if (isFeature) rewardSubtitle!.SetSlug("levelup." + parameters.slug);
        else rewardSubtitle!.Value = parameters.amount.ToChipString();
    }
}
