/*
 * Indexes the asset locations of the active and the fallback skin by address and answers lookups
 * from that index. BuildResourceLocations has to run before the lookups and again after the
 * catalogue or skin changes; Forget empties everything until the next build. Addresses are
 * compared exactly, and AssetManager lowers their case before it asks.
 */
using System.Diagnostics;

namespace Source.AssetManagement.Assets;

/// <summary>Finds for every address the asset of the active skin, or of the fallback skin where that one has none.</summary>
public static class ResourceLocationDatabase
{
    private static bool _initializing;
    private static List<AssetLocation> _baseSkinAssets = [];
    private static Dictionary<string, List<AssetLocation>> _addressToResourceLocation = [];

    public static bool Initialized { get; private set; }

    /// <summary>Kinds of assets that are left out.</summary>
    public static Type[] IgnoreTypes { get; set; } = [];

    public static Task BuildResourceLocations()
    {
        // The build has no await, so this only stops a call that comes in while one is running;
        // that caller gets a finished task at once.
        if (_initializing) return Task.CompletedTask;
        _initializing = true;
        try
        {
            long start = Stopwatch.GetTimestamp();
            _baseSkinAssets = [.. AssetSystem.GetLocations(SkinManager.ActiveSkin, SkinManager.BASE_ASSETS_LABEL)];
            // Filled aside and put in place when complete, so a build that throws leaves the old
            // index. The active skin goes first and TryAdd keeps its entry: if it has only a font
            // at an address where the fallback has a picture, asking for the picture fails.
            var index = new Dictionary<string, List<AssetLocation>>();
            // An address belongs to one skin alone, whatever kinds of assets the other has there.
            foreach (var skin in new[] { SkinManager.ActiveSkin, SkinManager.FallbackSkin }.Distinct())
                foreach (var group in AssetSystem.GetLocations(skin).Where(IsWanted).GroupBy(location => location.Address))
                    index.TryAdd(group.Key, [.. group]);
            _addressToResourceLocation = index;
            Initialized = true;
            float seconds = (float)Stopwatch.GetElapsedTime(start).TotalSeconds;
            Log.Print($"ResourceLocationDatabase Initialized! (Took: {seconds})", AssetManager.LogTag);
        }
        finally
        {
            _initializing = false;
        }
        return Task.CompletedTask;
    }

    internal static void Forget() => (Initialized, _baseSkinAssets, _addressToResourceLocation) = (false, [], []);

    /// <summary>
    /// Compares the exact type, so subclasses of an ignored type stay in. A change counts from the
    /// next build.
    /// </summary>
    private static bool IsWanted(AssetLocation location) => !IgnoreTypes.Contains(location.Type);

    /// <summary>
    /// Prefers the exact type and takes a subclass only when allowed. The flag for errors silences
    /// just an unknown address; a wrong type is logged regardless.
    /// </summary>
    public static AssetLocation? GetResourceLocationByAddress<T>(
        string address, bool checkForSubclass, bool errorIfNotFound, object? callingObject = null)
    {
        if (!Initialized)
        {
            ErrorNotInitialized(callingObject);
            return null;
        }
        if (!_addressToResourceLocation.TryGetValue(address, out var locations))
        {
            if (errorIfNotFound) Log.Error("Addressable does not exist in ResourceLocationDatabase: " + address);
            return null;
        }
        var found = locations.Find(location => location.Type == typeof(T));
        if (checkForSubclass) found ??= locations.Find(location => location.Type.IsSubclassOf(typeof(T)));
        if (found != null) return found;
        var types = string.Concat(locations.Select(location => location.Type.FullName + ", "));
        Log.Error($"Address \"{address}\" is Type mismatch.\nType requested: {typeof(T).FullName} – Types found: [{types}]",
            callingObject, AssetManager.LogTag);
        return null;
    }

    /// <summary>
    /// Before the first build the index is empty, so the answer is false along with the error.
    /// </summary>
    public static bool DoesAnyAddressableExist(string address)
    {
        if (!Initialized) ErrorNotInitialized(null);
        return _addressToResourceLocation.ContainsKey(address);
    }

    /// <summary>
    /// Takes every kind of asset at each address and passes over unknown addresses without a word.
    /// </summary>
    public static List<AssetLocation> GetResourceLocationsFromAddresses(IEnumerable<string> addresses) =>
        addresses.SelectMany(address => _addressToResourceLocation.GetValueOrDefault(address, [])).ToList();

    /// <summary>
    /// Null means not built yet, an empty list that there are none. The list is a copy, so callers
    /// may change it.
    /// </summary>
    public static List<AssetLocation>? GetBaseSkinResourceLocations(object? callingObject = null)
    {
        if (Initialized) return [.. _baseSkinAssets];
        ErrorNotInitialized(callingObject);
        return null;
    }

    public static void ErrorNotInitialized(object? callingObject) =>
        Log.Error("You are trying to get a ResourceLocation, but the ResourceLocationDatabase hasn't finished its initial build!",
            callingObject, AssetManager.LogTag);
}
