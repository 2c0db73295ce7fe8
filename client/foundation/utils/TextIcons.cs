/*
 * Builds the tag strings that callers put into a text where a picture should appear. Icon writes
 * the tag from a sheet name and a sprite name. The fixed icons are built once, when the class is
 * initialised, and then shared, while chips and loyalty gems get a new string on each call. No
 * sprite is looked up here, so a misspelt name still gives a well-formed tag and no error.
 */
namespace Source.Utils;

/// <summary>Small pictures inside texts: tags that the text renderer replaces by sprites.</summary>
public static class TextIcons
{
    /// <summary>The gems of the loyalty levels 1 to 8.</summary>
    public static readonly string[] LoyaltySymbols = ["quartz", "amber", "opal", "jade", "sapphire", "ruby", "emerald", "diamond"];

    public static string LoyaltyBadge { get; } = Icon("common", "loyalty");
    public static string Joker { get; } = Icon("common", "joker");
    /// <summary>
    /// Initialisers run from top to bottom, so this must stay below Joker, or it would wrap a null.
    /// It ends by setting the size to 100 percent, so text after it goes on at that size.
    /// </summary>
    public static string JokerBig { get; } = $"<size=150%><voffset=-0.13em>{Joker}</voffset><size=100%>";
    public static string PremiumBadge { get; } = Icon("common", "premium");
    public static string GoldenTicket { get; } = Icon("common", "goldenTicket");
    public static string InventoryBoosterX2 { get; } = Icon("common", "invyBooster_x2");
    public static string InventoryBoosterX3 { get; } = Icon("common", "invyBooster_x3");
    public static string League { get; } = Icon("common", "league");
    public static string LeagueUp { get; } = Icon("common", "league_up");
    public static string LeagueDown { get; } = Icon("common", "league_down");
    public static string LeaguePoints { get; } = Icon("common", "league_points");
    public static string Match3orange { get; } = Icon("common", "match3_orange");
    public static string Match3blue { get; } = Icon("common", "match3_blue");
    public static string MysteryPresent { get; } = Icon("common", "mysteryPresent");
    public static string Padlock { get; } = Icon("common", "padlock");
    public static string PaymentBonusX2 { get; } = Icon("common", "paymentBonus_x2");
    public static string PaymentBonus50 { get; } = Icon("common", "paymentBonus_50%");
    public static string PersonalJackpot { get; } = Icon("common", "personalJackpot");
    public static string PersonalJackpotX2 { get; } = Icon("common", "personalJackpot_x2");
    public static string PersonalJackpotX3 { get; } = Icon("common", "personalJackpot_x3");
    public static string PersonalJackpotX5 { get; } = Icon("common", "personalJackpot_x5");
    public static string PersonalJackpotX10 { get; } = Icon("common", "personalJackpot_x10");
    public static string Sun { get; } = Icon("common", "sun");
    public static string Trophy { get; } = Icon("common", "trophy");
    /// <summary>
    /// The same sprite as Trophy, tinted grey by an extra attribute. The space before color is
    /// needed because Icon puts the extra directly behind the closing quote of the name.
    /// </summary>
    public static string TrophyPremiumShopUnavailable { get; } = Icon("common", "trophy", " color=\"#999999\"");
    public static string Upgrade { get; } = Icon("common", "upgrade");
    public static string Yes { get; } = Icon("common", "yes");
    public static string No { get; } = Icon("common", "no");

    /// <summary>Every skin has its own chip.</summary>
    public static string Chip(string skinName) => Icon("bigchips", skinName);

    /// <summary>
    /// Levels count from 1 and the array from 0: level 1 gives quartz, level 8 diamond. Level 0 or
    /// 9 is logged and gives an empty string, so the text just lacks the gem.
    /// </summary>
    public static string GetLoyaltySymbol(int level)
    {
        // The upper limit follows the array, so a gem appended there makes a further level valid,
        // while reordering changes the gem of existing levels.
        if (level >= 1 && level <= LoyaltySymbols.Length) return Icon("common", LoyaltySymbols[level - 1]);
        Log.Error($"Loyality Level {level} does not exist.");
        return "";
    }

    /// <summary>
    /// Matches the exact lower-case spelling. Any other type gives an empty string without a log
    /// entry, unlike an unknown loyalty level.
    /// </summary>
    public static string GetRewardSymbol(string rewardType) => rewardType switch
    {
        "loyaltypoints" => LoyaltyBadge,
        "joker" => Joker,
        _ => "",
    };

    private static string Icon(string sheet, string name, string extra = "") => $"<sprite=\"{sheet}\" name=\"{name}\"{extra}>";
}
