namespace Source.Events.ChipOlymp.Scenes;

/// <summary>Explains the ladder and leads to it.</summary>
public sealed class InfoLayer : SceneController
{
    public override void Initialize(SceneParameter parameter) => Event.Instance.KeepInformed(this, OnUpdated);

    private void OnUpdated(Event ladder)
    {
        if (!ladder.IsActive) CloseScene(); // there is no ladder any more
    }

    public void PlayButtonClicked() => App.Instance.Scenes.ShowOverlayScene(Event.LadderPath, saveHistory: false);
}
