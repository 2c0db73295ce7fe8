/*
 * Checks how favourite games are stored on the device, how they become the first row of the lobby,
 * and how the favourites of an older app are taken over. One test works the heart in the popup
 * through Toggle and compares the stored list with the row. The other writes a legacy file, starts
 * a client and looks at what has been stored.
 */
using Engine;
using Source.Core;
using Source.Features.Favorites;
using Source.Features.Favorites.Scenes;
using Source.Utils;
using Tests.Core;
using Tests.Play;

namespace Tests.Lobby;

public class FavoriteTests
{
    /// <summary>
    /// "none" means that nothing is stored, an empty string that a list without games is stored.
    /// The tests below depend on this difference.
    /// </summary>
    private static string Stored => LocalStorage.TryGetPlayerPref<string[]>(Feature.FavoriteSaveKey, out var slugs) ? string.Join(' ', slugs!) : "none";

    private static string FirstRow => App.Instance.Data.ContentControl.CategorizedLobbyGames[0] is { Name: "favorite" } row ? string.Join(' ', row.Games) : "none";

    /// <summary>
    /// Opens the popup for a game, clicks its heart and returns the text key that shows after the
    /// click. No second click follows, so the popup has to close by itself.
    /// </summary>
    private static string Toggle(string slug)
    {
        Feature.Instance.ShowFavoritePopup(App.Instance.Data.Games.GetGame(slug)!);
        MakeFavoriteScene? Popup() => App.Instance.Scenes.SceneHandles.Select(handle => handle.Controller).OfType<MakeFavoriteScene>().FirstOrDefault();
        ClientWorld.RunUntil(() => Popup() is { IsActiveAndEnabled: true });
        var popup = Popup()!;
        bool wasOn = popup.heartToggle!.IsOn;
        ScriptedInput.Click(popup.heartToggle.Box);
        ClientWorld.RunFrame();
        Assert.Equal(!wasOn, popup.heartToggle.IsOn);
        var text = popup.description!.TranslationSlug;
        ClientWorld.RunUntil(() => !App.Instance.Scenes.IsPopUpVisible());
        return text;
    }

    [Fact]
    public void TheHeartPutsAGameInFrontAndTakesItAwayAgain()
    {
        using var world = new PlayWorld(typeof(Feature));
        Assert.Equal(("none", "none"), (Stored, FirstRow));
        Assert.Equal("favorites.add_text", Toggle("koi-garden"));
        Feature.AddLocalFavorite(GamesManager.CreateDummyGame("long-gone"));
        // The backend's games don't include long-gone, so it stays in the stored list but the row
        // leaves it out.
        Assert.Equal(("koi-garden long-gone", "koi-garden"), (Stored, FirstRow));

        Feature.RemoveLocalFavorite(GamesManager.CreateDummyGame("long-gone"));
        Assert.Equal("favorites.remove_text", Toggle("koi-garden"));
        Assert.Equal(("", "none"), (Stored, FirstRow));
    }

    /// <summary>
    /// A slug that comes twice is taken once, and an empty list that the player already has wins
    /// over the file. The JSON that breaks off stores nothing and logs an error; {} stores nothing
    /// and logs none.
    /// </summary>
    [Theory]
    [InlineData("""{"favoriteGames":["koi-garden","koi-garden","clover-lane"]}""", false, "koi-garden clover-lane")]
    [InlineData("""{"favoriteGames":["koi-garden"]}""", true, "")]
    [InlineData("""{"favoriteGames":"koi""", false, "none")]
    [InlineData("{}", false, "none")]
    public void AnOlderAppsFavouritesAreTakenOverOnceAndNeverStopTheStart(string legacy, bool hasChosen, string expected)
    {
        var folder = Directory.CreateTempSubdirectory("pellora-legacy-");
        File.WriteAllText(folder + "/localConfig.json", legacy);
        // FindFolder is static and would reach into other tests, so it is put back before the
        // asserts, which may throw.
        var before = LegacyUserImporter.FindFolder;
        LegacyUserImporter.FindFolder = () => folder.FullName;
        using var world = new ClientWorld { Mode = StartUp.Mode.AwakeAfterStartup, Features = { typeof(Feature) } };
        if (hasChosen) LocalStorage.SetPlayerPref(Feature.FavoriteSaveKey, Array.Empty<string>());
        ClientWorld.Start();
        ClientWorld.RunUntil(() => App.Instance is { StartUp.IsStarted: true });
        LegacyUserImporter.FindFolder = before;
        folder.Delete(recursive: true);
        Assert.Equal(expected, Stored);
        // True only for the JSON that breaks off: it alone expects "none" without being {}.
        Assert.Equal(expected == "none" && legacy != "{}", world.Lines.Exists(line => line.StartsWith("Error") && line.Contains("favourites")));
    }
}
