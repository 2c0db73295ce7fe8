/*
 * Checks how amounts, durations and signs are written for players. The texts depend on two static
 * hooks, Translate and Culture; the constructor replaces the first, one test the second, and
 * Dispose puts both back. Translation here just cuts the slug down to what follows its first dot,
 * so the expected texts contain bare keys such as "hoursshort".
 */
using System.Globalization;
using Source.Core;

namespace Tests.Foundation;

public class DisplayTextTests : IDisposable
{
    /// <summary>
    /// Field initialisers run before the constructor's body, so this holds the hook as it was
    /// before the replacement.
    /// </summary>
    private readonly Func<string, string> _translate = CoreExtensionMethods.Translate;
    private readonly Func<CultureInfo> _culture = CoreExtensionMethods.Culture;

    /// <summary>
    /// A slug without a dot stays whole: IndexOf gives -1, and the cut is at 0.
    /// </summary>
    public DisplayTextTests() => CoreExtensionMethods.Translate = slug => slug[(slug.IndexOf('.') + 1)..];

    public void Dispose() => (CoreExtensionMethods.Translate, CoreExtensionMethods.Culture) = (_translate, _culture);

    /// <summary>
    /// Grouping begins at five digits, and negative amounts are left ungrouped.
    /// </summary>
    [Theory]
    [InlineData(9999, "9999")]
    [InlineData(10000, "10 000")]
    [InlineData(-56789, "-56789")]
    [InlineData(long.MaxValue, "9 223 372 036 854 775 807")]
    public void AmountsAreGrouped(long amount, string expected) => Assert.Equal(expected, amount.ToChipString());

    /// <summary>
    /// Thousands get their K just with `tsdFlag`; otherwise they are grouped, even with four
    /// digits. Further decimals are cut off: 9,999,999 is 9.99 M and not 10 M. A fraction cut to
    /// zeros vanishes, so 1,005,000 is 1 M.
    /// </summary>
    [Theory]
    [InlineData(999_999, false, 2, "999 999")]
    [InlineData(1_234, false, 2, "1 234")]
    [InlineData(999, true, 2, "999")]
    [InlineData(1_500, true, 2, "1.50 K")]
    [InlineData(1_005_000, false, 2, "1 M")]
    [InlineData(1_050_000, false, 2, "1.05 M")]
    [InlineData(9_999_999, false, 2, "9.99 M")]
    [InlineData(1_050_000, false, 1, "1 M")]
    [InlineData(1_990_000, false, 0, "1 M")]
    [InlineData(2_000_000_000, false, 2, "2 G")]
    [InlineData(long.MaxValue, false, 6, "9223.372036 P")]
    public void ShortAmountsAreCutAndNeverRoundedUp(long amount, bool thousands, int decimals, string expected) =>
        Assert.Equal(expected, amount.ToChipString(shortFlags: true, tsdFlag: thousands, decimals: decimals));

    /// <summary>
    /// `parts` limits how many units are written, though 0 still leaves the largest. Units of zero
    /// are skipped, and a blank follows each unit.
    /// </summary>
    [Theory]
    [InlineData("1.03:05:00", 2, "1 day 3 hours ")]
    [InlineData("2.03:05:00", 0, "2 days ")]
    [InlineData("00:01:09", 4, "1 minute 9 seconds ")]
    [InlineData("00:00:00", 4, "")]
    public void DurationsInWords(string span, int parts, string expected) =>
        Assert.Equal(expected, TimeSpan.Parse(span).Readable(true, true, true, parts));

    /// <summary>
    /// Below an hour the clock shows minutes and seconds. From an hour on it shows hours and
    /// minutes, with seconds if wanted and not zero. From a day on it turns to words, where zero
    /// hours are left out.
    /// </summary>
    [Theory]
    [InlineData("00:05:09", true, "05:09")]
    [InlineData("01:30:00", true, "01:30")]
    [InlineData("01:30:05", true, "01:30:05")]
    [InlineData("01:30:05", false, "01:30")]
    [InlineData("2.00:10:00", true, "2 days")]
    [InlineData("1.05:10:00", true, "1 day 5 hoursshort")]
    public void DurationsAsClocks(string span, bool seconds, string expected) =>
        Assert.Equal(expected, TimeSpan.Parse(span).Formatted(seconds, true));

    [Theory]
    [InlineData(5_000, "5000")]
    [InlineData(250_000, "250 000")]
    [InlineData(1_050_000, "1.05 M")]
    public void NarrowPlacesWriteTheSameUpToAMillion(long amount, string expected) => Assert.Equal(expected, amount.ToNarrowChipString());

    /// <summary>
    /// German writes a decimal comma and a no-break space before the percent sign.
    /// </summary>
    [Theory]
    [InlineData("en-GB", "25% x1.5 5x")]
    [InlineData("de-DE", "25\u00A0% x1,5 5x")]
    public void SignsAreThoseOfTheLanguage(string culture, string expected)
    {
        CoreExtensionMethods.Culture = () => CultureInfo.GetCultureInfo(culture);
        Assert.Equal(expected, $"{25.ToPercentText()} {1.5f.ToFactorText()} {5.ToCountText()}");
    }

    /// <summary>
    /// At most two units are written, and the smaller rest is dropped, not rounded: 1:57:10 keeps
    /// its 57 minutes. Five days go without their hours, and a time already past reads as 0
    /// seconds.
    /// </summary>
    [Theory]
    [InlineData("5.03:05:00", "5 days")]
    [InlineData("1.23:05:00", "1 day 23 hoursshort")]
    [InlineData("01:57:10", "1 hoursshort 57 minutesshort")]
    [InlineData("02:00:10", "2 hoursshort")]
    [InlineData("00:12:10", "12 minutes")]
    [InlineData("-00:00:05", "0 seconds")]
    public void WhatIsLeftOfATimeIsNeverHalved(string left, string expected) => Assert.Equal(expected, TimeSpan.Parse(left).ToTimeLeftText());
}
