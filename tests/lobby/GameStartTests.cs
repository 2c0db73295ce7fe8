/*
 * Checks what happens between a tap on a game and its start: locks, the question about favourites,
 * answers that come late, lost connections and errors. The first three tests use a PlayWorld and
 * put one icon into the lobby with ShowIcon. The others use a bare ClientWorld, load the games
 * with LoadGames and call the GamesManager directly. Requests named play are counted to tell
 * whether a game was asked for.
 */
using Backend.Core;
using Engine;
using Source.Components.GameIcons;
using Source.Core;
using Source.Core.SceneManagement;
using Source.Features.Favorites.Scenes;
using Source.Features.JackpotBet;
using Source.Features.Lobby.Scenes;
using Source.Features.MagicBonusWheel.Scenes;
using Source.Network.Endpoints.Games;
using Source.Utils;
using Tests.Core;
using Tests.Play;
using Favorites = Source.Features.Favorites.Feature;
using Loyalty = Source.Features.Loyalty.Feature;
using MagicBonusWheel = Source.Features.MagicBonusWheel.Feature;

namespace Tests.Lobby;

/// <summary>What a tap on a game leads to when that is not the game.</summary>
public class GameStartTests
{
    /// <summary>
    /// Replaces all games by one with the given status, so that the test doesn't depend on the
    /// backend's list. The icon gets its game before it becomes visible, and is returned once its
    /// content is loaded.
    /// </summary>
    private static GameIcon ShowIcon(int status, string template = "lobby/game-icon")
    {
        App.Instance.Data.Games.SetGames([new GamesResponse.GameListGame { Id = "koi-garden", Slug = "koi-garden", UnlockGroup = status }]);
        var icon = SceneFiles.Instantiate(template, App.Instance.Scenes.LobbyScene!.Scene!.Roots[0]).GetComponent<GameIcon>()!;
        icon.Game = App.Instance.Data.Games.GetGame("koi-garden");
        icon.Visible = true;
        ClientWorld.RunUntil(() => icon.IsContentLoaded);
        return icon;
    }

    [Fact]
    public void AGameForAHigherStatusExplainsItselfUntilThePlayerHasIt()
    {
        using var world = new PlayWorld(typeof(Loyalty));
        var icon = ShowIcon(status: 3);
        ScriptedInput.Click(icon.Box);
        ClientWorld.RunUntil(() => ClientWorld.FindScreen<SlotLoyaltyLockedScene>() != null);
        // The explanation has to be gone before the second tap, or it would lie over the icon.
        ClientWorld.FindScreen<SlotLoyaltyLockedScene>()!.CloseScene();
        ClientWorld.RunUntil(() => !App.Instance.Scenes.IsPopUpVisible());
        Assert.Equal(0, world.Client.CountRequests("play"));

        // A heartbeat with loyalty set to null comes first and must do no harm. Level 3 in the
        // next one equals the game's group, and the same icon now starts the game.
        HeartbeatTests.Beat(world.Client, "\"loyalty\":null");
        HeartbeatTests.Beat(world.Client, "\"loyalty\":{\"level\":3}");
        ClientWorld.RunFrame();
        ScriptedInput.Click(icon.Box);
        ClientWorld.RunUntil(() => world.Client.CountRequests("play") > 0);
    }

    [Theory]
    [InlineData("lobby/game-icon")]
    [InlineData("lobby/big-game-icon")]
    public void AGameThatIsHeldAsksWhetherThePlayerLikesItAndDoesNotStart(string template)
    {
        using var world = new PlayWorld(typeof(Favorites));
        var icon = ShowIcon(status: 0, template);
        // The place is taken before the popup opens, so that press and release hit the same spot
        // and would count as a tap.
        var place = ScriptedInput.PlaceOf(icon.Box);
        Input.PressPointer(place);
        // The pointer stays down while frames run; it is the time that passes which makes this a
        // hold.
        ClientWorld.RunUntil(() => ClientWorld.FindScreen<MakeFavoriteScene>() != null);
        Input.ReleasePointer(place);
        var picture = ClientWorld.FindScreen<MakeFavoriteScene>()!.gameIcon!;
        Assert.Same(icon.Game, picture.Game);
        // Here the picture only shows which game is meant; it may be a locked one.
        ScriptedInput.Click(picture.Box);
        // One can't wait for something that must not happen, so twenty frames give a wrong request
        // time to show up.
        for (int i = 0; i < 20; i++) ClientWorld.RunFrame();
        Assert.Equal(0, world.Client.CountRequests("play"));
    }

    [Fact]
    public void AGameThatIsLateDoesNotDisturbWhatThePlayerHasOpenedMeanwhile()
    {
        using var world = new PlayWorld(typeof(MagicBonusWheel));
        var icon = ShowIcon(status: 0);
        // The play request is answered only when this block ends. Everything inside it happens
        // while the game is on its way.
        using (var answer = new HeldAnswer(world.Client.Backend, "play"))
        {
            ScriptedInput.Click(icon.Box);
            // Waits until the backend has made its answer, so that the player turns to something
            // else after the work is done but before the client hears of it.
            ClientWorld.RunUntil(() => answer.IsMade);
            ScriptedInput.Click(App.Instance.Scenes.LobbyScene!.Scene!.Roots[0].Box);
            ClientWorld.RunFrame();
            App.Instance.Scenes.ShowPopupScene("magicbonuswheel/scenes/magicbonuswheel");
            ClientWorld.RunUntil(() => ClientWorld.FindScreen<MagicBonusWheelScene>() != null);
        }
        ClientWorld.RunUntil(() => !App.Instance.Api.IsBusy);
        // The late answer has arrived by now; these frames would let it open a game over the
        // wheel.
        for (int i = 0; i < 20; i++) ClientWorld.RunFrame();
        Assert.False(IsStarting());

        ClientWorld.FindScreen<MagicBonusWheelScene>()!.DestroyScene();
        // The dropped start must not leave the icon blocked, so a new tap on it works.
        ScriptedInput.Click(icon.Box);
        ClientWorld.RunUntil(IsStarting);

        // A game may open its choice of bets first or go straight to play, so either one counts as
        // starting.
        static bool IsStarting() => ClientWorld.FindScreen<BetSelectScene>() != null || App.Instance.Scenes.IsPlaySceneActive;
    }

    /// <summary>
    /// Signs in and fetches the games without starting the whole client. The task makes progress
    /// only while frames run, so it is polled instead of awaited.
    /// </summary>
    private static GamesManager LoadGames()
    {
        ClientWorld.SignIn();
        var games = App.Instance.Data.Games;
        var loading = games.GetAllGamesOnStartUpAsync();
        ClientWorld.RunUntil(() => loading.IsCompleted);
        return games;
    }

    [Fact]
    public void TheLastGameIsThePlayersOwnAndOneThatHeCanOpen()
    {
        using var world = new ClientWorld();
        var games = LoadGames();
        games.AddGameToPlayedHistory(games.GetGame("koi-garden")!);
        // The newest entry is a game above the player's level, so the last game has to be the one
        // before it.
        games.AddGameToPlayedHistory(games.Games.First(game => game.UnlockLevel > App.Instance.Data.User.Level));
        Assert.Equal("koi-garden", games.LastPlayedGame!.Slug);

        LocalStorage.ChangeOwner("played_games_history", "somebody else");
        // The fallback is a list with one entry. An empty result therefore means that the stored
        // history was emptied for the new owner, not that the key is missing.
        Assert.Empty(LocalStorage.GetPlayerPref<string[]>("played_games_history", ["?"]));
        // The stored history is empty here, so the answer can't rest on that list alone.
        Assert.Equal("koi-garden", games.LastPlayedGame!.Slug);
    }

    [Fact]
    public void AfterALostConnectionOneTapTriesAgain()
    {
        using var world = new ClientWorld();
        var games = LoadGames();
        // Three requests are lost before the backend does any work, after which the fault is used
        // up.
        world.Backend.Faults.Add(new Fault("play") { Drop = Drop.BeforeWork, Times = 3 });
        bool isOpen = false;
        // The callback may also get null, which leaves isOpen false; only a real session ends the
        // last wait.
        games.CreateGameSession("koi-garden", session => isOpen = session != null, 0);
        ClientWorld.RunUntil(() => ClientWorld.Scenes.Shown.Exists(shown => shown.Address == "common/scenes/Error"), 0.5);
        // CreateGameSession isn't called again: going on after the error makes the same call
        // finish with a session.
        ClientWorld.Scenes.ContinueAfterError();
        ClientWorld.RunUntil(() => isOpen);
        Assert.DoesNotContain(ClientWorld.Scenes.Shown, shown => shown.Address == "common/scenes/Error");
    }

    [Fact]
    public void AGameThatCannotStartSaysSoAndTheNextTapWorks()
    {
        using var world = new ClientWorld();
        var games = LoadGames();
        // One display that fails must not cost the player all games.
        games.GameSessionCreated += _ => throw new InvalidOperationException("A broken display.");
        bool isOpen = false;
        games.CreateGameSession("koi-garden", session => isOpen = session != null, 0);
        ClientWorld.RunUntil(() => isOpen);

        // This fault has no limit of times, so both taps below meet it.
        world.Backend.Faults.Add(new Fault("play") { Status = 503 });
        for (int taps = 1; taps <= 2; taps++)
        {
            games.Play("koi-garden");
            ClientWorld.RunUntil(() => ClientWorld.Scenes.Shown.Exists(shown => shown.Address == "common/scenes/Error"));
            ClientWorld.Scenes.ContinueAfterError();
            // The session opened above made the first request, so the count is 2 after the first
            // tap and 3 after the second. Each tap thus sends one request, and a failed one
            // doesn't block the next.
            Assert.Equal(1 + taps, world.CountRequests("play"));
        }
    }
}
