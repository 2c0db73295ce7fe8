/*
 * Counts up the chips of an opened treasure and lets its other rewards grow in one after another.
 * Initialize keeps the converted rewards in _won, because Celebrate needs them later for the
 * flight to the purse. OnTapCollect only has the backend book them and closes nothing; Celebrate
 * plays the flight, opens the next stage if the event still runs, and then closes.
 */
using System.Numerics;
using Source.Events.TreasureQuest.Components;

namespace Source.Events.TreasureQuest.Scenes;

/// <summary>What was in the treasure. It stays until the backend has booked it.</summary>
public sealed class FinalRewardLayer : SceneController
{
    /// <summary>Seconds.</summary>
    private const double CountAfter = 0.3, CountTime = 1.2, ItemTime = 0.35;

    public Figure? chest;
    public SkinableText? chipsAmount;
    public RewardSpawner? rewards;

    private RewardHelper.Reward[] _won = [];

    public override void Initialize(SceneParameter parameter)
    {
        if (Event.Instance?.Data is not { FinalRewards: { Count: > 0 } won } game)
        {
            CloseScene();
            return;
        }
        _won = [.. won.Select(reward => reward.ToReward())];
        AudioController.PlayOneShot("rewardchips");
        _ = chest!.DressAsync($"treasurequest/chest{game.Stage}");
        // The first reward of type "chips", in any letter case, gives the amount; without one the
        // counter stays at 0.
        long chips = won.Find(reward => "chips".Equals(reward.Type, StringComparison.OrdinalIgnoreCase))?.ToReward().Amount ?? 0;
        Tween.Count(0L, chips, CountTime, amount => chipsAmount!.Value = amount.ToChipString(withChipIcon: true)).SetDelay(CountAfter);
        // The index starts at 0 after the skip, so the items begin to grow at 0.3, 0.65 and 1.0
        // seconds, each when the one before has finished.
        foreach (var (i, reward) in won.Skip(1).Index())
        {
            var item = rewards!.SpawnReward(reward.ToReward());
            item.Transform.LocalScale = Vector3.Zero;
            item.Transform.ScaleTo(1, ItemTime).SetDelay(CountAfter + i * ItemTime).SetEase(Ease.OutBack);
        }
    }

    /// <summary>The end of the event has booked everything.</summary>
    public async Task<bool> OnTapCollect() => !Event.Instance.IsActive || await Event.Instance.SendCollectFinalRewardRequest();

    public void Celebrate()
    {
        AudioController.PlayOneShot("treasureflight");
        _ = FlightLayer.CelebrateAsync();
        App.Instance.Purse.Fly(chipsAmount!.Transform, _won);
        if (Event.Instance.IsActive) Event.Instance.OpenNextStageLayer();
        CloseScene();
    }
}
