/*
 * Opens the booster feature's main layer when the teaser is clicked.
 */
namespace Source.Features.BoosterInventoryV2.Teasers;

/// <summary>Leads to the shelf.</summary>
public sealed class BoosterTeaser : DefaultFeatureTeaser
{
    protected override void Clicked() => Feature.Instance.OpenMainLayer();
}
