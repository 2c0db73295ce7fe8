/*
 * Shows the talents of one building, and sells the next level of a single talent. The upgrade
 * scene picks one of three contents by the "type" parameter and initializes the slots in them. The
 * buy scene settles at opening which currency is due and whether the player has enough; the tap on
 * its button then acts on that result, by a purchase request or by a way to more currency.
 */
using Source.Events.DailyBonusCalendar.Components.Shop;
using Source.Events.DailyBonusCalendar.Components.Talents;
using Source.Events.DailyBonusCalendar.Network;

namespace Source.Events.DailyBonusCalendar.Scenes;

/// <summary>All talents of one building.</summary>
public sealed class TalentUpgradeScene : SceneController
{
    public SceneObject? productionContent, storageContent, collectionContent;

    public override void Initialize(SceneParameter parameter)
    {
        // The event belongs to the class, not to this scene, so it would keep calling a destroyed
        // scene if OnDestroy did not remove the handler.
        PurchaseItem.OnJokerBailout += CloseScene;
        var type = parameter.GetValueAs<TalentsFactoryHelper.TalentType>("type");
        productionContent!.SetActive(type == TalentsFactoryHelper.TalentType.Production);
        storageContent!.SetActive(type == TalentsFactoryHelper.TalentType.Storage);
        collectionContent!.SetActive(type == TalentsFactoryHelper.TalentType.Collection);
        // Contents just switched off are searched too; without includeInactive their slots would
        // be skipped.
        foreach (var content in new[] { productionContent, storageContent, collectionContent })
            foreach (var slot in content.GetComponentsInChildren<TalentUpgradeSlot>(includeInactive: true)) slot.Initialize();
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        PurchaseItem.OnJokerBailout -= CloseScene;
    }
}

/// <summary>One level of a talent, and whether the player can pay for it.</summary>
public sealed class TalentsBuyScene : SceneController
{
    private const string Keys = "dbc-currency", Jokers = "joker", JokerBailout = "jokerbailout/scenes/JokerBailout";

    public LocalizedText? title, desc, status;
    public SkinableImage? icon;

    private bool _isBuyable;
    private string _type = "";
    private string? _currencyType;

    private static Event Calendar => Event.Instance;

    public override void Initialize(SceneParameter parameter)
    {
        _type = parameter.GetValueAs<string>("type") ?? "";
        // Without a current upgrade or a next level there is nothing to offer, so the scene closes
        // before any text is set.
        if (TalentsFactoryHelper.GetCurrentTalentUpgrade(_type) is not { } talent || TalentsFactoryHelper.GetNextTalentConfig(_type) is not { } next)
        {
            CloseScene();
            return;
        }
        var name = TalentLooks.BaseNameOf(_type);
        int amount = TalentLooks.AmountOf(_type, next);
        title.Tell("title_" + name, next, amount, talent.CurrentLevel, talent.MaxLevel);
        desc.Tell("desc_" + name, next, amount, talent.CurrentLevel, talent.MaxLevel);
        icon!.Address = TalentLooks.AddressOf(_type);
        // Only "dbccurrency" is renamed; "joker" passes through and matches its constant as it is.
        _currencyType = next.Price.Type == "dbccurrency" ? Keys : next.Price.Type;
        ShowStatus(next.Price);
    }

    /// <summary>
    /// The order of the cases matters: shortages are tested first, so the plain currency cases mean
    /// the player has enough. At a price of 50, holding 49 is a shortage and holding 50 is buyable.
    /// An unknown currency is not buyable and leaves the label alone.
    /// </summary>
    private void ShowStatus(DataResponse.Price price)
    {
        var amount = price.Amount.ToChipString();
        (_isBuyable, string? slug) = _currencyType switch
        {
            Keys when Calendar.Data!.Collectables.Amount < price.Amount => (false, Calendar.GetLocalizedTextSlugVariant("not_enough_gifts", true)),
            Jokers when App.Instance.Data.User.WalletJoker < price.Amount => (false, "dbc_default.not_enough_jokers"),
            Keys => (true, Calendar.GetLocalizedTextSlugVariant("unlock_for_dbc_currency", true)),
            Jokers => (true, Calendar.GetLocalizedTextSlugVariant("unlock_for_joker", true)),
            _ => (false, null),
        };
        if (slug == null) return;
        status!.TranslationSlug = slug;
        status.SetReplacements("amount", amount, "priceAmount", amount);
    }

    public void OnTapBuyButton()
    {
        // A second tap while the scene closes would otherwise send a second purchase.
        if (IsClosing) return;
        CloseScene();
        // The next level is looked up again at the tap, so the request carries the config of that
        // moment.
        if (_isBuyable && TalentsFactoryHelper.GetNextTalentConfig(_type) is { } next) _ = new BuyTalentUpgradeRequest(_type, next).SendAsync();
        else if (_currencyType == Keys) Calendar.ShowCurrencyShop();
        else if (_currencyType == Jokers)
        {
            App.Instance.Scenes.CloseAllPopupScenes();
            App.Instance.Scenes.ShowPopupScene(JokerBailout);
        }
    }
}
