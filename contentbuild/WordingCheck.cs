/*
 * Searches each texts.ini below a folder for wordings that break the rules and yields a mistake
 * with file, line and column. Run is a lazy query that cuts a line after its first equals sign and
 * then at the bars, and pairs the pieces by position with the English and the German rules. A rule
 * reports its first match in a wording and no further ones.
 */
using System.Text.RegularExpressions;
using Engine;

namespace ContentBuild;

/// <summary>One thing has one word on all screens, and numbers are written one way. docs/look.md has the whole list; these are the slips that happen.</summary>
internal static class WordingCheck
{
    /// <summary>
    /// A closing brace counts like a digit, so that "{0} %" is found as well as "25 %". The right
    /// wording only goes into the message.
    /// </summary>
    private static readonly (Regex Wrong, string Right)[] English =
    [
        (Wording("all right"), "Got it"), (Wording("log ?in bonus"), "Daily bonus"), (Wording("golden slots?"), "golden game"),
        (Wording("for nothing"), "free"), (Wording("trophy shop"), "Trophy Gallery"), (new(@"[\d}] %"), "25%"), (new(@"\d{5}"), "10 000"),
    ];

    /// <summary>
    /// "Spin" before a hyphen is let through, as in compounds. The percent rule is the reverse of
    /// the English one.
    /// </summary>
    private static readonly (Regex Wrong, string Right)[] German =
    [
        (Wording("einsammeln"), "Abholen"), (Wording("in ordnung|verstanden"), "Alles klar"), (Wording("so geht es"), "So geht's"),
        (Wording("spins?(?!-)"), "Dreh, Drehs"), (Wording("trophäen?"), "Pokale"), (Wording("kostenlos"), "gratis"),
        (Wording("zu wenig"), "zu wenige"), (Wording("täglicher bonus"), "Tagesbonus"), (Wording("noch mal|(bitte )?versuche es"), "Versuch es bitte noch einmal."),
        (new(@"[\d}]%"), "25 %"), (new(@"\d{5}"), "10 000"),
    ];

    /// <summary>
    /// A line without an equals sign is searched from its start, since IndexOf gives -1; pieces
    /// after the second have no rules and are dropped by Zip.
    /// </summary>
    public static IEnumerable<Mistake> Run(string content) =>
        from file in Directory.EnumerateFiles(content, "texts.ini", SearchOption.AllDirectories)
        from line in File.ReadLines(file).Index()
        where !line.Item.StartsWith(';')
        from wording in line.Item[(line.Item.IndexOf('=') + 1)..].Split('|').Zip([English, German])
        from rule in wording.Second
        let found = rule.Wrong.Match(wording.First)
        where found.Success
        select new Mistake(Path.GetRelativePath(content, file).Replace('\\', '/'), line.Index + 1, line.Item.IndexOf(wording.First, StringComparison.Ordinal) + found.Index + 1,
            $"Players read \"{rule.Right}\" elsewhere, not \"{found.Value}\".");

    /// <summary>Whole words, but not the names of placeholders.</summary>
    private static Regex Wording(string words) => new($@"(?<!\{{)\b({words})\b", RegexOptions.IgnoreCase);
}
