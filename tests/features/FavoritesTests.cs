/*
 * Checks how favourite games are taken over from an older app's file, changed by tapping a heart,
 * and shown as the first row of the lobby. Each test starts a client on such a file and then
 * compares two things: the slugs that are stored and the games in that row. They can differ,
 * because a stored slug need not belong to a game that exists.
 */
using Engine;
using Plugins.NativeLibrary;
using Source.Core;
using Source.Features.Favorites;
using Source.Features.Favorites.Scenes;
using Source.Utils;
using Tests.Core;
using Tests.Play;

namespace Tests.Features;

public sealed class FavoritesTests : IDisposable
{
    /// <summary>Starts a client on a device where an older app left this configuration.</summary>
    private static ClientWorld StartWith(string legacyConfig)
    {
        var world = new ClientWorld(PlayWorld.ReadLayouts()) { Mode = StartUp.Mode.AutoLoadLobby, Features = { typeof(Feature) } };
        NativeBridge.OldAppFolder = LocalStorage.Root;
        // Has to be written before the start, which is when the old favourites are taken over.
        File.WriteAllText(LocalStorage.Root + "/localConfig.json", legacyConfig);
        ClientWorld.Start();
        ClientWorld.RunUntilStarted();
        return world;
    }

    /// <summary>
    /// The folder is static and would otherwise reach into the tests that run later.
    /// </summary>
    public void Dispose() => NativeBridge.OldAppFolder = null;

    /// <summary>
    /// Tells a list that was never saved, "none", from one that was saved empty, "".
    /// </summary>
    private static string Stored => LocalStorage.TryGetPlayerPref<string[]>(Feature.FavoriteSaveKey, out var slugs) ? string.Join(' ', slugs!) : "none";

    /// <summary>
    /// Looks at the first row alone, so a favourites row further down counts as missing.
    /// </summary>
    private static string FirstRow => App.Instance.Data.ContentControl.CategorizedLobbyGames[0] is { Name: "favorite" } row ? string.Join(' ', row.Games) : "";

    private static void TapTheHeartOf(string slug)
    {
        var scenes = App.Instance.Scenes;
        MakeFavoriteScene? Popup() => ClientWorld.FindScreen<MakeFavoriteScene>();
        Feature.Instance.ShowFavoritePopup(App.Instance.Data.Games.GetGame(slug)!);
        ClientWorld.RunUntil(() => Popup() != null, 0);
        ClientWorld.RunFrame();
        var heart = Popup()!.heartToggle!;
        bool wasOn = heart.IsOn;
        ScriptedInput.Click(heart.Box);
        ClientWorld.RunFrame();
        Assert.Equal(!wasOn, heart.IsOn);
        // The popup closes by itself after the tap. Waiting for that keeps the next call from
        // finding this one.
        ClientWorld.RunUntil(() => !scenes.IsPopUpVisible(), 0.05);
    }

    [Fact]
    public void TheHeartPutsAGameInFrontOfTheLobbyAndTakesItAway()
    {
        using var world = StartWith("""{"FavoriteGames":["koi-garden","koi-garden","long-gone"]}""");
        // The double entry is dropped. The unknown game stays stored but gets no place in the row.
        Assert.Equal(("koi-garden long-gone", "koi-garden"), (Stored, FirstRow));
        TapTheHeartOf("midnight-orchard");
        Assert.Equal("koi-garden midnight-orchard", FirstRow);
        TapTheHeartOf("koi-garden");
        TapTheHeartOf("midnight-orchard");
        Assert.Equal(("long-gone", ""), (Stored, FirstRow));
    }

    [Fact]
    public void EveryAccountOnTheDeviceHasItsOwn()
    {
        using var world = StartWith("""{"FavoriteGames":["koi-garden"]}""");
        void Become(string owner)
        {
            // As if another account had been here since.
            LocalStorage.SetPlayerPref(Feature.FavoriteSaveKey + "_owner", owner);
            App.Instance.Reload("another account");
            ClientWorld.RunUntilStarted();
        }
        Become("somebody");
        Assert.Equal("", FirstRow);
        TapTheHeartOf("midnight-orchard");
        Assert.Equal("midnight-orchard", FirstRow);
        // This time the list was made by tapping, not taken over from the file, and it too stays
        // hidden from the next owner.
        Become("nobody yet");
        Assert.Equal("", FirstRow);
    }

    [Fact]
    public void AnUnreadableFileOfTheOlderAppDoesNotStopTheStart()
    {
        // The JSON breaks off in the middle of a string, so reading it must fail, be logged and
        // leave nothing stored.
        using var world = StartWith("{\"favoriteGames\":[\"koi");
        Assert.Equal("none", Stored);
        Assert.Contains(world.Lines, line => line.StartsWith("Error") && line.Contains("Failed to load"));
        TapTheHeartOf("koi-garden");
        Assert.Equal("koi-garden", Stored);
    }
}
