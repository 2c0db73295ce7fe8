/*
 * Rides the derby from the opt-in view to the win scene and follows the player's chips on the way.
 * RaceWorld holds the world and the panel; its Expect and Ride let the race go on until a view or
 * a condition is there. The tests cover a race with a stake, one without bets, and a panel that is
 * destroyed before the start or during the race.
 */
using Competitions2;
using Source.Events.Derby;
using Source.Events.Derby.Scenes;
using Source.Events.Derby.Views;
using Tests.Core;

namespace Tests.Features;

public class DerbyTests
{
    /// <summary>
    /// The service is handed over as a function, so it is looked up when it is needed and not while
    /// the world is being built.
    /// </summary>
    private static RaceWorld<GameTeaser> Open() => new(typeof(Event), () => Event.Instance.Service!, "derby/game/gameviewteaser");

    [Fact]
    public void AStakeIsTakenOnceAndTheFirstAtTheLineWinsTwiceAsMuch()
    {
        using var derby = Open();
        var panel = derby.Panel;
        derby.Expect(panel.optInView);
        Assert.False(panel.raceTrack!.leaderBoardButton!.ActiveSelf); // it would cover the way in for good
        // The stake is a hundredth of the chips, so it has to be read before anything is paid.
        long before = derby.Chips, stake = Event.Instance.Service!.WagerAmount;
        Assert.Equal(before / 100, stake);
        panel.optInView!.OnTapWagerButton();
        // The second tap must not cost a second stake, as the sum below shows.
        panel.optInView.OnTapWagerButton();
        derby.Expect(panel.paidView);
        Assert.Equal(before - stake, derby.Chips);
        ((PaidView)panel.paidView!).OnTapButton();
        PlayerWorld.RunUntil(() => panel.optInView.IsActive);
        derby.Expect(panel.optInView);
        Assert.Equal(before, derby.Chips);

        panel.optInView.OnTapWagerButton();
        derby.Expect(panel.matchingView);
        derby.Expect(panel.countdownView, away: 6); // the start waits
        // The horses run after what the backend knows; the prize goes with the place that is seen.
        derby.Ride(() =>
        {
            // The subtraction binds first, then the shift: place 1 gives 4 / 2, twice the stake;
            // place 2 the stake, place 3 half of it and place 4 nothing. Multiplying before
            // halving keeps the half for place 3.
            if (panel.raceTrack!.UserRacer is { Place: > 0 } own) Assert.Equal($"{stake * (4 >> own.Place - 1) / 2}", panel.scoreLabel!.Value.Split(' ')[0]);
            return panel.raceTrack.Racers.Count == 4 && panel.raceTrack.Racers[0].Progress > 0.5;
        }, bet: 100);
        derby.Expect(panel.finishView, bet: 100);
        var result = PlayerWorld.Wait<WinScene>();
        Assert.Equal(before - stake, derby.Chips);
        // Both trophies stand together.
        Assert.Equal([500, 2], result.rewards.Where(found => found.SceneObject.ActiveSelf).Select(found => found.rewardItem!.Reward!.Amount));
        result.OnTapCollect();
        // Tapped twice and paid once: the stake is gone, twice the stake and 500 chips come, which
        // makes before + stake + 500.
        result.OnTapCollect();
        derby.Expect(panel.optInView);
        Assert.Equal(before + stake + 500, derby.Chips);
    }

    [Fact]
    public void WhoClosesTheGameWhileHeWaitsGetsHisStakeBack()
    {
        using var derby = Open();
        derby.Ride(() => derby.Panel.optInView!.IsActive);
        // Read before the tap, so that equal chips at the end mean the stake has come back.
        long before = derby.Chips;
        derby.Panel.optInView!.OnTapWagerButton();
        derby.Ride(() => derby.Panel.paidView!.IsActive);
        derby.Panel.SceneObject.Destroy();
        derby.Ride(() => derby.Chips == before);
    }

    [Fact]
    public void WhoLeavesARaceIsToldThatItsResultWaitsAlsoAfterARestart()
    {
        using var derby = Open();
        derby.Ride(() => derby.Panel.optInView!.IsActive);
        derby.Panel.optInView!.OnTapNoWagerButton();
        derby.Ride(() => Event.Instance.Service!.Status == UserStatus.RUNNING);
        derby.Panel.SceneObject.Destroy();
        ClientWorld.RunFrame(0.1);
        // While the race is still on there is nothing to tell; two minutes later there is, and a
        // newly started client has to find it out again.
        Assert.False(Event.Instance.HasNotification);
        derby.World.Advance(2);
        Assert.True(Event.Instance.HasNotification);
        ClientWorld.Start();
        ClientWorld.RunUntilStarted();
        PlayerWorld.RunUntil(() => Event.Instance.HasNotification);
    }

    [Fact]
    public void ARaceInWhichNobodyRidesEndsByTime()
    {
        using var derby = Open();
        derby.Ride(() => derby.Panel.optInView!.IsActive);
        // Who has nothing sees that the stake is not for him, and may ride all the same.
        Assert.False(derby.Panel.optInView!.wagerGreyOutButton!.ActiveSelf);
        // Paying away all chips is what turns the grey button on; the button without a stake still
        // works.
        derby.World.Let((_, player) => player.TryPay(player.Chips));
        derby.Ride(() => derby.Panel.optInView.wagerGreyOutButton.ActiveSelf);
        derby.Panel.optInView.OnTapNoWagerButton();
        derby.Ride(() => ClientWorld.FindScreen<WinScene>() != null);
        // Read with the win scene already open, so only the collecting is measured: a race without
        // bets brings no chips.
        long before = derby.Chips;
        ClientWorld.FindScreen<WinScene>()!.OnTapCollect();
        derby.Ride(() => derby.Panel.optInView!.IsActive);
        Assert.Equal(before, derby.Chips);
    }
}
