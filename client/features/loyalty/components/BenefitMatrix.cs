/*
 * Fills a table of what levels 1 to 8 bring, with one BenefitList per benefit and one text per
 * level. BenefitMatrix walks through the levels once, on creation, and passes each value to the
 * matching list, which turns it into a percentage or a yes/no mark. The level details must be
 * loaded in Feature by then.
 */
namespace Source.Features.Loyalty.Components;

/// <summary>One benefit at all levels.</summary>
public sealed class BenefitList : Component
{
    /// <summary>One for each level, from 1 to 8.</summary>
    public List<SkinableText> benefits = [];

    public void SetBenefit(bool active, int level) => Show(level, "<size=150%>" + (active ? TextIcons.Yes : TextIcons.No));
    public void SetBenefit(int percent, int level) => Show(level, percent.ToPercentText());

    /// <summary>
    /// Levels count from 1 and the list from 0, so level 8 goes into benefits[7]; a list with too
    /// few texts throws.
    /// </summary>
    private void Show(int level, string text) => benefits[level - 1].Value = text;
}

/// <summary>What every level brings, side by side.</summary>
public sealed class BenefitMatrix : Component
{
    public const int Levels = 8;

    public BenefitList? extraChips, shopBonus, statusPoints, orvanta, monthlyGift, vipSupport, specialSlots;

    protected override void OnCreate()
    {
        for (int level = 1; level <= Levels; level++)
        {
            // The first level without details ends the filling: if level 4 is missing, 1 to 3 are
            // filled and 4 to 8 keep their old texts.
            if (Feature.Instance.GetLevelDetails(level) is not { } details)
            {
                Log.Error("Loyalty level details data not available to show benefits", "loyalty");
                return;
            }
            extraChips!.SetBenefit(details.BonusLevelHourly.ToPercentRound(), level);
            shopBonus!.SetBenefit(details.BonusPurchase.ToPercentRound(), level);
            statusPoints!.SetBenefit(details.BonusLoyaltyPoints.ToPercentRound(), level);
            orvanta!.SetBenefit(details.BonusPersonalJackpot.ToPercentRound(), level);
            monthlyGift!.SetBenefit(details.MonthlySurprise, level);
            vipSupport!.SetBenefit(details.PhoneService, level);
            // This row may be absent from the table; the others have to be set.
            specialSlots?.SetBenefit(details.SpecialSlots, level);
        }
    }
}
