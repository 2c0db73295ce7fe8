namespace Source.Events.BlitzBingo.Scenes;

/// <summary>Tells how bingo works, and leads to where the balls are.</summary>
public sealed class HelpScene : SceneController
{
    public override void Initialize(SceneParameter parameter) => CloseWith(BlitzBingoEvent.Instance);

    public void Play()
    {
        if (App.Instance.Scenes.IsPlaySceneActive) App.Instance.Scenes.PlayScene?.ShowGameTeaser(BlitzBingoEvent.Instance);
        else App.Instance.Data.Games.LastPlayedGame?.Play(BlitzBingoEvent.Instance);
        CloseScene();
    }
}
