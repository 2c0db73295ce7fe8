using Source.Features.Highroller.Scenes;

namespace Source.Features.Highroller.Components;

/// <summary>Leads high rollers into the lounge, and shows everybody else how far it is.</summary>
public sealed class FeatureTeaser : DefaultFeatureTeaser
{
    public SceneObject? lockedContent;
    public ProgressBar? lockedProgressBar;

    private bool _isPlayerHighroller;

    public override void Initialize(Teaser teaser)
    {
        base.Initialize(teaser);
        foreach (var bar in (ProgressBar?[])[progressBar, lockedProgressBar]) bar?.ShowPercent = false;
        Feature.Instance.KeepInformed(this, Refresh);
        Refresh(Feature.Instance);
    }

    private void Refresh(Feature feature)
    {
        _isPlayerHighroller = feature.IsPlayerHighroller;
        unlockedContent?.SetActive(_isPlayerHighroller);
        lockedContent?.SetActive(!_isPlayerHighroller);
        var points = $"{Math.Clamp(feature.CurrentPoints, 0, Math.Max(0, feature.RequiredPoints))} / {feature.RequiredPoints}";
        if (_isPlayerHighroller)
        {
            ProgressLabel = points;
            Progress = feature.Percentage;
        }
        else if (lockedProgressBar != null) (lockedProgressBar.ProgressText, lockedProgressBar.Progress) = (points, feature.Percentage);
    }

    protected override void ClickedInPlayScene()
    {
        if (!_isPlayerHighroller) Feature.Instance.OpenInfoLayer();
        else if (!HasLounge) Feature.Instance.Welcome();
        else
        {
            CloseMyScene();
            App.Instance.Scenes.GoToLobbyScene(ToLounge);
        }
    }

    protected override void ClickedInLobbyScene()
    {
        if (!_isPlayerHighroller) Feature.Instance.OpenInfoLayer();
        else if (!HasLounge) Feature.Instance.Welcome();
        else
        {
            CloseMyScene();
            App.Instance.Scenes.SendMessage<HighrollerLobbyScene>(ToLounge);
        }
    }

    /// <summary>Who has just become a high roller gets a lobby with an upper floor when the game starts anew.</summary>
    private static bool HasLounge => App.Instance.Scenes.LobbyScene is HighrollerLobbyScene;

    private static SceneParameter ToLounge => new("view", LobbyView.Highroller);

    /// <summary>The feature bar; the lobby itself, on whose shelf a tile may stand, never closes.</summary>
    private void CloseMyScene()
    {
        if (SceneObject.Scene?.GetSceneController() is { } screen and not ILobbyScene) screen.CloseScene();
    }
}
