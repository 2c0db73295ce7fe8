namespace Source.Events.Derby;

/// <summary>In the lobby it tells how the derby works; beside a game it opens the race.</summary>
public sealed class FeatureTeaser : DefaultFeatureTeaser
{
    protected override void ClickedInLobbyScene() => App.Instance.Scenes.ShowOverlayScene(Event.HelpScene);
    protected override void ClickedInPlayScene() => App.Instance.Scenes.PlayScene?.ShowGameTeaser(Event.Instance);
}

public sealed class BigTeaser : DefaultFeatureTeaser
{
    protected override void Clicked() => App.Instance.Scenes.ShowOverlayScene(Event.HelpScene);
}
