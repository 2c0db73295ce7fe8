/*
 * Tests the spin bot from both ends. The first test posts straight to a backend and holds the
 * bot's summary against the wallet; the others work through the client's scenes and the
 * DataController, which keeps config, conditions and status. A start in the client needs the
 * config, so these tests wait for it first. The backend plays the rounds as its clock moves on,
 * and the client follows.
 */
using Backend.Core;
using Source.Components.TopBar;
using Source.Core;
using Source.Features.SpinBot;
using Source.Features.SpinBot.Scenes;
using Tests.Backend;
using Tests.Core;
using static Tests.Features.PlayerWorld;
using static Tests.Backend.TestBackend;

namespace Tests.Features;

public class SpinBotTests
{
    [Fact]
    public async Task TheBotPlaysRealRoundsAndItsSummaryMatchesTheWallet()
    {
        await using var backend = await Start();
        var guest = await backend.SignIn();
        long Chips() => backend.Server.FindPlayer(guest.PlayerId)!.Chips;
        long before = Chips(), bet = 10;
        var config = (await backend.Post("idleslot/config", new { guest.SessionId }))["data"]!;
        bet = (long)config["bets"]![0]!;

        // Refused are a bet one above the first on offer, a negative bet, and a wallet limit that
        // one round would break: with 1000 chips and a bet of 10 the limit is 991, but a lost
        // round leaves 990.
        foreach (var (wrong, limit) in new[] { (bet + 1, 0L), (-bet, 0L), (bet, before - bet + 1) })
            Assert.NotEqual(0, Code(await backend.Post("idleslot/start", new { guest.SessionId, bet = wrong, spins = 10, wallet = limit })));
        Assert.Equal(before, Chips());

        // Ten bets cannot bring the wallet down by a thousand, so the number of spins ends this
        // run and not the limit.
        await backend.Post("idleslot/start", new { guest.SessionId, bet, spins = 10, wallet = before - 1000 * bet });
        for (int i = 0; i < 12; i++) backend.Clock.Advance(TimeSpan.FromSeconds(2));
        var run = (await backend.Post("idleslot/get", new { guest.SessionId }))["data"]!;
        Assert.Equal(("finished", 10), ((string?)run["slot"]!["status"], (int)run["stats"]!["spins"]!));
        Assert.Equal(before - 10 * bet + (long)run["stats"]!["won"]!, Chips());
    }

    [Fact]
    public void AfterARefusedStartTheNextOneRunsUntilTheWalletIsLow()
    {
        using var world = new PlayerWorld(level: 3, typeof(Feature));
        var data = Feature.Instance.DataController!;
        App.Instance.Scenes.ShowOverlayScene(Feature.MainScene);
        var main = Wait<SpinBotMainScene>();
        main.ShowSettings();
        var settings = Wait<SpinBotSettingsScene>();
        RunUntil(() => settings.content!.ActiveSelf && data.Config != null);

        // The refusal is in the body's status, not in the HTTP status, and comes once, so the same
        // button works at the next try.
        world.Faults.Add(new Fault("idleslot/start") { Times = 1, Body = """{"status":1}""" });
        Button(settings, "start").Ask();
        RunUntil(() => Button(settings, "start").HasTrouble);
        Assert.False(data.Status.IsActive);

        settings.walletGroup!.stopConditionToggle!.IsOn = true;
        Button(settings, "start").Ask();
        WaitForEnd<SpinBotSettingsScene>();
        Assert.True(main.stopButton!.ActiveSelf);
        main.CloseScene();
        WaitForEnd<SpinBotMainScene>();
        // Paying away six tenths of the chips takes the wallet below the limit. The main scene is
        // closed by then, so the summary has to wait until the player opens the bot again.
        world.Let((_, player) => Assert.True(player.TryPay(player.Chips * 6 / 10)));
        world.Advance(0.1);
        RunUntil(() => !data.Status.IsActive);

        App.Instance.Scenes.ShowOverlayScene(Feature.MainScene);
        Wait<SpinBotSummaryScene>().CloseScene();
        Assert.False(Feature.ShowsSummary);
        WaitForEnd<SpinBotSummaryScene>();

        // The limit that ended the last run lies above what the player has now, so it is removed
        // before the next start.
        data.Conditions.Wallet = null;
        Assert.True(ClientWorld.Await(Feature.Instance.StartSpinBot()));
        Wait<SpinBotMainScene>().StopSpinBot();
        Wait<SpinBotSummaryScene>();
        Assert.False(data.Status.IsActive);
    }

    [Fact]
    public void TheChipsOfALevelThatTheBotReachesWaitForTheirWindow()
    {
        using var world = new PlayerWorld(level: 1, typeof(Feature));
        App.Instance.Scenes.ShowOverlayScene(Feature.MainScene);
        var data = Feature.Instance.DataController!;
        RunUntil(() => data.Config != null && ClientWorld.FindScreen<SpinBotMainScene>() != null);
        (data.Conditions.Bet, data.Conditions.Spins) = (25_000, 10);
        Assert.True(ClientWorld.Await(Feature.Instance.StartSpinBot()));
        world.Advance(2 / 60.0);
        RunUntil(() => App.Instance.Data.User.Level == 2);
        // The client already shows level 2, but the purse must hold back exactly that level's
        // reward until its window has been shown.
        Assert.Equal(Levels.Reward(2), App.Instance.Purse.HeldBack(Money.Chips));
    }
}
