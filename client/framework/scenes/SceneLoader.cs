using Source.AssetManagement.Assets;

namespace Source.Core.SceneManagement;

/// <summary>Sits on the root object of a screen: loads its skins, owns its camera and canvas and keeps its display order.</summary>
public class SceneLoader : AssetPreloader
{
    public Camera? camera;
    public Canvas? canvas;

    private int _orderIndex;

    public SceneController? Controller => SceneObject.Scene?.GetSceneController();

    /// <summary>Place of the screen above the others; set once, right after its controller was initialised.</summary>
    public int OrderIndex
    {
        get => _orderIndex;
        set
        {
            _orderIndex = value;
            if (canvas != null) canvas.SortingOrder = value;
            foreach (var nested in SceneObject.Scene!.FindAll<Canvas>())
                if (nested != canvas) nested.SortingOrder += value;
            Transform.Position = new System.Numerics.Vector3(value * ScenesManager.DistanceBetweenScenes, 0, 0);
        }
    }

    protected override void OnCreate()
    {
        // A screen that was started by itself is there before its content can be found.
        if (App.Instance?.StartUpMode != StartUp.Mode.SkipStartup || ResourceLocationDatabase.Initialized)
        {
            base.OnCreate();
            return;
        }
        DisableChildren();
        App.AppStartupFinished += PreloadAfterStartup;
    }

    protected override void OnDestroy()
    {
        App.AppStartupFinished -= PreloadAfterStartup;
        base.OnDestroy();
    }

    private void PreloadAfterStartup()
    {
        App.AppStartupFinished -= PreloadAfterStartup;
        base.OnCreate();
    }
}
