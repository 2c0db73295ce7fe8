/*
 * Shows one loyalty benefit as an icon, a name and a value. UpdateUI, which LoyaltyView runs on
 * creation, on enabling and whenever Feature reports an update, picks the value by benefitType and
 * hands it to Percent or Unlocked. Both setters write to the same state text, so a benefit shows
 * either a percentage or a yes/no mark, whichever was set last.
 */
namespace Source.Features.Loyalty.Components;

/// <summary>One thing that the player's level brings, and how much of it.</summary>
public class Benefit : LoyaltyView
{
    /// <summary>
    /// The member names end up in the translation slug and the icon address: shopbonus gives
    /// loyalty.shopbonus and loyalty/ico_status_shopbonus. Renaming a member therefore changes
    /// which text and which picture are asked for.
    /// </summary>
    public enum BenefitType { extrachips = 0, shopbonus = 1, statepoints = 2, specialslots = 3, personaljackpot = 4, monthlygift = 5, vipsupport = 6 }

    public BenefitType benefitType;
    public SkinableImage? benefitIcon;
    public LocalizedText? name;
    public SkinableText? state;

    private bool _unlocked;
    private int _percent;

    public bool Unlocked
    {
        get => _unlocked;
        set
        {
            _unlocked = value;
            state?.Value = "<size=200%>" + (value ? TextIcons.Yes : TextIcons.No);
        }
    }

    public int Percent
    {
        get => _percent;
        set
        {
            _percent = value;
            state?.Value = value.ToPercentText();
        }
    }

    public override void UpdateUI(Feature feature)
    {
        SetBenefitIcon();
        if (name?.TranslationSlug != $"loyalty.{benefitType}") name?.TranslationSlug = $"loyalty.{benefitType}";
        var benefits = feature.Benefits;
        switch (benefitType)
        {
            case BenefitType.extrachips: Percent = benefits.ExtraChips.ToPercentRound(); break;
            case BenefitType.shopbonus: Percent = benefits.ShopBonus.ToPercentRound(); break;
            case BenefitType.statepoints: Percent = benefits.StatusPoints.ToPercentRound(); break;
            case BenefitType.personaljackpot: Percent = benefits.PersonalJackpot.ToPercentRound(); break;
            case BenefitType.specialslots:
                // A level without details counts as one without the slots, since null == true is
                // false; with no details for levels 1 to 8 the object is hidden.
                Unlocked = benefits.SpecialSlots;
                // Nobody is promised what no level brings.
                SceneObject.SetActive(Enumerable.Range(1, BenefitMatrix.Levels).Any(level => feature.GetLevelDetails(level)?.SpecialSlots == true));
                break;
            case BenefitType.monthlygift: Unlocked = benefits.MonthlyGift; break;
            case BenefitType.vipsupport: Unlocked = benefits.VipSupport; break;
        }
    }

    public void SetBenefitIcon()
    {
        var address = $"loyalty/ico_status_{benefitType}";
        if (benefitIcon != null && benefitIcon.Address != address) benefitIcon.Address = address;
    }
}
