using System.Numerics;

namespace Engine;

/// <summary>Looks at a part of the world. One base camera carries an ordered stack of overlay cameras.</summary>
public sealed class Camera : Component
{
    private static readonly List<Camera> Shown = [];

    /// <summary>The cameras over this one, the last on top. It decides between canvases of the same order.</summary>
    public List<Camera> Overlays { get; } = [];

    /// <summary>From the world to pixels of the window, origin at the lower left.</summary>
    public Vector2 WorldToScreen(Vector2 world) => Display.WorldToScreen(world, Center);

    public Vector2 ScreenToWorld(Vector2 pixel) => Display.ScreenToWorld(pixel, Center);

    private Vector2 Center => new(Transform.Position.X, Transform.Position.Y);

    /// <summary>0 for a base camera, from 1 up for those over it. What has no camera lies over all others.</summary>
    internal static int LevelOf(Camera? camera)
    {
        if (camera == null) return int.MaxValue;
        foreach (var other in Shown)
            if (other.Overlays.IndexOf(camera) is >= 0 and var place) return place + 1;
        return 0;
    }

    protected override void OnEnable()
    {
        Shown.Add(this);
        Redraw.Request();
    }

    protected override void OnDisable()
    {
        Shown.Remove(this);
        Redraw.Request();
    }
}
