using System.Net.NetworkInformation;

namespace Source.Core;

/// <summary>Pictures from the content host and the web. Those that the host lists are kept on the device in the listed version.</summary>
public sealed class RemoteAssets
{
    private const string Tag = "remoteAsset", LookUp = "cacheLookUp", Digests = "cacheDigests";
    private const int MostRedirects = 5;

    private string _checksum = "";
    private bool _savesSoon;
    private readonly HashSet<string> _arriving = [];

    /// <summary>Pictures of which nobody has said yet that there are none.</summary>
    private readonly HashSet<Uri> _unanswered = [];

    /// <summary>What the kept bytes must add up to, or they are damaged.</summary>
    private Dictionary<string, string> _digests = [];

    public RemoteAssets()
    {
        CdnProductionUri = new Uri(StaticUrlsConfig.Current.cdnUrl.TrimEnd('/') + "/app_production");
        AssetSystem.Host = new Uri(CdnProductionUri + "/");
    }

    /// <summary>The version of each file on the content host, by its path without the leading slash.</summary>
    public Dictionary<string, string> CDNcontentVersions { get; } = [];

    /// <summary>The version in which a picture is kept, by its cache key.</summary>
    public Dictionary<string, string> CachedFileVersions { get; private set; } = [];

    /// <summary>Root of the content; stays the same until the application is loaded anew.</summary>
    public Uri CdnProductionUri { get; }

    /// <summary>Takes the content host that the backend names. It is used from the next reload on.</summary>
    public void SetConfig(string? cdnAddress, string? checksum)
    {
        if (!string.IsNullOrEmpty(cdnAddress)) StaticUrlsConfig.Current.cdnUrl = "https://" + cdnAddress;
        _checksum = checksum ?? "";
    }

    // ---- versions

    public async Task LoadContentVersionsAsync()
    {
        if (_checksum == "") Log.Warning("cv.json checksum empty! You may get wrong versions!", "remoteAssets");
        var address = new Uri($"{CdnProductionUri.AbsoluteUri}/cv.json?__cv={_checksum}");
        Log.Print("Downloading cv.json: " + address, Tag);
        var answer = await Http.Shared.GetAsync(address);
        if (!answer.IsSuccess)
            throw new HttpRequestException($"There are no content versions ({answer.State}, status {answer.Status}).", answer.Exception);
        var versions = ExactJson.Read<Dictionary<string, string>>(answer.Text) ?? throw new InvalidDataException("The list of content versions is empty.");
        foreach (var (path, version) in versions) CDNcontentVersions[path] = version;
        LoadCachedLookup();
    }

    public void LoadCachedLookup()
    {
        CachedFileVersions = LocalStorage.GetPlayerPref<Dictionary<string, string>>(LookUp, []);
        _digests = LocalStorage.GetPlayerPref<Dictionary<string, string>>(Digests, []);
    }

    /// <summary>Only files of the content host have a version.</summary>
    public string? GetContentVersion(Uri uri) =>
        uri.Host == CdnProductionUri.Host ? CDNcontentVersions.GetValueOrDefault(uri.AbsolutePath[1..]) : null;

    /// <summary>The same for addresses that differ only in their query.</summary>
    public static string GetCacheKey(Uri uri) => Encryption.GetMD5Hash(uri.Host + uri.AbsolutePath);

    /// <summary>An absolute web address as it is, everything else below the root of the content.</summary>
    public Uri TurnAddressToUri(string address) =>
        Uri.TryCreate(address, UriKind.Absolute, out var absolute) && IsWeb(absolute) ? absolute : new Uri($"{CdnProductionUri}/{address}");

    private static bool IsWeb(Uri uri) => uri.Scheme == Uri.UriSchemeHttp || uri.Scheme == Uri.UriSchemeHttps;

    // ---- pictures

    /// <summary>Loads a picture and hands it over, or nothing when it cannot be had.</summary>
    public async void Load(string address, Action<Texture?>? onFinished)
    {
        try
        {
            var texture = await LoadAsync(address);
            onFinished?.Invoke(texture);
        }
        catch (Exception e)
        {
            Log.Error(e, Tag);
        }
    }

    public async Task<Texture?> LoadAsync(string address)
    {
        try
        {
            var uri = TurnAddressToUri(address);
            var version = GetContentVersion(uri);
            return await LoadFromCache(GetCacheKey(uri), version) ?? await LoadFromWeb(uri, version);
        }
        catch (Exception e)
        {
            Log.Error($"Remote image loading failed: Url '{address}' Exception '{e.Message}'", Tag);
            return null;
        }
    }

    /// <summary>Whether a picture that could not be had may be there another time: the line was bad, or the server in trouble.</summary>
    public bool MayComeLater(string address) => _unanswered.Contains(TurnAddressToUri(address));

    private async Task<Texture?> LoadFromCache(string cacheKey, string? version)
    {
        if (!CachedFileVersions.TryGetValue(cacheKey, out var cached)) return null;
        if (version != null && version != cached) Log.Print("Cached version outdated for " + cacheKey, Tag);
        else if (!LocalStorage.ImageFileExists(cacheKey)) Log.Warning("Cached version for was deleted", Tag);
        else if (await ReadAsync(cacheKey) is { } texture) return texture;
        else Log.Warning("Cached version is damaged for " + cacheKey, Tag);
        CachedFileVersions.Remove(cacheKey);
        _digests.Remove(cacheKey);
        DeviceFile.Delete(LocalStorage.ImagePath(cacheKey));
        SaveLookUp();
        return null;
    }

    private async Task<Texture?> ReadAsync(string cacheKey)
    {
        try
        {
            var bytes = await File.ReadAllBytesAsync(LocalStorage.ImagePath(cacheKey));
            return DigestOf(bytes) == _digests.GetValueOrDefault(cacheKey) ? await Decode(bytes) : null;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            return null;
        }
    }

    private async Task<Texture?> LoadFromWeb(Uri uri, string? contentVersion)
    {
        var request = contentVersion == null ? uri : new Uri($"{uri.AbsoluteUri}?__cv={contentVersion}");
        var answer = await Http.Shared.GetAsync(request);
        for (int hops = 0; answer.Redirect is { } target && IsWeb(target) && hops < MostRedirects; hops++)
        {
            Log.Print("Got Redirected to: " + target.GetLeftPart(UriPartial.Path), Tag);
            contentVersion = null;
            answer = await Http.Shared.GetAsync(target);
        }
        if (answer.State != HttpState.Finished || answer.Status >= 500) _unanswered.Add(uri);
        else _unanswered.Remove(uri);
        if (answer.IsSuccess)
        {
            Log.Print("Loaded from Web: " + request, Tag);
            var texture = await Decode(answer.Body);
            if (texture == null) Log.Error($"Remote image loading failed: Url '{request}' is no picture", Tag);
            else if (contentVersion != null) await Cache(answer.Body, GetCacheKey(uri), contentVersion);
            return texture;
        }
        if (answer.State == HttpState.Finished) Log.Error($"Remote image loading failed: Url '{request}' Status '{answer.Status}'", Tag);
        else if (answer.IsTimeOut) Log.Breadcrumb($"Remote Image Timeout: {uri}", new()
        {
            ["state"] = answer.State.ToString(), ["network"] = NetworkInterface.GetIsNetworkAvailable(),
        });
        else Log.Error($"Remote image loading failed: Url '{request}' State '{answer.State}' Exception '{answer.Exception?.Message}'", Tag);
        return null;
    }

    private static Task<Texture?> Decode(byte[] bytes) => Task.Run(() => Texture.Decode(bytes));

    private async Task Cache(byte[] data, string cacheKey, string version)
    {
        // The same picture may stand in several places and arrive twice.
        if (!_arriving.Add(cacheKey)) return;
        // Beside the game: pictures arrive while the player scrolls.
        bool isKept = await Task.Run(() => SafeFile.TryKeep("pictures", () =>
        {
            LocalStorage.CreateCachedImagesDirectory();
            LocalStorage.SaveTexture(data, cacheKey);
        }, Tag));
        _arriving.Remove(cacheKey);
        if (!isKept) return;
        (CachedFileVersions[cacheKey], _digests[cacheKey]) = (version, DigestOf(data));
        SaveLookUp();
    }

    private void SaveLookUp()
    {
        LocalStorage.Settings.Set(LookUp, ExactJson.Write(CachedFileVersions));
        LocalStorage.Settings.Set(Digests, ExactJson.Write(_digests));
        if (!_savesSoon) _ = SaveSoon(LocalStorage.Settings);
    }

    /// <summary>A screenful of pictures is written down once. What the file does not tell is only fetched again.</summary>
    private async Task SaveSoon(KeyValueStore settings)
    {
        _savesSoon = true;
        await Task.Delay(1000);
        _savesSoon = false;
        settings.Save();
    }

    private static string DigestOf(byte[] bytes) => Convert.ToHexStringLower(System.Security.Cryptography.MD5.HashData(bytes));
}
