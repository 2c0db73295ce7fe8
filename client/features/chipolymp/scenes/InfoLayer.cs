namespace Source.Events.ChipOlymp.Scenes;

/// <summary>Explains the ladder and leads to it.</summary>
public sealed class InfoLayer : SceneController
{
    public override void Initialize(SceneParameter parameter) => CloseWith(Event.Instance);

    public void PlayButtonClicked() => App.Instance.Scenes.ShowOverlayScene(Event.LadderPath, saveHistory: false);
}
