using Engine;
using Source.AssetManagement.Assets.Skinable;

namespace Source.Core.SceneManagement;

/// <summary>The parts of a screen that the scene manager works with.</summary>
public static class SceneExtensions
{
    public static SceneController? GetSceneController(this Scene scene) => scene.FindAll<SceneController>().FirstOrDefault();

    public static SceneLoader? GetSceneLoader(this Scene scene) => scene.Roots.Select(r => r.GetComponent<SceneLoader>()).FirstOrDefault(l => l != null);

    /// <summary>Gives back the skins of everything on the screen, hidden parts included.</summary>
    public static void ReleaseSkinables(this Scene scene)
    {
        foreach (var skinable in scene.FindAll<ISkinable>()) skinable.Release();
    }
}
