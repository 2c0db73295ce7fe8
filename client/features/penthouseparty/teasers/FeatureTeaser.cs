namespace Source.Events.PenthouseParty.Teasers;

/// <summary>In the lobby it explains the party; beside a game it opens the lift.</summary>
public sealed class FeatureTeaser : DefaultFeatureTeaser
{
    protected override void ClickedInLobbyScene()
    {
        if (Event.Instance.IsUnlocked) App.Instance.Scenes.ShowOverlayScene(Event.InfoLayerPath);
    }

    protected override void ClickedInPlayScene()
    {
        if (Event.Instance.IsUnlocked) App.Instance.Scenes.PlayScene?.ShowGameTeaser(Event.Instance);
    }
}

public sealed class BigTeaser : DefaultFeatureTeaser
{
    protected override void Clicked()
    {
        if (Event.Instance.IsUnlocked) App.Instance.Scenes.ShowOverlayScene(Event.InfoLayerPath);
    }
}
