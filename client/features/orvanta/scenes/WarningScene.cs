using Source.Components.Touch;

namespace Source.Features.Orvanta.Scenes;

/// <summary>Asks whether the player wants to draw although his set is not full.</summary>
public sealed class WarningScene : SceneController
{
    public override void Initialize(SceneParameter parameter) { }

    public void Yes() => Answer(true);
    public void No() => Answer(false);

    private void Answer(bool spin)
    {
        App.Instance.Scenes.SendMessage<WheelScene>(new SceneParameter("spin", spin));
        CloseScene();
    }
}

/// <summary>Waits for the missing numbers; the Escape key taps it, too.</summary>
public sealed class WaitButton : CloseButton
{
    protected override void ActualClick() => SceneObject.Scene!.GetSceneController<WarningScene>()?.No();
}
