/*
 * Shows the final rewards of the current game: the chips count up while the others fly out one
 * after the other. Collecting and celebrating are separate steps, and both look at whether the
 * event is still active. Without any final rewards the layer closes at once.
 */
using Source.Events.TreasureQuest.Components.Audio;

namespace Source.Events.TreasureQuest.Components.Rewards;

/// <summary>What was in the treasure. It stays until the backend has booked it.</summary>
public sealed class FinalRewardLayer : SceneController
{
    private const double ChipsDelay = 0.3;

    /// <summary>Seconds.</summary>
    public double displayRewardDuration = 0.35, displayChipsDuration = 1.2;
    public Figure? treasure;
    public SkinableText? chipsAmount;
    public FinalRewardItem? leftReward, midReward, rightReward;

    private RewardHelper.Reward[] _won = [];

    public override void Initialize(SceneParameter parameter)
    {
        if (Event.Instance?.Data is not { FinalRewards: { Count: > 0 } won } game)
        {
            CloseScene();
            return;
        }
        // Kept apart from Data, which the answer to collecting replaces before Celebrate needs the
        // rewards.
        _won = [.. won.Select(reward => reward.ToReward())];
        AudioController.PlayOneShot("rewardchips");
        _ = treasure!.DressAsync($"treasurequest/chest{game.Stage}");
        long chips = Array.Find(_won, reward => reward.Key == "chips")?.Amount ?? 0;
        Tween.Count(0L, chips, displayChipsDuration, amount => chipsAmount!.Value = amount.ToChipString(withChipIcon: true)).SetDelay(ChipsDelay);
        // Each item starts the next when it has arrived. With three rewards in all, indexes 1 and
        // 2 are shown, and index 3 ends the chain.
        DisplayReward(leftReward!, 1, () => DisplayReward(midReward!, 2, () => DisplayReward(rightReward!, 3)));
    }

    /// <summary>The chips stand first in the treasure, three more rewards follow them.</summary>
    private void DisplayReward(FinalRewardItem item, int index, Action? callback = null)
    {
        if (index >= _won.Length) return;
        item.Reward = _won[index];
        item.Move(displayRewardDuration, callback);
    }

    /// <summary>The end of the event has booked everything.</summary>
    public async Task<bool> OnTapCollect() => !Event.Instance.IsActive || await Event.Instance.SendCollectFinalRewardRequest();

    public void Celebrate()
    {
        AudioController.PlayOneShot("treasureflight");
        _ = FlightLayer.CelebrateAsync();
        App.Instance.Purse.Fly(chipsAmount!.Transform, _won);
        // An active event goes on to the next stage; after its end the rewards are noted as seen
        // instead.
        if (Event.Instance.IsActive) Event.Instance.OpenNextStageLayer();
        else Features.BookedRewards.Feature.Instance?.NoteSeen(_won);
        CloseScene();
    }
}
