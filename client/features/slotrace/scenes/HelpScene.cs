/*
 * Play leads from the help to the race, through the last played game in the lobby or the play
 * scene's teaser elsewhere, and closes the scene even when there is neither.
 */
using Source.Core;
using Source.Core.SceneManagement;

namespace Source.Events.SlotRace.Scenes;

/// <summary>Tells how the race works, and leads to it.</summary>
public sealed class HelpScene : SceneController
{
    public override void Initialize(SceneParameter parameter) { }

    public void Play()
    {
        if (App.Instance.Scenes.IsLobbySceneActive) App.Instance.Data.Games.LastPlayedGame?.Play(Event.Instance);
        else App.Instance.Scenes.PlayScene?.ShowGameTeaser(Event.Instance);
        CloseScene();
    }
}
