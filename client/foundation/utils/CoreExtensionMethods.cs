using System.Globalization;
using Source.AssetManagement.Assets;

namespace Source.Core;

public enum ClockFormat
{
    Clock = 0,
    Default = 1,
}

/// <summary>Amounts and times as players read them, and helpers for scenes and their animations.</summary>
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
