namespace Engine;

/// <summary>A whole texture stretched over its box, such as a web page or a downloaded portrait.</summary>
public sealed class RawImage : Graphic
{
    private Texture? _texture;

    [Authored] public Texture? Texture { get => _texture; set => Set(ref _texture, value); }

    protected internal override void Draw(Painter painter) { }
}
