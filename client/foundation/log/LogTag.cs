namespace TavoNative;

/// <summary>One known log channel and how its lines are prefixed.</summary>
public class LogTag
{
    /// <summary>The tag itself, as callers pass it.</summary>
    public string name = "";

    public bool allBold;
    public bool showPrefix = true;
    public string? prefix;
    public Color prefixColor = Color.Black;
    public bool prefixBold = true;

    public string Prefix => string.IsNullOrEmpty(prefix) ? name : prefix;

    public string GetPrefixString(bool formatted)
    {
        if (!showPrefix) return "";
        if (!formatted) return $"[{Prefix}]";
        var text = $"<color={prefixColor}>[{Prefix}]</color>";
        return prefixBold ? $"<b>{text}</b>" : text;
    }

    /// <summary>Every channel the client writes to; a tag that is missing here is shown without a prefix.</summary>
    internal static readonly LogTag[] Known = new[]
    {
        "achievements", "adunit", "asset-manager", "chipolymp", "clubs", "community-event", "config", "dailybonuscalendar", "dino-digger", "dlc-manager",
        "event_blitzbingo", "event_derby", "event_duel", "event_slotrace", "event_spincup", "eventsystem", "GoldenSlot", "inventory",
        "JackpotJourney", "JumboJackpot", "kpi", "l10n", "lobby", "loyalty",
        "mainsocket", "mapi", "match3", "[Match3]", "offer", "orvantaleague", "overlay", "payment", "penthouse-party", "piggybank", "qnb", "remoteAsset",
        "remoteAssets", "rewards", "roadmap", "ruvezezchest", "session", "settings", "shop", "skinables", "spinbot", "sso", "startup", "subviews", "symbols", "teasersystem", "webview",
    }.Select(name => new LogTag { name = name }).ToArray();
}
