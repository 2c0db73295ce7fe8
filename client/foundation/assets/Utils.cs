namespace Source.AssetManagement;

/// <summary>Small operations that the asset classes share.</summary>
public static class Utils
{
    /// <summary>"[a, b]"; nothing stands for an absent element.</summary>
    public static string ToDebugString<T>(IEnumerable<T> sequence) => sequence.ToDebugString();

    /// <summary>In the order of the scene, each object before its children.</summary>
    public static T[] FindObjectsOfTypeInScene<T>(Scene? scene, bool includeInactive) where T : class =>
        scene?.FindAll<T>(includeInactive).ToArray() ?? [];
}
