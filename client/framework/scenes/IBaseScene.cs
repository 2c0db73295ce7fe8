using Source.Components.Scenes;

namespace Source.Core.SceneManagement;

/// <summary>One of the two screens that lie below everything else and are never closed.</summary>
public interface IBaseScene
{
    Scene? Scene { get; }

    /// <summary>This is the one the player sees.</summary>
    bool IsActive { get; }

    /// <summary>The curtain between lobby and game; whoever is shown takes it over from the other.</summary>
    BaseSceneTransition? Transition { get; }
    void Activate(BaseSceneTransition? transition = null, SceneParameter? parameter = null);
    void Deactivate(Action? onComplete = null, Game? game = null);
}

public interface ILobbyScene : IBaseScene
{
    void RebuildGameList();
    void ScrollToCategory(string category);
}

public interface IPlayScene : IBaseScene
{
    Game? Game { get; }

    /// <summary>The player is on his way to a game.</summary>
    void Prepare(SceneParameter parameter) { }

    /// <summary>He turned round before he was there.</summary>
    void GiveUp() { }

    void ShowGameTeaser(BaseTeaserable teaserable);

    /// <summary>
    /// The feature's teasers go, and soon come back. So does its panel, if it is there now and the player is still at the same game then.
    /// Nobody has asked for it, so nothing makes way for it.
    /// </summary>
    void KeepPanel(BaseTeaserable teaserable) { }
}
