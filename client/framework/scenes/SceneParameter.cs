namespace Source.Core.SceneManagement;

/// <summary>Named values that travel from whoever opens a screen to the screen's controller.</summary>
public class SceneParameter : Dictionary<string, object?>
{
    public SceneParameter(string? key = null, object? value = null)
    {
        if (!string.IsNullOrEmpty(key)) Add(key, value);
    }
}
