/*
 * Checks text from its markup up to the pixels. The first tests look at Markup and TextBody
 * directly, through Describe, Lines and WidthOf, and need no frame. The later ones put a Text on
 * the canvas, run frames and measure what was drawn, mostly through Ink.
 */
using System.Numerics;
using Engine;

namespace Tests.Drawing;

public class TextTests : PictureTest
{
    private readonly FontFace _font = FontFace.Load("Test", Fonts.Read())!;

    [Theory]
    [InlineData("<b>a</b> <i>b", "a b", "B..", "I")]
    [InlineData("<color=\"white\">a</b>b", "ab", "#FFFFFFFF")]
    [InlineData("a<br>b\nc", "a\nb\nc")]
    [InlineData("<size=150%>a<size=100%>b</size></size>c", "abc", "x1.5")]
    [InlineData("1 < 2 <foo>x</foo> <color=nothing>", "1 < 2 <foo>x</foo> <color=nothing>")]
    [InlineData("<SIZE=10>a</SIZE><voffset=-0.5em>b</voffset>", "ab", "x0.5", "^-0.5")]
    [InlineData("<color=#FF000080><alpha=#80>a", "a", "#FF000080 a0.5")]
    [InlineData("a<sprite=\"common\" name=\"x\" color=\"#999999\">b", "a\uFFFCb", "#999999FF")]
    [InlineData("", "")]
    public void TagsBecomeStyles(string text, string letters, params string[] styles)
    {
        // The last argument is the font size that sizes in tags are measured against: size 10
        // becomes the scale 0.5.
        var markup = new Markup(text, true, 20);
        Assert.Equal(letters, markup.Letters);
        // Parts in plain style describe themselves as an empty string and are left out, such as
        // the space between the bold a and the italic b.
        var found = markup.Parts.Select(p => Describe(p.Style)).Where(s => s != "").ToArray();
        Assert.Equal(styles.Select(s => s.TrimEnd('.')), found);
    }

    [Fact]
    public void WhatPlayersTypedIsShownAsTyped()
    {
        // The name holds a tag, a line break and braces, and has to come out unchanged whether the
        // markup reads tags or not.
        const string name = @"<size=900%>
{{chips}} <b>";
        var markup = new Markup($"<b>{name.AsTyped()}</b> joined", true, 20);
        Assert.Equal(name + " joined", markup.Letters);
        Assert.Equal(["B", ""], markup.Parts.Select(part => Describe(part.Style)));
        Assert.Equal(name, new Markup(name.AsTyped(), false, 20).Letters);
    }

    private static string Describe(TextStyle s) => string.Join(' ', new[]
    {
        s.Bold ? "B" : null, s.Italic ? "I" : null, s.Color?.ToString(), s.Scale != 1 ? FormattableString.Invariant($"x{s.Scale}") : null,
        s.Rise != 0 ? FormattableString.Invariant($"^{s.Rise}") : null, s.Alpha != 1 ? FormattableString.Invariant($"a{s.Alpha:0.#}") : null,
    }.Where(part => part != null));

    /// <summary>
    /// Returns the lines as strings, without spaces at their ends. The callback runs after Arrange
    /// and before the lines are read, so it can still change them.
    /// </summary>
    private string[] Lines(string text, float width, Action<TextBody>? then = null)
    {
        var body = new TextBody(text, true, 20, _font);
        body.Arrange(20, width, 1);
        then?.Invoke(body);
        return body.Lines.Select(l =>
            string.Concat(body.Glyphs.Skip(l.Start).Take(l.End - l.Start).Select(g => g.Letter)).TrimEnd() + (l.Ellipsis ? "…" : "")).ToArray();
    }

    /// <summary>
    /// With no limit to the width nothing wraps, so this is the length of the text on one line.
    /// </summary>
    private float WidthOf(string text)
    {
        var body = new TextBody(text, true, 20, _font);
        body.Arrange(20, float.PositiveInfinity, 1);
        return body.Width;
    }

    [Fact]
    public void LinesBreakBetweenWordsOnly()
    {
        // The extra unit keeps rounding from breaking a line that just fits.
        float width = WidthOf("Collect your") + 1;
        Assert.Equal(["Collect your", "coins now"], Lines("Collect your coins now", width));
        Assert.Equal(["Collect", "your reward"], Lines("Collect <nobr>your reward</nobr>", width));
        Assert.Equal(["Collect", "your\u00A0reward"], Lines("Collect your\u00A0reward", width));
        // There is room for "Collect 10", yet the number moves down whole instead of being split.
        Assert.Equal(["Collect", "10 000"], Lines("Collect 10 000", WidthOf("Collect 10") + 1));
        // Neither half fits a width of 10, and still the only break is after the hyphen.
        Assert.Equal(["Unbreakable-", "ness"], Lines("Unbreakable-ness", 10));
        Assert.Equal(["a", "", "b"], Lines("a\n\nb", width));
        const string Start = "somebody.with.a.long.name@m";
        // Here the break comes after the last letter that fits, though neither a space nor a
        // hyphen stands there.
        Assert.Equal([Start, "ail.example"], Lines(Start + "ail.example", WidthOf(Start) + 1));
        width = WidthOf("Take it all") + 1;
        // Filling the first line would give "Take it all" and "now"; Balance evens the two out.
        Assert.Equal(["Take it", "all now"], Lines("Take it all now", width, b => b.Balance(20, width, 1)));
        // The limit reaches into "your", but the cut goes back to the end of the word before it.
        Assert.Equal(["Collect…"], Lines("Collect your reward now", width, b => b.Shorten(20, WidthOf("Collect y"), 30)));
    }

    [Fact]
    public void FiguresAreEquallyWide() => Assert.Equal(WidthOf("000,000"), WidthOf("918,273"), 0.01);

    [Fact]
    public void ATextFitsTheSizeItAskedFor()
    {
        // The sizes below are asked for before Ink sets the font of the text, so the default has
        // to be the same one.
        FontFace.Default = _font;
        var text = Add<Text>(Root, 0, 0, 10, 10);
        text.Value = "A few words that need <b>two</b> lines";
        float width = text.PreferredWidth;
        Assert.True(text.PreferredHeight(width) < text.PreferredHeight(width * 0.7f));
        text.Box.Size = new Vector2(width, text.PreferredHeight(width));
        text.Overflow = TextOverflow.Ellipsis;
        // In a box of just the preferred size an ellipsis has nothing to cut. Were that size too
        // small, letters would be missing here and the two rectangles would differ.
        var picture = Ink(text);
        text.Overflow = TextOverflow.Overflow;
        Assert.Equal(picture, Ink(text));
    }

    /// <summary>The rectangle that has letters in it.</summary>
    private (int Left, int Bottom, int Right, int Top) Ink(Text text)
    {
        text.Font = _font;
        Frames(3);
        // Starts inside out, so the first lit pixel sets all four sides. If nothing is lit, Left
        // stays at 9999 and Right at -9999.
        var ink = (Left: 9999, Bottom: 9999, Right: -9999, Top: -9999);
        for (int y = -300; y < 300; y++)
            for (int x = -600; x < 600; x++)
                if (Seen(x, y).G > 0.3f)
                    ink = (Math.Min(ink.Left, x), Math.Min(ink.Bottom, y), Math.Max(ink.Right, x), Math.Max(ink.Top, y));
        return ink;
    }

    [Theory]
    [InlineData(TextAnchor.UpperLeft, -1, 1)]
    [InlineData(TextAnchor.MiddleCenter, 0, 0)]
    [InlineData(TextAnchor.LowerRight, 1, -1)]
    public void TheAnchorPlacesTheText(TextAnchor anchor, int x, int y)
    {
        var text = Add<Text>(Root, 0, 0, 400, 300);
        (text.Value, text.FontSize, text.Alignment) = ("HHH", 40, anchor);
        var (left, bottom, right, top) = Ink(text);
        // The middle of the ink should lie half its own width inside the edge of the box: ink 100
        // wide at the left has its middle at -200 + 50 = -150.
        Assert.InRange((left + right) / 2f - x * (200 - (right - left) / 2f), -5, 5);
        Assert.InRange((bottom + top) / 2f - y * (150 - (top - bottom) / 2f), -14, 14);
    }

    [Fact]
    public void ShrinkingStaysInsideTheBox()
    {
        var text = Add<Text>(Root, 0, 0, 220, 60);
        (text.Value, text.FontSize, text.MinFontSize, text.Overflow) = ("Zum Einkaufswagen hinzufügen und sofort bezahlen", 40, 4, TextOverflow.Shrink);
        foreach (bool wrap in (bool[])[true, false])
        {
            text.Wrap = wrap;
            var (left, bottom, right, top) = Ink(text);
            // Half the box is 110 by 30, and one pixel more is allowed on each side.
            Assert.True(left >= -111 && right <= 111 && bottom >= -31 && top <= 31, $"{left} {bottom} {right} {top}");
            // Text that shrank far too much, or was not drawn at all, would pass the check above
            // but fails here.
            Assert.True(right - left > 120);
        }
    }

    [Fact]
    public void AGradientRunsFromTopToBottomThroughTheOwnColour()
    {
        var text = Add<Text>(Root, 0, 0, 400, 400);
        (text.Value, text.Font, text.FontSize) = ("I", _font, 300);
        text.Color = new Color(1, 0, 0);
        text.Gradient = TextGradient.Vertical(new Color(0, 1, 0), new Color(0, 0, 1));
        Frames(1);
        // Runs upwards, so the end of the list is the top of the letter. The samples are taken
        // five pixels in, away from the blended edges.
        var lit = Enumerable.Range(-200, 400).Where(y => Seen(0, y) != Color.Black).ToList();
        Assert.True(Seen(0, lit[^5]).G > 0.9f && Seen(0, lit[5]).B > 0.9f && Seen(0, lit[lit.Count / 2]).R > 0.9f);
    }

    [Fact]
    public void GiantLettersAreCutInsteadOfTakingAllMemory()
    {
        var text = Add<Text>(Root, 0, 0, 400, 100);
        (text.Value, text.Font, text.Alignment) = ("<size=1000000>I", _font, TextAnchor.MiddleCenter);
        int errors = 0;
        // Every line counts, whatever its level.
        void Hear(LogLevel level, string line, object? about) => errors++;
        TestLog.LineWritten += Hear;
        Frames(2);
        TestLog.LineWritten -= Hear;
        Assert.Equal(0, errors);
    }

    [Fact]
    public void LettersThatAFontLacksComeFromItsFallbacks()
    {
        const int unknown = 0x10FFFD;
        // A letter that no font has still gets a font, the one that was asked, and not null.
        Assert.Same(_font, _font.For(unknown));
        Assert.Same(_font, _font.For('A'));
        Assert.Null(FontFace.Load("broken", "no font"u8));
    }
}
