/*
 * Presents a talent with its texts, price, requirements and progress, in a small and an extended
 * form, and leads taps on its price to the pass or to the purchase confirmation. TalentUpgradeSlot
 * is keyed by its type string and redraws everything from the calendar's current data whenever
 * Initialize runs, also through the callback registered in OnCreate. It keeps no copy of the
 * talent, so taps look it up again. TalentLooks turns type names into text keys and picture
 * addresses for both the slot and its UpgradeItem rows, which stand for the levels ahead.
 */
using Source.Core.L10n;
using Source.Events.DailyBonusCalendar.Network;

namespace Source.Events.DailyBonusCalendar.Components.Talents;

/// <summary>How a talent is told: its texts and pictures, by the name that it has at the backend.</summary>
internal static class TalentLooks
{
    private const string StorageExpansion = "storage-expansion";

    /// <summary>Its steps share their texts.</summary>
    public static string BaseNameOf(string type) => type.Length > 2 ? type[..^2] : type;

    public static string AddressOf(string type) => Event.Instance.GetAssetAddressVariant($"images/talents/icons/{type}_big");

    public static string CurrencyPicture(string? priceType) => priceType switch
    {
        "dbc-currency" or "dbccurrency" => Event.Instance.GetAssetAddressVariant("images/currency/currency_icon"),
        "joker" => "rewards/jackpotjoker",
        _ => "",
    };

    /// <summary>
    /// For storage expansion the amount comes from the calendar's Secondary data rather than from
    /// the level's own effect, so Data must be present.
    /// </summary>
    public static int AmountOf(string type, DataResponse.TalentConfig level) =>
        type.StartsWith(StorageExpansion, StringComparison.Ordinal) ? Event.Instance.Data!.Secondary.StorageExpansionAmount : level.Effect.Amount;

    /// <summary>
    /// Accepts a null label, so that callers can pass optional ones unchecked. All three
    /// replacements are set whichever of them a text uses; level 2 of 5 is given as "2/5".
    /// </summary>
    public static void Tell(this LocalizedText? label, string key, DataResponse.TalentConfig config, int amount, int level, int maxLevel)
    {
        if (label == null) return;
        label.TranslationSlug = Event.Instance.GetLocalizedTextSlugVariant(key, true);
        var words = new TextReplacement("multiplier", config.Effect.Multiplier.ToString(App.Instance.Localization.CultureInfo));
        words.AddOrReplace("level", $"{level}/{maxLevel}");
        words.AddOrReplace("amount", amount.ToString());
        label.SetReplacements(words);
    }
}

public abstract class BaseUpgradeSlot : Component;

/// <summary>A talent that can be learned level by level.</summary>
public sealed class TalentUpgradeSlot : BaseUpgradeSlot
{
    public string type = "";

    public SceneObject? smallContent;
    public LocalizedText? titleLabel, descLabel, bottomDescLabel, requirementLabel;
    public SkinableText? purchaseButtonLabel;
    public SkinableImage? purchaseButtonIcon, icon;
    public SceneObject? okButton, purchaseButton, lockIcon;
    public SkinableText? statusTitleLabel, statusDescLabel;

    public SceneObject? extendedContent;
    public LocalizedText? extendedTitleLabel, extendedDescLabel, extraDescLabel;
    public SceneObject? extendedOkButton, extendedPurchaseButton, extendedLockIcon;
    public SkinableImage? extendedPurchaseButtonIcon, extendedIcon;
    public SkinableText? extendedPurchaseButtonLabel;

    /// <summary>The levels that are still to come.</summary>
    public UpgradeItem? upgradeItem;
    public SceneObject? upgradeItemContent;

    private static Event Calendar => Event.Instance;

    /// <summary>
    /// Missing calendar data counts as a pass not bought.
    /// </summary>
    private static bool NeedsPass(DataResponse.TalentConfig next) => next.Requirement.PlusMember && Calendar.Data is not { Plus.Bought: true };
    /// <summary>
    /// The index counts from zero, hence the + 1: if 5 days are required, index 3 means 4 open days
    /// and still locks, while index 4 fulfils it. A requirement below 1 never locks.
    /// </summary>
    private static bool NeedsDays(DataResponse.TalentConfig next) => next.Requirement.Days >= 1 && Calendar.LastOpenDayIndex + 1 < next.Requirement.Days;

    /// <summary>
    /// Has the slot drawn anew through ReInitialize, whose parameter is there only to fit the
    /// callback.
    /// </summary>
    protected override void OnCreate() => Calendar.KeepInformed(this, ReInitialize);

    public void ReInitialize(Event calendar) => Initialize();

    public void Initialize()
    {
        // A talent that the backend no longer knows has no place here.
        var (talent, next) = (TalentsFactoryHelper.GetCurrentTalentUpgrade(type), TalentsFactoryHelper.GetNextTalentConfig(type));
        // Sets both ways, so that a slot hidden earlier returns when its talent is found again.
        // The Show methods below rely on both values being non-null.
        SceneObject.SetActive(talent != null && next != null);
        if (talent == null || next == null) return;
        ShowTexts(talent, next);
        ShowPrice(next);
        ShowRequirements(next);
        ShowLevel(talent);
        ShowStatus(talent);
        ShowLevelsToCome(talent);
    }

    private void ShowTexts(DataResponse.Talent talent, DataResponse.TalentConfig next)
    {
        var name = TalentLooks.BaseNameOf(type);
        int amount = TalentLooks.AmountOf(type, next);
        void Tell(LocalizedText? label, string key) => label.Tell(key + name, next, amount, talent.CurrentLevel, talent.MaxLevel);
        Tell(titleLabel, "title_");
        Tell(extendedTitleLabel, "title_");
        Tell(descLabel, "desc_");
        Tell(extendedDescLabel, "desc_");
        Tell(bottomDescLabel, "bottom_desc_");
        Tell(extraDescLabel, "extra_desc_");
        icon?.Address = TalentLooks.AddressOf(type);
        // With rows for the coming levels, each row carries the icon itself, so the extended view
        // hides its own and needs no address for it.
        bool hasRows = upgradeItem != null && upgradeItemContent != null;
        extendedIcon?.SceneObject.SetActive(!hasRows);
        if (!hasRows) extendedIcon?.Address = TalentLooks.AddressOf(type);
    }

    private void ShowPrice(DataResponse.TalentConfig next)
    {
        var picture = TalentLooks.CurrencyPicture(next.Price.Type);
        purchaseButtonIcon?.Address = picture;
        extendedPurchaseButtonIcon?.Address = picture;
        purchaseButtonLabel?.Value = next.Price.Amount.ToChipString();
        extendedPurchaseButtonLabel?.Value = next.Price.Amount.ToChipString();
    }

    private void ShowRequirements(DataResponse.TalentConfig next)
    {
        var texts = App.Instance.Localization;
        var missing = new List<string>();
        if (NeedsPass(next)) missing.Add(texts.GetTranslatedText("dbc_default.requirement_plus"));
        if (NeedsDays(next)) missing.Add(texts.GetTranslatedText("dbc_default.requirement_day", new TextReplacement("dayNumber", next.Requirement.Days.ToString())));
        bool isLocked = missing.Count > 0;
        // Everything that is missing is listed behind the label's text, joined by commas. The
        // requirement then takes the place of the bottom description, as only one of the two is
        // active.
        requirementLabel?.Suffix = isLocked ? " " + string.Join(", ", missing) : "";
        requirementLabel?.SceneObject.SetActive(isLocked);
        lockIcon?.SetActive(isLocked);
        extendedLockIcon?.SetActive(isLocked);
        bottomDescLabel?.SceneObject.SetActive(!isLocked);
        // Only the pass can be had at once: a price that waits for a door does nothing yet.
        bool waits = NeedsDays(next) && !NeedsPass(next);
        purchaseButton?.GetComponent<DefaultButton>()?.Disabled = waits;
        extendedPurchaseButton?.GetComponent<DefaultButton>()?.Disabled = waits;
    }

    private void ShowLevel(DataResponse.Talent talent)
    {
        bool isDone = talent.CurrentLevel == talent.MaxLevel;
        // Must be read before okButton is switched on below: only the change from off to on makes
        // it pop, and later refreshes of a finished talent leave it still.
        bool isNew = isDone && okButton is { ActiveSelf: false };
        okButton?.SetActive(isDone);
        extendedOkButton?.SetActive(isDone);
        purchaseButton?.SetActive(!isDone);
        extendedPurchaseButton?.SetActive(!isDone);
        if (isNew) okButton!.Transform.PunchScale(new(1.1f), 0.3, 0, 0);
    }

    private void ShowStatus(DataResponse.Talent talent)
    {
        var (level, factory) = ($"{talent.CurrentLevel}/{talent.MaxLevel}", Calendar.Data!.Secondary);
        // The type decides which figures matter: collection shows only its level, storage puts the
        // level in the title and its fill below, and anything else shows the hourly yield.
        switch (TalentsFactoryHelper.GetTalentType(type))
        {
            case TalentsFactoryHelper.TalentType.Collection:
                statusDescLabel?.Value = level;
                break;
            case TalentsFactoryHelper.TalentType.Storage:
                statusTitleLabel?.Value = level;
                statusDescLabel?.Value = $"{TalentsFactoryHelper.TrophiesCollectable}/{factory.StorageMaxAmount}{TextIcons.Trophy}";
                break;
            default:
                statusDescLabel?.Value = $"{factory.AmountPerHour}{TextIcons.Trophy}/{App.Instance.Localization.GetTranslatedText("div.hour")}";
                break;
        }
    }

    private void ShowLevelsToCome(DataResponse.Talent talent)
    {
        if (upgradeItem == null || upgradeItemContent == null) return;
        // Initialize runs repeatedly, so the old rows have to go before new ones are copied in.
        upgradeItemContent.DestroyChildren();
        // A config's index is one below the level it is shown as: with CurrentLevel 2 and MaxLevel
        // 5, configs 2, 3 and 4 appear as 3/5, 4/5 and 5/5. Levels without a config are left out,
        // and a finished talent gets no rows.
        for (int level = talent.CurrentLevel; level < talent.MaxLevel; level++)
            if (TalentsFactoryHelper.GetTalentConfig(type, level) is { } config) upgradeItem.Copy(upgradeItemContent).Initialize(type, config, level + 1, talent.MaxLevel);
    }

    // ---- taps

    public void OnTapBuyButton()
    {
        // Looked up at the moment of the tap, so the decision follows the current data and not
        // what was last drawn. The pass is checked first; if only days are missing, nothing
        // happens.
        if (TalentsFactoryHelper.GetNextTalentConfig(type) is not { } next) return;
        if (NeedsPass(next)) Calendar.ShowPlusLayer();
        else if (!NeedsDays(next)) Calendar.ShowBuyTalentConfirm(type);
    }

    public void OnTapInfoButton() => Show(extendedContent!, smallContent!);

    public void OnTapCloseButton() => Show(smallContent!, extendedContent!);

    /// <summary>
    /// Swaps the two forms and gives the slot the size of the one now visible, so it grows on
    /// opening and shrinks again on closing.
    /// </summary>
    private void Show(SceneObject content, SceneObject other)
    {
        other.SetActive(false);
        content.SetActive(true);
        Box.Size = content.Box.Size;
        // So that the row makes room.
        SceneObject.SetActive(false);
        SceneObject.SetActive(true);
    }
}

/// <summary>One level of a talent that is still to come.</summary>
public sealed class UpgradeItem : Component
{
    public LocalizedText? title, desc;
    public SkinableImage? icon;

    /// <summary>Leads to the next one.</summary>
    public SceneObject? arrow;

    public void Initialize(string type, DataResponse.TalentConfig talentConfig, int level, int maxLevel)
    {
        var name = TalentLooks.BaseNameOf(type);
        title.Tell("title_" + name, talentConfig, talentConfig.Effect.Amount, level, maxLevel);
        desc.Tell("desc_" + name, talentConfig, talentConfig.Effect.Amount, level, maxLevel);
        icon?.Address = TalentLooks.AddressOf(type);
        // The row of the highest level has no successor, so its arrow is hidden.
        arrow?.SetActive(level != maxLevel);
    }
}
