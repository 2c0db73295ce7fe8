/*
 * Extends scene objects, transforms, vectors and boxes with small helpers that work straight on
 * their argument and keep nothing between calls. The scene helpers walk up parents or down
 * children, and the searches give null or an empty array when nothing matches. Vector helpers come
 * in two kinds: those with a ref receiver change the caller's variable, the others return a new
 * value. The box setters read a whole vector, replace one coordinate and write it back, so the
 * other coordinate survives.
 */
using System.Numerics;
using System.Reflection;

namespace Source.Utils;

public static partial class ExtensionMethods
{
    // ---- scene objects

    public static Box? GetRectTransform(this SceneObject go) => go.Transform.ToRectTransform();

    /// <summary>
    /// A type test, not a conversion: null when the transform is no Box.
    /// </summary>
    public static Box? ToRectTransform(this Transform transform) => transform as Box;

    public static void ToggleActive(this SceneObject go) => go.SetActive(!go.ActiveSelf);

    /// <summary>"/Canvas/Panel/Button": the names from the root down.</summary>
    public static string GetScenePath(this SceneObject go) => $"{go.Parent?.GetScenePath()}/{go.Name}";

    /// <summary>
    /// The overload called here climbs the parents recursively; at the root the missing parent adds
    /// an empty text, which is where the leading slash comes from.
    /// </summary>
    public static string GetScenePath(this Transform transform) => transform.SceneObject.GetScenePath();

    /// <summary>The first object of that name in the subtree, depth first, inactive ones included.</summary>
    public static Transform? FindDeep(this Transform trans, string name) =>
        trans.SceneObject.Name == name
            ? trans
            : trans.SceneObject.Children.Select(child => child.Transform.FindDeep(name)).FirstOrDefault(found => found != null);

    /// <summary>
    /// Collects all matches before taking the first, so it costs as much as the array version.
    /// </summary>
    public static T? GetComponentInChildrenWithTag<T>(this Component comp, string tag, bool includeInactive = false) where T : Component =>
        comp.GetComponentsInChildrenWithTag<T>(tag, includeInactive).FirstOrDefault();

    public static T[] GetComponentsInChildrenWithTag<T>(
        this Component comp, string tag, bool includeInactive = false) where T : Component =>
        comp.SceneObject.GetComponentsInChildren<T>(includeInactive).Where(found => found.SceneObject.Tag == tag).ToArray();

    /// <summary>The nearest active one of all scenes, or with inactive ones the nearest root object of the active scene.</summary>
    public static T? FindNearestComponent<T>(this Transform transform, bool includeInactive = false) where T : Component
    {
        var candidates = includeInactive
            ? Scene.Active.Roots.SelectMany(root => root.GetComponents<T>())
            : Scene.Loaded.SelectMany(scene => scene.FindAll<T>(includeInactive: false));
        // Squared distances sort like real ones and spare the root. Without candidates the result
        // is null, and of equally near ones the first wins.
        return candidates.MinBy(found => Vector3.DistanceSquared(found.Transform.Position, transform.Position));
    }

    /// <summary>Adds a component of the same type with the same public fields.</summary>
    public static T CopyComponent<T>(this T original, SceneObject destination) where T : Component
    {
        // Uses the runtime type, not T: an original held in a base-class variable still gets a
        // copy of its own class, and the cast below holds.
        var copy = destination.AddComponent(original.GetType());
        // Private fields and properties are not carried over, and a field that holds a reference
        // makes both components share one object.
        foreach (var field in original.GetType().GetFields(BindingFlags.Public | BindingFlags.Instance))
            field.SetValue(copy, field.GetValue(original));
        return (T)copy;
    }

    /// <summary>The rectangle around the object's origin and all points in its space, moved by its middle's place in the world.</summary>
    public static Rect GetLocalBounds(this Transform transform, IEnumerable<Vector2> globalPoints)
    {
        Vector2 min = default, max = default;
        // Both corners start at zero, which keeps the origin inside: the single local point (3, 4)
        // gives min (0, 0), max (3, 4) and size (3, 4).
        foreach (var point in globalPoints.Select(transform.ToLocal)) (min, max) = (Vector2.Min(min, point), Vector2.Max(max, point));
        return new Rect(min + transform.ToWorld((min + max) / 2), max - min);
    }

    // ---- vectors

    public static void Abs(this ref Vector2 vec) => vec = Vector2.Abs(vec);
    public static void Abs(this ref Vector3 vec) => vec = Vector3.Abs(vec);
    /// <summary>
    /// Leaves the caller's vector alone, unlike Abs.
    /// </summary>
    public static Vector2 GetAbs(this Vector2 vec) => Vector2.Abs(vec);
    public static Vector3 GetAbs(this Vector3 vec) => Vector3.Abs(vec);
    public static float GetSmallestValue(this Vector2 vec) => MathF.Min(vec.X, vec.Y);
    /// <summary>
    /// Compares signed values: (-5, 2, 1) gives -5. Take GetAbs first when only magnitude matters.
    /// </summary>
    public static float GetSmallestValue(this Vector3 vec) => MathF.Min(MathF.Min(vec.X, vec.Y), vec.Z);
    public static float GetLargestValue(this Vector2 vec) => MathF.Max(vec.X, vec.Y);
    public static float GetLargestValue(this Vector3 vec) => MathF.Max(MathF.Max(vec.X, vec.Y), vec.Z);
    public static void Clamp01(this ref Vector2 vec) => vec = Vector2.Clamp(vec, Vector2.Zero, Vector2.One);

    public static Vector3 ZeroAxis(this Vector3 vec, int axisToZero)
    {
        if (axisToZero is < 0 or > 2) throw new ArgumentOutOfRangeException(nameof(axisToZero), "Axis must be 0(x), 1(y) or 2(z)");
        // The parameter is a copy, so the caller must use the returned vector.
        vec[axisToZero] = 0;
        return vec;
    }

    /// <summary>
    /// The remaining axes keep their order: (1, 2, 3) without axis 1 becomes (1, 3).
    /// </summary>
    public static Vector2 RemoveAxis(this Vector3 vec, int axisToDiscard) => axisToDiscard switch
    {
        0 => new Vector2(vec.Y, vec.Z),
        1 => new Vector2(vec.X, vec.Z),
        2 => new Vector2(vec.X, vec.Y),
        _ => throw new ArgumentOutOfRangeException(nameof(axisToDiscard), "Axis must be 0(x), 1(y) or 2(z)"),
    };

    /// <summary>The axis (0 x, 1 y, 2 z) along which the vector is longest, -1 when it has no length there.</summary>
    public static int GetDirectionAsInt(this Vector3 vec)
    {
        var (x, y, z) = (MathF.Abs(vec.X), MathF.Abs(vec.Y), MathF.Abs(vec.Z));
        // Strict comparisons let the lower axis win a tie: (0, 1, 1) gives 1, and (1, 1, 1) falls
        // through to 0.
        if (z > x && z > y) return 2;
        if (y > x) return 1;
        return x != 0 ? 0 : -1;
    }

    /// <summary>
    /// The sign is lost: (0, -3, 1) gives UnitY, not its opposite.
    /// </summary>
    public static Vector3 GetDirectionAsVector3(this Vector3 vec) => vec.GetDirectionAsInt() switch
    {
        0 => Vector3.UnitX,
        1 => Vector3.UnitY,
        2 => Vector3.UnitZ,
        _ => Vector3.Zero,
    };

    // ---- boxes

    /// <summary>The box fills its parent, whatever size that gets.</summary>
    public static void StretchToParent(this Box rt)
    {
        rt.Pivot = new Vector2(0.5f);
        rt.AnchorMin = Vector2.Zero;
        rt.AnchorMax = Vector2.One;
        // With the anchors on the parent's corners, a zero size delta adds nothing to the parent's
        // size.
        rt.AnchoredPosition = rt.SizeDelta = Vector2.Zero;
    }

    public static void SetAnchorPosX(this Box rectTransform, float xPos) =>
        rectTransform.AnchoredPosition = rectTransform.AnchoredPosition with { X = xPos };
    public static void SetAnchorPosY(this Box rectTransform, float yPos) =>
        rectTransform.AnchoredPosition = rectTransform.AnchoredPosition with { Y = yPos };
    public static void SetLeft(this Box rt, float left) => rt.OffsetMin = rt.OffsetMin with { X = left };
    /// <summary>
    /// Negated so that positive numbers move the edge inwards, as in SetLeft: 10 is stored as -10.
    /// </summary>
    public static void SetRight(this Box rt, float right) => rt.OffsetMax = rt.OffsetMax with { X = -right };
    public static void SetTop(this Box rt, float top) => rt.OffsetMax = rt.OffsetMax with { Y = -top };
    public static void SetBottom(this Box rt, float bottom) => rt.OffsetMin = rt.OffsetMin with { Y = bottom };
}
