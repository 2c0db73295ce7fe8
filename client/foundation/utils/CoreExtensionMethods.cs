using System.Globalization;
using Source.AssetManagement.Assets;
using Source.Core.Localization;

namespace Source.Core;

public enum ClockFormat
{
    Clock = 0,
    Default = 1,
}

/// <summary>Numbers and times as players read them, and helpers for scenes and their animations. docs/look.md tells which one writes what.</summary>
public static partial class CoreExtensionMethods
{
    // Every language groups amounts the same way, so that they line up with the texts around them.
    private static readonly NumberFormatInfo Grouped = new() { NumberGroupSeparator = " " };

    private static readonly (long Size, string Letter)[] Units =
    [
        (1_000_000_000_000_000, "P"), (1_000_000_000_000, "T"), (1_000_000_000, "G"), (1_000_000, "M"), (1_000, "K"),
    ];

    /// <summary>Where words come from; tests bring their own.</summary>
    internal static Func<string, string> Translate { get; set; } = slug => App.Instance.Localization.GetTranslatedText(slug);

    /// <summary>Whose signs stand in percentages and decimals; tests bring their own.</summary>
    internal static Func<CultureInfo> Culture { get; set; } = () =>
        App.Instance?.Localization.CultureInfo ?? LocalizationManager.LocaleLongToCulturalInfo(LocalizationManager.FallbackLocaleLong);

    public static string ToChipString(
        this int n, bool withChipIcon = false, bool shortFlags = false, bool tsdFlag = false, int decimals = 2) =>
        ((long)n).ToChipString(withChipIcon, shortFlags, tsdFlag, decimals);

    /// <summary>"9999", "10 000"; short "1.05 M", cut off and never rounded up.</summary>
    /// <param name="tsdFlag">The short form shortens thousands as well.</param>
    public static string ToChipString(
        this long n, bool withChipIcon = false, bool shortFlags = false, bool tsdFlag = false, int decimals = 2)
    {
        var text = shortFlags ? ShortAmount(n, tsdFlag, decimals)
            : n > 9999 ? n.ToString("N0", Grouped)
            : n.ToString(CultureInfo.InvariantCulture);
        return withChipIcon ? $"{text} {TextIcons.Chip(SkinManager.ActiveSkin)}" : text;
    }

    /// <summary>For narrow places: "9999", "250 000", "1.05 M". Below a million it is the amount as everywhere else.</summary>
    public static string ToNarrowChipString(this long n, bool withChipIcon = false, int decimals = 2) =>
        n.ToChipString(withChipIcon, shortFlags: n >= 1_000_000, decimals: decimals);

    public static string ToNarrowChipString(this int n) => ((long)n).ToNarrowChipString();

    /// <summary>How many times more or faster: "x2".</summary>
    public static string ToFactorText(this float factor) => "x" + factor.ToDecimalText();

    /// <summary>How many there are of what stands beside it: "5x".</summary>
    public static string ToCountText(this long count) => $"{count.ToChipString()}x";

    public static string ToCountText(this int count) => ((long)count).ToCountText();

    /// <summary>"25%", in German "25 %".</summary>
    public static string ToPercentText(this int percent) => (percent / 100m).ToString("P0", Culture()).Replace(' ', Unbroken);

    /// <summary>"1.5", in German "1,5".</summary>
    public static string ToDecimalText(this float number, string format = "0.##") => number.ToString(format, Culture());

    private const char Unbroken = '\u00A0';

    private static string ShortAmount(long n, bool thousands, int decimals)
    {
        foreach (var (size, letter) in Units)
        {
            if (n < size || letter == "K" && !thousands) continue;
            var fraction = (Int128)(n % size) * (Int128)Math.Pow(10, decimals) / size;
            var point = fraction > 0 ? "." + fraction.ToString("D" + decimals, CultureInfo.InvariantCulture) : "";
            return $"{(n / size).ToChipString()}{point} {Translate("numbers." + letter)}";
        }
        return n.ToString("N0", Grouped);
    }

    /// <summary>"1 day 3 hours ": at most that many parts, the largest first; days always count.</summary>
    public static string Readable(this TimeSpan ts, bool seconds, bool minutes, bool hours, int maxFlags)
    {
        var text = "";
        int parts = 0;
        void Add(int number, string unit)
        {
            text += $"{number} {Translate(number > 1 ? unit + "s" : unit)} ";
            parts++;
        }
        if (ts.Days > 0) Add(ts.Days, "div.day");
        if (parts < maxFlags && hours && ts.Hours > 0) Add(ts.Hours, "div.hour");
        if (parts < maxFlags && minutes && ts.Minutes > 0) Add(ts.Minutes, "div.minute");
        if (parts < maxFlags && seconds && ts.Seconds > 0) Add(ts.Seconds, "div.second");
        return text;
    }

    /// <summary>
    /// How long something goes on, where a clock would be too much: "5 days", "1 day 7 h", "1 h 57 min", "12 minutes". Nobody is
    /// told "1 hour" who has nearly two.
    /// </summary>
    public static string ToTimeLeftText(this TimeSpan left)
    {
        if (left <= TimeSpan.Zero) return $"0 {Translate("div.seconds")}";
        if (left.Days is 1 or 2) return left.Formatted(false, false);
        if (left.Days > 0 || left.Hours == 0) return left.Readable(true, true, true, 1).TrimEnd();
        var hours = $"{left.Hours} {Translate("div.hoursshort")}";
        return left.Minutes > 0 ? $"{hours} {left.Minutes} {Translate("div.minutesshort")}" : hours;
    }

    public static string Formatted(this TimeSpan ts, ClockFormat format) =>
        format == ClockFormat.Clock ? ts.ToString(@"hh\:mm\:ss") : ts.Formatted(true, true);

    /// <summary>Clock text below one day, else days and hours in words.</summary>
    public static string Formatted(this TimeSpan ts, bool seconds, bool minutes)
    {
        if (ts.Days > 0)
        {
            var days = $"{ts.Days} {Translate(ts.Days > 1 ? "div.days" : "div.day")}";
            return ts.Hours > 0 ? $"{days} {ts.Hours} {Translate("div.hoursshort")}" : days;
        }
        if (!seconds) return ts.ToString(minutes ? @"hh\:mm" : "hh");
        return ts.ToString(ts.Hours == 0 ? @"mm\:ss" : ts.Seconds == 0 ? @"hh\:mm" : @"hh\:mm\:ss");
    }

    public static string DateTimeFormatted(this DateTime dt) => UnixTime.ToWallClock(dt).ToString("g", App.Instance.Localization.CultureInfo);

    public static string DateFormatted(this DateTime dt) => UnixTime.ToWallClock(dt).ToString("d", App.Instance.Localization.CultureInfo);

    public static string TimeFormatted(this DateTime dt) => UnixTime.ToWallClock(dt).ToString("t", App.Instance.Localization.CultureInfo);
}
