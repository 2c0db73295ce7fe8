namespace Source.AssetManagement.Assets.Skinable;

/// <summary>Places a template of the active skin below its own object and skins everything in it.</summary>
public class SkinablePrefab : Component, ISkinable
{
    [AssetAddress] public string prefabAddress = "";

    /// <summary>Loads by itself in the first frame; else whoever owns it does.</summary>
    public bool autoSetPrefabSkin = true;

    private readonly SkinLoad _load;
    private AssetHandle _handle = AssetHandle.None;

    public SkinablePrefab() => _load = new SkinLoad(this, "skinables");

    /// <summary>Raised at the end of every load, whatever its outcome.</summary>
    public event Action? OnLoaded;

    public SceneObject? TemplateInstance { get; set; }
    public bool IsLoading => _load.IsLoading;
    public bool HasFinishedLoading => _load.HasFinishedLoading;
    public bool HasErrorLoading => _load.HasErrorLoading;
    public bool IsSkinned => TemplateInstance.IsAlive();
    public string[] SerializedAddresses => [prefabAddress];

    public string Address
    {
        get => prefabAddress;
        set => prefabAddress = value;
    }

    public bool AutoSetPrefabSkin
    {
        get => autoSetPrefabSkin;
        set => autoSetPrefabSkin = value;
    }

    protected override void OnStart()
    {
        if (autoSetPrefabSkin && !IsLoading && !HasFinishedLoading) _ = SetSkinAsync(true);
    }

    protected override void OnDestroy() => Release();

    public async Task SetSkinAsync(bool sendDownloadEvent)
    {
        if (await _load.RunAsync(() => LoadAsync(sendDownloadEvent))) OnLoaded?.Invoke();
    }

    private async Task LoadAsync(bool sendDownloadEvent)
    {
        DeleteCurrentInstance();
        if (prefabAddress == "") return;
        // Gives the objects of the old instance time to leave.
        await Task.Delay(10);
        if (!this.IsAlive()) return;
        var handle = AssetManager.InstantiateSkinnedAsset(prefabAddress, SceneObject, false, sendDownloadEvent);
        _handle = handle;
        await handle.Task;
        if (!this.IsAlive())
        {
            Release();
            return;
        }
        TemplateInstance = handle.Result;
        if (TemplateInstance == null)
        {
            _load.HasErrorLoading = true;
            return;
        }
        TemplateInstance.Name = $"[{prefabAddress}]";
        TemplateInstance.Transform.LocalPosition = default;
        TemplateInstance.Transform.LocalScale = System.Numerics.Vector3.One;
        foreach (var skinable in TemplateInstance.GetComponentsInChildren<ISkinable>(includeInactive: true))
            _ = skinable.SetSkinAsync(true);
    }

    public void DeleteCurrentInstance()
    {
        TemplateInstance = null;
        Release();
    }

    /// <summary>Gives back the instance, which ends with it.</summary>
    public void Release()
    {
        if (_handle.IsValid) AssetManager.Release(_handle);
    }
}
