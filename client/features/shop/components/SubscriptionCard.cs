using Source.AssetManagement.Assets;
using Source.Features.Shop.Network;

namespace Source.Features.Shop.Components;

/// <summary>Chips or jokers for every day of a month.</summary>
public sealed class SubscriptionCard : DetailCard
{
    public SkinableText? amountTxt;
    public LocalizedText? cardTitle, infoHeader, shortDescription, headlineDescription, longDescription;
    public SkinableImage? detailsIcon, cardIcon;

    protected override Box Reference => Box;

    protected override void Show(object record)
    {
        var pack = (ShopInitDataResponse.SubscriptionPack)record;
        bool isJoker = pack.Subscription.type == "dlb-joker", isMany = pack.Meta.perDay > 1;
        string kind = isJoker ? "joker" : "chips", number = isMany ? "_plural" : "", perDay = pack.Meta.perDay.ToChipString();
        infoHeader!.TranslationSlug = "shop.extras_pullup";
        cardIcon!.Address = $"shop/subscription/dailybonus/tile_{kind}_en";
        detailsIcon!.Address = $"shop/subscription/dailybonus/{kind}";
        amountTxt!.Value = $"{pack.Meta.total.ToChipString()} {(isJoker ? TextIcons.Joker : TextIcons.Chip(SkinManager.ActiveSkin))}";
        cardTitle!.TranslationSlug = "shop.daily_bonus_header_" + kind;
        headlineDescription!.TranslationSlug = "shop.daily_bonus_header2_" + kind;
        shortDescription!.TranslationSlug = $"shop.daily_bonus_desc_{kind}{number}";
        shortDescription.SetReplacements("amount", perDay, "", "");
        longDescription!.TranslationSlug = "shop.daily_bonus_desc2_" + kind;
        longDescription.SetReplacements("dailyAmount", perDay, "currency", App.Instance.Localization.GetTranslatedText($"shop.currency_{kind}{number}"));
        buyButton!.SetBaseDataSubscription(pack.PriceTier, pack.Id ?? "", pack.ShopItemSlug);
        // Subscriptions have thanks of their own.
        buyButton.suppressPurchaseSummary = false;
    }

    public override void ToggleDetails()
    {
        base.ToggleDetails();
        infoHeader!.TranslationSlug = AreDetailsShown ? "shop.info" : "shop.extras_pullup";
    }
}
