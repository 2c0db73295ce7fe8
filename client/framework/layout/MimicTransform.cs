using System.Numerics;

namespace Source.Components.Layout;

/// <summary>Does what another object does: every step and every turn of it once more.</summary>
public sealed class MimicTransform : Component
{
    /// <summary>Its own parent when nothing else is said.</summary>
    public Transform? parent;
    public bool movement = true, rotation;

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
            Transform.LocalPosition += parent.LocalPosition - _position;
            _position = parent.LocalPosition;
        }
        if (rotation && parent.LocalRotation != _rotation)
        {
            Transform.LocalRotation += parent.LocalRotation - _rotation;
            _rotation = parent.LocalRotation;
        }
    }

    private void Remember()
    {
        if (parent != null) (_position, _rotation) = (parent.LocalPosition, parent.LocalRotation);
    }
}
