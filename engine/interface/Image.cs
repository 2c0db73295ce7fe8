using System.Numerics;

namespace Engine;

public enum ImageMode { Simple, Sliced, Filled }

/// <summary>A sprite in a box; without one a plain coloured panel with the looks that panels have.</summary>
public class Image : Graphic
{
    private Sprite? _sprite;
    private ImageMode _mode;
    private float _fill = 1;
    private bool _keepAspect;

    [Authored] public Sprite? Sprite { get => _sprite; set => Set(ref _sprite, value); }
    [Authored] public ImageMode Mode { get => _mode; set => Set(ref _mode, value); }

    /// <summary>In mode Filled, the part that is drawn, from the left: 0 to 1.</summary>
    [Authored] public float FillAmount { get => _fill; set => Set(ref _fill, Math.Clamp(value, 0, 1)); }
    [Authored] public bool KeepAspect { get => _keepAspect; set => Set(ref _keepAspect, value); }

    public void SetNativeSize()
    {
        if (Sprite != null) Box.Size = Sprite.Size;
    }

    protected internal override void Draw(Painter painter) { }
}
