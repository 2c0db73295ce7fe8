using Newtonsoft.Json;
using Plugins.NativeLibrary;
using Source.Utils;

namespace Source.Core;

/// <summary>Takes over what an older app of ours left on the device. Its own files stay as they are.</summary>
public static class LegacyUserImporter
{
    /// <summary>None where there never was such an app.</summary>
    internal static Func<string?> FindFolder { get; set; } = new NativeBridge().GetInternalDataPath;

    public static void RestoreLocalSlotFavorites()
    {
        if (Load<LegacyConfig>("localConfig.json")?.FavoriteGames is { Length: > 0 } games)
            LocalStorage.SetPlayerPref(GamesManager.FavoritesKey, games.Distinct());
    }

    private static T? Load<T>(string file) where T : class =>
        FindFolder() is { } folder && File.Exists(Path.Combine(folder, file)) ? JsonConvert.DeserializeObject<T>(File.ReadAllText(Path.Combine(folder, file))) : null;

    private sealed record LegacyConfig(string[]? FavoriteGames);
}
