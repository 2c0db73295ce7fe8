using System.Globalization;
using System.Security.Cryptography;
using System.Text;
using SkiaSharp;

namespace ContentBuild.Art;

/// <summary>One picture that players can see: where it is found, how large it is, and what it is drawn from.</summary>
/// <param name="Address">Path below the content folder (or below the skin's), lower case, without extension; for a sprite its sheet.</param>
/// <param name="Sprite">Name inside the sheet, or empty for a picture of its own.</param>
/// <param name="Skin">The skin that this version belongs to, or empty for the one that every skin shares.</param>
/// <param name="Size">Size in points; a point is a pixel at 1280x720.</param>
/// <param name="Cut">Widths of the edges that keep their size when the picture is stretched: left, top, right, bottom.</param>
/// <param name="Layers">Vector files, drawn one over the other.</param>
/// <param name="Badge">Short text on a green burst in the lower right corner, or empty.</param>
public sealed record Picture(string Address, string Sprite, string Skin, SKSize Size, SKRect Cut, IReadOnlyList<Layer> Layers, string Badge)
{
    /// <summary>Changes when the picture would look different; <paramref name="extra"/> carries what the caller adds, such as the scale.</summary>
    public string Hash(string extra = "")
    {
        using var hash = IncrementalHash.CreateHash(HashAlgorithmName.SHA256);
        hash.AppendData(Encoding.UTF8.GetBytes(FormattableString.Invariant($"{Size}|{Cut}|{Badge}|{extra}")));
        foreach (var layer in Layers)
        {
            hash.AppendData(Encoding.UTF8.GetBytes(FormattableString.Invariant($"{layer.Area}|{layer.Opacity}|{layer.Shadow}|{string.Join('|', layer.Place.Values.Select(value => value.ToString(CultureInfo.InvariantCulture)))}")));
            hash.AppendData(File.ReadAllBytes(layer.File));
        }
        return Convert.ToHexStringLower(hash.GetHashAndReset());
    }

    /// <summary>The picture in pixels, <paramref name="scale"/> pixels a point, with premultiplied alpha.</summary>
    public SKBitmap Draw(float scale, string fontFolder)
    {
        var bitmap = new SKBitmap(new SKImageInfo((int)MathF.Ceiling(Size.Width * scale), (int)MathF.Ceiling(Size.Height * scale), SKColorType.Bgra8888));
        using var canvas = new SKCanvas(bitmap);
        canvas.Clear(SKColors.Transparent);
        if (Size.Width < 1024)
        {
            Draw(canvas, scale, fontFolder);
            return bitmap;
        }
        // Wide dark gradients show steps in eight bits; they are drawn finer and then dithered.
        using var fine = new SKBitmap(bitmap.Info.WithColorType(SKColorType.RgbaF16));
        using (var fineCanvas = new SKCanvas(fine))
        {
            fineCanvas.Clear(SKColors.Transparent);
            Draw(fineCanvas, scale, fontFolder);
        }
        using var dither = new SKPaint { IsDither = true };
        canvas.DrawBitmap(fine, 0, 0, SKSamplingOptions.Default, dither);
        return bitmap;
    }

    private void Draw(SKCanvas canvas, float scale, string fontFolder)
    {
        canvas.Scale(scale);
        var area = new SKRect(0, 0, Size.Width, Size.Height);
        foreach (var layer in Layers)
        {
            var place = layer.Area.IsEmpty ? area : layer.Area;
            canvas.Save();
            canvas.Concat(layer.Place);
            if (layer.Shadow)
            {
                using var shadow = SKImageFilter.CreateDropShadow(0, place.Width * 0.07f, place.Width * 0.05f, place.Width * 0.05f, new SKColor(6, 2, 20, 140));
                using var paint = new SKPaint { ImageFilter = shadow };
                canvas.SaveLayer(paint);
            }
            canvas.Draw(layer.File, place, layer.Opacity);
            canvas.Restore();
            if (layer.Shadow)
                canvas.Restore();
        }
        if (Badge != "")
            DrawBadge(canvas, area, Fonts.Load(fontFolder, "Sansita-800"));
    }

    private void DrawBadge(SKCanvas canvas, SKRect area, SKTypeface face)
    {
        var radius = area.Width * 0.31f;
        var centre = new SKPoint(area.Right - radius, area.Bottom - radius);
        using var outline = new SKPathBuilder();
        for (var i = 0; i < 24; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.PI / 12);
            var reach = radius * (i % 2 == 0 ? 0.97f : 0.84f);
            var corner = new SKPoint(centre.X + cos * reach, centre.Y + sin * reach);
            if (i == 0)
                outline.MoveTo(corner);
            else
                outline.LineTo(corner);
        }
        outline.Close();
        using var burst = outline.Detach();
        using var paint = new SKPaint { IsAntialias = true, StrokeJoin = SKStrokeJoin.Round };
        paint.Style = SKPaintStyle.StrokeAndFill;
        paint.StrokeWidth = radius * 0.2f;
        paint.Color = SKColor.Parse("#1A0A30");
        canvas.DrawPath(burst, paint);
        paint.StrokeWidth = radius * 0.1f;
        paint.Color = SKColor.Parse("#F6C158");
        canvas.DrawPath(burst, paint);
        paint.Style = SKPaintStyle.Fill;
        paint.Color = SKColor.Parse("#0B7A5B");
        canvas.DrawPath(burst, paint);

        using var font = new SKFont(face, radius * 1.05f) { Edging = SKFontEdging.Antialias };
        font.Size *= Math.Min(1, radius * 1.5f / font.MeasureText(Badge));
        paint.Color = SKColors.White;
        canvas.DrawText(Badge, centre.X, centre.Y + font.Size * 0.34f, SKTextAlign.Center, font, paint);
    }
}
