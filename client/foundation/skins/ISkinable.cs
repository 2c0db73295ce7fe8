namespace Source.AssetManagement.Assets.Skinable;

/// <summary>A component that holds only addresses and loads what the active skin has there.</summary>
public interface ISkinable
{
    bool IsLoading { get; }

    /// <summary>The last load has ended, with or without success.</summary>
    bool HasFinishedLoading { get; }

    /// <summary>Some load of this component brought nothing.</summary>
    bool HasErrorLoading { get; }

    /// <summary>The component shows a loaded asset.</summary>
    bool IsSkinned { get; }
    string[] SerializedAddresses { get; }
    Task SetSkinAsync(bool sendDownloadEvent);

    /// <summary>Gives back every asset that the component loaded.</summary>
    void Release();
    SceneObject SceneObject { get; }
}
