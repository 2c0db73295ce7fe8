namespace Source.Events.TreasureQuest.Components;

/// <summary>A button that rests while its action is on its way, and says so when that failed.</summary>
public sealed class ActionButton : Component
{
    public SceneObject? button, busy, trouble;

    /// <summary>True when it was done and there is still a screen to show it.</summary>
    public async Task<bool> Run(Func<Task<bool>> action)
    {
        // What a second tap asks for while the screen leaves would be done once more.
        if (busy!.ActiveSelf || SceneObject.Scene?.GetSceneController() is { IsClosing: true }) return false;
        Show(true, false);
        bool isDone = await action();
        if (!this.IsAlive()) return false;
        Show(false, !isDone);
        return isDone;
    }

    private void Show(bool isBusy, bool hasFailed)
    {
        button!.SetActive(!isBusy);
        busy!.SetActive(isBusy);
        trouble!.SetActive(hasFailed);
    }
}
