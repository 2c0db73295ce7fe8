using System.Numerics;

namespace Source.Events.TreasureQuest.Components.Rewards;

/// <summary>A reward that flies out of the treasure to its place.</summary>
public sealed class FinalRewardItem : RewardItem
{
    public Vector2 position;
    public Ease ease = Ease.OutBack;

    protected override void OnCreate() => ResetItem();

    /// <summary>Unseen in the treasure.</summary>
    public void ResetItem() => (Box.AnchoredPosition, Box.LocalScale) = (Vector2.Zero, Vector3.Zero);

    public void Move(double duration, Action? callback)
    {
        Box.ScaleTo(1, duration);
        Box.MoveTo(position, duration).SetEase(ease).OnComplete(() => callback?.Invoke());
    }
}
