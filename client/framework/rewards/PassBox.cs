using Engine;
using Source.Data;

namespace Source.Components.Common;

/// <summary>A pass on sale: one side tells what it is about, the other lists all that it brings.</summary>
public abstract class PassBox : Component
{
    private const int ShortInARow = 2;

    public SceneObject? info, details, content, rowPrefab;
    public RewardRow? rewardLongPrefab, rewardShortPrefab;

    protected abstract IEnumerable<SerializedReward> Contents { get; }

    public void ShowDetails()
    {
        CreateDetails();
        info!.SetActive(false);
        details!.SetActive(true);
    }

    public void HideDetails()
    {
        info!.SetActive(true);
        details!.SetActive(false);
    }

    /// <summary>Two short entries share a row, long ones have one each.</summary>
    public void CreateDetails()
    {
        foreach (var old in content!.Children.ToArray()) old.Destroy();
        SceneObject? row = null;
        int inRow = 0;
        foreach (var reward in Contents.Select(reward => reward.ToReward()))
        {
            var key = reward.Key.ToLowerInvariant();
            bool isLong = key == "cosmetic" || key.StartsWith("dbcurrency", StringComparison.Ordinal) || key.StartsWith("paymentbox", StringComparison.Ordinal);
            if (isLong || row == null || inRow == ShortInARow) (row, inRow) = (rowPrefab!.Copy(content), 0);
            (isLong ? rewardLongPrefab! : rewardShortPrefab!).Copy(row).Initialize(reward);
            inRow++;
            if (isLong) row = null;
        }
    }
}

/// <summary>One kind of reward that a pass brings.</summary>
public class RewardRow : Component
{
    public RewardItem? rewardItem;

    public virtual void Initialize(RewardHelper.Reward reward) => rewardItem!.Reward = reward;
}
