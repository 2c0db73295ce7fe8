using SkiaSharp;

namespace Engine;

/// <summary>Many copies of one small picture, drawn in one call.</summary>
internal sealed class ParticleBatch(bool additive)
{
    private readonly SKPaint _paint = new() { BlendMode = additive ? SKBlendMode.Plus : SKBlendMode.SrcOver };
    private SKRect[] _sources = [];
    private SKRotationScaleMatrix[] _places = [];
    private SKColor[] _colors = [];
    private int _count;

    public SKImage? Image { get; private set; }
    public int Version { get; private set; }
    public SKRect Area { get; private set; }

    public void Begin(Sprite sprite, int count)
    {
        Image = sprite.Texture.Image;
        Version++;
        _count = 0;
        Area = SKRect.Empty;
        var source = sprite.Source;
        var from = SKRect.Create(source.X, source.Y, source.Width, source.Height);
        // The library draws whole arrays, so they grow in large steps and what is left over stays invisible.
        if (count > _places.Length)
        {
            int room = (int)System.Numerics.BitOperations.RoundUpToPowerOf2((uint)Math.Max(count, 32));
            (_sources, _places, _colors) = (new SKRect[room], new SKRotationScaleMatrix[room], new SKColor[room]);
        }
        if (_sources.Length > 0 && _sources[0] != from) Array.Fill(_sources, from);
    }

    /// <param name="size">Width in local units; x and y are the middle, y down.</param>
    public void Add(float x, float y, float size, float radians, Color color)
    {
        float width = _sources[0].Width, height = _sources[0].Height;
        _places[_count] = SKRotationScaleMatrix.Create(size / width, radians, x, y, width / 2, height / 2);
        _colors[_count++] = color.ToSkia();
        float reach = size * 0.71f * Math.Max(1, height / width);
        var area = new SKRect(x - reach, y - reach, x + reach, y + reach);
        Area = _count == 1 ? area : SKRect.Union(Area, area);
    }

    public void End()
    {
        for (int i = _count; i < _places.Length; i++) (_places[i], _colors[i]) = (default, SKColors.Empty);
    }

    public void Draw(SKCanvas canvas)
    {
        if (_count > 0) canvas.DrawAtlas(Image!, _sources, _places, _colors, SKBlendMode.Modulate, Skia.Smooth, _paint);
    }
}
