namespace Engine;

/// <summary>A record of settings in a content file, loaded once and shared by all who name it.</summary>
public abstract class SettingsAsset : EngineObject
{
    /// <summary>The address it was read from.</summary>
    public string Name { get; internal set; } = "";

    /// <summary>After its values were set.</summary>
    protected virtual void OnEnable() { }

    internal void Enable() => OnEnable();
}
