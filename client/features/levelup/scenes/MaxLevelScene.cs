using Engine;
using Source.Components.Common;
using Source.Core.SceneManagement;
using Source.Data;
using Source.Utils;

namespace Source.Features.LevelUp.Scenes;

/// <summary>There is no higher level: shows what the player gets instead.</summary>
public class MaxLevelScene : SceneController
{
    public SceneObject? rewardGroupTransform, rewardPrefab;

    public override void Initialize(SceneParameter parameter)
    {
        foreach (var reward in parameter.GetValueAs<List<RewardHelper.LevelUpRewardParams>>("rewardParams") ?? [])
            rewardPrefab!.Copy(rewardGroupTransform).GetComponentInChildren<RewardItem>(includeInactive: true)!.Reward = RewardHelper.GetReward(reward);
    }
}
