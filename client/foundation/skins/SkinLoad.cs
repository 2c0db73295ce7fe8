namespace Source.AssetManagement.Assets.Skinable;

/// <summary>
/// The loading of one skinable component: its flags and what it holds. Every load ends, also when it throws or when the
/// component is destroyed meanwhile, for whole screens wait for it.
/// </summary>
internal sealed class SkinLoad(Component owner, string logTag = AssetManager.LogTag)
{
    private List<AssetHandle> _handles = [];

    /// <summary>Of an image that is invisible because its picture could not be had.</summary>
    private Color? _colorOfMissing;

    public bool IsLoading { get; private set; }
    public bool HasFinishedLoading { get; private set; }
    public bool HasErrorLoading { get; set; }

    /// <summary>Runs a load unless another one is running. What was loaded before is given back after it.</summary>
    /// <returns>Whether the load ran and its component still exists.</returns>
    public async Task<bool> RunAsync(Func<Task> load)
    {
        if (IsLoading)
        {
            Log.Warning("You are trying to set the skin of an already loading Skinable.", owner, logTag);
            return false;
        }
        (IsLoading, HasFinishedLoading) = (true, false);
        var before = _handles;
        _handles = [];
        try
        {
            await load();
        }
        catch (Exception e)
        {
            HasErrorLoading = true;
            Log.Error(e, owner, logTag);
        }
        before.ForEach(AssetManager.Release);
        if (!owner.IsAlive()) Release();
        (IsLoading, HasFinishedLoading) = (false, true);
        return owner.IsAlive();
    }

    /// <summary>Loads an asset and holds it until the component gives it back.</summary>
    public async Task<T?> GetAsync<T>(string address, bool sendDownloadEvent) where T : class =>
        Hold<T, T>(address, await AssetManager.LoadSkinnedAssetAsync<T>(address, sendDownloadEvent, owner));

    public async Task<Sprite[]?> GetSheetAsync(string address, bool sendDownloadEvent) =>
        Hold<Sprite[], Sprite>(address, await AssetManager.LoadSkinnedSpriteSheet(address, sendDownloadEvent, owner));

    /// <summary>Colours an image like a preset of the skin and leaves its opacity alone.</summary>
    public async Task TintAsync(Image image, string colorAddress)
    {
        if (colorAddress == "") return;
        var preset = await GetAsync<SkinColor>(colorAddress, true);
        if (preset != null && owner.IsAlive()) image.Color = preset.color.WithAlpha(image.Color.A);
    }

    /// <summary>What an image shows again after its load: white when something had made it invisible.</summary>
    public Color ColorToRestore(Color now) =>
        _colorOfMissing ?? (now.R * now.R + now.G * now.G + now.B * now.B + now.A * now.A < 1e-10f ? Color.White : now);

    /// <summary>The colour after a load: none without a picture, but one that comes late finds its colour again.</summary>
    public Color ColorAfter(bool hasPicture, Color restored)
    {
        _colorOfMissing = hasPicture ? null : restored;
        return hasPicture ? restored : Color.Clear;
    }

    private T? Hold<T, TKind>(string address, (T? Asset, AssetHandle Handle) loaded) where T : class
    {
        if (loaded.Handle.IsValid) _handles.Add(loaded.Handle);
        if (loaded.Asset == null) AssetManager.WhenComes<TKind>(address, SetAgain);
        return loaded.Asset;
    }

    private async void SetAgain()
    {
        // It may come while the load that missed it goes on with other things.
        while (IsLoading) await Task.Yield();
        if (owner.IsAlive()) _ = ((ISkinable)owner).SetSkinAsync(false);
    }

    public void Release()
    {
        _handles.ForEach(AssetManager.Release);
        _handles.Clear();
    }
}
