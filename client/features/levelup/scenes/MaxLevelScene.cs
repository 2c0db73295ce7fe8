namespace Source.Features.LevelUp.Scenes;

/// <summary>There is no higher level: shows what the player gets instead.</summary>
public class MaxLevelScene : SceneController
{
    public SceneObject? rewardGroupTransform, rewardPrefab;

    /// <summary>Shows when there is nothing else to get.</summary>
    public SceneObject? trophy;

    public override void Initialize(SceneParameter parameter)
    {
        var rewards = parameter.GetValueAs<List<RewardHelper.LevelUpRewardParams>>("rewardParams") ?? [];
        trophy?.SetActive(rewards.Count == 0);
        foreach (var reward in rewards)
            rewardPrefab!.Copy(rewardGroupTransform).GetComponentInChildren<RewardItem>(includeInactive: true)!.Reward = RewardHelper.GetReward(reward);
    }
}
