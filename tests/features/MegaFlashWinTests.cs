/*
 * Checks that flash-win games open for jokers, cost nothing more when asked for again, and close
 * in time. The first two tests post straight to a backend and compare its codes, once with the
 * event switched on and once without. The last one goes through the client's buy layer in a
 * PlayerWorld, with a failed try, one that is too dear and one that works.
 */
using System.Text.Json.Nodes;
using Backend.Core;
using Source.Core;
using Source.Core.SceneManagement;
using Source.Events.MegaFlashWin;
using Source.Events.MegaFlashWin.Scenes;
using Source.Utils;
using Tests.Backend;
using Tests.Core;
using static Tests.Backend.TestBackend;
using static Tests.Features.PlayerWorld;

namespace Tests.Features;

public class MegaFlashWinTests
{
    private const string Game = "lighthouse-waltz";

    [Fact]
    public async Task NobodyPaysTwiceAndWhatIsOpenClosesInTime()
    {
        await using var backend = await Start(options => options with { Events = ["mega-flash-win"] });
        var guest = await backend.SignIn();
        Assert.Equal(Refusal.NotAllowed, await Play());
        // A game outside the event is a bad request, unlike one that is merely too dear or still
        // locked.
        Assert.Equal(Refusal.BadRequest, await Unlock("slot", "koi-garden", "day"));
        Assert.Equal(Refusal.NotAllowed, await Unlock("bundle", "", "")); // 12 jokers, and he has 10
        // A day costs 2 of his 10 jokers. The repeated call succeeds as well, but the 8 stay.
        for (var i = 0; i < 2; i++) Assert.Equal((0, 8), (await Unlock("slot", Game, "day"), Jokers()));
        Assert.Equal(0, await Play());
        // The week costs 5 more, although the day is still running: 8 becomes 3.
        for (var i = 0; i < 2; i++) Assert.Equal((0, 3), (await Unlock("slot", Game, "week"), Jokers()));
        // After two days the day is over, so the game below opens through the week. The new
        // sign-in goes into the same variable, which the local functions read at each call.
        backend.Clock.Advance(TimeSpan.FromDays(2));
        guest = await backend.SignIn();
        Assert.Equal(0, await Play());
        backend.Server.Change(guest.PlayerId, player => player.EarnJokers(20));
        // 3 left and 20 earned make 23; the bundle takes 12 and leaves 11, once.
        for (var i = 0; i < 2; i++) Assert.Equal((0, 11), (await Unlock("bundle", "", ""), Jokers()));
        backend.Clock.Advance(TimeSpan.FromDays(4));
        guest = await backend.SignIn();
        Assert.Equal(Refusal.NotAllowed, await Play());

        int Jokers() => backend.Server.FindPlayer(guest.PlayerId)!.Jokers;
        async Task<int> Play() => Code(await backend.Post("play", new { guest.SessionId, gameId = Game }));
        async Task<int> Unlock(string what, string slug, string unlockPeriod) =>
            Code(await backend.Post("flash-wins/event/unlock/" + what, new { guest.SessionId, slug, unlockPeriod, paymentType = "joker" }));
    }

    [Fact]
    public async Task WithoutTheStormItsGamesAreNowhereButInTheirOwnRow()
    {
        await using var backend = await Start();
        var guest = await backend.SignIn();
        var rows = (await backend.Post("games/lobbyClusters", new { guest.SessionId }))["lobbyClusters"]!.AsObject();
        Assert.Equal(["flash"], rows.Where(row => row.Value!.AsArray().Any(slug => (string?)slug == Game)).Select(row => row.Key));
        Assert.Equal(Refusal.NotAllowed, Code(await backend.Post("play", new { guest.SessionId, gameId = Game })));
    }

    /// <summary>The first try fails, the second one is too dear, and the third one leads into the game.</summary>
    [Fact]
    public void ALockedGameOpensForJokersOrSaysWhyNot()
    {
        using var world = new PlayerWorld(level: 3, typeof(Event));
        RunUntil(() => Event.Instance.AvailableGames.Count == 4);
        var game = Game.ToGame()!;
        Assert.False(Event.Instance.IsGameUnlocked(game));
        Event.OpenBuyLayer(game);
        var layer = Wait<BuyLayerScene>();
        // The request itself succeeds and the refusal stands in the body, so the client has to
        // look at the status there.
        world.Faults.Add(new Fault("flash-wins/event/unlock/slot") { Body = """{"status":1}""", Times = 1 });
        layer.singleView!.BuySingle();
        RunUntil(() => layer.singleView.trouble!.SceneObject.ActiveSelf);

        int jokers = App.Instance.Data.User.WalletJoker;
        layer.bundleView!.BuyBundle();
        RunUntil(() => App.Instance.Scenes.IsSceneOpen("jokerbailout/scenes/JokerBailout"));
        // The bailout popup stands in for the purchase: nothing is unlocked and no joker is gone.
        Assert.Equal((false, jokers), (Event.Instance.IsGameUnlocked(game), App.Instance.Data.User.WalletJoker));

        world.Give(Reward.Jokers(20));
        jokers += 20;
        RunUntil(() => App.Instance.Data.User.WalletJoker == jokers);
        layer.singleView.BuySingle();
        layer.singleView.BuySingle();
        // Three purchases in a row, of which one may count: the wallet ends 2 jokers lower, the
        // price of a single day.
        layer.bundleView.BuyBundle();
        RunUntil(() => Event.Instance.IsGameUnlocked(game));
        WaitForEnd<BuyLayerScene>();
        RunUntil(() => App.Instance.Data.User.WalletJoker == jokers - 2);
        // 25 hours in minutes, just past the day that was bought.
        world.Advance(25 * 60);
        Assert.False(Event.Instance.IsGameUnlocked(game));

        Assert.Contains(App.Instance.Data.ContentControl.CategorizedLobbyGames, row => row.Name == "flash");
        // A heartbeat that doesn't mention the event takes its row out of the lobby.
        HeartbeatTests.Beat(world.Client, "\"nothing\":0");
        Assert.DoesNotContain(App.Instance.Data.ContentControl.CategorizedLobbyGames, row => row.Name == "flash");
    }
}
