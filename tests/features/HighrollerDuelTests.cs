/*
 * Plays the high roller duel through the panel beside a game, with the service's socket and the
 * backend's clock running along. A duel goes from choosing a stake over paying and preparing to
 * the race and its result, and each stage has a view or scene that the tests wait for. Open
 * prepares a player at a chosen minute of the hour, and Duel lets time pass until a condition
 * holds, with rounds played on the way if asked. The last test needs none of this and feeds
 * messages straight into a service.
 */
using Backend.Core;
using Engine;
using Outdated.BookedRewards;
using Source.Components.SwitchView;
using Source.Core;
using Source.Events.HighrollerDuel;
using Source.Events.HighrollerDuel.Scenes;
using Source.Events.HighrollerDuel.Service;
using Source.Events.HighrollerDuel.Teasers;
using Tests.Core;

namespace Tests.Features;

public class HighrollerDuelTests
{
    /// <summary>A high roller whose next full hour has just begun, and the panel beside his game.</summary>
    private static (PlayerWorld World, GameTeaser Panel) Open(double minute = 1)
    {
        var world = new PlayerWorld(level: 3, typeof(Event), typeof(Source.Features.BookedRewards.Feature));
        // At 10:20 this adds 40 minutes and then the wanted one, giving 11:01. On the full hour it
        // adds 60, so the hour is always a new one.
        world.Advance(60 - world.Client.Clock.GetLocalNow().TimeOfDay.TotalMinutes % 60 + minute);
        world.Give(new Reward("loyaltypoints", global::Backend.Features.Highroller.RequiredPoints));
        world.Refresh();
        // The service appears once the client has learnt of the points, hence the refresh before
        // it.
        PlayerWorld.RunUntil(() => Event.Instance.Service != null);
        var panel = SceneFiles.Instantiate("highrollerduel/teasers/gameview teaser", new SceneObject("panel")).GetComponent<GameTeaser>()!;
        panel.Activate();
        return (world, panel);
    }

    /// <summary>Lets time pass at the backend, too, and plays a round in every so many seconds.</summary>
    private static void Duel(PlayerWorld world, Func<bool> until, double pause = 0)
    {
        double seconds = 0;
        PlayerWorld.RunUntil(() =>
        {
            // PassTime stands first so that time passes even when no rounds are wanted. Each step
            // that counts adds 0.1 seconds: a pause of 2 means a bet about every twentieth step.
            if (world.PassTime(Event.Instance.Service) && pause > 0 && (seconds += 0.1) >= pause)
            {
                world.Bet(100);
                seconds = 0;
            }
            return until();
        });
    }

    /// <summary>
    /// Playing a round every two seconds beats the rival, and not playing at all loses.
    /// </summary>
    [Theory]
    [InlineData(2, true)]
    [InlineData(0, false)]
    public void TheStakeIsTakenOnceAndTheWinnerGetsNearlyTwiceAsMuch(double pause, bool wins)
    {
        var (world, panel) = Open();
        using var _ = world;
        void Expect(SwitchViewController? view)
        {
            Duel(world, () => view!.IsActive);
            // Wherever the line is cut, the duel is found where it stands.
            world.Client.Backend.CutSockets();
            // Right after the cut the state may still read open, and the second wait would then
            // end at once.
            PlayerWorld.RunUntil(() => Event.Instance.Service!.SocketState != PushState.Open);
            PlayerWorld.RunUntil(() => Event.Instance.Service!.SocketState == PushState.Open);
        }

        Expect(panel.betView);
        long before = world.Chips;
        panel.betView!.OnTapLowBet();
        // The second tap comes before the first is answered and must not count. The 5,000 below is
        // the low stake alone.
        panel.betView.OnTapMidBet();
        Expect(panel.paidView);
        long stake = before - world.Chips;
        Assert.Equal(5_000, stake);
        panel.paidView!.OnTapDiscontinue();
        PlayerWorld.RunUntil(() => panel.betView.IsActive);
        // The panel has gone back already. The new connection shows that the backend agrees, and
        // the stake is returned.
        Expect(panel.betView);
        Assert.Equal(before, world.Chips);

        panel.betView.OnTapLowBet();
        Duel(world, () => panel.preparingView!.IsActive);
        Duel(world, () => panel.raceTrack!.content!.Alpha == 1, pause);
        Duel(world, () => ClientWorld.FindScreen<ResultScene>() != null, pause);
        // The stake is still gone, even for a winner, because the win is paid when it is
        // collected. Rounds played during the race leave the balance as it was.
        Assert.Equal(before - stake, world.Chips);
        if (ClientWorld.FindScreen<WinScene>() is { } won)
        {
            Assert.True(wins);
            // The win is told once more before the backend hears that it is collected.
            world.Client.Backend.CutSockets();
            PlayerWorld.RunUntil(() => Event.Instance.Service!.SocketState != PushState.Open);
            // Tapped twice with the line down: the win must be paid once and still arrive.
            won.OnTapCollect();
            won.OnTapCollect();
        }
        else ClientWorld.FindScreen<LoseScene>()!.OnTapOk();
        Expect(panel.betView);
        for (int i = 0; i < 30; i++) ClientWorld.RunFrame(0.1);
        Assert.Null(ClientWorld.FindScreen<ResultScene>());
        // A winner ends 4,500 above where he began, so 9,500 come back for a stake of 5,000.
        Assert.Equal(wins ? before + stake * 9 / 10 : before - stake, world.Chips);
    }

    /// <summary>Nobody but the backend decides about chips, and whoever is refused learns it and may choose again.</summary>
    [Fact]
    public void AStakeThatIsTooHighOrWasNeverOfferedIsRefused()
    {
        using var culture = new FeatureLoaderTests.Culture("da-DK"); // there, too, duels begin
        var (world, panel) = Open();
        using var _ = world;
        Duel(world, () => panel.betView!.IsActive);
        // Sent past the buttons: nothing, less than nothing, one chip beside an offered stake, and
        // the largest number there is.
        foreach (long amount in (long[])[0, -5_000, 5_001, long.MaxValue]) Event.Instance.Service!.SendBetCommand(amount);
        // The client still believes that he has them.
        world.Let((_, player) => player.TryPay(player.Chips - 20));
        panel.betView!.OnTapHighBet();
        // The button is locked while the answer is awaited, and the refusal frees it again.
        Assert.True(panel.betView.highBet!.Disabled);
        Duel(world, () => !panel.betView.highBet.Disabled);
        Assert.Equal(("highrollerduel.refused", 20), (panel.betView.hint!.TranslationSlug, world.Chips));
        world.Refresh();
        panel.betView.OnTapLowBet();
        // Now the client knows the balance and declines by itself, with another hint and without
        // locking the button.
        Assert.Equal(("highrollerduel.too_few_chips", false), (panel.betView.hint.TranslationSlug, panel.betView.lowBet!.Disabled));
    }

    [Fact]
    public void WhoBetsWhileTheLineIsCutIsNotToldThatHeWasRefused()
    {
        var (world, panel) = Open();
        using var _ = world;
        Duel(world, () => panel.betView!.IsActive);
        world.Client.Backend.CutSockets();
        // The tap must come when the client knows that it is cut off. The bet still reaches the
        // backend later, as the paid view shows.
        PlayerWorld.RunUntil(() => Event.Instance.Service!.SocketState != PushState.Open);
        panel.betView!.OnTapLowBet();
        PlayerWorld.RunUntil(() => panel.paidView!.IsActive);
        Assert.Equal("highrollerduel.choose", panel.betView.hint!.TranslationSlug);
    }

    [Fact]
    public void NoDuelOutlastsItsWindowAndAWinThatIsLeftOpenIsBookedAtTheEnd()
    {
        // Leaves three minutes until ten to the hour, after which the duel must be over.
        var (world, panel) = Open(minute: 47);
        using var _ = world;
        Duel(world, () => panel.betView!.IsActive);
        long before = world.Chips;
        panel.betView!.OnTapLowBet();
        Duel(world, () => ClientWorld.FindScreen<WinScene>() != null, pause: 2);
        Assert.Equal(before - 5_000, world.Chips);
        Duel(world, () => world.Client.Clock.GetLocalNow().Minute >= 50);
        // A heartbeat may be quicker and end the event altogether.
        Duel(world, () => (panel.closedView!.IsActive || !Event.Instance.IsActive) && world.Chips != before - 5_000);
        // Nobody has tapped collect, and yet the 9,500 are there: 5,000 less for the stake, 4,500
        // more in the end.
        Assert.Equal(before + 4_500, world.Chips);
        world.Refresh();
        // The win scene has stayed open. Collecting now closes it but must not pay a second time.
        ClientWorld.FindScreen<WinScene>()!.OnTapCollect();
        PlayerWorld.WaitForEnd<WinScene>();
        Assert.Equal((false, before + 4_500), (Event.Instance.IsActive, world.Chips));
        // He has seen what he has won, and is not told again.
        ClientWorld.RunFrame(1);
        Assert.False(App.Instance.Scenes.IsComing(BookedRewardsScene.Address));
    }

    [Fact]
    public void AMessageNamesStakesAndBothPlayersEvenWithoutAPicture()
    {
        using var world = new ClientWorld();
        var service = new Service("", "duel");
        var heard = new List<string>();
        // Each callback adds a line to one list, so the order of the calls is compared along with
        // their content.
        service.StatusUnknown = bets => heard.Add("bets " + string.Join(' ', bets ?? []));
        service.NewPlayerAdded = player => heard.Add("new " + player.UserId);
        service.GameUpdated = () => heard.Add("updated");
        void Tell(params object?[] message) => service.Receive(new PushEvent("duel", [], [FlatMessage.Write(message)]));
        void Race(params string[] ids) => Tell(null, (byte)1, new object?[] { null, null, (byte)2, new object?[][] { [null, ids.Select(id => (object?[])[id, "1"]).ToArray()] } });

        Tell(null, (byte)0);
        // The first stake has a space in front and is too large for an int. "1.5" is no whole
        // number and becomes 0, keeping its place in the list.
        Tell(null, (byte)2, new object?[] { (byte)0, null, "7", (string[])[" 3000000000", "1.5", "12"] });
        // Names no stakes, so the ones heard before are told again.
        Tell(null, (byte)0);
        Assert.Equal(["bets ", "bets 3000000000 0 12", "bets 3000000000 0 12"], heard);

        heard.Clear();
        var (one, other, next) = (Tokens.Random(8), Tokens.Random(8), Tokens.Random(8));
        Race(one, other);
        ClientWorld.RunUntil(() => heard.Contains("updated"));
        Assert.Equal([$"new {one}", $"new {other}", "updated"], heard);
        Race(one, next);
        // Three lines from the first race and two from this one: the new rival and the update. The
        // player who stayed is not announced again.
        ClientWorld.RunUntil(() => heard.Count == 5);
        // The last rival is gone: he would stand in the new one's place.
        Assert.Equal([one, next], service.Players.Keys);
    }
}
