using Engine;
using Source.AssetManagement.Assets.Skinable;
using Source.Components.Common;
using Source.Components.Touch;
using Source.Core;
using Source.Core.L10n;
using Source.Data;
using Source.Events.PlusCalendar.Network;
using Source.Utils;

namespace Source.Events.PlusCalendar.Components.Plus;

/// <summary>One pass: what it brings, and what it costs.</summary>
public sealed class PurchaseBox : PassBox
{
    private const float Faded = 0.5f;

    /// <summary>It stands alone, and has a picture of its own.</summary>
    public bool singleOffer;
    public BuyButton? buyButton;

    /// <summary>A former price.</summary>
    public SkinableText? wasAmountTxt;
    public SceneObject? wasAmount;
    public SkinableImage? checkmark, rewardTeaser;
    public LocalizedText? title, subTitle;
    public SceneObject? badge;

    /// <summary>Something to wear that comes with it.</summary>
    public RewardItem? avatarAnimation;

    private PlusShopItem? _plusShopItem;

    protected override IEnumerable<SerializedReward> Contents => _plusShopItem!.Details;

    public void Initialize(int index, PlusShopItem plusShopItem, bool isBought, bool isDisabled)
    {
        _plusShopItem = plusShopItem;
        title!.SetReplacements("amount", plusShopItem.ChipsTotal.ToChipString(), "", "");
        subTitle!.SetReplacements("chipsOnly", plusShopItem.ChipsOnlyTotal.ToChipString(),
            "otherChips", (plusShopItem.ChipsTotal - plusShopItem.ChipsOnlyTotal).ToChipString());
        checkmark!.SceneObject.SetActive(isBought);
        bool isOffered = !isBought && !isDisabled;
        buyButton!.SceneObject.SetActive(isOffered);
        if (isOffered) buyButton.SetBaseDataAndRetrievePrice(plusShopItem.MobileUsdPrice, plusShopItem.Slug, null);
        rewardTeaser!.Address = Event.Instance.GetAssetAddressVariant(singleOffer
            ? $"plus/plus-calendar-plus-pt1-normal-tier-{plusShopItem.Tier}"
            : $"plus/plus-calendar-plus-pt{index}-double-chips-tier-{plusShopItem.Tier}");
        badge?.SetActive(index == 2);
        var worn = plusShopItem.Details.Find(reward => reward.Type == "Cosmetic");
        avatarAnimation?.SceneObject.SetActive(worn != null);
        if (worn != null) avatarAnimation?.Reward = worn.ToReward();
        SceneObject.GetComponent<CanvasGroup>()?.Alpha = isDisabled && !isBought ? Faded : 1;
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
        if (reward.Key.Contains("matchthree")) rewardItem!.SetAmountText(reward.Value ?? "");
    }
}
