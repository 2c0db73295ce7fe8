/*
 * Fits a text into its box, works out the area it covers, and draws it with shadows, outline,
 * gradients and sprites. Show sets the look; Area, Bake and Draw go through Arrange, which lays
 * the text out for that look and sets _size and _area. Measure answers questions about size with
 * the same TextBody and so overwrites its lines; it clears _arranged, and the next Arrange lays
 * them out again. The box has y up and the picture y down, so Top and the effect offsets change
 * sign.
 */
using System.Numerics;
using System.Runtime.InteropServices;
using SkiaSharp;

namespace Engine;

/// <summary>All that decides how a text looks, apart from its opacity.</summary>
internal readonly record struct TextLook(
    string Value, FontFace Face, float Size, float MinSize, float Spacing, bool Wrap, bool ReadTags, TextAnchor Anchor, TextOverflow Overflow,
    Rect Box, Color Color, CornerColors? Gradient, Material Material, int MaterialVersion, int AssetsVersion);

/// <summary>A text laid out in its box and drawn with all its effects.</summary>
internal sealed class TextPicture : BakedPicture
{
    /// <summary>A single line may shrink to this part of its size before it is broken into two.</summary>
    private const float ShrinkBeforeWrap = 0.85f;

    /// <summary>Air above and below the letters, as a part of their size; it may stand out of the box.</summary>
    private const float Air = 0.2f;

    /// <summary>
    /// What the glyphs depend on. Size is part of it since Markup divides tag lengths by it; box,
    /// colours and spacing are not, so a change of those reuses the body.
    /// </summary>
    private readonly record struct Source(string Value, FontFace Face, float Size, bool ReadTags, int AssetsVersion);

    private readonly record struct Run(SKTextBlob Blob, TextStyle Style, int Line, float Left, float Right);

    private TextBody? _body;
    private Source _source;
    private TextLook _look;
    private bool _arranged;
    /// <summary>
    /// The size after fitting, which drawing uses; it can be smaller than the look's.
    /// </summary>
    private float _size;
    private SKRect _area;
    /// <summary>
    /// One remembered answer for an infinite width and one for a finite one, so that asking for
    /// both in turn does not push either out. A limit of -1 marks an empty entry.
    /// </summary>
    private (float Spacing, float Limit, Vector2 Size) _measuredFree, _measured;

    public void Show(in TextLook look)
    {
        // The two version numbers take part in the comparison, so a change in them lays the text
        // out anew even if the rest is equal.
        if (look == _look) return;
        _look = look;
        _arranged = false;
        Drop();
    }

    /// <summary>Width and height that the text takes when it may be this wide.</summary>
    public Vector2 Measure(in TextLook look, float width)
    {
        // Must come before the cache is read, as Body empties both entries when the source has
        // changed.
        var body = Body(look);
        ref var known = ref float.IsFinite(width) ? ref _measured : ref _measuredFree;
        if (known.Limit == width && known.Spacing == look.Spacing) return known.Size;
        _arranged = false;
        body.Arrange(look.Size, width, look.Spacing);
        // A hair more, or the same text would not fit into the size it asked for.
        known = (look.Spacing, width, new Vector2(MathF.Ceiling(body.Width * 16) / 16, MathF.Ceiling(body.Height * 16) / 16));
        return known.Size;
    }

    private TextBody Body(in TextLook look)
    {
        var source = new Source(look.Value, look.Face, look.Size, look.ReadTags, look.AssetsVersion);
        if (_body != null && source == _source) return _body;
        _source = source;
        _arranged = false;
        _measured = _measuredFree = (0, -1, default);
        return _body = new TextBody(look.Value, look.ReadTags, look.Size, look.Face);
    }

    private TextBody Arrange()
    {
        // Must come before the test below: Measure may have left a body made for another look, and
        // replacing it clears _arranged.
        var body = Body(_look);
        if (_arranged) return body;
        _arranged = true;
        FitInto(body, _look.Box.Size);
        // Anchors count in rows of three, so % 3 == 1 is the centred column. Lines with dots are
        // left alone, since Balance breaks the whole text again and would bring back what was
        // dropped.
        if (_look.Wrap && (int)_look.Anchor % 3 == 1 && !body.Lines.Exists(line => line.Ellipsis)) body.Balance(_size, _look.Box.Size.X, _look.Spacing);
        _area = AreaOf(body);
        return body;
    }

    private void FitInto(TextBody body, Vector2 box)
    {
        float limit = _look.Wrap ? box.X : float.PositiveInfinity;
        body.Arrange(_size = _look.Size, limit, _look.Spacing);
        // When shrinking, the height may exceed the box by a fifth of the size, 6 units at size
        // 30; the other modes get no such room.
        float air = _look.Overflow == TextOverflow.Shrink ? Air * _size : 0;
        if (_look.Overflow == TextOverflow.Overflow || Fits(body, box, air)) return;
        if (_look.Overflow == TextOverflow.Ellipsis) body.Shorten(_size, box.X, box.Y);
        else Shrink(body, box, limit);
    }

    private void Shrink(TextBody body, Vector2 box, float limit)
    {
        float smallest = Math.Min(_look.MinSize, _look.Size);
        // Width and height grow in step with the size, so one layout at full size gives the
        // fitting size as a ratio: at size 40, a text 200 wide in a box 180 wide gets 40 * 0.9 *
        // 0.999, about 35.96. If that is below least, the text is laid out at least all the same
        // and the answer is false.
        bool TryOneLine(float least)
        {
            body.Arrange(_look.Size, float.PositiveInfinity, _look.Spacing);
            _size = _look.Size * Math.Min(1, Math.Min(box.X / body.Width, box.Y / (body.Height - Air * _look.Size))) * 0.999f;
            bool fits = _size >= least;
            _size = Math.Max(_size, least);
            body.Arrange(_size, float.PositiveInfinity, _look.Spacing);
            return fits;
        }
        if (!_look.Wrap)
        {
            // Without wrapping there is nothing else to try, so the answer is ignored and the text
            // may stick out at its smallest size.
            TryOneLine(smallest);
            return;
        }
        // A text of size 40 stays unbroken down to 34, or down to MinSize if that is larger.
        if (TryOneLine(Math.Max(smallest, _look.Size * ShrinkBeforeWrap))) return;
        // low is taken without a test, so a text too long even for the smallest size ends there.
        // Seven halvings of a range of 32 come within 0.25.
        float low = smallest, high = _look.Size;
        for (int i = 0; i < 7; i++)
        {
            _size = (low + high) / 2;
            body.Arrange(_size, limit, _look.Spacing);
            if (Fits(body, box, Air * _size)) low = _size;
            else high = _size;
        }
        // The last size tried may have failed, so the lines are made once more for low.
        body.Arrange(_size = low, limit, _look.Spacing);
    }

    private static bool Fits(TextBody body, Vector2 box, float air) => body.Width <= box.X + 0.1f && body.Height - air <= box.Y + 0.1f;

    public override SKRect Area
    {
        get
        {
            Arrange();
            return _area;
        }
    }

    private SKRect AreaOf(TextBody body)
    {
        float top = Top(body), left = float.MaxValue, right = float.MinValue;
        foreach (ref readonly var line in CollectionsMarshal.AsSpan(body.Lines))
        {
            float x = Left(line);
            (left, right) = (Math.Min(left, x), Math.Max(right, x + line.Width));
        }
        // Swashes and slanted letters reach beyond their advance.
        float reach = TextEffects.Of(_look.Material).Reach + _size * 0.3f;
        return new SKRect(left - reach, top - reach, right + reach, top + body.Height + reach);
    }

    private float Left(in TextLine line)
    {
        // An align tag beats the anchor. Half the free width is taken 0, 1 or 2 times: a line of
        // 120 in a box of 200 starts at 0, 40 or 80.
        int side = line.Align ?? (int)_look.Anchor % 3;
        return _look.Box.X + (_look.Box.Width - line.Width) * side / 2;
    }

    /// <summary>
    /// Row 0 is the top, 1 the middle, 2 the bottom. With Max.Y at 100, a box 50 high and a text 30
    /// high, the middle row gives -100 + 10 = -90.
    /// </summary>
    private float Top(TextBody body) => -_look.Box.Max.Y + (_look.Box.Height - body.Height) * ((int)_look.Anchor / 3) / 2;

    protected override object LookKey => _look;

    protected override SKImage? Bake(Vector2 scale, out Vector2 offset)
    {
        offset = default;
        var body = Arrange();
        if (body.Glyphs.Count == 0) return null;
        var area = Area;
        // The first baseline lies on a whole pixel, and so does the picture: letters are equally sharp everywhere.
        float baseline = (Top(body) + body.Lines[0].Baseline) * scale.Y;
        // Whole pixels are counted up from the baseline to find the top edge: a baseline at -20.4
        // and a top at -52.1 give 32 rows above it and an offset of -52.4.
        int above = (int)MathF.Ceiling(baseline - area.Top * scale.Y), left = (int)MathF.Floor(area.Left * scale.X);
        // A lambda can't use an out parameter, so corner holds a copy for it.
        var corner = offset = new Vector2(left, baseline - above);
        int width = (int)MathF.Ceiling(area.Right * scale.X) - left, height = (int)MathF.Ceiling(area.Bottom * scale.Y - offset.Y);
        return Order(width, height, canvas =>
        {
            // Skia applies the later call to the points first, so this shift counts in pixels,
            // after scaling.
            canvas.Translate(-corner.X, -corner.Y);
            canvas.Scale(scale.X, scale.Y);
            Draw(canvas);
        });
    }

    private void Draw(SKCanvas canvas)
    {
        var body = Arrange();
        var effects = TextEffects.Of(_look.Material);
        var runs = new List<Run>();
        float top = Top(body);
        for (int i = 0; i < body.Lines.Count; i++) AddRuns(runs, body, i, top);
        using var paint = new SKPaint { IsAntialias = true, StrokeJoin = SKStrokeJoin.Round };
        bool outlined = effects is { OutlineWidth: > 0, OutlineColor.A: > 0 };
        // Half of a stroke lies inside the letter's edge, so an outline of 3 needs a stroke of 6.
        // The shadows are drawn with the same stroke and so include the outline.
        paint.StrokeWidth = outlined ? effects.OutlineWidth * 2 : 0;
        paint.Style = outlined ? SKPaintStyle.StrokeAndFill : SKPaintStyle.Fill;
        if (effects.SoftShadowColor.A > 0)
        {
            using var blur = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, Math.Max(0.1f, effects.SoftShadowBlur / 2));
            paint.MaskFilter = blur;
            DrawAll(canvas, runs, paint, effects.SoftShadowColor, effects.SoftShadow);
            paint.MaskFilter = null;
        }
        if (effects.ShadowColor.A > 0) DrawAll(canvas, runs, paint, effects.ShadowColor, effects.Shadow);
        if (outlined) DrawAll(canvas, runs, paint, effects.OutlineColor, Vector2.Zero);
        paint.Style = SKPaintStyle.Fill;
        // Fills come after the outlines of the whole text, or one letter's outline would cover its
        // neighbour.
        foreach (var run in runs) Fill(canvas, run, body, top, paint, effects);
        DrawSprites(canvas, body, top);
        foreach (var run in runs) run.Blob.Dispose();
    }

    private static void DrawAll(SKCanvas canvas, List<Run> runs, SKPaint paint, Color color, Vector2 offset)
    {
        paint.Color = color.ToSkia();
        foreach (var run in runs) canvas.DrawText(run.Blob, offset.X, -offset.Y, paint);
    }

    /// <summary>Glyphs of one font and style in a row become one call.</summary>
    private void AddRuns(List<Run> runs, TextBody body, int lineIndex, float top)
    {
        var line = body.Lines[lineIndex];
        float x = Left(line) + line.X, y = top + line.Baseline;
        var glyphs = new List<ushort>();
        var places = new List<SKPoint>();
        for (int i = line.Start; i < line.End;)
        {
            var first = body.Glyphs[i];
            var part = body.Parts[first.Part];
            float left = x, rise = part.Style.Rise * _size;
            glyphs.Clear();
            places.Clear();
            for (; i < line.End && body.Glyphs[i] is var glyph && glyph.Part == first.Part && glyph.Face == first.Face; i++)
            {
                glyphs.Add(glyph.Id);
                places.Add(new SKPoint(x + glyph.X * _size, y - rise - glyph.Y * _size));
                x += glyph.Advance * _size;
            }
            // A sprite's glyph just moves x on; DrawSprites walks the line the same way and paints
            // there.
            if (!part.IsSprite) Add(runs, first.Face, part.Style, lineIndex, glyphs, places, left, x);
        }
        if (!line.Ellipsis) return;
        float end = x + body.DotsGlyph.Advance * _size;
        // The dots are plain, so they take the text's own colour whatever tags held where it was
        // cut.
        Add(runs, body.DotsFace, TextStyle.Plain, lineIndex, [body.DotsGlyph.Id], [new SKPoint(x, y)], x, end);
    }

    private void Add(List<Run> runs, FontFace face, TextStyle style, int line, List<ushort> glyphs, List<SKPoint> places, float left, float right)
    {
        // Thickening stands in for a missing bold face. The look's face decides this, even for
        // letters that came from a fallback.
        bool thicken = style.Bold && _look.Face.Bold == null;
        using var font = face.At(_size * style.Scale, thicken, style.Italic);
        using var builder = new SKTextBlobBuilder();
        builder.AddPositionedRun(CollectionsMarshal.AsSpan(glyphs), font, CollectionsMarshal.AsSpan(places));
        if (builder.Build() is { } blob) runs.Add(new Run(blob, style, line, left, right));
    }

    private void Fill(SKCanvas canvas, in Run run, TextBody body, float top, SKPaint paint, in TextEffects effects)
    {
        var style = run.Style;
        var line = body.Lines[run.Line];
        float y = top + line.Baseline, left = Left(line);
        var color = style.Color ?? _look.Color;
        color = color with { A = color.A * style.Alpha };
        // Colours run over the letters' height and the line's width, so that neighbours agree.
        var area = new SKRect(left, y - _look.Face.CapHeight * _size, left + line.Width, y);
        // A part with its own colour opts out of the look's gradient, but not out of one named by
        // a tag.
        var corners = style.Gradient?.Corners ?? (style.Color == null ? _look.Gradient : null);
        using var shader = corners is { } four ? Gradient(four, color, area) : null;
        // With a shader the paint's colour contributes just its alpha, so white carries the
        // opacity alone.
        paint.Color = shader == null ? color.ToSkia() : SKColors.White.WithAlpha((byte)(255 * color.A));
        paint.Shader = shader;
        canvas.DrawText(run.Blob, 0, 0, paint);
        float em = _size * style.Scale, thickness = Math.Max(1, em * 0.07f);
        // Comes after the gradient's area is made, so raised letters keep the colours of their
        // line while underline and strike follow them up.
        y -= style.Rise * _size;
        if (style.Underline) canvas.DrawRect(run.Left, y + em * 0.11f, run.Right - run.Left, thickness, paint);
        if (style.Strike) canvas.DrawRect(run.Left, y - em * 0.3f, run.Right - run.Left, thickness, paint);
        paint.Shader = null;
    }

    /// <summary>From top to bottom a text may pass through its own colour, as gold does between light and shade.</summary>
    private static SKShader Gradient(in CornerColors c, Color own, SKRect area)
    {
        SKPoint left = new(area.Left, 0), right = new(area.Right, 0), top = new(0, area.Top), bottom = new(0, area.Bottom);
        SKColor topLeft = c.TopLeft.ToSkia(), topRight = c.TopRight.ToSkia(), bottomLeft = c.BottomLeft.ToSkia(), bottomRight = c.BottomRight.ToSkia();
        if (topLeft == topRight && bottomLeft == bottomRight)
        {
            // White text gets no middle colour. Opacity is ignored in the comparison, as the paint
            // applies it.
            bool plain = own with { A = 1 } == Color.White;
            return plain
                ? SKShader.CreateLinearGradient(top, bottom, [topLeft, bottomLeft], [0.08f, 0.92f], SKShaderTileMode.Clamp)
                : SKShader.CreateLinearGradient(top, bottom, [topLeft, (own with { A = 1 }).ToSkia(), bottomLeft], [0.08f, 0.48f, 0.92f], SKShaderTileMode.Clamp);
        }
        // This is the result itself if top and bottom match, so it must not be disposed before
        // that test. The caller disposes what it gets.
        var upper = SKShader.CreateLinearGradient(left, right, [topLeft, topRight], SKShaderTileMode.Clamp);
        if (topLeft == bottomLeft && topRight == bottomRight) return upper;
        // The lower edge's colours are laid over the upper edge's, stronger towards the bottom.
        using (upper)
        using (var lower = SKShader.CreateLinearGradient(left, right, [bottomLeft, bottomRight], SKShaderTileMode.Clamp))
        using (var veil = SKShader.CreateLinearGradient(top, bottom, [SKColors.White.WithAlpha(0), SKColors.White], SKShaderTileMode.Clamp))
        using (var faded = SKShader.CreateBlend(SKBlendMode.DstIn, lower, veil))
            return SKShader.CreateBlend(SKBlendMode.SrcOver, upper, faded);
    }

    private void DrawSprites(SKCanvas canvas, TextBody body, float top)
    {
        foreach (var line in body.Lines)
        {
            float x = Left(line) + line.X, y = top + line.Baseline;
            for (int i = line.Start; i < line.End; i++)
            {
                var glyph = body.Glyphs[i];
                var part = body.Parts[glyph.Part];
                // Without an image nothing is drawn, but x still moves on below, so the rest of
                // the line keeps its place.
                if (part.Sprite is { Texture.Image: { } image } sprite)
                {
                    // Centred on the capital letters.
                    float em = _size * part.Style.Scale, height = em * TextBody.SpriteHeight, width = height * sprite.Size.X / sprite.Size.Y;
                    float middle = y - part.Style.Rise * _size - _look.Face.CapHeight * em / 2;
                    using var tint = part.Style.Color is { } color ? SKColorFilter.CreateBlendMode(color.ToSkia(), SKBlendMode.Modulate) : null;
                    using var paint = new SKPaint { ColorFilter = tint, Color = SKColors.White.WithAlpha((byte)(255 * part.Style.Alpha)) };
                    // The 0.04 is the left half of the 0.08 that TextBody added to the sprite's
                    // advance.
                    canvas.DrawPart(image, sprite.Source, SKRect.Create(x + 0.04f * em, middle - height / 2, width, height), paint);
                }
                x += glyph.Advance * _size;
            }
        }
    }
}
