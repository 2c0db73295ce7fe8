namespace Engine;

/// <summary>Blurs everything that lies behind its box, as a popup does with the screen below.</summary>
public sealed class Frost : Graphic
{
    private FrostPicture? _picture;
    private float _blur = 7;

    /// <summary>In interface units.</summary>
    [Authored] public float Blur { get => _blur; set => Redraw.Set(ref _blur, value); }

    protected internal override void Draw(Painter painter) => painter.Draw(_picture ??= new FrostPicture(), Box.Rect, Color, _blur);

    protected override void OnDisable()
    {
        base.OnDisable();
        _picture?.Dispose();
        _picture = null;
    }
}
