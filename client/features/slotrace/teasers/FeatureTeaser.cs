namespace Source.Events.SlotRace.Teasers;

/// <summary>Leads to the race: beside the running game, or beside the one that was played last.</summary>
public sealed class FeatureTeaser : DefaultFeatureTeaser
{
    protected override void ClickedInLobbyScene()
    {
        App.Instance.Scenes.Helper.CloseFeatureBarScene();
        App.Instance.Data.Games.LastPlayedGame?.Play(Event.Instance);
    }

    protected override void ClickedInPlayScene() => App.Instance.Scenes.PlayScene?.ShowGameTeaser(Event.Instance);
}
