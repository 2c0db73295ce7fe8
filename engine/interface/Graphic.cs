using System.Numerics;

namespace Engine;

/// <summary>Something visible in a box: an image, a text, a shape.</summary>
public abstract class Graphic : Component
{
    private Color _color = Color.White;
    private Material? _material;

    [Authored] public Color Color { get => _color; set => Redraw.Set(ref _color, value); }

    /// <summary>Nothing stands for the plain look.</summary>
    [Authored] public Material? Material { get => _material; set => Redraw.Set(ref _material, value); }

    /// <summary>Whether the pointer can hit it; else the pointer reaches what lies behind.</summary>
    [Authored]
    public bool HitTarget { get; set; } = true;

    /// <summary>The width it would like to have, for layout.</summary>
    public virtual float PreferredWidth => 0;

    /// <summary>The height it would like to have when it is that wide, for layout.</summary>
    public virtual float PreferredHeight(float width) => 0;

    /// <summary>Whether a point of the world lies on it.</summary>
    public virtual bool Contains(Vector2 world) => Box.Contains(world);

    protected internal abstract void Draw(Painter painter);

    protected override void OnEnable() => Redraw.Request();
    protected override void OnDisable() => Redraw.Request();

    /// <summary>For values on which the preferred size depends.</summary>
    protected void SetSized<T>(ref T field, T value)
    {
        if (Redraw.Set(ref field, value) && IsActiveAndEnabled) Layout.MarkForRebuild(SceneObject);
    }
}
