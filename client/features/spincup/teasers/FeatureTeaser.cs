namespace Source.Events.SpinCup;

/// <summary>In the lobby it tells how the cup works; beside a game it opens the ranking.</summary>
public sealed class FeatureTeaser : DefaultFeatureTeaser
{
    protected override void ClickedInLobbyScene() => Event.Instance.ShowInfoLayer();
    protected override void ClickedInPlayScene() => App.Instance.Scenes.PlayScene?.ShowGameTeaser(Event.Instance);
}
