namespace Source.Core.SceneManagement;

/// <summary>The parts of a screen that the scene manager works with.</summary>
public static class SceneExtensions
{
    public static SceneController? GetSceneController(this Scene scene)
    {
        foreach (var root in scene.Roots)
            if (root.GetComponentInChildren<SceneController>(includeInactive: true) is { } controller) return controller;
        return null;
    }

    public static SceneLoader? GetSceneLoader(this Scene scene)
    {
        foreach (var root in scene.Roots)
            if (root.GetComponent<SceneLoader>() is { } loader) return loader;
        return null;
    }

    /// <summary>Gives back the skins of everything on the screen, hidden parts included.</summary>
    public static void ReleaseSkinables(this Scene scene)
    {
        foreach (var skinable in scene.FindAll<ISkinable>()) skinable.Release();
    }
}
