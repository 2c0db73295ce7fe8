using Source.Events.TreasureQuest.Components;
using Source.Events.TreasureQuest.Components.Rewards;

namespace Source.Events.TreasureQuest.Scenes;

/// <summary>What a throw has brought. Who closes it without collecting gets everything with his next throw or visit.</summary>
public sealed class RewardLayer : SceneController
{
    public RewardSpawner? rewards;

    /// <summary>Says where it comes from.</summary>
    public LocalizedText? origin;

    private RewardType _type;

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
        _type = parameter.GetValueAs<RewardType>("type");
        rewards!.SpawnRewards(won);
        origin!.TranslationSlug = _type switch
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
        return (!_type.HasFlag(RewardType.DiceReward) || await quest.SendCollectDiceRewardsRequest())
            && (!_type.HasFlag(RewardType.FieldReward) || await quest.SendCollectFieldRewardRequest());
    }

    public void Celebrate()
    {
        rewards!.FlyToPurse();
        CloseScene();
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        OnSceneClosed?.Invoke();
    }
}
