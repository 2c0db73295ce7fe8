using Source.Core.Payment;
using Source.Features.Shop.Scenes;

namespace Source.Features.Shop.Components;

/// <summary>Anything that stands on the shelves of the shop.</summary>
public interface IShopCard
{
    ShopCategory Category { get; set; }

    /// <summary>The product whose price it shows.</summary>
    string? ProductIdentifier { get; }
    bool IsUserFav { get; }
    Box RectTransform { get; }

    /// <summary>Takes its record of the catalogue.</summary>
    void Initialize<T>(T parameter);
    void SetProduct(StoreProduct product);

    /// <summary>Draws the eye to it.</summary>
    void PlaySelectedFx(float delay);
    bool IsVisible(Camera layerCamera);

    /// <summary>Lets its button light up now and then.</summary>
    Clock? BuyButtonFxClock { get; }
}
