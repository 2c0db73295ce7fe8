using System.Numerics;

namespace Engine;

/// <summary>
/// A way drawn in a scene file: a smooth line through points, counted from the object's pivot. Parts of its length are evenly spaced,
/// however far its points lie apart.
/// </summary>
public sealed class Route : Component
{
    private Line? _line;
    private Vector2[] _points = [];
    private bool _closed;

    [Authored]
    public Vector2[] Points
    {
        get => _points;
        set => (_points, _line) = (value, null);
    }

    /// <summary>The last point leads back to the first.</summary>
    [Authored]
    public bool Closed
    {
        get => _closed;
        set => (_closed, _line) = (value, null);
    }

    private Line Line => _line ??= new Line([.. _points.Select(point => new Vector3(point, 0))], _closed);

    /// <summary>In interface units.</summary>
    public float Length => Line.Length;

    /// <summary>The place in this object's space after a part of the way, from 0 to 1. On a closed way 1.25 is the first quarter of the second lap.</summary>
    public Vector2 PointAt(float part)
    {
        var point = Line.At(_closed ? part - MathF.Floor(part) : part);
        return new Vector2(point.X, point.Y);
    }

    /// <summary>The same place in the world, for things that lie elsewhere.</summary>
    public Vector2 WorldPointAt(float part) => Transform.ToWorld(PointAt(part));

    /// <summary>Where the way leads there, in degrees: 0 to the right, 90 up.</summary>
    public float AngleAt(float part)
    {
        float step = Math.Min(0.01f, 1 / Math.Max(1, Length));
        var way = _closed ? PointAt(part + step) - PointAt(part - step) : PointAt(Math.Min(1, part + step)) - PointAt(Math.Max(0, part - step));
        return MathF.Atan2(way.Y, way.X) * 180 / MathF.PI;
    }
}
