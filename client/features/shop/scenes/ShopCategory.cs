using Source.Features.Shop.Components;

namespace Source.Features.Shop.Scenes;

/// <summary>The shelves of the shop, in their order. Their names lead there: "goto" = "chips".</summary>
public enum ShopCategory
{
    None = 0,
    Deal = 100,
    Chips = 200,
    Joker = 300,
    Subscription = 350,
    SpecialSpins = 390,
    FreeSpins = 400,
    HighRoller = 1000,
}

/// <summary>One shelf: how its cards look, and those that stand on it now.</summary>
public sealed class ShopCategoryData
{
    public ShopCategory category;
    public SceneObject? cardPrefab, divider;

    public List<IShopCard> Cards { get; private set; } = [];

    /// <summary>The headline in front of its cards.</summary>
    public SceneObject? DivInstance { get; set; }

    public void Initialize(List<IShopCard> cards)
    {
        Cards = cards;
        foreach (var card in cards) card.Category = category;
    }
}
