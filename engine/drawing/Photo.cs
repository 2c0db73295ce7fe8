using SkiaSharp;

namespace Engine;

/// <summary>A picture that the player brings along, upright and small enough to work with.</summary>
public sealed class Photo : IDisposable
{
    private const int LargestFile = 20_000_000, LargestSide = 1600;
    private const long MostPixels = 50_000_000;

    private readonly SKBitmap _pixels;

    static Photo() => Skia.Prepare();

    private Photo(SKBitmap pixels) => _pixels = pixels;

    public int Width => _pixels.Width;
    public int Height => _pixels.Height;

    /// <summary>Reads any picture that the drawing library knows, on any thread; none for all else, and for what is too large.</summary>
    public static Photo? Read(string path)
    {
        // Nothing is decoded before its size is known to be harmless.
        if (new FileInfo(path) is not { Exists: true, Length: > 0 and <= LargestFile }) return null;
        using var data = SKData.CreateCopy(File.ReadAllBytes(path));
        using var codec = SKCodec.Create(data);
        if (codec == null || (long)codec.Info.Width * codec.Info.Height > MostPixels) return null;
        using var raw = new SKBitmap(new SKImageInfo(codec.Info.Width, codec.Info.Height, SKColorType.Bgra8888, SKAlphaType.Premul));
        if (codec.GetPixels(raw.Info, raw.GetPixels()) != SKCodecResult.Success) return null;
        return new Photo(Upright(raw, codec.EncodedOrigin));
    }

    /// <summary>Cameras only note how they were held.</summary>
    private static SKBitmap Upright(SKBitmap raw, SKEncodedOrigin origin)
    {
        float scale = Math.Min(1, (float)LargestSide / Math.Max(raw.Width, raw.Height));
        int width = Math.Max(1, (int)(raw.Width * scale)), height = Math.Max(1, (int)(raw.Height * scale));
        bool lies = origin >= SKEncodedOrigin.LeftTop;
        var upright = new SKBitmap(lies ? height : width, lies ? width : height);
        using var canvas = new SKCanvas(upright);
        canvas.Clear(SKColors.White);
        canvas.Translate(upright.Width / 2f, upright.Height / 2f);
        var (turn, mirrored) = origin switch
        {
            SKEncodedOrigin.TopRight => (0, true),
            SKEncodedOrigin.BottomRight => (180, false),
            SKEncodedOrigin.BottomLeft => (180, true),
            SKEncodedOrigin.LeftTop => (90, true),
            SKEncodedOrigin.RightTop => (90, false),
            SKEncodedOrigin.RightBottom => (270, true),
            SKEncodedOrigin.LeftBottom => (270, false),
            _ => (0, false),
        };
        // The mirror stands before the turn: it swaps left and right of the finished picture.
        if (mirrored) canvas.Scale(-1, 1);
        canvas.RotateDegrees(turn);
        using var image = SKImage.FromBitmap(raw);
        canvas.DrawImage(image, new SKRect(-width / 2f, -height / 2f, width / 2f, height / 2f), new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
        return upright;
    }

    public Texture ToTexture()
    {
        using var file = _pixels.Encode(SKEncodedImageFormat.Png, 100);
        return Texture.Decode(file.AsSpan())!;
    }

    /// <summary>A square part as a JPEG file, without anything that the camera wrote.</summary>
    /// <param name="left">In pixels from the left and from the top, like <paramref name="top"/>.</param>
    public byte[] CutSquare(float left, float top, float side, int size, int quality)
    {
        using var square = new SKBitmap(size, size);
        using var canvas = new SKCanvas(square);
        canvas.Clear(SKColors.White);
        using var image = SKImage.FromBitmap(_pixels);
        canvas.DrawImage(image, new SKRect(left, top, left + side, top + side), new SKRect(0, 0, size, size), new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
        using var file = square.Encode(SKEncodedImageFormat.Jpeg, quality);
        return file.ToArray();
    }

    public void Dispose() => _pixels.Dispose();
}
