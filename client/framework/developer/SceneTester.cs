namespace Source.Components.Testing;

/// <summary>Lets a screen run that was started on its own. In the whole game it goes away at once.</summary>
public class SceneTester : Component
{
    protected override void OnCreate()
    {
        bool hasOther = Scene.Loaded.Any(scene => scene.FindAll<SceneTester>().Exists(other => other != this));
        if (Main.Instance.IsAlive() || hasOther) SceneObject.Destroy();
    }

    protected override void OnStart() => App.AppStartupFinished += Begin;

    protected override void OnDestroy() => App.AppStartupFinished -= Begin;

    private void Begin()
    {
        var scene = SceneObject.Scene!;
        if (scene.GetSceneController() is not { } controller) return;
        if (scene.GetSceneLoader() is { ActiveSkinablesPreloaded: false } loader) loader.ActiveSkinablesLoaded += () => controller.InitializeInternal(null);
        else controller.InitializeInternal(null);
        (controller as IBaseScene)?.Activate();
    }
}
