using Source.Features.BoosterInventoryV2.Network;
using Boosters = Source.Features.BoosterInventoryV2.Feature;

namespace Source.Features.Symbols.Components;

/// <summary>Leads to the album's offer in the store, where there is one.</summary>
public sealed class BoosterOffer : DefaultButton
{
    protected override void OnCreate()
    {
        base.OnCreate();
        if (!Feature.HasSymbolsOffer) SceneObject.SetActive(false);
    }

    protected override void ActualClick()
    {
        Feature.TriggerSymbolsOffer();
        SceneObject.Scene!.GetSceneController<SceneController>()?.CloseScene();
    }
}

/// <summary>Shows the booster that lets more cards drop, and opens the inventory of boosters. Without an inventory there is no button.</summary>
public sealed class BoosterButton : DefaultButton
{
    public LocalizedText? buttonText;

    protected override void OnCreate()
    {
        base.OnCreate();
        if (Boosters.Instance is not { IsActive: true }) SceneObject.SetActive(false);
    }

    protected override void OnEnable() => this.DelayActionWithId("booster", Show, 1, loops: -1, instant: true);

    private void Show()
    {
        var active = Boosters.Instance?.GetActiveBoosterFromCategory(BoosterTypes.SymbolsBooster);
        var slug = active == null ? "symbols.booster_activate" : "symbols.booster_active";
        var suffix = active == null ? "" : "\n" + active.SpinCount;
        if (buttonText == null || (buttonText.TranslationSlug, buttonText.Suffix) == (slug, suffix)) return;
        (buttonText.TranslationSlug, buttonText.Suffix) = (slug, suffix);
    }

    protected override void ActualClick() => Boosters.Instance.OpenInventoryScene(BoosterTypes.SymbolsBooster);
}
