using System.Numerics;

namespace Source.Components.Layout;

/// <summary>Enlarges or shrinks its object as a whole until it is as high as its parent.</summary>
public sealed class ScaleFitter : Component
{
    public enum ScaleMode { ParentHeightControlsScale }

    public ScaleMode scaleMode;

    /// <summary>Added to the scale, for things that may stick out.</summary>
    public float overScale;

    protected override void OnEnable() => Fit();
    protected override void OnStart() => Fit();

    private void Fit()
    {
        if (Transform.Parent is Box { Size.Y: > 0 } parent && Box.Size.Y > 0) Transform.LocalScale = new Vector3(parent.Size.Y / Box.Size.Y + overScale);
    }
}
