using Source.Components.SwitchView;

namespace Source.Events.RichSpoils.Scenes.GameSceneViews;

/// <summary>One of the views that follow each other on the game's screen.</summary>
public abstract class CustomSwitchViewController : SwitchViewController
{
    private Action? _closeCallback;

    /// <summary>It was opened, and not closed since.</summary>
    public bool IsOpen { get; private set; }

    protected override void OnCreate()
    {
        EntryAnimationFinished += _ => OnEnterComplete();
        Deactivated += (_, _) => OnExitComplete();
    }

    public void Open()
    {
        if (IsOpen) return;
        IsOpen = true;
        Activate(false);
    }

    /// <param name="callback">Called when it is out of sight.</param>
    public void Close(Action callback)
    {
        if (!IsOpen) return;
        IsOpen = false;
        _closeCallback = callback;
        Deactivate(false);
    }

    protected abstract void OnEnterComplete();

    protected virtual void OnExitComplete()
    {
        var callback = _closeCallback;
        _closeCallback = null;
        callback?.Invoke();
    }

    /// <summary>Shows a part, and plays its animations from their beginning.</summary>
    protected static void PlayAnimations(SceneObject target)
    {
        target.SetActive(true);
        foreach (var animation in target.GetComponents<TweenAnimation>()) animation.Tween?.Restart();
    }
}
