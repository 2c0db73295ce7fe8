/*
 * Merges the rewards it is handed into one item per kind, lets the items pop up one after another
 * and, on a tap, sends the collect command over the socket. RewardLayer copies the prefab for each
 * new kind and calls Initialize and then Show on the copy; later rewards of that kind only raise
 * its total. The layer closes on that tap, or when an update says that the event is no longer
 * active.
 */
using Source.Events.DinoDigger.Components;
using Source.Events.DinoDigger.Network.Responses;

namespace Source.Events.DinoDigger.Scenes.GameRewards;

/// <summary>What the last dig has brought, for the player to collect.</summary>
public sealed class RewardLayer : SceneController
{
    public SceneObject? rewardsHolder;
    public RewardItem? rewardPrefab;
    public float delayAmongRewards = 0.15f;

    public override void Initialize(SceneParameter parameter)
    {
        if (!parameter.TryGetValue("rewards", out var value)) return;
        if (value is not List<RewardData> { Count: > 0 } rewards)
        {
            Log.Error("Invalid Scene parameter : rewards");
            return;
        }
        Event.Instance?.KeepInformed(this, OnUpdated);
        var items = new Dictionary<string, RewardItem>();
        foreach (var reward in rewards)
        {
            // Type and multiplier together make the kind: two rewards alike in both, with amounts
            // 100 and 50, become one item that shows 150.
            var kind = reward.Type + reward.Multiplier;
            if (items.TryGetValue(kind, out var known))
            {
                known.AddToRewardAmount(reward.ToReward().Amount);
                continue;
            }
            var item = items[kind] = rewardPrefab!.Copy(rewardsHolder);
            item.Initialize(reward, delayAmongRewards);
            item.Show();
        }
    }

    private void OnUpdated(Event dig)
    {
        if (!dig.IsActive) CloseScene(); // its end has paid them
    }

    public void OnTapCollect()
    {
        CloseScene();
        SoundController.Play(SfxList.collect_button_press);
        Event.Instance.Service?.SendCollectCommand();
    }
}

/// <summary>All rewards of one kind; it pops up after those before it.</summary>
public sealed class RewardItem : Source.Components.Common.RewardItem
{
    public float rewardSpeed = 0.35f;
    public Curve rewardEase = Ease.OutBack;

    private float _delay;
    /// <summary>
    /// Starts at the first reward's amount and grows with each repeat, while Reward itself keeps
    /// the first amount.
    /// </summary>
    private long _total;

    private Transform Animated => SceneObject.Children[0].Transform;

    public void Initialize(RewardData rewardData, float delay)
    {
        _delay = delay;
        Reward = rewardData.ToReward();
        _total = Reward!.Amount;
        SceneObject.SetActive(false);
        Animated.LocalScale = System.Numerics.Vector3.Zero;
    }

    public void Show()
    {
        SceneObject.SetActive(true);
        SoundController.Play(SfxList.collect_layer_item_popup);
        // Grows from the zero scale set in Initialize. With a delay of 0.15, the item at sibling
        // index 2 waits 0.3 seconds.
        Animated.ScaleTo(1, rewardSpeed).SetEase(rewardEase).SetDelay(_delay * SceneObject.SiblingIndex);
    }

    public void AddToRewardAmount(long amount)
    {
        _total += amount;
        SetAmountText(_total.ToChipString());
    }
}
