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

    /// <summary>Shows a panel again that went by itself. Nobody has asked for it, so nothing makes way for it.</summary>
    /// <param name="beside">The game beside which it was; none if there was no panel.</param>
    void BringBack(BaseTeaserable teaserable, Game? beside) { }
}
