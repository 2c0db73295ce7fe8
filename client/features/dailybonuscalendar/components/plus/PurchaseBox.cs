using Engine;
using Source.AssetManagement.Assets.Skinable;
using Source.Components.Common;
using Source.Components.Touch;
using Source.Core;
using Source.Data;
using Source.Events.DailyBonusCalendar.Network;
using Source.Utils;

namespace Source.Events.DailyBonusCalendar.Components.Plus;

/// <summary>One pass: what it brings, and what it costs.</summary>
public sealed class PurchaseBox : Component
{
    private const int ShortInARow = 2;
    private const float Faded = 0.5f;

    /// <summary>It stands alone, and has a picture of its own.</summary>
    public bool singleOffer;
    public BuyButton? buyButton;
    public SkinableImage? checkmark, rewardTeaser;
    public LocalizedText? title, subTitle;
    public SceneObject? info;

    /// <summary>Something to wear that comes with it.</summary>
    public RewardItem? avatarAnimation;
    public SceneObject? details, content, rowPrefab;
    public RewardRow? rewardLongPrefab, rewardShortPrefab;

    private DataResponse.ShopItem? _plusShopItem;

    public void Initialize(int index, DataResponse.ShopItem plusShopItem, bool isBought, bool isDisabled)
    {
        _plusShopItem = plusShopItem;
        title!.SetReplacements("amount", plusShopItem.ChipsTotal.ToChipString(shortFlags: true), "", "");
        subTitle!.SetReplacements("chipsOnly", plusShopItem.ChipsOnlyTotal.ToChipString(),
            "otherChips", (plusShopItem.ChipsTotal - plusShopItem.ChipsOnlyTotal).ToChipString());
        checkmark!.SceneObject.SetActive(isBought);
        bool isOffered = !isBought && !isDisabled;
        buyButton!.SceneObject.SetActive(isOffered);
        if (isOffered) buyButton.SetBaseDataAndRetrievePrice(plusShopItem.MobileUsdPrice, plusShopItem.Slug, null);
        int size = plusShopItem.Details.Find(reward => reward.Type == "paymentbox")?.SubType.ToInt() ?? 1;
        rewardTeaser!.Address = Event.Instance.GetAssetAddressVariant(singleOffer
            ? $"images/plus/plus-pass-rewards-single-{size}" : $"images/plus/plus-pass-rewards-double-{index}-{size}");
        var worn = plusShopItem.Details.Find(reward => reward.Type == "Cosmetic");
        avatarAnimation?.SceneObject.SetActive(worn != null);
        avatarAnimation?.Reward = worn?.ToReward();
        GetComponent<CanvasGroup>()?.Alpha = isDisabled && !isBought ? Faded : 1;
    }

    public void ShowDetails()
    {
        CreateDetails();
        info!.SetActive(false);
        details!.SetActive(true);
    }

    public void HideDetails()
    {
        info!.SetActive(true);
        details!.SetActive(false);
    }

    /// <summary>Two short entries share a row, long ones have one each.</summary>
    public void CreateDetails()
    {
        foreach (var old in content!.Children.ToArray()) old.Destroy();
        SceneObject? row = null;
        int inRow = 0;
        foreach (var reward in _plusShopItem!.Details.Select(reward => reward.ToReward()))
        {
            bool isLong = reward.Key == "cosmetic" || reward.Key.StartsWith("dbcurrency", StringComparison.Ordinal) || reward.Key.StartsWith("paymentbox", StringComparison.Ordinal);
            if (isLong || row == null || inRow == ShortInARow) (row, inRow) = (rowPrefab!.Copy(content), 0);
            (isLong ? rewardLongPrefab! : rewardShortPrefab!).Copy(row).Initialize(reward);
            inRow++;
            if (isLong) row = null;
        }
    }
}

public sealed class RewardRow : Component
{
    public RewardItem? rewardItem;

    public void Initialize(RewardHelper.Reward reward) => rewardItem!.Reward = reward;
}
