namespace Source.Events.Competition2Shared.Scenes;

/// <summary>Tells how a race works, and leads to it: beside the running game, or beside the one that was played last.</summary>
public sealed class HelpScene : SceneController
{
    /// <summary>The name of its feature.</summary>
    public string race = "";

    public override void Initialize(SceneParameter parameter) => CloseWith(Array.Find(App.Instance.Features, feature => feature.FeatureName == race));

    public void OnPressPlayNowButton()
    {
        TeaserActionsManager.GetAction("start_last_game_width_event")(race);
        CloseScene();
    }
}
