namespace Source.Core.SceneManagement;

/// <summary>One screen that is loading or loaded.</summary>
public class SceneHandle(ScenesManager.SceneType type, SceneLoad operationHandle)
{
    public ScenesManager.SceneType Type { get; } = type;
    public SceneLoad OperationHandle { get; } = operationHandle;

    /// <summary>When somebody asked for it, on the clock of <see cref="Time.UnscaledNow"/>.</summary>
    public double AskedAt { get; } = Time.UnscaledNow;

    /// <summary>The player's tap has asked for it; else it comes by itself or after an answer, as the lobby does.</summary>
    public bool IsTappedFor { get; } = type != ScenesManager.SceneType.Base && Pointers.LastUse.Equals(Time.UnscaledNow);

    /// <summary>Where the keyboard was when another screen came over this one.</summary>
    public SceneObject? KeyboardPlace { get; set; }

    /// <summary>Nothing while it loads.</summary>
    public Scene? Scene => OperationHandle.Scene is { IsLoaded: true } scene ? scene : null;
    public SceneController? Controller => Scene?.GetSceneController();
}
