using System.Numerics;

namespace Source.Components.Layout;

/// <summary>Answers each step and each turn of another object with one of its own.</summary>
/// <param name="sign">1 does the same, -1 the opposite.</param>
public abstract class Companion(int sign) : Component
{
    /// <summary>Its own parent when nothing else is said.</summary>
    public Transform? parent;
    public bool movement, rotation;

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

    protected abstract Vector3 TurnOf(Transform thing);
    protected abstract void Turn(Vector3 by);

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
            Transform.LocalPosition += sign * (parent.LocalPosition - _position);
            _position = parent.LocalPosition;
        }
        if (rotation && TurnOf(parent) != _rotation)
        {
            Turn(sign * (TurnOf(parent) - _rotation));
            _rotation = TurnOf(parent);
        }
    }

    private void Remember()
    {
        if (parent != null) (_position, _rotation) = (parent.LocalPosition, TurnOf(parent));
    }
}

/// <summary>Does what another object does: every step and every turn of it once more.</summary>
public sealed class MimicTransform : Companion
{
    public MimicTransform() : base(1) => movement = true;

    protected override Vector3 TurnOf(Transform thing) => thing.LocalRotation;
    protected override void Turn(Vector3 by) => Transform.LocalRotation += by;
}
