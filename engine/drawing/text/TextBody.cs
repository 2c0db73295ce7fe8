/*
 * Shapes a marked-up text into glyphs once and breaks that glyph list into lines as often as
 * needed. The constructor reads the tags with Markup and shapes part after part; advances are kept
 * in font sizes, so a new size or width needs just another Arrange. Arrange fills Lines, Width and
 * Height from scratch. Balance and Shorten rework its result, so Arrange must have run before them
 * with the same size and width. Lines hold ranges of glyph indices, not of letters.
 */
using System.Text;

namespace Engine;

/// <summary>A glyph or sprite in reading order. Advance and offsets count in font sizes of the whole text.</summary>
internal readonly record struct TextGlyph(FontFace Face, ushort Id, int Part, char Letter, float Advance, float X, float Y);

/// <summary>A line: which glyphs it shows and where. Baseline counts from the top of the text, y down.</summary>
internal record struct TextLine(int Start, int End, float X, float Baseline, float Width, float Height, int? Align, bool Ellipsis);

/// <summary>A text turned into glyphs once, which can then be broken into lines at any size and width.</summary>
internal sealed class TextBody
{
    private const string Dots = "…";

    /// <summary>Letters; what is longer and finds no room, like a mail address or a code, may break anywhere.</summary>
    private const int LongestWord = 24;

    private readonly List<TextGlyph> _glyphs = [];
    private readonly FontFace _face;
    /// <summary>
    /// How often the last Arrange had to cut inside a word; Balance refuses widths that change it.
    /// </summary>
    private int _cutWords;

    public TextBody(string text, bool readTags, float fontSize, FontFace face)
    {
        _face = face;
        var markup = new Markup(text, readTags, fontSize);
        Parts = markup.Parts;
        for (int i = 0; i < Parts.Count; i++) Shape(markup.Letters, i);
        var dots = face.For(Dots[0]);
        DotsFace = dots;
        DotsGlyph = dots.Shape(Dots)[0];
    }

    public List<TextPart> Parts { get; }
    public IReadOnlyList<TextGlyph> Glyphs => _glyphs;
    public List<TextLine> Lines { get; } = [];
    public FontFace DotsFace { get; }
    public ShapedGlyph DotsGlyph { get; }

    /// <summary>Size of the lines as last arranged.</summary>
    public float Width { get; private set; }
    public float Height { get; private set; }

    private void Shape(string letters, int index)
    {
        var part = Parts[index];
        float scale = part.Style.Scale;
        if (part.IsSprite)
        {
            // A square sprite at scale 1 takes 1.15 + 0.08 = 1.23, where 0.08 is the air on both
            // sides together. A sprite that was not found takes no room.
            float width = part.Sprite is { } sprite ? sprite.Size.X / sprite.Size.Y * SpriteHeight + 0.08f : 0;
            // "4<sprite>": where no blank keeps it off the letter before, a hair does.
            if (width > 0 && _glyphs.Count > 0 && char.IsLetterOrDigit(_glyphs[^1].Letter)) _glyphs[^1] = _glyphs[^1] with { Advance = _glyphs[^1].Advance + BeforeSprite * scale };
            _glyphs.Add(new TextGlyph(_face, 0, index, letters[part.Start], width * scale, 0, 0));
            return;
        }
        var font = part.Style.Bold ? _face.Bold ?? _face : _face;
        for (int start = part.Start; start < part.End;)
        {
            if (letters[start] is '\n' or '\r')
            {
                // The '\n' becomes a glyph without width, which Arrange turns into a line end and
                // leaves out of the lines. A '\r' is dropped, so "\r\n" breaks once.
                if (letters[start] == '\n') _glyphs.Add(new TextGlyph(_face, 0, index, '\n', 0, 0, 0));
                start++;
                continue;
            }
            // Broken surrogates decode as a replacement rune with at least one char consumed, so
            // the loop moves on whatever the text holds.
            Rune.DecodeFromUtf16(letters.AsSpan(start), out var rune, out int length);
            var face = font.For(rune.Value);
            int end = start + length;
            // Spaces and marks stay with the letters before them, whatever font those took.
            while (end < part.End && letters[end] is not ('\n' or '\r'))
            {
                Rune.DecodeFromUtf16(letters.AsSpan(end), out rune, out length);
                if (!Rune.IsWhiteSpace(rune) && font.For(rune.Value) != face) break;
                end += length;
            }
            // glyph.Letter counts from the start of the piece, so start is added to find the
            // letter in the whole text. A ligature carries the first letter of its group.
            foreach (var glyph in face.Shape(letters.AsSpan(start, end - start)))
                _glyphs.Add(new TextGlyph(face, glyph.Id, index, letters[start + glyph.Letter], glyph.Advance * scale, glyph.X * scale, glyph.Y * scale));
            start = end;
        }
    }

    public const float SpriteHeight = 1.15f;
    private const float BeforeSprite = 0.14f;

    /// <summary>Breaks the text into lines. An infinite width never breaks but at line ends.</summary>
    public void Arrange(float size, float width, float spacing)
    {
        Lines.Clear();
        (Width, Height, _cutWords) = (0, 0, 0);
        int start = 0, canBreak = -1;
        float x = Indent(0, size, width);
        for (int i = 0; i < _glyphs.Count; i++)
        {
            var glyph = _glyphs[i];
            if (glyph.Letter == '\n')
            {
                AddLine(start, i, size, width, spacing);
                (start, canBreak) = (i + 1, -1);
                x = Indent(start, size, width);
                continue;
            }
            float advance = glyph.Advance * size;
            // Spaces may hang over the edge, so a blank after a word that just fits does not move
            // that word down.
            bool isFull = x + advance > width + 0.01f && !IsSpace(glyph.Letter);
            // With no earlier break to go back to, a word is cut once 24 glyphs stand on the line;
            // a shorter one sticks out.
            if (isFull && canBreak <= start && i - start >= LongestWord) (canBreak, _cutWords) = (i, _cutWords + 1);
            if (isFull && canBreak > start)
            {
                // The loop then goes back to the break, as the glyphs after it must be measured
                // again from the new line's indent. It can't run forever, because canBreak > start
                // puts at least one glyph on the line.
                AddLine(start, canBreak, size, width, spacing);
                (start, i, canBreak) = (canBreak, canBreak - 1, -1);
                x = Indent(start, size, width);
                continue;
            }
            x += advance;
            if (!Parts[glyph.Part].Style.NoBreak && (IsSpace(glyph.Letter) && !GroupsDigits(i) || EndsSyllable(i))) canBreak = i + 1;
        }
        // Runs for an empty text and after a final '\n' too, so Lines holds at least one entry.
        AddLine(start, _glyphs.Count, size, width, spacing);
    }

    /// <summary>Makes the lines of a short text about equally long, so that none holds a single lost word.</summary>
    public void Balance(float size, float width, float spacing)
    {
        var (lines, height, cutWords) = (Lines.Count, Height, _cutWords);
        if (lines is < 2 or > 5) return;
        // Seven halvings between half and full width. high is a width that kept the line count,
        // cuts and height; low is one that did not, or the untried half. For a width of 512 the
        // result is within 2 units.
        float low = width / 2, high = width;
        for (int i = 0; i < 7; i++)
        {
            float middle = (low + high) / 2;
            Arrange(size, middle, spacing);
            if (Lines.Count == lines && _cutWords == cutWords && Height <= height + 0.1f) high = middle;
            else low = middle;
        }
        Arrange(size, high, spacing);
    }

    /// <summary>Drops what does not fit and ends the last line that does with three dots.</summary>
    public void Shorten(float size, float width, float height)
    {
        int fitting = 1;
        for (float bottom = Lines[0].Height; fitting < Lines.Count && (bottom += Lines[fitting].Height) <= height + 0.5f;) fitting++;
        bool cut = fitting < Lines.Count;
        if (cut) Lines.RemoveRange(fitting, Lines.Count - fitting);
        for (int i = 0; i < Lines.Count; i++)
        {
            var line = Lines[i];
            // Dots go on the last line left after a cut, and also on a line that is too wide by
            // itself, such as one that was not wrapped.
            if (line.Width <= width + 0.5f && !(cut && i == Lines.Count - 1)) continue;
            float room = width - DotsGlyph.Advance * size - line.X, used = 0;
            int end = line.Start;
            while (end < line.End && used + _glyphs[end].Advance * size <= room) used += _glyphs[end++].Advance * size;
            while (end > line.Start && IsSpace(_glyphs[end - 1].Letter)) used -= _glyphs[--end].Advance * size;
            Lines[i] = line with { End = end, Width = line.X + used + DotsGlyph.Advance * size, Ellipsis = true };
        }
        Width = Lines.Max(l => l.Width);
        Height = Lines.Sum(l => l.Height);
    }

    private void AddLine(int start, int end, float size, float width, float spacing)
    {
        float indent = Indent(start, size, width), x = indent, used = indent;
        float ascent = 0, descent = 0, gap = 0;
        int? align = null;
        for (int i = start; i < end; i++)
        {
            var glyph = _glyphs[i];
            var style = Parts[glyph.Part].Style;
            x += glyph.Advance * size;
            // Trailing spaces move x but don't count for the width, or they would shift centred
            // and right-aligned lines.
            if (!IsSpace(glyph.Letter)) used = x;
            ascent = Math.Max(ascent, glyph.Face.Ascent * style.Scale);
            descent = Math.Max(descent, glyph.Face.Descent * style.Scale);
            gap = Math.Max(gap, glyph.Face.LineGap * style.Scale);
            align ??= style.Align;
        }
        // An empty line has no glyphs to measure, so it gets the height of the text's own face at
        // scale 1.
        if (start == end) (ascent, descent, gap) = (_face.Ascent, _face.Descent, _face.LineGap);
        float height = (ascent + descent + gap) * size * spacing;
        // Half the spare height goes above the letters. With ascent 0.9, descent 0.2, gap 0.1,
        // size 20 and spacing 1 the line is 24 high and the letters 22, so the baseline lies 1 +
        // 18 = 19 below the line's top.
        float baseline = Height + (height - (ascent + descent) * size) / 2 + ascent * size;
        Lines.Add(new TextLine(start, end, indent, baseline, used, height, align, false));
        Width = Math.Max(Width, used);
        Height += height;
    }

    private float Indent(int glyph, float size, float width)
    {
        if (glyph >= _glyphs.Count) return 0;
        var style = Parts[_glyphs[glyph].Part].Style;
        // A share of an infinite width would be infinite, or not a number for a share of 0, so it
        // counts as none.
        return style.Indent * size + (float.IsFinite(width) ? style.IndentPart * width : 0);
    }

    /// <summary>
    /// "well-known" may break after its hyphen; "-5" and "3-4" may not.
    /// </summary>
    private bool EndsSyllable(int glyph) => _glyphs[glyph].Letter == '-' && glyph > 0 && char.IsLetter(_glyphs[glyph - 1].Letter);

    /// <summary>"10 000" is one word.</summary>
    private bool GroupsDigits(int glyph) =>
        glyph > 0 && glyph + 3 < _glyphs.Count && char.IsAsciiDigit(_glyphs[glyph - 1].Letter)
        && char.IsAsciiDigit(_glyphs[glyph + 1].Letter) && char.IsAsciiDigit(_glyphs[glyph + 2].Letter) && char.IsAsciiDigit(_glyphs[glyph + 3].Letter);

    private static bool IsSpace(char letter) => letter is ' ' or '\t' or '\u200B';
}
