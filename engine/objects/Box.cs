using System.Numerics;

namespace Engine;

/// <summary>A rectangle of the interface, tied to its parent's rectangle by anchors (0,0 lower left to 1,1 upper right).</summary>
public sealed class Box(SceneObject owner) : Transform(owner)
{
    private static readonly Vector2 Half = new(0.5f, 0.5f);
    private Vector2 _anchorMin = Half, _anchorMax = Half, _pivot = Half, _anchored, _sizeDelta = new(100, 100), _size;

    internal bool IsMarkedForLayout;

    public Vector2 AnchorMin { get => _anchorMin; set => SetAndResize(ref _anchorMin, value); }
    public Vector2 AnchorMax { get => _anchorMax; set => SetAndResize(ref _anchorMax, value); }

    /// <summary>The point of the box (0 to 1 on each axis) that its position speaks of and around which it turns.</summary>
    public Vector2 Pivot
    {
        get => _pivot;
        set
        {
            if (Set(ref _pivot, value)) Resized();
        }
    }

    /// <summary>Place of the pivot relative to the anchors.</summary>
    public Vector2 AnchoredPosition
    {
        get => _anchored;
        set
        {
            if (Set(ref _anchored, value)) Displaced();
        }
    }

    /// <summary>The size itself where the anchors coincide, else what the box has more than the anchored part of its parent.</summary>
    public Vector2 SizeDelta { get => _sizeDelta; set => SetAndResize(ref _sizeDelta, value); }

    /// <summary>Lower left corner relative to the lower left anchor.</summary>
    public Vector2 OffsetMin
    {
        get => _anchored - _sizeDelta * _pivot;
        set
        {
            var moved = value - OffsetMin;
            SizeDelta -= moved;
            AnchoredPosition += moved * (Vector2.One - _pivot);
        }
    }

    /// <summary>Upper right corner relative to the upper right anchor.</summary>
    public Vector2 OffsetMax
    {
        get => _anchored + _sizeDelta * (Vector2.One - _pivot);
        set
        {
            var moved = value - OffsetMax;
            SizeDelta += moved;
            AnchoredPosition += moved * _pivot;
        }
    }

    public Vector2 Size
    {
        get
        {
            ResolvePlace();
            return _size;
        }
        set
        {
            SetSize(0, value.X);
            SetSize(1, value.Y);
        }
    }

    /// <summary>The box in its own space: its pivot is the origin.</summary>
    public Rect Rect => new(-Size * _pivot, _size);

    /// <summary>Gives the box a length along an axis (0 x, 1 y) and keeps its anchors.</summary>
    public void SetSize(int axis, float length)
    {
        float anchored = ParentSize[axis] * (_anchorMax[axis] - _anchorMin[axis]);
        var delta = _sizeDelta;
        delta[axis] = length - anchored;
        SizeDelta = delta;
    }

    /// <summary>Corners in the world: lower left, upper left, upper right, lower right.</summary>
    public void GetWorldCorners(Span<Vector2> corners)
    {
        var rect = Rect;
        corners[0] = ToWorld(rect.Min);
        corners[1] = ToWorld(new Vector2(rect.Min.X, rect.Max.Y));
        corners[2] = ToWorld(rect.Max);
        corners[3] = ToWorld(new Vector2(rect.Max.X, rect.Min.Y));
    }

    /// <summary>A box that has shrunk to nothing is nowhere.</summary>
    public bool Contains(Vector2 world) => Matrix3x2.Invert(WorldMatrix, out var back) && Rect.Contains(Vector2.Transform(world, back));

    private Vector2 ParentSize => (Parent as Box)?.Size ?? Vector2.Zero;

    protected override void Place(ref Vector3 position)
    {
        var parent = Parent as Box;
        var parentSize = parent?._size ?? Vector2.Zero;
        _size = _sizeDelta + parentSize * (_anchorMax - _anchorMin);
        var anchor = parent == null ? Vector2.Zero : parentSize * (_anchorMin + (_anchorMax - _anchorMin) * _pivot - parent._pivot);
        position = new Vector3(anchor + _anchored, position.Z);
    }

    protected override void MoveLocal(Vector3 position)
    {
        var now = LocalPosition;
        _anchored += new Vector2(position.X - now.X, position.Y - now.Y);
        base.MoveLocal(position);
    }

    /// <returns>Whether that changes anything.</returns>
    private static bool Set(ref Vector2 field, Vector2 value)
    {
        if (field == value) return false;
        field = value;
        return true;
    }

    private void SetAndResize(ref Vector2 field, Vector2 value)
    {
        if (!Set(ref field, value)) return;
        Resized();
        Layout.BoxResized(this);
    }
}
