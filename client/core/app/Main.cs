using Source.Core.Frameworks;

namespace Source.Core;

/// <summary>Outlives every reload: takes the application's scene away and makes a new one.</summary>
public sealed class Main : Component
{
    private const string SceneName = "App";

    public static Main? Instance { get; private set; }

    /// <summary>Fills the application's scene with the application object and its services.</summary>
    public Action<Scene> Build { get; set; } = AppScene.Build;

    protected override void OnStart()
    {
        if (Instance.IsAlive())
        {
            this.Destroy();
            return;
        }
        Instance = this;
        FrameworkManager.Instance.InitBugsnag();
        Load();
    }

    protected override void OnDestroy()
    {
        if (Instance == this) Instance = null;
    }

    public void Load() => Build(Scene.Open(SceneName));

    public void Reload()
    {
        if (Scene.Loaded.FirstOrDefault(scene => scene.Name == SceneName) is { } scene) scene.Unload();
        else Log.Error("App scene already unloaded");
        Load();
    }
}
