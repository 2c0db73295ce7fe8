using Source.Events.DailyBonusCalendar.Network;

namespace Source.Events.DailyBonusCalendar.Components.Plus;

/// <summary>One pass: what it brings, and what it costs.</summary>
public sealed class PurchaseBox : PassBox
{
    public void Initialize(int index, DataResponse.ShopItem plusShopItem, bool isBought, bool isDisabled)
    {
        int size = plusShopItem.Details.Find(reward => reward.Type == "paymentbox")?.SubType.ToInt() ?? 1;
        var picture = singleOffer ? $"images/plus/plus-pass-rewards-single-{size}" : $"images/plus/plus-pass-rewards-double-{index}-{size}";
        Show(plusShopItem, plusShopItem.ChipsTotal.ToNarrowChipString(), Event.Instance.GetAssetAddressVariant(picture), isBought, isDisabled);
    }
}

/// <summary>One kind of reward that a pass of this calendar brings.</summary>
public sealed class RewardRow : Source.Components.Common.RewardRow;
