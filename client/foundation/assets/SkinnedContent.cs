using System.Collections.Concurrent;

namespace Source.AssetManagement.Assets;

/// <summary>Gives scene files, and the assets they name directly, in the version of the active skin.</summary>
internal sealed class SkinnedContent : IContentSource
{
    /// <summary>What a file names directly stays known, for any of its instances may show it. Its pixels rest while no open screen names it.</summary>
    private readonly ConcurrentDictionary<(string Address, Type Type), object> _assets = [];

    /// <summary>Stand in for pictures that could not be fetched, and become them wherever they are shown.</summary>
    private readonly Dictionary<string, Sprite> _late = [];

    private static readonly Type[] Texts = [typeof(Scene), typeof(SceneObject), typeof(SettingsAsset)];

    public string? ReadText(string address) =>
        Find(address, Texts) is { } location ? AssetSystem.ReadText(location) : AssetBundle.FindText(address);

    public object? LoadAsset(string address, Type type)
    {
        var key = (address.ToLowerInvariant(), type);
        if (_assets.TryGetValue(key, out var known)) return known;
        var location = Find(key.Item1, type.GetElementType() ?? type);
        try
        {
            var asset = location == null ? AssetBundle.Find(key.Item1, type)
                : type == typeof(Sprite[]) ? AssetSystem.LoadNow<Sprite[]>(location) : AssetSystem.LoadNow<object>(location);
            if (asset != null) return _assets[key] = asset;
        }
        catch (Exception e)
        {
            Log.Error($"'{address}' could not be loaded: {e.Message}", AssetManager.LogTag);
        }
        return location != null && type == typeof(Sprite) ? LoadLater(location) : null;
    }

    private Sprite LoadLater(AssetLocation location)
    {
        if (_late.TryGetValue(location.Address, out var known)) return known;
        var sprite = _late[location.Address] = new Sprite(location.Address, Texture.Create(1, 1));
        LateContent.Await(location, async () =>
        {
            _late.Remove(location.Address);
            var handle = AssetSystem.Load<Sprite>(location);
            await handle.Task;
            if (handle.Result is not { } picture) return;
            _assets.TryAdd((location.Address, typeof(Sprite)), picture);
            sprite.Become(picture);
        });
        return sprite;
    }

    /// <param name="screens">The addresses of all that are open.</param>
    public void LetRest(IEnumerable<string> screens)
    {
        var needed = screens.SelectMany(SceneFiles.GetAssets)
            .SelectMany(asset => TexturesOf(_assets.GetValueOrDefault((asset.Address.ToLowerInvariant(), asset.Type)))).ToHashSet();
        foreach (var texture in _assets.Values.SelectMany(TexturesOf).Distinct())
            if (!needed.Contains(texture)) texture.Rest();
        SystemMemory.ClearUp();
    }

    private static IEnumerable<Texture> TexturesOf(object? asset) => asset switch
    {
        Sprite sprite => [sprite.Texture],
        Sprite[] sprites => sprites.Select(sprite => sprite.Texture),
        _ => [],
    };

    public Task PrepareAsync(IEnumerable<(string Address, Type Type)> assets) => Task.WhenAll(assets.Select(asset =>
        asset.Type == typeof(Sprite[]) ? PrepareAsync<Sprite[]>(asset.Address, asset.Type) : PrepareAsync<object>(asset.Address, asset.Type)));

    private async Task PrepareAsync<T>(string address, Type type) where T : class
    {
        var key = (address.ToLowerInvariant(), type);
        if (_assets.TryGetValue(key, out var known))
        {
            foreach (var texture in TexturesOf(known)) texture.Wake();
            return;
        }
        if (Find(key.Item1, type.GetElementType() ?? type) is not { } location)
        {
            // A bundle outside the catalogue may have it. Thirty hats that are read when they are shown hold up the game.
            LoadAsset(address, type);
            return;
        }
        var handle = AssetSystem.Load<T>(location);
        await handle.Task;
        if (handle.Result is { } asset && _assets.TryAdd(key, asset)) return;
        if (handle.Exception is { } reason) Log.Error($"'{address}' could not be loaded: {reason.Message}", AssetManager.LogTag);
        AssetSystem.Release(handle);
    }

    public IEnumerable<string> Addresses => AssetSystem.Locations.Select(location => location.Address);

    /// <summary>Before the skin is known, the scenes of the start take what all skins share.</summary>
    private static AssetLocation? Find(string address, params Type[] types) => ResourceLocationDatabase.Initialized
        ? ResourceLocationDatabase.GetResourceLocationsFromAddresses([address]).Find(location => types.Contains(location.Type))
        : AssetSystem.Locations.FirstOrDefault(location => location.Address == address && types.Contains(location.Type));
}
