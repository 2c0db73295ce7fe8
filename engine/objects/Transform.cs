using System.Numerics;

namespace Engine;

/// <summary>Place, turn and size of an object relative to its parent. y points up, angles are degrees.</summary>
public class Transform(SceneObject owner)
{
    private Vector3 _position, _rotation, _scale = Vector3.One;
    private Matrix3x2 _world = Matrix3x2.Identity;

    /// <summary>A stale transform has only stale ones below it, so marking a subtree stops at the first stale node.</summary>
    private bool _stale = true;

    /// <summary>
    /// Where it lies in its parent must be worked out anew; and whether that is so for all below it, too. Moving alone leaves those below
    /// where they are in it, so the rows of a list that scrolls have nothing to do.
    /// </summary>
    private bool _displaced = true, _resized = true;

    public SceneObject SceneObject { get; } = owner;
    public Transform? Parent => SceneObject.Parent?.Transform;

    /// <summary>Relative to the parent; for a box the place of its pivot relative to the parent's pivot.</summary>
    public Vector3 LocalPosition
    {
        get
        {
            ResolvePlace();
            return _position;
        }
        set
        {
            if (LocalPosition == value) return;
            MoveLocal(value);
            Changed();
        }
    }

    public Vector3 LocalRotation
    {
        get => _rotation;
        set
        {
            if (_rotation == value) return;
            _rotation = value;
            Changed();
        }
    }

    public Vector3 LocalScale
    {
        get => _scale;
        set
        {
            if (_scale == value) return;
            _scale = value;
            Changed();
        }
    }

    public Vector3 Position
    {
        get
        {
            Resolve();
            return new Vector3(_world.Translation, _position.Z + (Parent?.Position.Z ?? 0));
        }
        set
        {
            var flat = new Vector2(value.X, value.Y);
            if (Parent is { } parent) flat = parent.ToLocal(flat);
            LocalPosition = new Vector3(flat, value.Z - (Parent?.Position.Z ?? 0));
        }
    }

    public Vector3 Rotation
    {
        get => _rotation + (Parent?.Rotation ?? Vector3.Zero);
        set => LocalRotation = value - (Parent?.Rotation ?? Vector3.Zero);
    }

    /// <summary>From this object's space to the world. Turns around x and y show as narrowing, as seen from the front.</summary>
    public Matrix3x2 WorldMatrix
    {
        get
        {
            Resolve();
            return _world;
        }
    }

    public Vector2 ToWorld(Vector2 local) => Vector2.Transform(local, WorldMatrix);

    public Vector2 ToLocal(Vector2 world) =>
        Matrix3x2.Invert(WorldMatrix, out var back) ? Vector2.Transform(world, back) : Vector2.Zero;

    /// <summary>The place in the world without its own turns around x and y: edge-on they would leave nothing to measure.</summary>
    internal Matrix3x2 FlatWorldMatrix
    {
        get
        {
            Resolve();
            var local = LocalMatrix(_scale.X, _scale.Y);
            return Parent is { } parent ? local * parent.WorldMatrix : local;
        }
    }

    /// <summary>Takes a place in the world, as after a change of parent. Cards on their way round go on turning.</summary>
    internal void MoveTo(Matrix3x2 flatWorld)
    {
        var local = Parent is { } parent && Matrix3x2.Invert(parent.WorldMatrix, out var back) ? flatWorld * back : flatWorld;
        LocalPosition = new Vector3(local.Translation, _position.Z);
        float width = MathF.Sqrt(local.M11 * local.M11 + local.M12 * local.M12);
        float height = width == 0 ? 0 : local.GetDeterminant() / width;
        float turn = MathF.Atan2(local.M12, local.M11), side = _rotation.Y;
        if (height < 0)
        {
            // One of the parents shows its back: seen from the other the object is turned over, not upside down.
            (height, turn) = (-height, MathF.Atan2(-local.M12, -local.M11));
            side += side > 0 ? -180 : 180;
        }
        LocalRotation = new Vector3(_rotation.X, side, turn * 180 / MathF.PI);
        LocalScale = new Vector3(width, height, _scale.Z);
    }

    protected virtual void MoveLocal(Vector3 position) => _position = position;

    /// <summary>A box works its place out from its parent's size here.</summary>
    protected virtual void Place(ref Vector3 position) { }

    /// <summary>Brings place and size in the parent up to date.</summary>
    protected void ResolvePlace()
    {
        if (!_displaced) return;
        Parent?.ResolvePlace();
        Place(ref _position);
        _displaced = _resized = false;
    }

    /// <summary>The same with the place in the world.</summary>
    protected void Resolve()
    {
        if (!_stale) return;
        var parent = Parent;
        parent?.Resolve();
        ResolvePlace();
        const float toRadians = MathF.PI / 180;
        float x = _scale.X, y = _scale.Y;
        if (_rotation.Y != 0) x *= MathF.Cos(_rotation.Y * toRadians);
        if (_rotation.X != 0) y *= MathF.Cos(_rotation.X * toRadians);
        var local = LocalMatrix(x, y);
        _world = parent == null ? local : local * parent._world;
        _stale = false;
    }

    private Matrix3x2 LocalMatrix(float x, float y)
    {
        (float sin, float cos) = _rotation.Z == 0 ? (0, 1) : MathF.SinCos(_rotation.Z * MathF.PI / 180);
        return new Matrix3x2(x * cos, x * sin, -y * sin, y * cos, _position.X, _position.Y);
    }

    internal void Changed()
    {
        Redraw.Request();
        MarkStale();
    }

    private void MarkStale()
    {
        if (_stale) return;
        _stale = true;
        foreach (var child in SceneObject.ChildList) child.Transform.MarkStale();
    }

    /// <summary>It lies elsewhere in its parent.</summary>
    protected void Displaced()
    {
        _displaced = true;
        Changed();
    }

    /// <summary>Its size may be another, or the point from which those below are measured.</summary>
    protected void Resized()
    {
        MarkResized();
        Changed();
    }

    private void MarkResized()
    {
        if (_resized) return;
        _displaced = _resized = true;
        foreach (var child in SceneObject.ChildList) child.Transform.MarkResized();
    }

    internal void ParentChanged()
    {
        Resized();
        OrderChanged();
    }

    /// <summary>Something came, went or changed its place among its siblings: layout and drawing order follow.</summary>
    internal void OrderChanged()
    {
        Redraw.Request();
        Layout.MarkForRebuild(SceneObject.Parent);
    }
}
