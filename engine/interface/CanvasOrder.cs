namespace Engine;

/// <summary>Which of two canvases lies in front: by order, then by camera, then by place in the tree.</summary>
internal static class CanvasOrder
{
    /// <summary>Whether a canvas has a place of its own in the order and is not hidden by a canvas above it or by its camera.</summary>
    public static bool Shows(Canvas canvas)
    {
        var root = canvas;
        for (var at = canvas.SceneObject.Parent; at != null; at = at.Parent)
        {
            if (at.GetComponent<Canvas>() is not { } above) continue;
            if (!above.Enabled) return false;
            root = above;
        }
        if (root != canvas && !canvas.OwnOrder) return false;
        return root.Camera is not { } camera || camera.IsActiveAndEnabled;
    }

    public static int Compare(Canvas a, Canvas b)
    {
        int order = a.SortingOrder.CompareTo(b.SortingOrder);
        if (order == 0) order = Camera.LevelOf(a.Root.Camera).CompareTo(Camera.LevelOf(b.Root.Camera));
        return order != 0 ? order : ComparePlaces(a.SceneObject, b.SceneObject);
    }

    private static int ComparePlaces(SceneObject a, SceneObject b)
    {
        int depthA = Depth(a), depthB = Depth(b);
        SceneObject? x = a, y = b;
        for (int i = depthA; i > depthB; i--) x = x!.Parent;
        for (int i = depthB; i > depthA; i--) y = y!.Parent;
        // One lies inside the other: the inner one is in front.
        if (x == y) return depthA.CompareTo(depthB);
        while (x!.Parent != y!.Parent) (x, y) = (x.Parent, y.Parent);
        if (x.Parent != null || x.Scene == y.Scene) return x.SiblingIndex.CompareTo(y.SiblingIndex);
        return IndexOf(x.Scene).CompareTo(IndexOf(y.Scene));
    }

    private static int Depth(SceneObject thing)
    {
        int depth = 0;
        for (var at = thing.Parent; at != null; at = at.Parent) depth++;
        return depth;
    }

    private static int IndexOf(Scene? scene)
    {
        for (int i = 0; i < Scene.Loaded.Count; i++)
            if (Scene.Loaded[i] == scene) return i;
        return -1;
    }
}
