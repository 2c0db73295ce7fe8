
namespace Source.Core.SceneManagement;

/// <summary>Screens that many places open and that must look the same everywhere.</summary>
public class SceneHelper
{
    private const string Shop = "shop/Scenes/Shop";

    private static ScenesManager Scenes => App.Instance!.Scenes;

    public bool HasShop => Scenes.DoesSceneExist(Shop);

    /// <summary>Opens the shop, if named on one of its tabs ("chips", "joker").</summary>
    public void ShowShop(string? goTo = null) =>
        Scenes.ShowOverlayScene(Shop, string.IsNullOrEmpty(goTo) ? null : new SceneParameter("goto", goTo), saveHistory: false);

    public void CloseFeatureBarScene() => Scenes.CloseScene("featurebar/Scenes/FeatureBarScene", false);
}
