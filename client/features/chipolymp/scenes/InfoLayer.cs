namespace Source.Events.ChipOlymp.Scenes;

/// <summary>Explains the ladder and leads to it.</summary>
public sealed class InfoLayer : SceneController
{
    public override void Initialize(SceneParameter parameter) => Event.Instance.Updated += OnUpdated;

    private void OnUpdated(Event ladder)
    {
        if (!ladder.IsActive) CloseScene(); // there is no ladder any more
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        Event.Instance?.Updated -= OnUpdated;
    }

    public void PlayButtonClicked() => App.Instance.Scenes.ShowOverlayScene(Event.LadderPath, saveHistory: false);
}
