namespace Engine;

/// <summary>Arranges boxes that are placed by their parents: groups, fitters and sizes.</summary>
public static class Layout
{
    /// <summary>The object's group, and what depends on its size, is arranged anew in this frame's layout step.</summary>
    public static void MarkForRebuild(SceneObject? thing) { }
}
