using System.Numerics;

namespace Outdated.BookedRewards;

/// <summary>Celebrates what the player has just won: one reward after the other, and when it closes they fly into the purse.</summary>
public sealed class BookedRewardsScene : SceneController
{
    public const string Address = "bookedrewards/scenes/bookedrewards";

    private const double FirstAfter = 0.35, TimeForReward = 0.3;

    /// <summary>More than these stand in two rows.</summary>
    private const int InOneRow = 6;

    public RewardPrefab? itemPrefab;
    public SceneObject? rewardsContainer;

    /// <summary>What stands above the rewards. It makes room for a second row.</summary>
    public SceneObject? head;
    public ChipsStream? chips;

    /// <summary>For what the player has not collected himself: it has waited for him.</summary>
    public SceneObject? late;

    /// <summary>Rays and confetti.</summary>
    public SceneObject[] party = [];

    /// <summary>The whole celebration with one call. It waits until no other popup is open; what is won meanwhile gets one of its own.</summary>
    public static void Show(IEnumerable<SerializedReward> rewards) => Show(rewards.Together().Select(reward => reward.ToReward()));

    public static void Show(IEnumerable<RewardHelper.Reward> rewards)
    {
        List<RewardHelper.Reward> won = [.. rewards];
        if (won.Count == 0) return;
        App.Instance.Purse.HoldBackForPopup(Address, won);
        App.Instance.Scenes.QueueOneMorePopupScene(Address, new SceneParameter("rewards", won));
    }

    public override void Initialize(SceneParameter parameter)
    {
        var rewards = parameter.GetValueAs<List<RewardHelper.Reward>>("rewards") ?? [];
        late?.SetActive(parameter.GetValueAs<bool>("late"));
        // They are booked already; the purse counts them when they land.
        chips?.HoldBack(rewards);
        foreach (var thing in party) thing.SetActive(App.Instance.Purse.IsTreasure(rewards));
        if (rewards.Count > InOneRow) StandInTwoRows(rewards.Count);
        foreach (var (i, reward) in rewards.Index())
        {
            var item = itemPrefab!.Copy(rewardsContainer);
            item.Reward = reward;
            double after = FirstAfter + i * TimeForReward;
            item.Transform.LocalScale = Vector3.Zero;
            item.Transform.ScaleTo(Vector3.One, 0.3).SetDelay(after).SetEase(Ease.OutBack);
            this.DelayAction(() => _ = Jukebox.PlayOneShot("sounds/sfx/reward"), after);
        }
    }

    private void StandInTwoRows(int count)
    {
        const float headScale = 0.76f, rise = 24, largest = 0.88f;
        int inARow = (count + 1) / 2;
        head?.Transform.LocalScale = new Vector3(headScale);
        late?.Transform.LocalScale = new Vector3(1 / headScale); // small letters stay legible
        var box = rewardsContainer!.Box;
        if (box.SceneObject.GetComponent<GridLayoutGroup>() is not { } grid) return;
        (grid.Constraint, grid.ConstraintCount) = (GridConstraint.FixedColumnCount, inARow);
        float scale = Math.Min(largest, box.Size.X / (inARow * (grid.CellSize.X + grid.Spacing.X)));
        box.Size /= scale;
        box.LocalScale = new Vector3(scale);
        box.AnchoredPosition += new Vector2(0, rise);
    }
}
