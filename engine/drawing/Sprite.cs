using System.Numerics;

namespace Engine;

/// <summary>A named piece of a texture as the interface uses it.</summary>
/// <param name="source">The piece in pixels of the texture, origin at the upper left.</param>
/// <param name="pixelsPerUnit">2 for pictures made at double resolution.</param>
/// <param name="border">Parts along the edges that keep their size when the sprite is stretched, in interface units.</param>
public sealed class Sprite(string name, Texture texture, Rect source, float pixelsPerUnit = 1, Edges border = default, Vector2? pivot = null) : EngineObject
{
    /// <summary>The whole texture as one sprite.</summary>
    public Sprite(string name, Texture texture, float pixelsPerUnit = 1)
        : this(name, texture, new Rect(0, 0, texture.Width, texture.Height), pixelsPerUnit) { }

    public string Name { get; set; } = name;
    public Texture Texture { get; private set; } = texture;
    public Rect Source { get; private set; } = source;
    public float PixelsPerUnit { get; private set; } = pixelsPerUnit;
    public Edges Border { get; private set; } = border;

    /// <summary>From 0,0 (lower left) to 1,1 (upper right).</summary>
    public Vector2 Pivot { get; private set; } = pivot ?? new Vector2(0.5f, 0.5f);

    /// <summary>Its natural size in interface units.</summary>
    public Vector2 Size => Source.Size / PixelsPerUnit;

    /// <summary>Shows another picture from now on, wherever it is seen: for one that came late.</summary>
    public void Become(Sprite other)
    {
        (Texture, Source, PixelsPerUnit, Border, Pivot) = (other.Texture, other.Source, other.PixelsPerUnit, other.Border, other.Pivot);
        foreach (var scene in Scene.Loaded)
            foreach (var image in scene.FindAll<Image>(includeInactive: false))
                if (image.Sprite == this) Layout.MarkForRebuild(image.SceneObject);
        Redraw.Request();
    }

    public override string ToString() => Name;
}
