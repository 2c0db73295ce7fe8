using Source.Events.TreasureQuest.Components.Audio;

namespace Source.Events.TreasureQuest.Components.Rewards;

/// <summary>What a throw has brought. Who closes it without collecting gets everything with his next throw or visit.</summary>
public sealed class RewardLayer : SceneController
{
    public RewardSpawner? spawner;

    /// <summary>Says where it comes from.</summary>
    public LocalizedText? origin;

    private RewardType _rewardType;
    private List<RewardHelper.Reward> _won = [];

    /// <summary>From the moment it is asked for until it has gone.</summary>
    public static bool IsOpen => App.Instance.Scenes.IsSceneOpen(Event.RewardLayer);

    public static event Action? OnSceneClosed;

    public override void Initialize(SceneParameter parameter)
    {
        if (parameter.GetValueAs<List<RewardHelper.Reward>>("rewards") is not { Count: > 0 } won)
        {
            CloseScene();
            return;
        }
        (_won, _rewardType) = (won, parameter.GetValueAs<RewardType>("type"));
        spawner!.SpawnRewards(won);
        origin!.TranslationSlug = _rewardType switch
        {
            RewardType.DiceReward => "treasurequest.from_dice",
            RewardType.FieldReward => "treasurequest.from_field",
            _ => "treasurequest.from_both",
        };
        AudioController.PlayOneShot("reward");
    }

    public async Task<bool> OnTapCollect()
    {
        var quest = Event.Instance;
        if (!quest.IsActive) return true; // its end has booked everything
        return (!_rewardType.HasFlag(RewardType.DiceReward) || await quest.SendCollectDiceRewardsRequest())
            && (!_rewardType.HasFlag(RewardType.FieldReward) || await quest.SendCollectFieldRewardRequest());
    }

    public void Celebrate()
    {
        spawner!.FlyToPurse();
        if (!Event.Instance.IsActive) Features.BookedRewards.Feature.Instance?.NoteSeen(_won);
        CloseScene();
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        OnSceneClosed?.Invoke();
    }
}
