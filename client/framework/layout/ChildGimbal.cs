using System.Numerics;

namespace Source.Components.UI;

/// <summary>Stays upright, or in its place, while its parent turns and moves.</summary>
public sealed class ChildGimbal : Component
{
    /// <summary>Its own parent when nothing else is said.</summary>
    public Transform? parent;
    public bool movement, rotation = true;

    private Vector3 _position, _rotation;

    public Transform? Parent
    {
        get => parent;
        set
        {
            parent = value;
            Remember();
        }
    }

    protected override void OnEnable()
    {
        parent ??= Transform.Parent;
        Remember();
    }

    protected override void OnLateFrame()
    {
        if (parent is not { SceneObject.IsDestroyed: false }) return;
        if (movement && Vector3.Distance(parent.LocalPosition, _position) >= 0.00001f)
        {
            Transform.LocalPosition += _position - parent.LocalPosition;
            _position = parent.LocalPosition;
        }
        if (rotation && parent.Rotation != _rotation)
        {
            Transform.Rotation += _rotation - parent.Rotation;
            _rotation = parent.Rotation;
        }
    }

    private void Remember()
    {
        if (parent != null) (_position, _rotation) = (parent.LocalPosition, parent.Rotation);
    }
}
