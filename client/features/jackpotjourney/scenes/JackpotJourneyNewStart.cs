/*
 * Confirms the switch to another map, which the opener hands over as the "data" parameter.
 * Initialize shows one of three buttons, by how the map is paid for; the button then leads to a
 * purchase or to an activation through Feature.
 */
using Source.Components.Touch;
using Source.Components.UI;
using Source.Features.JackpotJourney.Network.Response;

namespace Source.Features.JackpotJourney.Scenes;

/// <summary>Asks whether the player really wants to leave his journey for another one.</summary>
public sealed class JackpotJourneyNewStart : SceneController
{
    public SkinableText? headline, jokerPriceText;
    public ConfirmButton? jokerButton, okButton;
    public BuyButton? realPriceButton;

    private GetMapsResponse.Map? _selectedMap;

    public override void Initialize(SceneParameter parameter)
    {
        if (parameter.GetValueOrDefault("data") is not GetMapsResponse.Map map)
        {
            // Without a map there is nothing to confirm, and the press handlers rely on
            // _selectedMap.
            CloseScene();
            return;
        }
        _selectedMap = map;
        headline!.Value = map.Name ?? "";
        // The three conditions exclude each other: money wins, then jokers, and the plain button
        // is left for a map that is not for sale.
        bool costsJokers = map is { IsForSale: true, IsForMoney: false };
        realPriceButton!.SceneObject.SetActive(map.IsForMoney);
        jokerButton!.SceneObject.SetActive(costsJokers);
        okButton!.SceneObject.SetActive(!map.IsForMoney && !costsJokers);
        if (map.IsForMoney) realPriceButton.SetBaseDataAndRetrievePrice(map.ShopItem!.PricePoint, map.ShopItem.Slug, null);
        else jokerPriceText!.Value = map.JokerPrice.ToChipString();
    }

    public void OnPressPurchase() => Feature.Instance.PurchaseMap(_selectedMap);

    public async void OnPressActive()
    {
        // The popup stays open if the activation fails. It may also have been closed during the
        // wait, hence the check.
        if (await Feature.Instance.ActivateMap(_selectedMap!.Slug!, _selectedMap.JokerPrice) && this.IsAlive()) CloseScene();
    }

    public void OnPressCancel() => CloseScene();
}
