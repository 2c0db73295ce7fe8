namespace Source.AssetManagement.Assets.Skinable;

/// <summary>An image whose picture and tint come from the active skin, perhaps in the player's language.</summary>
public class SkinableImage : Image, ISkinable
{
    public bool autoSetNativeSize = true;
    [AssetAddress] public string address = "";
    [AssetAddress] public string colorAddress = "";

    /// <summary>What follows the last underscore of the address is replaced by the player's language ("_de").</summary>
    public bool localized;

    private readonly SkinLoad _load;

    public SkinableImage() => _load = new SkinLoad(this);

    /// <summary>Raised at the end of every load, whatever its outcome.</summary>
    public event Action? LoadingFinished;
    public event Action? LoadingFailed;

    public bool IsLoading => _load.IsLoading;
    public bool HasFinishedLoading => _load.HasFinishedLoading;
    public bool HasErrorLoading => _load.HasErrorLoading;
    public bool IsSkinned => Sprite != null;
    public string[] SerializedAddresses => [address, colorAddress];

    public string Address
    {
        get => address;
        set => Reload(ref address, value);
    }

    public string ColorAddress
    {
        get => colorAddress;
        set => Reload(ref colorAddress, value);
    }

    public bool Localized
    {
        get => localized;
        set => Reload(ref localized, value);
    }

    public bool AutoSetNativeSize
    {
        get => autoSetNativeSize;
        set
        {
            autoSetNativeSize = value;
            if (value) SetNativeSize();
        }
    }

    public float Alpha
    {
        get => Color.A;
        set => Color = Color.WithAlpha(value);
    }

    private void Reload<T>(ref T field, T value)
    {
        field = value;
        _ = SetSkinAsync(true);
    }

    /// <summary>An image that was not yet told what to show is no white panel; one that only has a colour of the skin is a coloured one.</summary>
    protected override void Draw(Painter painter)
    {
        if (Sprite != null || colorAddress != "") base.Draw(painter);
    }

    protected override void OnStart()
    {
        if (localized) AssetManager.LocaleChanged += OnLocaleChanged;
        if (!IsLoading && !HasFinishedLoading) _ = SetSkinAsync(true);
    }

    protected override void OnDestroy()
    {
        AssetManager.LocaleChanged -= OnLocaleChanged;
        Release();
    }

    private void OnLocaleChanged(System.Globalization.CultureInfo locale) => _ = SetSkinAsync(true);

    public void Release() => _load.Release();

    public async Task SetSkinAsync(bool sendDownloadEvent)
    {
        string wanted = address;
        if (!await _load.RunAsync(() => LoadAsync(sendDownloadEvent))) return;
        LoadingFinished?.Invoke();
        // Another picture was asked for while this one was on its way.
        if (this.IsAlive() && address != wanted) await SetSkinAsync(true);
    }

    private async Task LoadAsync(bool sendDownloadEvent)
    {
        if (address == "") Sprite = null;
        else
        {
            if (localized) address = Localize(address);
            var backupColor = _load.ColorToRestore(Color);
            // Without a sprite an image is a plain panel, which must not flash up.
            if (Sprite == null) Color = Color.Clear;
            var sprite = await _load.GetAsync<Sprite>(address, sendDownloadEvent);
            if (!this.IsAlive()) return;
            Sprite = sprite;
            if (sprite != null && autoSetNativeSize) SetNativeSize();
            Color = _load.ColorAfter(sprite != null, backupColor);
            if (sprite == null)
            {
                _load.HasErrorLoading = true;
                LoadingFailed?.Invoke();
            }
        }
        await _load.TintAsync(this, colorAddress);
    }

    private static string Localize(string address)
    {
        int end = address.LastIndexOf('_');
        var plain = end < 0 ? address : address[..end];
        var language = AssetManager.Locale.ToLanguageCode();
        return AssetManager.DoesAddressableExist($"{plain}_{language}") ? $"{plain}_{language}" : plain + "_en";
    }
}
