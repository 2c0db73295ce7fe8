using SkiaSharp;

namespace Engine;

/// <summary>Pixels that can be drawn: a decoded picture, or a surface that is written anew again and again.</summary>
public sealed class Texture : EngineObject, IDisposable
{
    private readonly SKBitmap _pixels;

    static Texture() => Skia.Prepare();

    private Texture(SKBitmap pixels) => _pixels = pixels;

    public string Name { get; set; } = "";
    public int Width => _pixels.Width;
    public int Height => _pixels.Height;

    /// <summary>The pixels as the drawing library wants them; another object after every change.</summary>
    internal SKImage? Image { get; private set; }

    /// <summary>Decodes PNG, JPEG or WebP, on any thread. Nothing for what is no picture or has more pixels than allowed.</summary>
    public static Texture? Decode(ReadOnlySpan<byte> file, int maxPixels = 8192 * 8192)
    {
        using var data = SKData.CreateCopy(file);
        using var codec = SKCodec.Create(data);
        if (codec == null || (long)codec.Info.Width * codec.Info.Height > maxPixels) return null;
        var info = new SKImageInfo(codec.Info.Width, codec.Info.Height, SKColorType.Bgra8888, SKAlphaType.Premul);
        var pixels = new SKBitmap(info);
        // A cut-off file still gives the part that arrived; better than nothing for a portrait.
        if (codec.GetPixels(info, pixels.GetPixels()) is not (SKCodecResult.Success or SKCodecResult.IncompleteInput))
        {
            pixels.Dispose();
            return null;
        }
        pixels.SetImmutable();
        return new Texture(pixels) { Image = SKImage.FromBitmap(pixels) };
    }

    /// <summary>A picture for pixels that come from elsewhere. It draws nothing until they do.</summary>
    public static Texture Create(int width, int height) =>
        new(new SKBitmap(new SKImageInfo(width, height, SKColorType.Bgra8888, SKAlphaType.Premul)));

    /// <summary>What it shows now, for as long as you like.</summary>
    public Texture Copy()
    {
        var copy = Create(Width, Height);
        if (Image != null) copy.Update(_pixels.GetPixelSpan(), _pixels.RowBytes, Image.AlphaType == SKAlphaType.Opaque);
        return copy;
    }

    /// <summary>Takes rows of BGRA pixels with premultiplied alpha, the top row first.</summary>
    public unsafe void Update(ReadOnlySpan<byte> pixels, int bytesPerRow, bool opaque = false)
    {
        ObjectDisposedException.ThrowIf(IsDestroyed, this);
        if (_pixels.IsImmutable) throw new InvalidOperationException($"Texture '{Name}' was decoded from a file and cannot change.");
        int row = Width * 4;
        byte* target = (byte*)_pixels.GetPixels();
        for (int y = 0; y < Height; y++) pixels.Slice(y * bytesPerRow, row).CopyTo(new Span<byte>(target + y * _pixels.RowBytes, row));
        Image?.Dispose();
        Image = SKImage.FromPixels(_pixels.Info.WithAlphaType(opaque ? SKAlphaType.Opaque : SKAlphaType.Premul), (nint)target, _pixels.RowBytes);
        Redraw.Request();
    }

    public void Dispose()
    {
        if (IsDestroyed) return;
        IsDestroyed = true;
        Image?.Dispose();
        Image = null;
        _pixels.Dispose();
        Redraw.Request();
    }

    public override string ToString() => Name;
}
