using System.Numerics;

namespace Engine;

/// <summary>Sliced keeps the sprite's borders at their size; Filled shows a part from the left, as progress bars do.</summary>
public enum ImageMode { Simple, Sliced, Filled }

/// <summary>A sprite in a box; without one a plain coloured panel. Corners, outline and shadow work with both.</summary>
public class Image : Graphic
{
    private readonly ImagePicture _picture = new();
    private Sprite? _sprite;
    private ImageMode _mode;
    private float _fill = 1;
    private bool _keepAspect;
    private PanelStyle _style;

    [Authored] public Sprite? Sprite { get => _sprite; set => SetSized(ref _sprite, value); }
    [Authored] public ImageMode Mode { get => _mode; set => Redraw.Set(ref _mode, value); }

    /// <summary>In mode Filled, the part that is drawn: 0 to 1.</summary>
    [Authored] public float FillAmount { get => _fill; set => Redraw.Set(ref _fill, Math.Clamp(value, 0, 1)); }
    [Authored] public bool KeepAspect { get => _keepAspect; set => Redraw.Set(ref _keepAspect, value); }

    /// <summary>Spares the work that pays only for images that stay as they are. For those that play a sprite sheet while they fly.</summary>
    public bool ChangesOften { get => _picture.ChangesOften; set => _picture.ChangesOften = value; }

    /// <summary>The panel's looks as one value; the properties below are its parts.</summary>
    public PanelStyle Style { get => _style; set => Redraw.Set(ref _style, value); }

    [Authored] public float CornerRadius { get => _style.CornerRadius; set => Style = _style with { CornerRadius = value }; }
    [Authored] public float OutlineWidth { get => _style.OutlineWidth; set => Style = _style with { OutlineWidth = value }; }
    [Authored] public Color OutlineColor { get => _style.OutlineColor; set => Style = _style with { OutlineColor = value }; }
    [Authored] public Color GradientColor { get => _style.GradientColor; set => Style = _style with { GradientColor = value }; }
    [Authored] public float GradientAngle { get => _style.GradientAngle; set => Style = _style with { GradientAngle = value }; }
    [Authored] public Color ShadowColor { get => _style.ShadowColor; set => Style = _style with { ShadowColor = value }; }
    [Authored] public Vector2 ShadowOffset { get => _style.ShadowOffset; set => Style = _style with { ShadowOffset = value }; }
    [Authored] public float ShadowBlur { get => _style.ShadowBlur; set => Style = _style with { ShadowBlur = value }; }
    [Authored] public float ShadowSpread { get => _style.ShadowSpread; set => Style = _style with { ShadowSpread = value }; }

    protected override void OnDestroy() => _picture.Leave();

    public override float PreferredWidth => Sprite?.Size.X ?? 0;
    public override float PreferredHeight(float width) => Sprite?.Size.Y ?? 0;

    /// <summary>Makes the box as large as the sprite.</summary>
    public void SetNativeSize()
    {
        if (Sprite != null) Box.Size = Sprite.Size;
    }

    protected internal override void Draw(Painter painter)
    {
        Refresh();
        painter.Draw(_picture, Color, Material, _mode == ImageMode.Filled ? _fill : 1);
    }

    /// <summary>Lets what follows show only where this image is.</summary>
    internal void BeginMask(Painter painter)
    {
        Refresh();
        if (Sprite == null) painter.BeginMask(Box.Rect, CornerRadius);
        else painter.BeginMask(_picture);
    }

    private void Refresh()
    {
        var sprite = _sprite.IsAlive() ? _sprite : null;
        var box = Box.Rect;
        if (_keepAspect && sprite != null)
        {
            var size = sprite.Size * MathF.Min(box.Width / sprite.Size.X, box.Height / sprite.Size.Y);
            box = new Rect(box.Min + (box.Size - size) * Box.Pivot, size);
        }
        bool sliced = _mode != ImageMode.Simple && sprite != null && sprite.Border != default;
        _picture.Show(new ImageLook(box, sprite, sliced, Color with { A = 1 }, _style));
    }
}
