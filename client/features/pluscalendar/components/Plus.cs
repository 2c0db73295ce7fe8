/*
 * Fills two parts of the pass screens: a box that sells one pass, and a row that shows one reward.
 * Both let their base class draw first and then set what differs, so the order of the calls
 * matters.
 */
using Source.Core.L10n;
using Source.Events.PlusCalendar.Network;

namespace Source.Events.PlusCalendar.Components.Plus;

/// <summary>One pass: what it brings, and what it costs.</summary>
public sealed class PurchaseBox : PassBox
{
    /// <summary>A former price.</summary>
    public SkinableText? wasAmountTxt;
    public SceneObject? wasAmount, badge;

    public void Initialize(int index, PlusShopItem plusShopItem, bool isBought, bool isDisabled)
    {
        // The index counts only when there are several offers: index 2 with tier 3 ends in
        // "pt2-double-chips-tier-3", while a single offer is "pt1-normal" whatever its index.
        var picture = singleOffer ? $"plus/plus-calendar-plus-pt1-normal-tier-{plusShopItem.Tier}" : $"plus/plus-calendar-plus-pt{index}-double-chips-tier-{plusShopItem.Tier}";
        Show(plusShopItem, plusShopItem.ChipsTotal.ToChipString(), Event.Instance.GetAssetAddressVariant(picture), isBought, isDisabled);
        badge?.SetActive(index == 2);
        // Only the presence of a former price is checked, it is not compared with the present one.
        bool wasDearer = plusShopItem.PriceWas != null && !isBought;
        wasAmount?.SetActive(wasDearer);
        if (wasDearer) wasAmountTxt!.Value = plusShopItem.Currency + plusShopItem.PriceWas;
    }
}

public sealed class RewardRow : Source.Components.Common.RewardRow
{
    public override void Initialize(RewardHelper.Reward reward)
    {
        base.Initialize(reward);
        if (reward.Key == "freespins")
            rewardItem!.SetAmountText(App.Instance.Localization.GetTranslatedText("rewards.booster_spins", new TextReplacement("amount", reward.Amount.ToString())));
        // Matches any key that contains the word, and shows the reward's Value instead of its
        // amount, or nothing when that is null.
        if (reward.Key.Contains("matchthree")) rewardItem!.SetAmountText(reward.Value ?? "");
    }
}
