using Source.Events.TreasureQuest.Components.Audio;

namespace Source.Events.TreasureQuest.Scenes;

/// <summary>Tells how the game on the board works.</summary>
public sealed class InfoLayer : SceneController
{
    public override void Initialize(SceneParameter parameter)
    {
        AudioController.PlayOneShot("boardgamefaq");
        CloseWith(Event.Instance);
    }

    /// <summary>To the board, unless the player came from there.</summary>
    public void OnTapPlayNow()
    {
        if (!App.Instance.Scenes.IsSceneOpen(Event.GameScenePath)) Event.Instance.EnterBoard();
        CloseScene();
    }
}
