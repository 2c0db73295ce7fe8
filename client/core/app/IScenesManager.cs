namespace Source.Core.SceneManagement;

/// <summary>What the core asks of the screens.</summary>
public interface IScenesManager
{
    /// <summary>Opens a popup at once. An address that is open or blocked is left alone.</summary>
    void ShowPopupScene(string address, SceneParameter? sceneParameter = null);

    /// <summary>Queues a full screen; with history the one before comes back when it closes.</summary>
    void ShowOverlayScene(string address, SceneParameter? sceneParameter = null, bool saveHistory = false);

    void BlockSceneForSeconds(string address, int seconds);

    /// <summary>Nothing opens any more until the application is loaded anew.</summary>
    void PreventSceneLoading();

    Task UnloadAllScenesAsync();
}

/// <summary>Named values handed to a screen.</summary>
public sealed class SceneParameter : Dictionary<string, object?>
{
    public SceneParameter() { }

    public SceneParameter(string? key, object? value)
    {
        if (!string.IsNullOrEmpty(key)) this[key] = value;
    }
}
