using SkiaSharp;

namespace Engine;

/// <summary>Pixels that can be drawn: a decoded picture, or a surface that is written anew again and again.</summary>
public sealed class Texture : EngineObject, IDisposable
{
    private Texture(int width, int height) => (Width, Height) = (width, height);

    public string Name { get; set; } = "";
    public int Width { get; }
    public int Height { get; }

    /// <summary>Decodes PNG, JPEG or WebP. Refuses (nothing) what is no picture or has more pixels than allowed.</summary>
    public static Texture? Decode(ReadOnlySpan<byte> file, int maxPixels = 8192 * 8192) => throw new NotImplementedException();

    /// <summary>An empty picture for pixels that come from elsewhere.</summary>
    public static Texture Create(int width, int height) => new(width, height);

    /// <summary>Takes rows of BGRA pixels, the top row first.</summary>
    public void Update(ReadOnlySpan<byte> pixels, int bytesPerRow, bool opaque = false) => throw new NotImplementedException();

    public void Dispose() => IsDestroyed = true;
}
