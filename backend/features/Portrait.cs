using Backend.Core;
using SkiaSharp;

namespace Backend.Features;

/// <summary>Makes a portrait of whatever picture a client sends: small, square, upright, and without what the camera wrote into the file.</summary>
internal static class Portrait
{
    private const int Side = 256, Quality = 90;
    private const long MostPixels = 50_000_000;

    /// <summary>Slow for large pictures: players must not wait for it.</summary>
    public static byte[] Make(string base64)
    {
        var bytes = new byte[base64.Length];
        if (!Convert.TryFromBase64String(base64, bytes, out var length)) throw NoPicture();
        using var data = SKData.CreateCopy(bytes.AsSpan(0, length));
        // A few bytes can promise a picture that fills the memory, so its size is known before it is decoded.
        using var codec = SKCodec.Create(data) ?? throw NoPicture();
        if ((long)codec.Info.Width * codec.Info.Height > MostPixels) throw NoPicture();
        using var picture = new SKBitmap(codec.Info.Width, codec.Info.Height, SKColorType.Rgba8888, SKAlphaType.Premul);
        if (codec.GetPixels(picture.Info, picture.GetPixels()) != SKCodecResult.Success) throw NoPicture();

        var side = Math.Min(picture.Width, picture.Height);
        var size = Math.Min(side, Side);
        using var portrait = new SKBitmap(size, size, SKColorType.Rgba8888, SKAlphaType.Opaque);
        using var canvas = new SKCanvas(portrait);
        canvas.Clear(SKColors.White);
        canvas.Concat(Upright(codec.EncodedOrigin, (float)size / side, size / 2f));
        using var image = SKImage.FromBitmap(picture);
        canvas.DrawImage(image, -picture.Width / 2f, -picture.Height / 2f, new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
        using var file = portrait.Encode(SKEncodedImageFormat.Jpeg, Quality);
        return file.ToArray();
    }

    /// <summary>Cameras only note how they were held: mirrored, turned, or lying on a side.</summary>
    private static SKMatrix Upright(SKEncodedOrigin origin, float scale, float middle)
    {
        var x = origin is SKEncodedOrigin.TopRight or SKEncodedOrigin.BottomRight or SKEncodedOrigin.RightTop or SKEncodedOrigin.RightBottom ? -scale : scale;
        var y = origin is SKEncodedOrigin.BottomRight or SKEncodedOrigin.BottomLeft or SKEncodedOrigin.RightBottom or SKEncodedOrigin.LeftBottom ? -scale : scale;
        return origin >= SKEncodedOrigin.LeftTop ? new SKMatrix(0, x, middle, y, 0, middle, 0, 0, 1) : new SKMatrix(x, 0, middle, 0, y, middle, 0, 0, 1);
    }

    private static Refusal NoPicture() => new(Refusal.BadRequest, "This is no picture.");
}
