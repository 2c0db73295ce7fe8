using Source.Features.BoosterInventoryV2.Network;

namespace Source.Features.BoosterInventoryV2.Components;

/// <summary>The shelf that all smaller kinds share. Of each kind one may run.</summary>
public sealed class SpecialBoosterCategory : BoostersCategory
{
    public const string CategoryType = "misc_categorie";

    private readonly Dictionary<string, Dictionary<string, BoosterItemV2>> _categoriesMap = [];

    public void Initialize()
    {
        var title = GetTitle(CategoryType);
        Begin($"Category [{title}]", CategoryType);
    }

    protected override string GetTitle(string slug) => base.GetTitle(TextPrefix + slug);

    public void GenerateCategory(CategoryData category)
    {
        var items = new Dictionary<string, BoosterItemV2>();
        if (!_categoriesMap.TryAdd(category.Type ?? "", items)) return;
        var description = App.Instance.Localization.GetTranslatedText($"{TextPrefix}desc_{category.Type}");
        foreach (var booster in category.Boosters!) CreateNewBoosterItem(booster, items, description);
    }

    /// <summary>One kind among many may stand far on the right.</summary>
    public void ScrollTo(string? type, double seconds)
    {
        if (_categoriesMap.GetValueOrDefault(type ?? "")?.Values.FirstOrDefault() is not { } first) return;
        Layout.RebuildNow(scroll!.Content!);
        scroll.ScrollToChild(first.Box, seconds);
    }

    /// <summary>Others stay as they are: they may be of another kind.</summary>
    public override void SetSelectedBooster(BoosterItemV2 item, bool playAnim) => item.Select(playAnim);

    public override void UpdateView(CategoryData category, ModifiedBy modifiedBy)
    {
        if (_categoriesMap.TryGetValue(category.Type ?? "", out var items)) UpdateItems(category, items, modifiedBy);
    }

    public override void OnTapInfo() => Explain(CategoryType);
}
