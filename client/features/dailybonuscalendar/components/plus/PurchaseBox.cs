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
public sealed class PurchaseBox : PassBox
{
    private const float Faded = 0.5f;

    /// <summary>It stands alone, and has a picture of its own.</summary>
    public bool singleOffer;
    public BuyButton? buyButton;
    public SkinableImage? checkmark, rewardTeaser;
    public LocalizedText? title, subTitle;

    /// <summary>Something to wear that comes with it.</summary>
    public RewardItem? avatarAnimation;

    private DataResponse.ShopItem? _plusShopItem;

    protected override IEnumerable<SerializedReward> Contents => _plusShopItem!.Details;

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
}

/// <summary>One kind of reward that a pass of this calendar brings.</summary>
public sealed class RewardRow : Source.Components.Common.RewardRow;
