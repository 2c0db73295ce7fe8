/*
 * Fills a card from a SubscriptionPack and shows how long a running subscription still lasts. Show
 * builds picture addresses and translation slugs from the kind, joker or chips, and stores the
 * kind in _isJoker. ShowRunning then compares the user's matching subscription with server time;
 * it runs at the end of Show and again through the registration made in OnCreate. ToggleDetails
 * keeps the header in step with the details.
 */
using Source.AssetManagement.Assets;
using Source.Core.Data;
using Source.Features.Shop.Network;

namespace Source.Features.Shop.Components;

/// <summary>Chips or jokers for every day of a month.</summary>
public sealed class SubscriptionCard : DetailCard
{
    public SkinableText? amountTxt;
    public LocalizedText? cardTitle, infoHeader, shortDescription, headlineDescription, longDescription;
    public SkinableImage? detailsIcon, cardIcon;

    /// <summary>How long it still runs, for whoever has it already.</summary>
    public LocalizedText? running;

    private bool _isJoker;

    protected override Box Reference => Box;

    protected override void OnCreate() => App.Instance.Data.User.KeepInformed(this, ShowRunning);

    protected override void Show(object record)
    {
        var pack = (ShopInitDataResponse.SubscriptionPack)record;
        // The number suffix picks the wording: 1 joker a day gives shop.daily_bonus_desc_joker, 3
        // give shop.daily_bonus_desc_joker_plural.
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
        longDescription!.SetReplacements("dailyAmount", perDay, "currency", App.Instance.Localization.GetTranslatedText($"shop.currency_{kind}{number}"));
        buyButton!.SetBaseDataSubscription(pack.PriceTier, pack.Id ?? "", pack.ShopItemSlug);
        // Subscriptions have thanks of their own.
        buyButton.suppressPurchaseSummary = false;
        // Must be set before ShowRunning, which reads it to choose the subscription and is handed
        // only the user data.
        _isJoker = isJoker;
        ShowRunning(App.Instance.Data.User);
    }

    private void ShowRunning(UserData user)
    {
        var subscription = _isJoker ? user.Subscriptions.JokersSubscription : user.Subscriptions.ChipsSubscription;
        // A missing subscription, or one whose status isn't active, counts as zero time left,
        // which hides the label and selects the desc2 text.
        var left = subscription is { Status: "active" } ? subscription.ExpireBookDate - App.Instance.Data.ServerTime : TimeSpan.Zero;
        running?.SceneObject.SetActive(left > TimeSpan.Zero);
        if (left > TimeSpan.Zero) running?.SetReplacements("time", left.ToTimeLeftText(), "", "");
        // Today's have come already: who buys again gets more days.
        longDescription!.TranslationSlug = left > TimeSpan.Zero ? "shop.daily_bonus_more" : "shop.daily_bonus_desc2_" + (_isJoker ? "joker" : "chips");
    }

    public override void ToggleDetails()
    {
        // Base goes first, so that AreDetailsShown is read in the state it leaves behind.
        base.ToggleDetails();
        infoHeader!.TranslationSlug = AreDetailsShown ? "shop.info" : "shop.extras_pullup";
    }
}
