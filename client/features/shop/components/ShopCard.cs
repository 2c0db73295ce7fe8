/*
 * Fills a shop card from a ShopPack record and animates its list of extras. Show sets the picture,
 * badges and price, then CreateCard writes the amounts, copies one icon per extra and hooks Toggle
 * to the hit box. A click makes Toggle flip _isExpanded and run Expand or Collapse, which move the
 * same labels and bar between two fixed layouts. The hit box stays disabled from the click until
 * the last Grow of that animation ends.
 */
using Source.AssetManagement.Assets;
using Source.Features.Shop.Network;

namespace Source.Features.Shop.Components;

/// <summary>A pack of chips or jokers. What comes with it unfolds over its picture.</summary>
public class ShopCard : BaseCard
{
    private const float ExtrasOpen = 150, ExtrasClosed = -22, AmountOpen = 180, AmountAlone = 12, AmountOverFormer = 31;
    private const string OpenSign = "shop/extras_btn_info", CloseSign = "shop/extras_btn_close";

    public SkinableText? amountLabel, wasAmountLabel;
    public SkinableImage? icon, plusButton;
    public Box? smallExtraIconsBar, extrasGroup;
    public ExtraIcon? extraIconPrefab;
    public DefaultButton? extraOpenHitBox;
    public SceneObject? bestOffer, mostPopular;

    private readonly List<ExtraIcon> _extras = [];
    /// <summary>
    /// _hadMore remembers whether a former amount is shown, so that Toggle can tell Collapse where
    /// the amount label belongs.
    /// </summary>
    private bool _isExpanded, _hadMore;

    protected override Box Reference => icon!.Box;

    protected override void Show(object record)
    {
        var pack = (ShopInitDataResponse.ShopPack)record;
        icon!.Address = (pack.Type == "jackpotJoker" ? "shop/joker/" : "shop/items/") + pack.Id;
        IsUserFav = pack.UserFavItem;
        // Badges are only switched off here, so one that should show must start out active.
        if (!pack.BestOffer) bestOffer?.SetActive(false);
        if (!pack.MostPopular) mostPopular?.SetActive(false);
        buyButton!.SetBaseData(pack.PriceTier, pack.ShopItemSlug, null);
        CreateCard(pack.Amount, pack.Type, pack.WasAmount, pack.Extras);
        UpdateBonus();
    }

    /// <summary>
    /// Meant to run once per card: it appends to _extras and adds Toggle to the click event, so a
    /// second run would double both.
    /// </summary>
    protected void CreateCard(long chips, string type, long wasAmount, List<ShopInitDataResponse.ShopPackExtra> extras)
    {
        amountLabel!.Value = chips.ToChipString() + type switch
        {
            "chips" => " " + TextIcons.Chip(SkinManager.ActiveSkin),
            "jackpotJoker" => " " + TextIcons.Joker,
            _ => "",
        };
        // With wasAmount 0 the former label is hidden and the amount sits at 12; with 500 it sits
        // at 31, above the struck-out number.
        _hadMore = wasAmount > 0;
        if (_hadMore) wasAmountLabel!.Value = $"<s>{wasAmount.ToChipString()}</s>";
        wasAmountLabel?.SceneObject.SetActive(_hadMore);
        amountLabel.Box.SetAnchorPosY(_hadMore ? AmountOverFormer : AmountAlone);
        foreach (var (i, extra) in extras.Index())
        {
            var shown = extraIconPrefab!.Copy(smallExtraIconsBar!.SceneObject);
            shown.Set(extra, i == extras.Count - 1);
            _extras.Add(shown);
        }
        Arrange(isList: false);
        extrasGroup!.SceneObject.SetActive(extras.Count > 0);
        extraOpenHitBox!.Clicked += Toggle;
    }

    private void Toggle()
    {
        // Blocks further clicks while the tweens run. Expand and Collapse enable it again when
        // they finish, and an override has to keep that up.
        extraOpenHitBox!.Interactable = false;
        _isExpanded = !_isExpanded;
        if (_isExpanded) Expand();
        else Collapse(_hadMore);
    }

    public virtual void Expand()
    {
        extrasGroup!.MoveYTo(ExtrasOpen, 0.4).SetEase(Ease.OutQuad);
        amountLabel!.Box.MoveYTo(AmountOpen, 0.4).SetEase(Ease.OutQuad);
        icon!.FadeTo(0, 0.25);
        wasAmountLabel!.FadeTo(0, 0.1);
        plusButton!.Address = CloseSign;
        Arrange(isList: true);
        Grow(224, 0.4).OnComplete(() => extraOpenHitBox!.Interactable = true);
        foreach (var extra in _extras) extra.ShowDetails();
    }

    /// <param name="centerAmount">The former amount stands below.</param>
    public virtual void Collapse(bool centerAmount)
    {
        plusButton!.Address = OpenSign;
        icon!.FadeTo(1, 0.25).SetDelay(0.2);
        wasAmountLabel!.FadeTo(1, 0.25).SetDelay(0.2).SetEase(Ease.OutQuad);
        extrasGroup!.MoveYTo(ExtrasClosed, 0.2).SetEase(Ease.OutQuad);
        amountLabel!.Box.MoveYTo(centerAmount ? AmountOverFormer : AmountAlone, 0.2).SetEase(Ease.OutQuad);
        // Shrinks in two steps: to 45 with the details still listed, then, once they are hidden
        // and the row is back, out to 54. Switching earlier would rearrange the icons while the
        // bar is still tall.
        Grow(45, 0.2).OnComplete(() =>
        {
            foreach (var extra in _extras) extra.HideDetails();
            Arrange(isList: false);
            Grow(54, 0.2).OnComplete(() => extraOpenHitBox!.Interactable = true);
        });
    }

    private Tween Grow(float height, double seconds) => smallExtraIconsBar!.ResizeTo(smallExtraIconsBar!.Size with { Y = height }, seconds);

    /// <summary>Closed they stand side by side, open below each other.</summary>
    private void Arrange(bool isList)
    {
        var bar = smallExtraIconsBar!.SceneObject;
        if (bar.GetComponent<HorizontalLayoutGroup>() is { } row) row.Enabled = !isList;
        if (bar.GetComponent<VerticalLayoutGroup>() is { } column) column.Enabled = isList;
    }
}
