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
public sealed class PurchaseBox : Component
{
    private const int ShortInARow = 2;
    private const float Faded = 0.5f;

    /// <summary>It stands alone, and has a picture of its own.</summary>
    public bool singleOffer;
    public BuyButton? buyButton;

    /// <summary>A former price.</summary>
    public SkinableText? wasAmountTxt;
    public SceneObject? wasAmount;
    public SkinableImage? checkmark, rewardTeaser;
    public LocalizedText? title, subTitle;
    public SceneObject? info, badge, details, content, rowPrefab;

    /// <summary>Something to wear that comes with it.</summary>
    public RewardItem? avatarAnimation;
    public RewardRow? rewardLongPrefab, rewardShortPrefab;

    private PlusShopItem? _plusShopItem;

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
            var key = reward.Key.ToLowerInvariant();
            bool isLong = key == "cosmetic" || key.StartsWith("dbcurrency", StringComparison.Ordinal) || key.StartsWith("paymentbox", StringComparison.Ordinal);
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

    public void Initialize(RewardHelper.Reward reward)
    {
        rewardItem!.Reward = reward;
        if (reward.Key == "freespins")
            rewardItem.SetAmountText(App.Instance.Localization.GetTranslatedText("rewards.booster_spins", new TextReplacement("amount", reward.Amount.ToString())));
        if (reward.Key.Contains("matchthree")) rewardItem.SetAmountText(reward.Value ?? "");
    }
}
