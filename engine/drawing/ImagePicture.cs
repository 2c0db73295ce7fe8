/*
 * Turns the look of an image into something the painter can draw quickly. Show takes the look and
 * counts how often it came back unchanged. NeedsBaking uses that count, the scale and the look to
 * choose between drawing the pixels or a plain box directly and painting a picture once, which
 * Bake then arranges. Painting goes from shadow to fill to outline in whole window pixels, with
 * the box's top left corner at zero. The look is in interface units with y up, so lengths are
 * scaled and vertical offsets change sign on the way.
 */
using System.Numerics;
using SkiaSharp;

namespace Engine;

/// <summary>All that decides how an image looks, apart from its opacity.</summary>
internal readonly record struct ImageLook(Rect Box, Sprite? Sprite, bool Sliced, Color Tint, PanelStyle Style);

/// <summary>An image with its slices, corners, outline, gradient and shadow.</summary>
internal sealed class ImagePicture : BakedPicture
{
    private const int SteadyFrames = 2, TurnsInFrame = 8;
    private static long _turnsOf;
    private static int _turns;
    private ImageLook _look;
    /// <summary>
    /// Read from the texture only in Show, so new pixels go unnoticed until Show is called again.
    /// </summary>
    private SKImage? _pixels;
    private Vector2 _scale;
    private int _sameLooks;

    /// <summary>It will look different soon, so a picture of its own would be wasted.</summary>
    public bool ChangesOften;

    public ref readonly ImageLook Look => ref _look;
    public SKImage? Pixels => _pixels;

    public void Show(in ImageLook look)
    {
        // A texture that was written anew has other pixels under the same sprite.
        var pixels = look.Sprite?.Texture.Image;
        if (look == _look && pixels == _pixels)
        {
            _sameLooks++;
            return;
        }
        (_look, _pixels) = (look, pixels);
        _sameLooks = 0;
        Drop();
    }

    /// <summary>Whether it is worth a picture of its own: always for what takes several steps, else once it stays the same.</summary>
    public bool NeedsBaking(Vector2 scale, bool exact)
    {
        // These come before the other tests because the direct way draws only one rectangle or one
        // stretched piece of a texture. Corners are asked for separately, as IsRich leaves them
        // out.
        if (_look.Sliced || _look.Style.IsRich || _look.Style.CornerRadius > 0) return true;
        if (ChangesOften) return false;
        // A new scale starts the count again, so an image that is growing or shrinking is not
        // baked for each size in between.
        if (scale != _scale) (_scale, _sameLooks) = (scale, 0);
        if (!exact && _look.Sprite is { } large && Skia.IsReducedFar(large.Source.Size, _look.Box.Size * scale)) return true;
        // Untinted and with one texture pixel for each window pixel, a baked copy would gain
        // nothing: a sprite of 64 pixels in a box of 32 units at scale 2, for example.
        bool direct = _look.Tint == Color.White && _look.Sprite is { } sprite && scale == sprite.Source.Size / _look.Box.Size;
        // TakesTurn stands last because asking uses up a turn; a picture that already has its
        // image needs none.
        return !exact && !direct && _sameLooks >= SteadyFrames && (Image != null || TakesTurn());
    }

    /// <summary>All pictures of a new screen become steady in the same frame; those that can wait take turns.</summary>
    private static bool TakesTurn()
    {
        // The count is shared by all images and filled up by the first one that asks in a new
        // frame. Eight get a turn, the ninth has to draw directly and asks again later.
        if (_turnsOf != Time.FrameCount) (_turnsOf, _turns) = (Time.FrameCount, TurnsInFrame);
        return _turns-- > 0;
    }

    public override SKRect Area
    {
        get
        {
            var area = _look.Box.ToSkia();
            var style = _look.Style;
            if (style.ShadowColor.A > 0)
            {
                // Must cover what Bake paints, or the painter would skip an image whose shadow is
                // still in view. Blur 8 and spread 2 reach 14 units; an offset of (3, -4) makes
                // that 17 sideways and 18 up and down, on both sides for simplicity.
                float reach = style.ShadowBlur * 1.5f + style.ShadowSpread;
                area.Inflate(reach + MathF.Abs(style.ShadowOffset.X), reach + MathF.Abs(style.ShadowOffset.Y));
            }
            return area;
        }
    }

    /// <summary>
    /// Besides the scale, Bake depends on nothing else; whatever it reads in future belongs in here
    /// too.
    /// </summary>
    protected override object LookKey => (_look, _pixels);

    protected override SKImage? Bake(Vector2 scale, out Vector2 offset)
    {
        var box = _look.Box;
        var style = _look.Style;
        // Whole pixels keep the edges sharp wherever the picture is put.
        int width = (int)MathF.Max(1, MathF.Round(box.Width * scale.X)), height = (int)MathF.Max(1, MathF.Round(box.Height * scale.Y));
        var shadow = style.ShadowOffset * scale;
        float reach = style.ShadowColor.A > 0 ? style.ShadowBlur * 1.5f * scale.X + style.ShadowSpread * scale.X : -1;
        // Each side gets only the room its shadow needs. With a reach of 14 and an offset of (3,
        // -4) that is left 11, right 17, top 10 and bottom 18, since a negative y moves the shadow
        // down.
        int left = Margin(reach - shadow.X), right = Margin(reach + shadow.X), top = Margin(reach + shadow.Y), bottom = Margin(reach - shadow.Y);
        // Subtracting the margins puts the box, not the edge of its shadow, where the image
        // belongs. Max.Y is the upper edge, negated because pixels count downwards.
        offset = new Vector2(box.X * scale.X - left, -box.Max.Y * scale.Y - top);
        return Order(left + width + right, top + height + bottom, canvas =>
        {
            canvas.Translate(left, top);
            Draw(canvas, new SKRect(0, 0, width, height), scale);
        });
    }

    private static int Margin(float reach) => Math.Max(0, (int)MathF.Ceiling(reach));

    private void Draw(SKCanvas canvas, SKRect area, Vector2 scale)
    {
        var style = _look.Style;
        float radius = style.CornerRadius * scale.X;
        if (style.ShadowColor.A > 0)
        {
            // Skia wants a sigma, here half the blur. The margin of 1.5 times the blur is thus
            // three sigmas, beyond which hardly anything is visible.
            using var blur = style.ShadowBlur > 0 ? SKMaskFilter.CreateBlur(SKBlurStyle.Normal, style.ShadowBlur * scale.X / 2) : null;
            using var soft = new SKPaint { Color = style.ShadowColor.ToSkia(), IsAntialias = true, MaskFilter = blur };
            var shadow = area;
            float spread = style.ShadowSpread * scale.X;
            shadow.Inflate(spread, spread);
            shadow.Offset(style.ShadowOffset.X * scale.X, -style.ShadowOffset.Y * scale.Y);
            canvas.DrawRoundRect(shadow, radius + spread, radius + spread, soft);
        }
        if (_pixels != null) DrawSprite(canvas, area, radius, scale);
        else
        {
            using var gradient = style.GradientColor.A > 0 ? Gradient(area) : null;
            using var fill = new SKPaint { Color = _look.Tint.ToSkia(), IsAntialias = true, Shader = gradient };
            canvas.DrawRoundRect(area, radius, radius, fill);
        }
        if (style.OutlineWidth > 0)
        {
            float width = style.OutlineWidth * scale.X;
            using var line = new SKPaint { Color = style.OutlineColor.ToSkia(), IsAntialias = true, Style = SKPaintStyle.Stroke, StrokeWidth = width };
            // A stroke lies half on each side of its path, so the path moves inwards by half the
            // width. With width 4 and radius 10 it runs 2 pixels inside with radius 8, and its
            // outer edge meets the box.
            area.Inflate(-width / 2, -width / 2);
            canvas.DrawRoundRect(area, MathF.Max(0, radius - width / 2), MathF.Max(0, radius - width / 2), line);
        }
    }

    private SKShader Gradient(SKRect area)
    {
        float radians = _look.Style.GradientAngle * MathF.PI / 180;
        var along = new SKPoint(MathF.Sin(radians), -MathF.Cos(radians));
        // Half the box's extent along the direction, so the pure colours fall on the outermost
        // edges or corners. A box of 100 by 50 gets 50 at 90 degrees and about 53 at 45.
        float half = (MathF.Abs(area.Width * along.X) + MathF.Abs(area.Height * along.Y)) / 2;
        var from = new SKPoint(area.MidX - along.X * half, area.MidY - along.Y * half);
        var to = new SKPoint(area.MidX + along.X * half, area.MidY + along.Y * half);
        return SKShader.CreateLinearGradient(from, to, [_look.Tint.ToSkia(), _look.Style.GradientColor.ToSkia()], SKShaderTileMode.Clamp);
    }

    private void DrawSprite(SKCanvas canvas, SKRect area, float radius, Vector2 scale)
    {
        using var tint = _look.Tint == Color.White ? null : SKColorFilter.CreateBlendMode(_look.Tint.ToSkia(), SKBlendMode.Modulate);
        using var paint = new SKPaint { ColorFilter = tint };
        int before = canvas.Save();
        if (radius > 0)
        {
            using var corners = new SKRoundRect(area, radius);
            canvas.ClipRoundRect(corners, antialias: true);
        }
        if (_look.Sliced) DrawSlices(canvas, area, paint, scale);
        else canvas.DrawPart(_pixels!, _look.Sprite!.Source, area, paint);
        canvas.RestoreToCount(before);
    }

    private void DrawSlices(SKCanvas canvas, SKRect area, SKPaint paint, Vector2 scale)
    {
        // First the whole sprite at the window's scale: what is stretched in one direction stays sharp in the other.
        var sprite = _look.Sprite!;
        // Three pixels are the least that leave one each for both borders and the middle.
        int width = (int)MathF.Max(3, MathF.Round(sprite.Size.X * scale.X)), height = (int)MathF.Max(3, MathF.Round(sprite.Size.Y * scale.Y));
        using var surface = SKSurface.Create(Skia.PictureOf(width, height));
        surface.Canvas.DrawPart(_pixels!, sprite.Source, new SKRect(0, 0, width, height));
        using var whole = surface.Snapshot();
        Span<int> fromX = stackalloc int[4], fromY = stackalloc int[4], toX = stackalloc int[4], toY = stackalloc int[4];
        Cut(fromX, toX, width, area.Width, sprite.Border.Left * scale.X, sprite.Border.Right * scale.X);
        Cut(fromY, toY, height, area.Height, sprite.Border.Top * scale.Y, sprite.Border.Bottom * scale.Y);
        for (int y = 0; y < 3; y++)
            for (int x = 0; x < 3; x++)
            {
                var place = new SKRect(toX[x], toY[y], toX[x + 1], toY[y + 1]);
                // A strip can shrink to nothing when the borders fill the whole box.
                if (place.Width <= 0 || place.Height <= 0) continue;
                // A picture of its own, or the pixels beside it would run into the stretched parts.
                using var piece = whole.Subset(new SKRectI(fromX[x], fromY[y], fromX[x + 1], fromY[y + 1]));
                canvas.DrawImage(piece, place, Skia.Smooth, paint);
            }
    }

    /// <summary>Divides a length of the picture, and the length it is stretched to, into border, middle and border.</summary>
    private static void Cut(Span<int> from, Span<int> to, int length, float target, float first, float last)
    {
        // At least one pixel stays for the middle: length 20 with borders 6 and 18 is cut into 6,
        // 1 and 13.
        int start = Math.Clamp((int)MathF.Round(first), 0, length - 1), end = Math.Clamp((int)MathF.Round(last), 0, length - 1 - start);
        (from[0], from[1], from[2], from[3]) = (0, start, length - end, length);
        // Borders that do not fit side by side shrink together.
        float shrink = start + end > target ? target / (start + end) : 1;
        // Borders of 10 and 10 in a length of 15 shrink by 0.75, and both round to 8. Max then
        // keeps the second cut from falling before the first: 0, 8, 8, 15, with no middle.
        int goal = (int)target, middle = (int)MathF.Round(start * shrink);
        (to[0], to[1], to[2], to[3]) = (0, middle, Math.Max(middle, goal - (int)MathF.Round(end * shrink)), goal);
    }
}
