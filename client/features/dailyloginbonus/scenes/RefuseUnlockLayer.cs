/*
 * The answer goes back through two callbacks, which come in a dictionary under "callbacks"; when
 * that is missing or empty, the layer closes without asking.
 */
namespace Source.Features.DailyLoginBonus.Scenes;

/// <summary>Asks whether the player really gives his missed day up.</summary>
public sealed class RefuseUnlockLayer : SceneController
{
    private Action? _onTapYesCallback, _onTapNoCallback;

    public override void Initialize(SceneParameter parameter)
    {
        if (parameter.GetValueOrDefault("callbacks") is not Dictionary<string, object?> { Count: > 0 } callbacks)
        {
            CloseScene();
            return;
        }
        // A missing entry, or one that is no Action, becomes null: that button then only closes
        // the layer.
        _onTapYesCallback = callbacks.GetValueOrDefault("tapYesCallback") as Action;
        _onTapNoCallback = callbacks.GetValueOrDefault("tapNoCallback") as Action;
    }

    public void OnTapYes() => Answer(_onTapYesCallback);
    public void OnTapNo() => Answer(_onTapNoCallback);

    private void Answer(Action? callback)
    {
        if (IsClosing) return;
        CloseScene();
        callback?.Invoke();
    }
}
