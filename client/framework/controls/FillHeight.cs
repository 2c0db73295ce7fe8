using System.Numerics;

namespace Source.Components.Common;

/// <summary>Enlarges a box that was drawn for one height until it fills its parent; wider parents show more of it.</summary>
public sealed class FillHeight : LayoutController
{
    /// <summary>What the box was drawn for.</summary>
    public float height = 100;

    /// <summary>Beyond this factor the box gets room above and below instead.</summary>
    public float largest = 2;

    protected override void Arrange(int axis)
    {
        if (Box.Parent is not Box { Size.Y: > 0 } parent) return;
        float scale = Math.Min(parent.Size.Y / height, largest);
        (Box.AnchorMin, Box.AnchorMax, Box.AnchoredPosition) = (Vector2.Zero, Vector2.One, Vector2.Zero);
        Box.LocalScale = new Vector3(scale, scale, 1);
        Box.Size = parent.Size / scale;
    }
}
