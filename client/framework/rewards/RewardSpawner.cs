namespace Source.Components.Common;

/// <summary>Fills a container with rewards.</summary>
public class RewardSpawner : Component
{
    public RewardPrefab? rewardPrefab;

    /// <summary>Where they go; by default into this object.</summary>
    public SceneObject? instanceParent;
    public bool stretchRewardToParent;

    private readonly List<RewardPrefab> _spawnedRewards = [];

    public IReadOnlyList<RewardPrefab> SpawnedRewards => _spawnedRewards;

    public RewardPrefab SpawnReward(RewardHelper.Reward? reward)
    {
        var spawned = rewardPrefab!.Copy(instanceParent ??= SceneObject);
        if (reward != null) spawned.Reward = reward;
        if (stretchRewardToParent) spawned.Box.StretchToParent();
        _spawnedRewards.Add(spawned);
        return spawned;
    }

    public void SpawnRewards(IEnumerable<RewardHelper.Reward> rewards)
    {
        foreach (var reward in rewards) SpawnReward(reward);
    }

    /// <summary>As the backend sent them.</summary>
    public void SpawnRewards(IEnumerable<SerializedReward> rewards) => SpawnRewards(rewards.Select(reward => reward.ToReward()));

    /// <summary>The player has them now: what belongs into a purse flies there, each from its place.</summary>
    public void FlyToPurse()
    {
        foreach (var spawned in _spawnedRewards)
            if (spawned is { Reward: { } reward } && spawned.IsAlive()) App.Instance.Purse.Fly(spawned.Transform, [reward]);
    }

    public void DestroyRewards()
    {
        foreach (var spawned in _spawnedRewards) spawned.SceneObject.Destroy();
        _spawnedRewards.Clear();
    }
}
