/*
 * Checks the lobby scene as a whole: moving through it by keyboard, its top bar at different
 * window shapes, and the way it leaves for a game and comes back. The tests about leaving call
 * Deactivate with a callback that records the start, and run frames while the transition covers
 * the lobby. They then interrupt it or turn round at a chosen moment, and check the callback, the
 * content and the transition together.
 */
using Engine;
using Source.Components.GameIcons;
using Source.Components.TopBar;
using Source.Core;
using Tests.Core;

namespace Tests.Lobby;

public class LobbySceneTests
{
    /// <summary>How far the list has moved to the left, in pixels.</summary>
    private static float Position => -LobbyWorld.LeftOf(LobbyWorld.View.Content!);

    private static void Press(Key key)
    {
        ScriptedInput.Press(key);
        LobbyWorld.Rest();
    }

    [Fact]
    public void TheKeyboardReachesGamesBeyondTheWindow()
    {
        using var world = new LobbyWorld();
        float start = Position;
        var reached = new List<float>();
        for (int i = 0; i < 14; i++)
        {
            Press(Key.Tab);
            // Adding the scroll position turns the place in the window into a place in the list,
            // so that values from before and after a scroll can be compared. Stops of the focus
            // that aren't games are skipped.
            if (Focus.Current?.GetComponent<GameIcon>() is { } icon) reached.Add(MathF.Round(Position + LobbyWorld.LeftOf(icon.Box)));
        }
        Assert.True(Position > start && reached.Count > 8);
        // Tab has to go from left to right without jumping back.
        Assert.Equal(reached.Order(), reached);

        // The arrows take the ring along, so that Enter never opens a game that nobody sees.
        var (before, place) = (Position, Focus.Current);
        Press(Key.Right);
        Assert.True(Position > before && Focus.Current != place);
        // After an arrow key the focus sits near the left edge of the view, within 130 pixels.
        Assert.Equal(LobbyWorld.LeftOf(LobbyWorld.View.Box), LobbyWorld.LeftOf(Focus.Current!.Box), 130f);
        Press(Key.Left);
        Press(Key.End);
        Assert.Equal(1, LobbyWorld.View.NormalizedPosition.X, 2);
        // End moves the list without choosing a game, so the focus is dropped.
        Assert.Null(Focus.Current);
        Press(Key.Home);
        Assert.Equal(start, Position, 1f);
    }

    [Fact]
    public void ThePlayersMoneyShowsInWindowsOfEveryShape()
    {
        using var world = new LobbyWorld();
        var (width, height) = (Display.PixelWidth, Display.PixelHeight);
        try
        {
            foreach (int size in new[] { 960, 1680 })
            {
                Display.Resize(size, 720);
                // Leaving and entering again makes the lobby set itself up for the new size. The
                // two widths give shapes of 4:3 and 7:3.
                LobbyWorld.Scene.Deactivate();
                LobbyWorld.Scene.Activate();
                Assert.NotNull(LobbyWorld.Scene.SceneObject.GetComponentInChildren<TopBar>());
            }
        }
        finally
        {
            // The display is shared by all tests, so its size is restored even when an assert
            // fails.
            Display.Resize(width, height);
        }
    }

    [Fact]
    public void WhoTurnsRoundWhileTheLobbyMakesWayFindsItFurnished()
    {
        using var world = new LobbyWorld();
        var lobby = LobbyWorld.Scene;
        int started = 0;
        lobby.Deactivate(() => started++, App.Instance.Data.Games.GetGame("koi-garden"));
        ClientWorld.RunUntil(() => lobby.Transition!.SceneObject.ActiveSelf);
        // Turns back while the transition is up but before the start was called. The lobby is
        // active at once, and after a rest the start must not have run.
        App.Instance.Scenes.GoToLobbyScene();
        Assert.True(lobby.IsActive);
        LobbyWorld.Rest();
        Assert.Equal((0, true, false), (started, lobby.lobbyContent!.SceneObject.ActiveInHierarchy, lobby.Transition!.SceneObject.ActiveSelf));
    }

    [Fact]
    public void WhoChoosesAnotherGameWhileTheLobbyMakesWayGetsOnlyThat()
    {
        using var world = new LobbyWorld();
        var lobby = LobbyWorld.Scene;
        string started = "";
        // Appends the slug instead of setting it, so a start of both games would show as two names
        // in a row.
        void Choose(string slug) => lobby.Deactivate(() => started += slug, App.Instance.Data.Games.GetGame(slug));
        Choose("koi-garden");
        ClientWorld.RunUntil(() => lobby.Transition!.SceneObject.ActiveSelf);
        Choose("velvet-sevens");
        // The lobby would have gone by now, while the pictures of the other game are still on their way.
        ClientWorld.RunFrame(1.1);
        ClientWorld.RunUntil(() => started != "");
        Assert.Equal("velvet-sevens", started);
    }

    [Fact]
    public void TheCurtainOfTheLastGameDoesNotTakeTheNextOneAlong()
    {
        using var world = new LobbyWorld();
        var lobby = LobbyWorld.Scene;
        int started = 0;
        void Leave()
        {
            lobby.Deactivate(() => started++, App.Instance.Data.Games.GetGame("koi-garden"));
            // Read after Deactivate, so the start has to come in a later frame; one made during
            // the call would not end the wait.
            int before = started;
            Assert.False(lobby.IsActive);
            ClientWorld.RunUntil(() => started > before);
            Assert.False(lobby.lobbyContent!.SceneObject.ActiveInHierarchy);
        }

        Leave();
        lobby.Activate(lobby.Transition);
        // Half a second is too short for the transition to finish leaving, so the second Leave
        // meets it halfway. It must still be up after that.
        ClientWorld.RunFrame(0.5);
        Leave();
        Assert.True(lobby.Transition!.SceneObject.ActiveSelf);

        lobby.Activate(lobby.Transition);
        LobbyWorld.Rest();
        // After a full return the transition is gone, the top bar is back at 0, and each of the
        // two departures has started its game once.
        Assert.Equal((false, 0f, 2), (lobby.Transition.SceneObject.ActiveSelf, lobby.topBarPhone!.AnchoredPosition.Y, started));
    }
}
