/*
 * Drives the real lobby through a started client: columns, folding, scrolling, keyboard, changed
 * rows, locks and the transition to a game. Open builds the client and returns when the first
 * icons are loaded; the test then acts through input or the scene's methods and lets time pass
 * with Wait. The helpers search the scene anew on each use, because the list makes and removes
 * icons while it moves.
 */
using System.Numerics;
using Engine;
using Source.Components.GameIcons;
using Source.Components.Touch;
using Source.Core;
using Source.Core.SceneManagement;
using Source.Data;
using Source.Features.Lobby.Components;
using Source.Features.Lobby.Scenes;
using Source.Network.Endpoints.Games;
using Tests.Core;
using Tests.Play;

namespace Tests.Lobby;

/// <summary>The real lobby in a whole client, with the backend's games.</summary>
public class LobbyTests
{
    private static LobbyScene Lobby => (LobbyScene)App.Instance.Scenes.LobbyScene!;
    private static LobbyScrollRect View => Lobby.SceneObject.GetComponentInChildren<LobbyScrollRect>()!;

    /// <summary>How far the list has moved to the left.</summary>
    private static float Position => MathF.Round(-View.Content!.AnchoredPosition.X);

    /// <summary>
    /// Finds only what the list holds at the moment, not every game of its rows.
    /// </summary>
    private static List<T> Shown<T>() where T : Component => Lobby.GameList.SceneObject.GetComponentsInChildren<T>();

    /// <summary>
    /// Throws when no such icon exists, so a call is also a check. With a game in several rows it
    /// gives the first one found.
    /// </summary>
    private static GameIcon Icon(string slug) => Shown<GameIcon>().First(icon => icon.Game!.Slug == slug);

    /// <summary>
    /// The caller has to dispose the world. An empty list of icons would pass TrueForAll, hence the
    /// count, and the last second lets the opening movements end.
    /// </summary>
    private static ClientWorld Open()
    {
        var world = new ClientWorld(PlayWorld.ReadLayouts(plainLobby: false)) { Mode = StartUp.Mode.AutoLoadLobby };
        ClientWorld.Start();
        ClientWorld.RunUntil(() => App.Instance is { StartUp.IsStarted: true });
        ClientWorld.RunUntil(() => Shown<GameIcon>() is { Count: > 0 } icons && icons.TrueForAll(icon => icon.IsContentLoaded));
        Wait(1);
        return world;
    }

    /// <summary>
    /// Goes in steps of 0.05 instead of one long frame, so that movements run as they do for a
    /// player. Wait(0.1) makes two frames.
    /// </summary>
    private static void Wait(double seconds)
    {
        for (double time = 0; time < seconds; time += 0.05) ClientWorld.RunFrame(0.05);
    }

    [Fact]
    public void GamesStandInPairsAndThoseWithSeveralJackpotsAlone()
    {
        using var world = Open();
        // The letter decides the jackpots: a has one, D two, T three, the others none. Two or more
        // make a game stand alone, so aTbc gives a, T and bc. In "ab de" the blank counts as a
        // place, which puts de at position 4 and earns it a star; in abcd the pair cd ends at 3
        // and gets none.
        App.Instance.Data.Games.SetGames([.. "abcdeDT".Select(slug => new GamesResponse.GameListGame
        {
            Slug = $"{slug}",
            Jackpots = [.. Enumerable.Range(0, slug switch { 'a' => 1, 'D' => 2, 'T' => 3, _ => 0 }).Select(_ => new JackpotConfig())],
        })]);
        // A star marks what a folded row leaves out, a blank a game that the backend failed to name.
        foreach (var (games, columns) in new[]
        {
            ("abcd", "ab cd"), ("abcde", "ab cd e*"), ("aTbc", "a T bc"), ("aDbcd", "a D bc d*"), ("abcTdeD", "ab c T de* D*"), ("ab de", "ab de*"), ("abc?", "ab c?"),
        })
            Assert.Equal(columns, string.Join(' ', GameList.GetColumns(new GamesCategory("row", [.. games.Select(slug => $"{slug}".Trim())], null))
                .Select(column => string.Concat(column.Games.Select(game => game.Slug)) + (column.Position >= GameList.FoldedLength ? "*" : ""))));
    }

    [Fact]
    public void TheListUnfoldsTravelsAndComesBackToItsStart()
    {
        using var world = Open();
        // The width of the content tells whether the row is folded, here and after the way home.
        float folded = View.Content!.Size.X;
        ScriptedInput.Click(Shown<SwapButton>()[0].Box);
        Wait(0.5);
        Assert.True(View.Content!.Size.X > folded);

        // The wheel turns up and down, while the list moves sideways.
        Input.TurnWheel(ScriptedInput.PlaceOf(View.Box), new Vector2(0, -10));
        Wait(1);
        float before = Position;
        Assert.True(before > 0);
        ScriptedInput.Press(Key.Right);
        Wait(1);
        Assert.True(Position > before);
        // Far fewer than there are: the rest costs nothing.
        Assert.InRange(Shown<GameIcon>().Count, 6, 16);

        Lobby.OnHomeButtonClicked();
        Wait(1.5);
        // Going home also folds the row again, since the content has its first width back.
        Assert.Equal((0, folded), (Position, View.Content!.Size.X));

        Lobby.ScrollToCategory("all");
        Wait(1.5);
        var (last, slugs) = (Position, App.Instance.Data.ContentControl.GetGameSlugsFromCluster("all")!);
        Assert.Contains(Shown<GameListCategory>(), title => title.Name == "all");
        // Without a category the list has to find a row with this game by itself, and the last
        // game of the row "all" lies beyond the position reached before.
        Lobby.GameList.ScrollToGame(App.Instance.Data.Games.GetGame(slugs[^1])!, null, TextAnchor.MiddleCenter);
        Wait(0.1);
        Assert.True(Position > last);
        Assert.Equal("all", Icon(slugs[^1]).Category!.Name);
    }

    [Fact]
    public void TheKeyboardReachesGamesBeyondTheWindow()
    {
        using var world = Open();
        var reached = new List<float>();
        for (int i = 0; i < 16; i++)
        {
            ScriptedInput.Press(Key.Tab);
            Wait(0.5);
            // The place in the window plus the distance scrolled gives the place in the list,
            // which has to grow from one Tab to the next.
            if (Focus.Current?.GetComponent<GameIcon>() is { } icon) reached.Add(Position + ScriptedInput.PlaceOf(icon.Box).X);
        }
        Assert.True(Position > 0);
        Assert.Equal(reached.Order(), reached);
        ScriptedInput.Press(Key.Home);
        Wait(1);
        Assert.Equal(0, Position);
    }

    [Fact]
    public void ANewAnswerOfTheBackendChangesOnlyWhatIsNew()
    {
        using var world = Open();
        var content = App.Instance.Data.ContentControl;
        string Titles() => string.Join(' ', Shown<GameListCategory>().Select(title => title.Name));

        // Replaces all clusters, has the list rebuilt and gives it two frames. The rows stand in
        // the order of the arguments.
        void Show(params (string Row, string[] Games)[] rows)
        {
            content.SetClusters(rows.ToDictionary(row => row.Row, row => row.Games.ToList()));
            Lobby.RebuildGameList();
            Wait(0.1);
        }

        Show(("one", ["koi-garden", "velvet-sevens"]), ("two", ["midnight-orchard"]));
        var (koi, orchard) = (Icon("koi-garden"), Icon("midnight-orchard"));
        // The rows change places, "one" loses a game and "three" is new. Only "two" has the same
        // games as before, so its icon lives on although the row has moved, while the icon of
        // "one" is replaced.
        Show(("two", ["midnight-orchard"]), ("one", ["koi-garden"]), ("three", ["clover-lane"]));
        Assert.Equal("two one three", Titles());
        Assert.True(orchard.IsAlive() && !koi.IsAlive());
        Show(("one", ["koi-garden"]), ("two", ["midnight-orchard"]));
        Assert.Equal("one two", Titles());
        // The icon also outlives the second move and the end of row "three".
        Assert.Same(orchard, Icon("midnight-orchard"));

        // No rows at all must leave no icon behind, and a row that comes afterwards has to show as
        // usual.
        Show();
        Assert.Empty(Shown<GameIcon>());
        Show(("one", ["koi-garden"]));
        Assert.True(Icon("koi-garden").Visible);
    }

    [Fact]
    public void ALockedGameOpensWithItsLevel()
    {
        using var world = Open();
        // Takes whichever locked game is in view, so the test doesn't depend on a slug but needs
        // one such game near the start of the list.
        var lockedGame = Shown<GameIcon>().First(icon => icon.Game!.UnlockLevel > 1);
        var overlay = lockedGame.SceneObject.GetComponentInChildren<LevelLockOverlay>()!;
        ScriptedInput.Click(lockedGame.Box);
        Wait(0.5);
        Assert.True(Lobby.IsActive && overlay.BlocksDefaultClickBehaviour);

        // The level is set on the client's own data without a request. Reaching exactly the game's
        // level must be enough, and the overlay has to notice within 0.2 seconds.
        App.Instance.Data.User.Level = lockedGame.Game!.UnlockLevel;
        Wait(0.2);
        Assert.False(overlay.BlocksDefaultClickBehaviour || overlay.lockContent!.ActiveSelf);
    }

    [Fact]
    public void TheCurtainOfTheLastGameDoesNotTakeTheNextOneAlong()
    {
        using var world = Open();
        var game = App.Instance.Data.Games.GetGame("koi-garden")!;
        int started = 0;
        void Leave()
        {
            Lobby.Deactivate(() => started++, game);
            Assert.False(Lobby.IsActive);
            // Waits for a count above 0, so started must be set back to 0 before the next call, or
            // the wait would end at once.
            ClientWorld.RunUntil(() => started > 0);
        }

        Leave();
        Assert.False(Lobby.lobbyContent!.SceneObject.ActiveInHierarchy);
        Lobby.Activate(Lobby.Transition);
        // The transition is still on its way out after half a second when the lobby leaves again.
        Wait(0.5);
        started = 0;
        Leave();
        // Gives the end of the first transition time to strike. The second one has to stay up and
        // its start must have run just once.
        Wait(1);
        Assert.Equal((true, 1), (Lobby.Transition!.SceneObject.ActiveSelf, started));

        Lobby.Activate(Lobby.Transition);
        Wait(1.5);
        // Returning without an interruption clears the transition and brings the top bar back to
        // 0, and the list has its icons again.
        Assert.Equal((false, 0f), (Lobby.Transition!.SceneObject.ActiveSelf, Lobby.topBarPhone!.AnchoredPosition.Y));
        Assert.NotNull(Icon("koi-garden"));
    }
}
