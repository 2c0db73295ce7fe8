using System.Numerics;

namespace Engine;

/// <summary>Whether something could be seen, for all that would move for nobody.</summary>
internal static class Sight
{
    /// <summary>Hidden itself, or by a transparent group or a dark camera above it. Where it stands does not matter.</summary>
    public static bool IsHidden(SceneObject thing)
    {
        if (!thing.ActiveInHierarchy) return true;
        Canvas? root = null;
        for (var at = thing; at != null; at = at.Parent)
            foreach (var component in at.ComponentList)
                if (component is CanvasGroup { Enabled: true, Alpha: <= 0 } && at != thing) return true;
                else if (component is Canvas canvas)
                {
                    if (!canvas.Enabled) return true;
                    root = canvas;
                }
        return root is { Camera.IsActiveAndEnabled: false };
    }

    /// <summary>Whether a box, or what stands out of it by as much again, may be in view: not hidden, in the window, and in all masks.</summary>
    public static bool Reaches(Box box)
    {
        if (IsHidden(box.SceneObject)) return false;
        var (min, max) = Around(box);
        var reach = (max - min) / 2;
        (min, max) = (min - reach, max + reach);
        Canvas? root = null;
        for (var at = box.SceneObject; at != null; at = at.Parent)
            foreach (var component in at.ComponentList)
                if (component is Canvas canvas) root = canvas;
                else if (component is Mask { Enabled: true } && at.Transform is Box mask && !Meet(min, max, Around(mask))) return false;
        var half = Display.Size / 2;
        return root == null || Meet(min, max, (root.Center - half, root.Center + half));
    }

    /// <summary>
    /// Whether not even what stands out of a box, by its own size and as much more, touches an area of its parent. Of boxes that are hardly
    /// more than a point nobody knows what hangs on them. It asks only where the box lies in its parent: long lists ask in every frame.
    /// </summary>
    public static bool IsFarFrom((Vector2 Min, Vector2 Max) area, Transform place, float more)
    {
        if (place is not Box box || box.LocalRotation != Vector3.Zero) return false;
        var (rect, at, scale) = (box.Rect, box.LocalPosition, box.LocalScale);
        Vector2 middle = new(at.X, at.Y), factor = new(scale.X, scale.Y), one = middle + rect.Min * factor, other = middle + rect.Max * factor;
        Vector2 min = Vector2.Min(one, other), max = Vector2.Max(one, other);
        if (max.X - min.X < 20 || max.Y - min.Y < 20) return false;
        var reach = max - min + new Vector2(more);
        return !Meet(min - reach, max + reach, area);
    }

    /// <summary>An area of the world as seen from something in it.</summary>
    public static (Vector2 Min, Vector2 Max) From(Transform place, (Vector2 Min, Vector2 Max) area)
    {
        Matrix3x2.Invert(place.WorldMatrix, out var back);
        Vector2 a = Vector2.Transform(area.Min, back), b = Vector2.Transform(area.Max, back);
        Vector2 c = Vector2.Transform(new(area.Min.X, area.Max.Y), back), d = Vector2.Transform(new(area.Max.X, area.Min.Y), back);
        return (Vector2.Min(Vector2.Min(a, b), Vector2.Min(c, d)), Vector2.Max(Vector2.Max(a, b), Vector2.Max(c, d)));
    }

    private static bool Meet(Vector2 min, Vector2 max, (Vector2 Min, Vector2 Max) other) =>
        max.X >= other.Min.X && max.Y >= other.Min.Y && min.X <= other.Max.X && min.Y <= other.Max.Y;

    public static (Vector2 Min, Vector2 Max) Around(Box box)
    {
        Span<Vector2> corners = stackalloc Vector2[4];
        box.GetWorldCorners(corners);
        return (Vector2.Min(Vector2.Min(corners[0], corners[1]), Vector2.Min(corners[2], corners[3])),
            Vector2.Max(Vector2.Max(corners[0], corners[1]), Vector2.Max(corners[2], corners[3])));
    }
}
