/*
 * Shows the prize and counts the loyalty and premium bonuses into it. OnCreate writes the winning
 * field's amount; DisplayBonuses starts AddBonuses, which runs Transfer for each positive bonus
 * and then invokes onComplete. ShowSum cuts this short and writes the final sum at once, and a
 * routine it stops no longer gets to onComplete. DuplicatePrize calls ShowSum first and then
 * counts from the sum to its double.
 */
namespace Source.Features.MagicBonusWheel.Components;

/// <summary>What the wheel pays. The bonuses run into it one after the other.</summary>
public sealed class Prize : Component
{
    private const double PlaceholderTime = 1, Pause = 0.5, DoublingTime = 1;
    private const string Amount = "{amount}";

    [TextKey] public string loyaltyBonusSlug = "", premiumBonusSlug = "";

    /// <summary>Seconds that a bonus takes.</summary>
    public float bonusTransferDuration = 2;
    public Listeners onComplete = new();
    public SkinableText? amount, extraBonus;

    /// <summary>Behind the bonus; hidden while there is none.</summary>
    public SceneObject? extraBonusPlate;

    private Feature _feature = null!;

    protected override void OnCreate()
    {
        _feature = Feature.Instance;
        extraBonusPlate?.SetActive(false);
        amount?.Value = _feature.WinningFieldAmount.ToChipString();
    }

    public void DisplayBonuses() => StartRoutine(AddBonuses());

    private IEnumerator<Wait> AddBonuses()
    {
        // Running total from which each transfer starts. With a field of 100, loyalty 20 and
        // premium 30, the first runs to 120 and the second from there to 150.
        int sum = _feature.WinningFieldAmount;
        foreach (var (bonus, slug, icon) in new[]
        {
            (_feature.LoyaltyBonusAmount, loyaltyBonusSlug, TextIcons.LoyaltyBadge), (_feature.PremiumBonusAmount, premiumBonusSlug, TextIcons.PremiumBadge),
        })
        {
            if (bonus <= 0) continue;
            extraBonusPlate?.SetActive(true);
            var text = App.Instance.Localization.GetTranslatedText(slug);
            // Stepped by hand below, passing its waits on, so the next bonus starts only when this
            // one is fully in.
            var transfer = Transfer(sum, bonus, $"+{text} {icon}");
            while (transfer.MoveNext()) yield return transfer.Current;
            extraBonus?.Value = $"{text.Replace(Amount, "").Trim()} {icon}";
            sum += bonus;
            yield return Wait.Seconds(Pause);
        }
        extraBonusPlate?.SetActive(false);
        onComplete.Invoke();
    }

    private IEnumerator<Wait> Transfer(int from, int bonus, string text)
    {
        extraBonus?.Value = text.Replace(Amount, bonus.ToChipString());
        yield return Wait.Seconds(PlaceholderTime);
        for (double left = bonusTransferDuration - PlaceholderTime; left > 0; left -= Time.Delta)
        {
            int rest = (int)(left / bonusTransferDuration * bonus);
            // What has left the bonus is added to the amount, so both numbers on screen give from
            // + bonus in each frame.
            amount?.Value = (from + bonus - rest).ToChipString();
            extraBonus?.Value = text.Replace(Amount, rest.ToChipString());
            yield return Wait.Frame;
        }
        // The loop stops without showing a rest of zero, and doesn't run at all if
        // bonusTransferDuration is 1 or less; this sets the exact total in both cases.
        amount?.Value = (from + bonus).ToChipString();
    }

    /// <summary>Shows all at once, for who can't wait for the bonuses.</summary>
    public void ShowSum()
    {
        // A bonus routine still running would overwrite the sum in its next frame.
        StopAllRoutines();
        extraBonusPlate?.SetActive(false);
        amount?.Value = _feature.SumToCollect.ToChipString();
    }

    /// <summary>Counts up to twice of what the player saw.</summary>
    public void DuplicatePrize(Action onDone)
    {
        ShowSum();
        // 2L makes the product a long, since doubling an int above 1,073,741,823 would overflow.
        TavoUtils.NumberStreamEffect(_feature.SumToCollect, 2L * _feature.SumToCollect, (float)DoublingTime, value => amount?.Value = value.ToChipString()).OnComplete(onDone);
    }
}
