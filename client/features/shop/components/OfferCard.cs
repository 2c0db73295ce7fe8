/*
 * Fills a shop card from a custom pack and shows either the plain icon with its decoration or the
 * pack's theme picture, both of which fade out while the card is expanded.
 */
using Source.Features.Shop.Network;

namespace Source.Features.Shop.Components;

/// <summary>A deal, perhaps with a picture of its own.</summary>
public sealed class OfferCard : ShopCard
{
    public SkinableImage? theme;

    /// <summary>What lies round the plain picture.</summary>
    public CanvasGroup? iconDecoration, themeGroup;

    protected override void Show(object record)
    {
        var pack = (ShopInitDataResponse.CustomShopPack)record;
        buyButton!.SetBaseData(pack.PriceTier, null, pack.ShoppingCartId);
        CreateCard(pack.Amount, "chips", pack.WasAmount, pack.Extras);
        // A pack without a theme counts as plain, and so does "custom-special-offer"; a theme
        // "abc" would load shop/offer-card/abc/top_en.
        bool isPlain = pack.Theme is null or "" or "custom-special-offer";
        icon!.SceneObject.SetActive(isPlain);
        iconDecoration?.SceneObject.SetActive(isPlain);
        themeGroup?.SceneObject.SetActive(!isPlain);
        if (!isPlain) theme!.Address = $"shop/offer-card/{pack.Theme}/top_en";
    }

    public override void Expand()
    {
        base.Expand();
        iconDecoration?.FadeTo(0, 0.25);
        themeGroup?.FadeTo(0, 0.25);
    }

    /// <summary>
    /// The pictures wait 0.2 seconds and are back in full after 0.45.
    /// </summary>
    public override void Collapse(bool centerAmount)
    {
        base.Collapse(centerAmount);
        iconDecoration?.FadeTo(1, 0.25).SetDelay(0.2);
        themeGroup?.FadeTo(1, 0.25).SetDelay(0.2);
    }
}
