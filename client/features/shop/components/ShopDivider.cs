using Source.Features.Shop.Scenes;

namespace Source.Features.Shop.Components;

/// <summary>The headline over a shelf. During a happy hour it says how long it lasts.</summary>
public sealed class ShopDivider : Component
{
    public ShopCategory category;
    public LocalizedText? note;

    protected override void OnStart() => this.DelayAction(Show, 1, loops: -1, instant: true);

    private void Show()
    {
        var left = Feature.Instance?.GetItemMultiplier(category) is { } multiplier ? multiplier.ExpireDate - App.Instance.Data.ServerTime : default;
        note!.SceneObject.SetActive(left > TimeSpan.Zero);
        if (left > TimeSpan.Zero) note.SetReplacements("time", left.Formatted(true, true), "", "");
    }
}
