namespace Source.Events.RichSpoils.Scenes;

/// <summary>Tells how to come to the suitcases, and what happens then.</summary>
public sealed class InfoScene : SceneController
{
    public override void Initialize(SceneParameter parameter) => CloseWith(Event.Instance);

    public void OnTapPlayNow()
    {
        // Who is in a game needs no other one.
        if (!App.Instance.Scenes.IsPlaySceneActive && App.Instance.Data.Games.LastPlayedGame is { } game) game.Play(Event.Instance);
        else CloseScene();
    }
}
