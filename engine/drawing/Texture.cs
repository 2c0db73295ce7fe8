using SkiaSharp;

namespace Engine;

/// <summary>Pixels that can be drawn: a decoded picture, or a surface that is written anew again and again.</summary>
public sealed class Texture : EngineObject, IDisposable
{
    /// <summary>What was on the screen so lately may come back at any moment.</summary>
    private const int SeenLately = 5;

    private const int MostPixels = 8192 * 8192;

    private readonly Lock _gate = new();
    private SKBitmap _pixels;
    private SKImage? _image;
    private Func<SKData>? _file;
    private volatile bool _rests;
    private int _lastUse;

    static Texture() => Skia.Prepare();

    private Texture(SKBitmap pixels) => (_pixels, Width, Height) = (pixels, pixels.Width, pixels.Height);

    public string Name { get; set; } = "";
    public int Width { get; }
    public int Height { get; }

    /// <summary>The pixels as the drawing library wants them; another object after every change.</summary>
    internal SKImage? Image
    {
        get
        {
            _lastUse = BakedPicture.Frame;
            if (_rests) Wake();
            return _image;
        }
        private set => _image = value;
    }

    /// <summary>Decodes a file that can be read again at any time, so that the picture may rest between two uses.</summary>
    internal static Texture? Decode(Func<SKData> file)
    {
        using var data = file();
        var texture = Decode(data, MostPixels);
        texture?._file = file;
        return texture;
    }

    /// <summary>Whether its pixels are out of memory.</summary>
    public bool Rests => _rests;

    /// <summary>Gives the memory of its pixels back, unless it was seen just now. Whoever draws it again finds them there.</summary>
    public void Rest()
    {
        if (_file == null || BakedPicture.Frame - _lastUse < SeenLately) return;
        lock (_gate)
        {
            if (_rests || IsDestroyed) return;
            _rests = true;
            var (image, pixels) = (_image, _pixels);
            _image = null;
            // After a look round there are many at once, and no frame waits until the system has all their memory.
            Task.Run(() =>
            {
                image?.Dispose();
                pixels.Dispose();
            });
        }
    }

    /// <summary>Reads the pixels again, on any thread: whoever knows that they will be needed spares the frame that shows them the time.</summary>
    public void Wake()
    {
        lock (_gate)
        {
            if (!_rests || IsDestroyed) return;
            _lastUse = BakedPicture.Frame;
            try
            {
                using var data = _file!();
                if (Decode(data, MostPixels) is { } again) (_pixels, _image) = (again._pixels, again._image);
            }
            catch (Exception e) when (e is IOException or ObjectDisposedException)
            {
                LogConsole.Error(e, $"The picture {Name} is gone");
            }
            // Only now: whoever asks meanwhile waits at the gate.
            _rests = false;
        }
    }

    /// <summary>Decodes PNG, JPEG or WebP, on any thread. Nothing for what is no picture or has more pixels than allowed.</summary>
    public static Texture? Decode(ReadOnlySpan<byte> file, int maxPixels = MostPixels)
    {
        using var data = SKData.CreateCopy(file);
        return Decode(data, maxPixels);
    }

    private static Texture? Decode(SKData data, int maxPixels)
    {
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
        lock (_gate)
        {
            if (IsDestroyed) return;
            IsDestroyed = true;
            _image?.Dispose();
            _image = null;
            _pixels.Dispose();
        }
        Redraw.Request();
    }

    public override string ToString() => Name;
}
