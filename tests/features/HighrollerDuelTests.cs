using Backend.Core;
using Engine;
using Source.Components.SwitchView;
using Source.Core;
using Source.Events.HighrollerDuel;
using Source.Events.HighrollerDuel.Scenes;
using Source.Events.HighrollerDuel.Teasers;
using Tests.Core;

namespace Tests.Features;

public class HighrollerDuelTests
{
    /// <summary>A high roller whose next full hour has just begun, and the panel beside his game.</summary>
    private static (PlayerWorld World, GameTeaser Panel) Open(double minute = 1)
    {
        var world = new PlayerWorld(level: 3, typeof(Event));
        world.Advance(60 - world.Client.Clock.GetLocalNow().TimeOfDay.TotalMinutes % 60 + minute);
        world.Give(new Reward("loyaltypoints", 3_000));
        world.Refresh();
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
            world.Client.Clock.Advance(TimeSpan.FromSeconds(0.1));
            if (pause > 0 && (seconds += 0.1) >= pause)
            {
                world.Bet(100);
                seconds = 0;
            }
            return until();
        });
    }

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
            PlayerWorld.RunUntil(() => Event.Instance.Service!.SocketState != PushState.Open);
            PlayerWorld.RunUntil(() => Event.Instance.Service!.SocketState == PushState.Open);
        }

        Expect(panel.betView);
        long before = world.Chips;
        panel.betView!.OnTapLowBet();
        panel.betView.OnTapMidBet();
        Expect(panel.paidView);
        long stake = before - world.Chips;
        Assert.Equal(5_000, stake);
        panel.paidView!.OnTapDiscontinue();
        Expect(panel.betView);
        Assert.Equal(before, world.Chips);

        panel.betView.OnTapLowBet();
        Duel(world, () => panel.preparingView!.IsActive);
        Duel(world, () => panel.raceTrack!.content!.Alpha == 1);
        Duel(world, () => ClientWorld.FindScreen<ResultScene>() != null, pause);
        Assert.Equal(before - stake, world.Chips);
        if (ClientWorld.FindScreen<WinScene>() is { } won)
        {
            Assert.True(wins);
            won.OnTapCollect();
            won.OnTapCollect();
        }
        else ClientWorld.FindScreen<LoseScene>()!.OnTapOk();
        Expect(panel.betView);
        Assert.Equal(wins ? before + stake * 9 / 10 : before - stake, world.Chips);
    }
}
