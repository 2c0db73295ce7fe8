using Source.Features.MagicBonusWheel.Components;

namespace Source.Features.MagicBonusWheel.Teasers;

/// <summary>On the shelf stands the wheel itself.</summary>
public sealed class BarTeaser : DefaultFeatureTeaser
{
    /// <summary>Tells what this will be while it is locked.</summary>
    public SceneObject? label;
    public MagicWheelButton? button;

    public override void Initialize(Teaser teaser)
    {
        base.Initialize(teaser);
        ShowLabel();
    }

    protected override void FeatureUnlocked() => ShowLabel();

    private void ShowLabel() => label?.SetActive(!Feature.Instance.IsUnlocked);

    protected override void Clicked() => button?.ClickWheel();
}

/// <summary>In the shell a tap always opens the wheel, which tells how long it takes.</summary>
public sealed class FeatureTeaser : DefaultFeatureTeaser
{
    protected override void Clicked()
    {
        if (Feature.Instance.IsUnlocked) Feature.Instance.OpenMainLayer();
    }
}
