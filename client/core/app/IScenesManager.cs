using Engine;

namespace Source.Core.SceneManagement;

/// <summary>What the core asks of the screens.</summary>
public interface IScenesManager
{
    /// <summary>Opens a popup at once. An address that is open or blocked is left alone.</summary>
    void ShowPopupScene(string address, SceneParameter? sceneParameter = null, Action<Scene?>? onCompletedCallback = null);

    /// <summary>Queues a full screen; with history the one before comes back when it closes.</summary>
    void ShowOverlayScene(string address, SceneParameter? sceneParameter = null, Action<Scene?>? onCompletedCallback = null, bool saveHistory = false);

    void BlockSceneForSeconds(string address, int seconds);

    /// <summary>Nothing opens any more until the application is loaded anew.</summary>
    void PreventSceneLoading();

    Task UnloadAllScenesAsync();

    bool AreBaseScenesLoaded { get; }
    bool IsLobbySceneActive { get; }

    /// <summary>The lobby's rows have other games.</summary>
    void RebuildGameList();
}
