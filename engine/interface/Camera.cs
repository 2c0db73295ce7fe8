using System.Numerics;

namespace Engine;

/// <summary>Looks at a part of the world. One base camera carries an ordered stack of overlay cameras.</summary>
public sealed class Camera : Component
{
    /// <summary>The cameras that are drawn over this one, the last on top.</summary>
    public List<Camera> Overlays { get; } = [];

    /// <summary>Width divided by height of what it shows.</summary>
    public float Aspect => Display.Size.X / Display.Size.Y;

    /// <summary>From the world to pixels of the window, origin at the lower left.</summary>
    public Vector2 WorldToScreen(Vector2 world) =>
        (world - Center) * Display.Scale + new Vector2(Display.PixelWidth, Display.PixelHeight) / 2;

    public Vector2 ScreenToWorld(Vector2 pixel) =>
        (pixel - new Vector2(Display.PixelWidth, Display.PixelHeight) / 2) / Display.Scale + Center;

    private Vector2 Center => new(Transform.Position.X, Transform.Position.Y);
}
