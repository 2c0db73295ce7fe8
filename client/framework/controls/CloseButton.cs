namespace Source.Components.Touch;

/// <summary>Closes the screen that it lies on.</summary>
public class CloseButton : DefaultButton
{
    protected override void ActualClick() => App.Instance.Scenes.CloseScene(SceneObject.Scene!);
}
