/*
 * Fills the preview panel from one map whenever Map is set. The setter stores the map and calls
 * Show, which writes the texts, ratings and badges, picks the button that fits the map's price and
 * cross-fades the picture. DisplayMode is a separate switch between the offer and the joker
 * question, and showing a map puts it back to the offer.
 */
using Source.Components.Touch;
using Source.Core.L10n;
using Source.Features.JackpotJourney.Network.Response;

namespace Source.Features.JackpotJourney.Components;

/// <summary>What a map has to offer, and the button that leads there. Maps for jokers ask once more before they take them.</summary>
public sealed class MapPreview : Component
{
    private const double FadeTime = 0.4;

    public enum Mode { PreviewMode, JokerBuyMode }

    public SkinableText? mapName;
    public LocalizedText? runtime, jokerPrice, buttonText;

    /// <summary>The map's picture, and the one that it takes the place of.</summary>
    public Image? mapPreview, mapBefore;
    public StarBar? reward, difficulty;
    public SceneObject? unlockIcon, playNow, previewMode, buyMode, newMap, timeLimited;
    public DefaultButton? selectButton;
    public BuyButton? realBuyButton;

    private GetMapsResponse.Map? _map;

    public Mode DisplayMode
    {
        get;
        set
        {
            field = value;
            previewMode!.SetActive(value == Mode.PreviewMode);
            buyMode!.SetActive(value == Mode.JokerBuyMode);
        }
    }

    public GetMapsResponse.Map? Map
    {
        get => _map;
        set
        {
            // Null is ignored: the former map stays both stored and on screen.
            if (value == null) return;
            _map = value;
            Show(value);
        }
    }

    private void Show(GetMapsResponse.Map map)
    {
        // A joker question still open for the former map must not carry over to this one.
        DisplayMode = Mode.PreviewMode;
        mapName!.Value = map.Name ?? "";
        (reward!.Rating, difficulty!.Rating) = (map.RewardLevel, map.DifficultyLevel);
        runtime!.SetReplacements(new TextReplacement("time", TimeSpan.FromSeconds(map.Duration).Formatted(false, true)));
        buttonText!.TranslationSlug = "jackpotjourney.mapselection_" + (map.IsUnderWay ? "continue" : "playnow");
        // Money outranks jokers. A map for money gets realBuyButton; one for sale without money
        // gets selectButton with unlockIcon; a free one gets selectButton with playNow.
        bool isForMoney = map.IsForMoney, costsJokers = map.IsForSale && !isForMoney;
        realBuyButton!.SceneObject.SetActive(isForMoney);
        selectButton!.SceneObject.SetActive(!isForMoney);
        // A map that is for money must bring its ShopItem, as it is read here without a check.
        if (isForMoney) realBuyButton.SetBaseDataAndRetrievePrice(map.ShopItem!.PricePoint, map.ShopItem.Slug, null);
        playNow!.SetActive(!costsJokers);
        unlockIcon!.SetActive(costsJokers);
        jokerPrice!.SetReplacements(new TextReplacement("amount", map.JokerPrice.ToString()));
        newMap!.SetActive(map.NewMap);
        timeLimited!.SetActive(map.TimeLimited);
        ShowPicture(map.Preview);
    }

    private void ShowPicture(Sprite? picture)
    {
        // Showing the same picture again must not restart the fade.
        if (mapPreview!.Sprite == picture) return;
        // The old sprite has to be handed over before mapPreview gets the new one, or both images
        // would show the same picture.
        mapBefore!.Sprite = mapPreview.Sprite;
        mapBefore.SceneObject.SetActive(mapBefore.Sprite != null);
        mapPreview.Sprite = picture;
        mapPreview.SetNativeSize();
        // A fade still running would otherwise go on changing the alpha that the new one starts
        // from 0.
        Tween.KillAll(mapPreview);
        mapPreview.SetAlpha(0);
        mapPreview.FadeTo(1, FadeTime).OnComplete(() => mapBefore.SceneObject.SetActive(false));
    }
}
