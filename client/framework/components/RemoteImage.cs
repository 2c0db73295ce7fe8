using System.Globalization;
using Source.AssetManagement.Assets;

namespace Source.Components.Common;

/// <summary>A picture from the web or the content host. It stays invisible until it is there; equal pictures share one texture.</summary>
public class RemoteImage : Image
{
    /// <summary>Pictures of up to this many pixels each way are what servers send in place of a missing one.</summary>
    private const int LargestPlaceholder = 9;

    /// <summary>Every picture loaded so far, by its address. Those that could not be had are empty, and only asked for again where they are missed.</summary>
    public static readonly Dictionary<string, Texture?> TextureCache = [];

    /// <summary>Where pictures come from.</summary>
    internal static Func<string, Task<Texture?>> LoadPicture { get; set; } = static address => App.Instance.RemoteAssets.LoadAsync(address);

    public string urlPath = "";
    public bool loadOnAwake = true, applyNativeSize = true;

    /// <summary>Loads the variant of the player's language, else the English one.</summary>
    public bool localized;
    [Authored] private Color _finalColor = Color.White;
    [Authored] private bool _showOnLoaded = true;

    // Files may set these two; nothing depends on them.
    public bool isCdnImage = true;
    [Authored] private bool _debugEnabled = true;

    private Texture? _texture;

    /// <summary>A load ended: whether it brought a picture.</summary>
    public event Action<bool>? OnLoaded;

    public string Url => urlPath;
    public bool IsLoaded => _texture != null;
    public bool IsLoading { get; private set; }
    public Color FinalColor { get => _finalColor; set => _finalColor = value; }
    public bool ShowOnLoaded { get => _showOnLoaded; set => _showOnLoaded = value; }
    public bool ApplyNativeSize { get => applyNativeSize; set => applyNativeSize = value; }
    public bool Localized { get => localized; set => localized = value; }
    public bool LoadOnAwake { get => loadOnAwake; set => loadOnAwake = value; }
    public bool IsCdnImage { get => isCdnImage; set => isCdnImage = value; }
    public bool DebugEnabled { get => _debugEnabled; set => _debugEnabled = value; }

    public Texture? Texture
    {
        get => _texture;
        set
        {
            _texture = value;
            Sprite = value == null ? null : new Sprite(urlPath, value);
        }
    }

    protected override void OnCreate()
    {
        Hide();
        if (loadOnAwake && urlPath != "") _ = Load();
        else if (_showOnLoaded && IsLoaded) Show();
        AssetManager.LocaleChanged += OnLocaleChanged;
    }

    protected override void OnDestroy() => AssetManager.LocaleChanged -= OnLocaleChanged;

    private void OnLocaleChanged(CultureInfo locale)
    {
        if (localized) _ = Load();
    }

    /// <summary>Without a picture there is nothing to see, rather than a plain panel.</summary>
    protected override void Draw(Painter painter)
    {
        if (Sprite != null) base.Draw(painter);
    }

    public void Show() => Color = _finalColor;

    public void Hide() => Color = Color.WithAlpha(0);

    public async Task LoadUrl(string? url)
    {
        if (url == null) return;
        if (url != urlPath)
        {
            urlPath = url;
            await Load();
            return;
        }
        OnLoaded?.Invoke(IsLoaded);
        if (_showOnLoaded) Show();
    }

    public async Task Load()
    {
        var url = urlPath;
        var addresses = AddressesOf(url);
        Texture? texture = null;
        IsLoading = true;
        foreach (var address in addresses) texture ??= await GetAsync(address, remembersFailure: address == addresses[^1]);
        // Another picture may have been asked for in the meantime.
        if (!this.IsAlive() || url != urlPath) return;
        IsLoading = false;
        var isPicture = texture != null && (texture.Width > LargestPlaceholder || texture.Height > LargestPlaceholder);
        Texture = isPicture ? texture : null;
        if (isPicture && applyNativeSize) SetNativeSize();
        OnLoaded?.Invoke(isPicture);
        if (_showOnLoaded && texture != null) Show();
        if (texture == null && addresses.Any(MayComeLater)) LateContent.Instance.AskAgain(() => LoadLaterAsync(url));
    }

    /// <summary>The variant of the player's language comes before the English one.</summary>
    private string[] AddressesOf(string url) => url == "" ? [] : localized ? [GetLocalizedAddress(url), GetLocalizedAddress(url, "en")] : [url];

    private static bool MayComeLater(string address) => App.Instance is { } app && app.RemoteAssets.MayComeLater(address);

    /// <summary>Tries again what nobody answered, without a word until it is there.</summary>
    /// <returns>False while it may still come.</returns>
    private async Task<bool> LoadLaterAsync(string url)
    {
        if (!this.IsAlive() || url != urlPath || IsLoaded) return true;
        foreach (var address in AddressesOf(url).Where(MayComeLater))
        {
            if (TextureCache.GetValueOrDefault(address) == null) TextureCache.Remove(address);
            if (await GetAsync(address, remembersFailure: false) == null) continue;
            await Load();
            return true;
        }
        return !AddressesOf(url).Any(MayComeLater);
    }

    private static async Task<Texture?> GetAsync(string address, bool remembersFailure = true)
    {
        if (TextureCache.TryGetValue(address, out var known)) return known;
        var texture = await LoadPicture(address);
        // The first picture of an address stays: others show it already.
        if (TextureCache.GetValueOrDefault(address) is { } other)
        {
            texture?.Dispose();
            return other;
        }
        if (texture != null || remembersFailure) TextureCache[address] = texture;
        return texture;
    }

    /// <summary>Forgets all pictures; those on screen become empty.</summary>
    public static void ClearTextureCache()
    {
        foreach (var texture in TextureCache.Values) texture?.Dispose();
        TextureCache.Clear();
    }

    /// <summary>"teasers/summer_en.png" in German is "teasers/summer_de.png".</summary>
    public static string GetLocalizedAddress(string originalUrl, string? loca = null)
    {
        loca ??= App.Instance.Localization.Locale;
        var extension = Path.GetExtension(originalUrl);
        if (extension == "")
        {
            Log.Warning($"File extension in '{originalUrl}' missing! Adding .png", "remoteAsset");
            extension = ".png";
        }
        var plain = originalUrl.Replace(extension, "");
        int language = plain.LastIndexOf('_');
        return $"{(language < 0 ? plain : plain[..language])}_{loca}{extension}";
    }
}
