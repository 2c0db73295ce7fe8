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
    private const string Inventory = "Source.Features.BoosterInventoryV2.Feature", Category = "symbols-booster";

    public LocalizedText? buttonText;

    protected override void OnCreate()
    {
        base.OnCreate();
        if (!Late.Has(Inventory, "OpenInventoryScene")) SceneObject.SetActive(false);
    }

    protected override void OnEnable()
    {
        if (Late.Has(Inventory, "GetActiveBoosterFromCategory")) this.DelayActionWithId("booster", Show, 1, loops: -1, instant: true);
    }

    private void Show()
    {
        var active = Late.Ask<object?>(Inventory, "GetActiveBoosterFromCategory", null, Category);
        var slug = active == null ? "symbols.booster_activate" : "symbols.booster_active";
        var suffix = active == null ? "" : "\n" + active.GetType().GetProperty("SpinCount")?.GetValue(active);
        if (buttonText == null || (buttonText.TranslationSlug, buttonText.Suffix) == (slug, suffix)) return;
        (buttonText.TranslationSlug, buttonText.Suffix) = (slug, suffix);
    }

    protected override void ActualClick() => Late.Call(Inventory, "OpenInventoryScene", Category);
}
