/*
 * From the lobby its button plays the last played game with the derby, elsewhere it shows the
 * derby's teaser; it closes even if there is neither.
 */
using Source.Core;
using Source.Core.SceneManagement;

namespace Source.Events.Derby.Scenes;

/// <summary>Tells how the derby works, and leads to it.</summary>
public sealed class HelpScene : SceneController
{
    public override void Initialize(SceneParameter parameter) { }

    public void OnPressPlayNowButton()
    {
        if (App.Instance.Scenes.IsLobbySceneActive) App.Instance.Data.Games.LastPlayedGame?.Play(Event.Instance);
        else App.Instance.Scenes.PlayScene?.ShowGameTeaser(Event.Instance);
        CloseScene();
    }
}
