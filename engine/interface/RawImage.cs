namespace Engine;

/// <summary>A whole texture stretched over its box, such as a web page or a downloaded portrait.</summary>
public class RawImage : Graphic
{
    private Texture? _texture;

    [Authored] public Texture? Texture { get => _texture; set => SetSized(ref _texture, value); }

    public override float PreferredWidth => Texture?.Width ?? 0;
    public override float PreferredHeight(float width) => Texture?.Height ?? 0;

    protected internal override void Draw(Painter painter)
    {
        if (_texture.IsAlive()) painter.DrawTexture(_texture, Box.Rect, Color, Material);
    }
}
