/*
 * Shows one map as a tile and reports when the player picks it. Setting Map draws the name, the
 * teaser and the joker lock, then asks the payment service for the price, which arrives later
 * through ShowPrice. A tap marks the tile as selected and raises OnMapSelected with its map.
 */
using Source.Core.Payment;
using Source.Features.JackpotJourney.Network.Response;

namespace Source.Features.JackpotJourney.Components;

/// <summary>One of the maps to choose from.</summary>
public sealed class MapSelectButton : DefaultButton
{
    private const string Tag = "JackpotJourney";

    public SkinableText? mapName, priceText;

    /// <summary>The map costs jokers.</summary>
    public SceneObject? lockedIcon;

    /// <summary>Holds the price.</summary>
    public SceneObject? pricePlate;

    /// <summary>Shines behind the chosen one.</summary>
    public SceneObject? selectedLight;
    public Image? mapTeaser;
    public SkinableImage? buttonImage;

    private bool _selected;
    private GetMapsResponse.Map? _map;

    public event Action<GetMapsResponse.Map>? OnMapSelected;

    public GetMapsResponse.Map? Map
    {
        get => _map;
        set
        {
            // Null is stored but leaves the old picture standing; ActualClick then ignores taps.
            _map = value;
            if (value != null) Show(value);
        }
    }

    public bool Selected
    {
        get => _selected;
        set
        {
            _selected = value;
            buttonImage!.Address = "jackpotjourney/map-selector/" + (value ? "box-select_bg" : "box-small_bg");
            selectedLight?.SetActive(value);
        }
    }

    private void Show(GetMapsResponse.Map map)
    {
        mapName!.Value = map.Name ?? "";
        mapTeaser!.Sprite = map.Thumbnail;
        lockedIcon!.SetActive(map.IsForSale && !map.IsForMoney);
        // The plate stays hidden until a price has come, so a failed load or a map without a shop
        // item shows none.
        pricePlate!.SetActive(false);
        if (!map.IsForSale || map.ShopItem is not { } item) return;
        var id = StoreHelper.GetProductIdentifier(item.PricePoint, true);
        Log.Print("MapSelectButton Product set ProductIdentifier:" + id, Tag);
        App.Instance.Payment.LoadProduct(item.PricePoint, true, ShowPrice, () => Log.Print("MapSelectButton Product is not set - ProductIdentifier:" + id, Tag));
    }

    private void ShowPrice(StoreProduct product)
    {
        // The answer may come after the tile has been destroyed.
        if (!this.IsAlive()) return;
        priceText!.Value = product.Metadata?.LocalizedPriceString ?? "";
        pricePlate!.SetActive(priceText.Value != "");
    }

    protected override void ActualClick()
    {
        if (_map == null) return;
        // This marks only the tapped tile; clearing the one chosen before is left to whoever
        // listens.
        Selected = true;
        OnMapSelected?.Invoke(_map);
    }
}
