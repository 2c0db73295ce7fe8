/*
 * Orders the feature tiles and lets them slide in one after another. The chosen sorting is kept in
 * a field, so that a later plain Sort() keeps the player's choice instead of falling back to the
 * default.
 */
using System.Numerics;

namespace Source.Features.FeatureBar.Components;

/// <summary>All features, by importance or with those first that have news.</summary>
public sealed class FeatureTeaserList : TeaserList
{
    public enum SortingType { Default, Alert }

    private const float SlideTime = 0.6f, Stagger = 0.06f;

    private SortingType _sortingType;

    public GridLayoutGroup Grid => field ??= GetComponent<GridLayoutGroup>()!;

    public override void Sort()
    {
        if (_sortingType == SortingType.Alert) SortAlert();
        else base.Sort();
    }

    public void Sort(SortingType type)
    {
        _sortingType = type;
        Sort();
        // What he wants to see comes first.
        SceneObject.GetComponentInParent<ScrollView>()?.NormalizedPosition = Vector2.Zero;
        PlaySlideAnimation();
    }

    /// <summary>
    /// True ranks above false in descending order, so features with news lead; within both groups
    /// the lower Priority number comes first.
    /// </summary>
    public void SortAlert() => Show([.. Holders
        .OrderByDescending(holder => holder.Teaser.AssociatedTeaserable is IFeature { HasNotification: true })
        .ThenBy(holder => holder.Teaser.Priority)]);

    /// <summary>The tiles slide in, line after line.</summary>
    public void PlaySlideAnimation()
    {
        int step = 0;
        for (int i = 0; i < SortedHolders.Count; i++)
        {
            SortedHolders[i].PlaySlideAnimation(SlideTime, Stagger * step);
            // Math.Max keeps the remainder from dividing by zero if the grid has no constraint
            // count.
            if (i % Math.Max(1, Grid.ConstraintCount) == 0) step++;
        }
    }
}
