/*
 * Shows collected against total numbers, such as 3/6, and opens the popup of lucky numbers on a
 * tap. OnCreate registers Show with the feature and calls it once itself for the first text.
 */
namespace Source.Features.Orvanta.Components;

/// <summary>Says how many lucky numbers the player has, and leads to them.</summary>
public sealed class MiniButton : DefaultButton
{
    public SkinableText? progress;

    private Feature? _feature;

    protected override void OnCreate()
    {
        base.OnCreate();
        _feature = Feature.Instance;
        if (_feature == null) return;
        _feature.KeepInformed(this, Show);
        Show(_feature);
    }

    private void Show(Feature feature) => progress?.Value = $"{feature.NumbersCollected?.Length ?? 0}/{feature.NumbersTotal}";

    protected override void ActualClick() => App.Instance.Scenes.ShowPopupScene("orvanta/scenes/MyLuckyNumbers");
}
