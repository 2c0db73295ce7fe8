using System.Text.RegularExpressions;
using Backend.Core;

namespace Desktop;

/// <summary>English with every vowel doubled: shows at a glance which labels have no room for longer languages.</summary>
internal static partial class LongTexts
{
    public const string Name = "long";

    /// <summary>Makes the own backend deliver these texts in place of the English ones.</summary>
    public static Fault Instead { get; } = new("localization/en_GB/default.po") { Spoil = static file => Wordings().Replace(file, static m => Stretch(m.Value)) };

    private static string Stretch(string text) => Letters().Replace(text, static m => m.Length > 1 ? m.Value : m.Value switch
    {
        "a" => "áà", "e" => "éè", "i" => "íì", "o" => "óò", "u" => "úù",
        var capital => capital + capital.ToLowerInvariant(),
    });

    [GeneratedRegex("(?<=^msgstr \").*(?=\"$)", RegexOptions.Multiline)]
    private static partial Regex Wordings();

    /// <summary>Vowels, and as a whole what must stay as it is: parameters and tags.</summary>
    [GeneratedRegex(@"\{\{.*?\}\}|<.*?>|[aeiouAEIOU]")]
    private static partial Regex Letters();
}
