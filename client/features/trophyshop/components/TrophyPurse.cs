/*
 * Shows the feature's trophies as a purse button without a plus, and opens the trophy shop on a
 * click. Changes of the feature lead to Follow, and the amount itself is read through Owned, which
 * is 0 without a feature.
 */
using Source.Components.TopBar;

namespace Source.Features.TrophyShop.Components;

/// <summary>Rises beside the chips while trophies fly.</summary>
public sealed class TrophyPurse : PurseButton
{
    public SkinableImage? icon;

    public override Money Kind => Money.Trophies;
    public override Transform Goal => icon?.Transform ?? Transform;

    protected override string Tab => "";
    protected override long Owned => Feature.Instance?.Wallet ?? 0;

    protected override void OnCreate()
    {
        base.OnCreate();
        plus?.SetActive(false);
        Feature.Instance?.KeepInformed(this, OnTrophiesChanged);
    }

    protected override void ActualClick() => Feature.Instance?.OpenMainLayer();

    private void OnTrophiesChanged(Feature feature) => Follow(App.Instance.Data.User);
}
