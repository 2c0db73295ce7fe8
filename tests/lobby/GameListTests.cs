/*
 * Checks the lobby's list of games: how a row is split into columns, how rows fold and unfold,
 * what survives a change of rows, and where titles and the scroll position end up. Most tests set
 * rows with LobbyWorld.SetRows, move the content by hand or by a click, let it come to rest and
 * compare places in pixels. In the comparisons of floats, a whole number as third argument is a
 * count of decimals, while a value with f is a tolerance.
 */
using System.Numerics;
using Engine;
using Source.Components.Touch;
using Source.Core;
using Source.Data;
using Source.Features.Lobby.Components;
using Tests.Core;

namespace Tests.Lobby;

public class GameListTests
{
    private const string Big = "dragon-lantern", One = "midnight-orchard", Two = "koi-garden", Three = "velvet-sevens", Four = "carnival-noir", Five = "clover-lane";

    /// <summary>
    /// Takes the first button in the list, so the row under test has to be the first one that can
    /// fold.
    /// </summary>
    private static SwapButton Expander => LobbyWorld.List.SceneObject.GetComponentsInChildren<SwapButton>()[0];

    [Fact]
    public void GamesStandInPairsAndBigOnesAlone()
    {
        using var world = new LobbyWorld();
        // Writes each column as its slugs joined by a plus and followed by its position. A dash in
        // the input stands for a blank slug.
        void Check(string games, string columns) => Assert.Equal(columns, string.Join(" | ",
            GameList.GetColumns(new GamesCategory("fruits", [.. games.Split(' ').Select(slug => slug == "-" ? "" : slug)], null))
                .Select(column => $"{string.Join('+', column.Games.Select(game => game.Slug))} {column.Position}")));

        Check($"{One} {Two} {Three}", $"{One}+{Two} 1 | {Three} 2");
        // The position is the index of the column's last game. Big stands alone at 1, which leaves
        // One without a partner at 0, and the next pair ends at 3.
        Check($"{One} {Big} {Two} {Three}", $"{One} 0 | {Big} 1 | {Two}+{Three} 3");
        // The blank at index 2 gives no column but still counts, so the last pair ends at 4 and
        // not at 3.
        Check($"{One} {Two} - {Three} {Four}", $"{One}+{Two} 1 | {Three}+{Four} 4");
        // A slug that the backend doesn't know still takes its place in a pair.
        Check($"{One} gone", $"{One}+gone 1");
    }

    [Fact]
    public void ALongRowUnfoldsAndItsButtonStaysUnderThePlayersHand()
    {
        using var world = new LobbyWorld();
        // Games with two or more jackpots stand alone and would change the number of columns, so
        // they are left out. Nine of the ten go into the row first, and the tenth is the new game
        // later on.
        string[] games = [.. App.Instance.Data.Games.Games.Where(game => game.Jackpots.Count < 2).Select(game => game.Slug).Take(10)];
        LobbyWorld.SetRows(("fruits", games[..9]), ("all", games));
        // A folded row shows its first four games.
        Assert.Equivalent(games[..4], LobbyWorld.ShownIn("fruits"), strict: true);

        ScriptedInput.Click(Expander.Box);
        LobbyWorld.Rest();
        Assert.Equal(9, LobbyWorld.ShownIn("fruits").Count);

        // A new game in the row does not fold it up.
        LobbyWorld.SetRows(("fruits", games), ("all", games));
        Assert.Equal(10, LobbyWorld.ShownIn("fruits").Count);

        LobbyWorld.View.Content!.AnchoredPosition -= new Vector2(700, 0);
        LobbyWorld.Rest();
        float before = LobbyWorld.LeftOf(Expander.Box);
        ScriptedInput.Click(Expander.Box);
        // A frame of no length shows the list right after the fold, before it glides anywhere. The
        // button must still be where it was clicked, although six games have gone from the row.
        ClientWorld.RunFrame(0);
        Assert.Equal(before, LobbyWorld.LeftOf(Expander.Box), 1);
        LobbyWorld.Rest();
        Assert.Equal(4, LobbyWorld.ShownIn("fruits").Count);
        // What is left is too short for the old position, so the list comes to rest at its
        // beginning.
        Assert.Equal(0, LobbyWorld.View.NormalizedPosition.X, 2);
    }

    [Fact]
    public void OnlyRowsThatChangedAreMadeAnewAndWhatIsSeenStaysInPlace()
    {
        using var world = new LobbyWorld();
        string[] games = [One, Two, Three, Four];
        // The sixteen entries of the last row make the list long enough to be scrolled by 600.
        LobbyWorld.SetRows(("fruits", games), ("magic", games), ("all", [.. games, .. games, .. games, .. games]));
        var (kept, replaced) = (LobbyWorld.Find(One, "magic"), LobbyWorld.Find(One, "fruits"));
        LobbyWorld.View.Content!.AnchoredPosition -= new Vector2(600, 0);
        LobbyWorld.Rest();
        float before = LobbyWorld.LeftOf(kept.Box);

        // The magic row keeps its games and its icon. The fruits row shrinks to one game and moves
        // from before magic to behind it, so its icon is made anew, while magic must not shift on
        // the screen.
        LobbyWorld.SetRows(("new", games), ("magic", games), ("fruits", [One]), ("all", [.. games, .. games, .. games, .. games]));
        Assert.True(kept.IsAlive());
        Assert.False(replaced.IsAlive());
        Assert.Equal(before, LobbyWorld.LeftOf(kept.Box), 1);
        Assert.True(LobbyWorld.LeftOf(LobbyWorld.Find(One, "fruits").Box) > before);

        LobbyWorld.SetRows();
        Assert.True(LobbyWorld.List.emptyHint!.ActiveInHierarchy);
        LobbyWorld.SetRows(("all", games));
        Assert.False(LobbyWorld.List.emptyHint!.ActiveInHierarchy);
    }

    [Fact]
    public void ATitleStaysInViewUntilTheNextOnePushesItOut()
    {
        using var world = new LobbyWorld();
        LobbyWorld.SetRows(("fruits", [One, Two, Three, Four]), ("all", [.. App.Instance.Data.Games.Games.Select(game => game.Slug)]));
        // Puts the list at a distance from its start, lets it rest and returns the left edge of
        // that row's title in pixels.
        float TitleAfter(float way, string row)
        {
            LobbyWorld.View.Content!.AnchoredPosition = new Vector2(-way, 0);
            LobbyWorld.Rest();
            return LobbyWorld.LeftOf(LobbyWorld.List.SceneObject.GetComponentsInChildren<GameListCategory>().Find(title => title.Name == row)!.Box);
        }
        float start = TitleAfter(0, "fruits");
        Assert.Equal(start, TitleAfter(200, "fruits"), 5f);
        // At 480 the next title is close enough to push this one at least 20 pixels to the left,
        // but has not reached the resting place itself. At 2000 it stands there in its turn.
        Assert.InRange(TitleAfter(480, "fruits"), -200, start - 20);
        Assert.True(TitleAfter(480, "all") > start + 5);
        Assert.Equal(start, TitleAfter(2000, "all"), 5f);
    }

    [Fact]
    public void ARowMayHaveATitleOfItsOwn()
    {
        using var world = new LobbyWorld();
        App.Instance.PriorityConfig.lobbyGameCategories = [new() { clusterName = "fruits", customPrefabAddress = "lobby/category" }];
        LobbyWorld.SetRows(("fruits", [One]));
        // A title made from its own template hangs under another parent than the list object,
        // which tells it from the usual one.
        ClientWorld.RunUntil(() => LobbyWorld.List.SceneObject.GetComponentInChildren<GameListCategory>() is { Name: "fruits" } title
            && title.SceneObject.Parent != LobbyWorld.List.SceneObject);
    }

    [Fact]
    public void FarAwayGamesCostNothingAndThePlayerCanStopTheListAnywhere()
    {
        // Favourites are switched on because holding a game can then open a popup, and the press
        // further down must not do that.
        using var world = new LobbyWorld(typeof(Source.Features.Favorites.Feature));
        var all = App.Instance.Data.Games.Games.Select(game => game.Slug).ToArray();
        LobbyWorld.SetRows(("fruits", all), ("magic", all), ("all", all));
        LobbyWorld.Scene.ScrollToCategory("all");
        LobbyWorld.Rest();
        var title = LobbyWorld.List.SceneObject.GetComponentsInChildren<GameListCategory>().Find(title => title.Name == "all")!;
        Assert.Equal(LobbyWorld.LeftOf(LobbyWorld.View.Box), LobbyWorld.LeftOf(title.Box), 40f);
        // Three rows name all games, yet only icons near the window exist.
        Assert.InRange(LobbyWorld.Icons.Count, 8, 20);
        // Also from the middle of that row, where its title is still seen.
        var there = LobbyWorld.View.Content!.AnchoredPosition;
        LobbyWorld.View.Content.AnchoredPosition -= new Vector2(1500, 0);
        LobbyWorld.Rest();
        LobbyWorld.Scene.ScrollToCategory("all");
        LobbyWorld.Rest();
        // The title sticks to the edge while its row is in view, so its present place says nothing
        // about where the row begins. The list must go back to the same spot as before.
        Assert.Equal(there.X, LobbyWorld.View.Content.AnchoredPosition.X, 1f);

        LobbyWorld.List.ScrollToBeginning();
        // Ten frames of 0.02 make 0.2 seconds, so the press below catches the list while it is
        // still gliding.
        for (int i = 0; i < 10; i++) ClientWorld.RunFrame(0.02);
        Input.PressPointer(new Vector2(640, 360));
        ClientWorld.RunFrame(0.02);
        var caught = LobbyWorld.View.Content!.AnchoredPosition;
        LobbyWorld.Rest();
        // Without a tolerance, because a list that is held must not move at all.
        Assert.Equal(caught, LobbyWorld.View.Content.AnchoredPosition);
        Assert.False(App.Instance.Scenes.IsPopUpVisible()); // about the game under the hand
        Input.ReleasePointer(new Vector2(640, 360));
        var home = LobbyWorld.List.homeButton!;
        Assert.True(home.ActiveInHierarchy);
        ScriptedInput.Click(home.Box);
        LobbyWorld.Rest();
        Assert.Equal(0, LobbyWorld.View.NormalizedPosition.X, 2);
        Assert.False(home.ActiveSelf);

        // The way to a game leads into a folded row, too.
        var last = App.Instance.Data.Games.Games[^1];
        // The category carries only a name and no games, so the row is found by its name. The last
        // game lies beyond the folded part, and the row has to unfold to show it.
        LobbyWorld.List.ScrollToGame(last, new GamesCategory("fruits", [], null), TextAnchor.MiddleCenter);
        LobbyWorld.Rest();
        Assert.InRange(LobbyWorld.LeftOf(LobbyWorld.Find(last.Slug, "fruits").Box), 0, Display.PixelWidth);
    }
}
