namespace Source.Core.SceneManagement;

/// <summary>One screen that is loading or loaded.</summary>
public class SceneHandle(ScenesManager.SceneType type, SceneLoad operationHandle)
{
    public ScenesManager.SceneType Type { get; } = type;
    public SceneLoad OperationHandle { get; } = operationHandle;

    /// <summary>The tap that has asked for it, on the clock of <see cref="Pointers.LastUse"/>; none when it comes by itself or after an answer.</summary>
    public double? Tap { get; } = Pointers.LastUse.Equals(Time.UnscaledNow) ? Pointers.LastUse : null;

    /// <summary>Nothing while it loads.</summary>
    public Scene? Scene => OperationHandle.Scene is { IsLoaded: true } scene ? scene : null;
    public SceneController? Controller => Scene?.GetSceneController();
}
