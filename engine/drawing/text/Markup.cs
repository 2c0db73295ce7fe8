/*
 * Takes the tags out of a text in one pass and records which style each stretch of the remaining
 * letters has. The constructor does the whole job: it copies plain letters to _letters, offers
 * what looks like a tag to Take, and keeps the '<' as text if Take refuses. Before the style
 * changes, Close turns the letters since _start into a part with the style so far, so the parts
 * follow one another without gap or overlap. Sprites and gradients are looked up in TextAssets
 * during the pass, so a later change there needs a new Markup.
 */
using System.Globalization;
using System.Text;
using System.Text.RegularExpressions;

namespace Engine;

/// <summary>How a part of a text differs from the rest. Lengths count in font sizes of the whole text.</summary>
internal sealed record TextStyle
{
    public static readonly TextStyle Plain = new();

    public float Scale { get; init; } = 1;
    /// <summary>
    /// Counts upwards from the baseline. Drawing does not multiply it by Scale, so a value in em
    /// gets that factor while the tag is read.
    /// </summary>
    public float Rise { get; init; }
    public float Indent { get; init; }

    /// <summary>The indent as a part of the box's width.</summary>
    public float IndentPart { get; init; }
    public bool Bold { get; init; }
    public bool Italic { get; init; }
    public bool Underline { get; init; }
    public bool Strike { get; init; }
    public bool NoBreak { get; init; }
    public Color? Color { get; init; }
    public float Alpha { get; init; } = 1;
    public TextGradient? Gradient { get; init; }

    /// <summary>0 left, 1 centre, 2 right; nothing keeps the text's own.</summary>
    public int? Align { get; init; }
}

/// <summary>A stretch of letters in one style, or one sprite (which stands for one letter).</summary>
internal readonly record struct TextPart(int Start, int End, TextStyle Style, Sprite? Sprite = null, bool IsSprite = false);

/// <summary>A text with its tags taken out and turned into styles. What is no known tag stays text.</summary>
internal sealed partial class Markup
{
    private const char SpritePlace = '\uFFFC';

    private readonly StringBuilder _letters = new();
    /// <summary>
    /// Tags still open, in opening order. It keeps the changes, not finished styles, so that End
    /// can take one out of the middle and replay the rest.
    /// </summary>
    private readonly List<(string Tag, Func<TextStyle, TextStyle> Change)> _open = [];
    private readonly float _fontSize;
    private TextStyle _style = TextStyle.Plain;
    private int _start;

    public Markup(string text, bool readTags, float fontSize)
    {
        _fontSize = fontSize;
        int at = 0;
        while (readTags && text.IndexOf('<', at) is >= 0 and var opening)
        {
            _letters.Append(text, at, opening - at);
            var tag = Tag().Match(text, opening);
            // Going on right after a refused '<' lets a real tag behind it be found: "a < b <i>c"
            // keeps its first '<' and still turns c italic.
            if (tag.Success && Take(tag)) at = opening + tag.Length;
            else
            {
                _letters.Append('<');
                at = opening + 1;
            }
        }
        _letters.Append(text, at, text.Length - at);
        Close();
        // The bounds in Parts were counted before this call, so they fit Letters as long as it
        // keeps the number and order of letters.
        Letters = _letters.ShowTyped().ToString();
    }

    public string Letters { get; }
    public List<TextPart> Parts { get; } = [];

    /// <summary>
    /// \G ties the match to the '&lt;' just found; without it the search would run on to a later
    /// tag. Groups: 1 is the slash of an end tag, 2 the name, 3 the value, 4 the further
    /// attributes.
    /// </summary>
    [GeneratedRegex("""\G<(/)?([a-z]+)(?:=("[^"<>]*"|[^\s"<>]*))?((?:\s+[a-z]+=(?:"[^"<>]*"|[^\s"<>]*))*)\s*/?>""", RegexOptions.IgnoreCase)]
    private static partial Regex Tag();

    [GeneratedRegex("""([a-z]+)=("[^"]*"|\S+)""", RegexOptions.IgnoreCase)]
    private static partial Regex Attribute();

    private bool Take(Match match)
    {
        string tag = match.Groups[2].Value.ToLowerInvariant(), value = match.Groups[3].Value.Trim('"');
        if (match.Groups[1].Success) return End(tag);
        switch (tag)
        {
            case "br":
                _letters.Append('\n');
                return true;
            case "sprite":
                AddSprite(value, match.Groups[4].Value);
                return true;
            default:
                // Asked before Close, so a refused tag, such as a colour that can't be parsed,
                // leaves neither a new part nor an open tag.
                if (Change(tag, value) is not { } change) return false;
                Close();
                _open.Add((tag, change));
                _style = change(_style);
                return true;
        }
    }

    private Func<TextStyle, TextStyle>? Change(string tag, string value)
    {
        switch (tag)
        {
            case "b": return s => s with { Bold = true };
            case "i": return s => s with { Italic = true };
            case "u": return s => s with { Underline = true };
            case "s": return s => s with { Strike = true };
            case "nobr": return s => s with { NoBreak = true };
            case "color" when Color.TryParse(value, out var color): return s => s with { Color = color };
            case "alpha" when value.Length == 3 && value[0] == '#' && int.TryParse(value.AsSpan(1), NumberStyles.HexNumber, null, out int alpha):
                // "#80" gives 128 / 255, about 0.5.
                return s => s with { Alpha = alpha / 255f };
            case "gradient" when TextAssets.FindGradient(value) is { } gradient: return s => s with { Gradient = gradient };
            case "align" when value is "left" or "center" or "right":
                int side = value == "left" ? 0 : value == "center" ? 1 : 2;
                return s => s with { Align = side };
        }
        if (tag is not ("size" or "voffset" or "indent") || !TryReadLength(value, out float length, out char unit)) return null;
        // At a font size of 48, the sizes "24", "50%" and "0.5em" all give a scale of 0.5. An
        // inner size replaces the outer one and is not multiplied by it.
        return tag switch
        {
            "size" => s => s with { Scale = unit == '%' ? length / 100 : length },
            "voffset" => s => s with { Rise = unit == 'e' ? length * s.Scale : length },
            _ => s => unit == '%' ? s with { IndentPart = length / 100 } : s with { Indent = length },
        };
    }

    /// <summary>Units: '%', 'e' for font sizes, or none for interface units (which come back as font sizes too).</summary>
    private bool TryReadLength(string value, out float length, out char unit)
    {
        unit = value.EndsWith('%') ? '%' : value.EndsWith("em") ? 'e' : 'p';
        var digits = value.AsSpan().TrimEnd("%empx");
        if (!float.TryParse(digits, NumberStyles.Float, CultureInfo.InvariantCulture, out length) || !float.IsFinite(length)) return false;
        if (unit == 'p') length /= _fontSize;
        return true;
    }

    private void AddSprite(string sheet, string attributes)
    {
        string name = "";
        Color? tint = null;
        foreach (Match attribute in Attribute().Matches(attributes))
        {
            string value = attribute.Groups[2].Value.Trim('"');
            if (attribute.Groups[1].Value == "name") name = value;
            else if (attribute.Groups[1].Value == "color" && Color.TryParse(value, out var color)) tint = color;
        }
        // Closing first gives the sprite a part of exactly one letter. A sprite that is not found
        // still gets its part, with Sprite null.
        Close();
        _letters.Append(SpritePlace);
        // Sprites keep their own colours unless the tag itself tints them.
        Parts.Add(new TextPart(_start, _letters.Length, _style with { Color = tint }, TextAssets.FindSprite(sheet, name), true));
        _start = _letters.Length;
    }

    private bool End(string tag)
    {
        int last = _open.FindLastIndex(o => o.Tag == tag);
        // An end without a beginning is harmless, but only if it is a tag at all.
        if (last < 0) return tag is "b" or "i" or "u" or "s" or "nobr" or "color" or "alpha" or "gradient" or "align" or "size" or "voffset" or "indent";
        Close();
        _open.RemoveAt(last);
        // A change can't be undone by itself, since it may have overwritten an outer tag's value.
        // Replaying from Plain brings that back: after <size=2em><size=3em></size> the scale is 2
        // again.
        _style = TextStyle.Plain;
        foreach (var (_, change) in _open) _style = change(_style);
        return true;
    }

    private void Close()
    {
        // Tags that follow one another directly have no letters between them, and then no empty
        // part is added.
        if (_letters.Length > _start) Parts.Add(new TextPart(_start, _letters.Length, _style));
        _start = _letters.Length;
    }
}
