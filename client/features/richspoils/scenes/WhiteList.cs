/*
 * Fills the rows found among its children with the rewards, by index, and has each WhiteListItem
 * strike out its value when that suitcase is picked. The number of picked ones is remembered from
 * one update to the next, so that the marker sounds only when a pick has changed it.
 */
using Source.Events.RichSpoils.Network;
using Source.Events.RichSpoils.Scenes.Audio;

namespace Source.Events.RichSpoils.Scenes.GameSceneViews.Collect;

/// <summary>What is in the suitcases; the values of opened ones are struck out.</summary>
public sealed class WhiteList : Component
{
    private int _picked = -1;

    /// <summary>
    /// Searched once and then kept. Hidden rows have to be included, for UpdateItems hides some
    /// itself.
    /// </summary>
    private List<WhiteListItem> Items => field ??= SceneObject.GetComponentsInChildren<WhiteListItem>(includeInactive: true);

    public void UpdateItems(DataResponse data)
    {
        if (data.Rewards is not { Count: > 0 } rewards) return;
        if (Items.Count != data.Max) Log.Warning("Items count doesn't match Event Max value");
        int picked = 0;
        foreach (var (i, item) in Items.Index())
        {
            item.SceneObject.SetActive(i < rewards.Count);
            // With 18 rewards for 20 rows, rewards[18] would throw.
            if (i >= rewards.Count) continue;
            bool isPicked = data.Values != null && data.StatusOf(i) == SuitcaseStatus.Picked;
            item.Initialize(rewards[i], isPicked);
            if (isPicked) picked++;
        }
        if (data.ModifiedBy == ModifiedBy.SetPicked && picked != _picked) SoundController.Play(SfxMapping.ListMarker);
        _picked = picked;
    }
}

/// <summary>One value of the list.</summary>
public sealed class WhiteListItem : Component
{
    public SceneObject? background, line;
    public SkinableText? valueTxt;

    public void Initialize(long inValue, bool isPicked)
    {
        valueTxt!.Value = inValue.ToChipString();
        background!.SetActive(isPicked);
        line!.SetActive(isPicked);
    }
}
