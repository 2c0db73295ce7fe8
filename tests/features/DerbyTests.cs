using Engine;
using Source.Components.SwitchView;
using Source.Core;
using Source.Events.Derby;
using Source.Events.Derby.Scenes;
using Source.Events.Derby.Views;
using Tests.Core;

namespace Tests.Features;

public class DerbyTests
{
    /// <summary>The race's panel, as it stands beside a game.</summary>
    private static GameTeaser Open()
    {
        PlayerWorld.RunUntil(() => Event.Instance.Service != null);
        var panel = SceneFiles.Instantiate("derby/game/gameviewteaser", new SceneObject("panel")).GetComponent<GameTeaser>()!;
        panel.Activate();
        return panel;
    }

    /// <summary>Lets time pass at the backend, too, and plays a round in each second if wanted.</summary>
    private static void Ride(PlayerWorld world, Func<bool> until, long bet = 0)
    {
        int frames = 0;
        PlayerWorld.RunUntil(() =>
        {
            world.Client.Clock.Advance(TimeSpan.FromSeconds(0.1));
            if (bet > 0 && ++frames % 10 == 0) world.Bet(bet);
            return until();
        });
    }

    [Fact]
    public void AStakeIsTakenOnceAndTheFirstAtTheLineWinsTwiceAsMuch()
    {
        using var world = new PlayerWorld(level: 3, typeof(Event));
        var panel = Open();
        void Expect(SwitchViewController? view, long bet = 0)
        {
            Ride(world, () => view!.IsActive, bet);
            // Wherever the line is cut, the race is found where it stands.
            world.Client.Backend.CutSockets();
            PlayerWorld.RunUntil(() => Event.Instance.Service!.SocketState != PushState.Open);
            PlayerWorld.RunUntil(() => Event.Instance.Service!.SocketState == PushState.Open);
        }

        Expect(panel.optInView);
        long before = world.Chips, stake = Event.Instance.Service!.WagerAmount;
        Assert.Equal(before / 100, stake);
        panel.optInView!.OnTapWagerButton();
        panel.optInView.OnTapWagerButton();
        Expect(panel.paidView);
        Assert.Equal(before - stake, world.Chips);
        ((PaidView)panel.paidView!).OnTapButton();
        Expect(panel.optInView);
        Assert.Equal(before, world.Chips);

        panel.optInView.OnTapWagerButton();
        Expect(panel.matchingView);
        Expect(panel.countdownView);
        Ride(world, () => panel.raceTrack!.Racers.Count == 4 && panel.raceTrack.Racers[0].Progress > 0, bet: 100);
        Expect(panel.finishView, bet: 100);
        var result = PlayerWorld.Wait<WinScene>();
        Assert.Equal(before - stake, world.Chips);
        result.OnTapCollect();
        result.OnTapCollect();
        Expect(panel.optInView);
        Assert.Equal(before + stake + 500, world.Chips);
    }

    [Fact]
    public void WhoClosesTheGameWhileHeWaitsGetsHisStakeBack()
    {
        using var world = new PlayerWorld(level: 3, typeof(Event));
        var panel = Open();
        Ride(world, () => panel.optInView!.IsActive);
        long before = world.Chips;
        panel.optInView!.OnTapWagerButton();
        Ride(world, () => panel.paidView!.IsActive);
        panel.SceneObject.Destroy();
        Ride(world, () => world.Chips == before);
    }

    [Fact]
    public void ARaceInWhichNobodyRidesEndsByTime()
    {
        using var world = new PlayerWorld(level: 3, typeof(Event));
        var panel = Open();
        Ride(world, () => panel.optInView!.IsActive);
        panel.optInView!.OnTapNoWagerButton();
        Ride(world, () => ClientWorld.FindScreen<WinScene>() != null);
        long before = world.Chips;
        ClientWorld.FindScreen<WinScene>()!.OnTapCollect();
        Ride(world, () => panel.optInView!.IsActive);
        Assert.Equal(before, world.Chips);
    }
}
