/*
 * Takes the slot race panel through its views, from opting in to collecting rewards, with
 * RaceWorld supplying the client, the panel and the waiting. One test rides a race and climbs to
 * the first reward; another starts with flags already given and empties the reward ladder before
 * racing. A theory checks at which points of the track a racer counts as being below the bridge.
 */
using Backend.Core;
using Source.Events.SlotRace;
using Source.Events.SlotRace.Components;
using Source.Events.SlotRace.Teasers;

namespace Tests.Features;

public class SlotRaceTests
{
    [Fact]
    public void ARaceBringsFlagsAndFlagsBringRewards()
    {
        using var race = new RaceWorld<GameTeaser>(typeof(Event), () => Event.Instance.Service!, "slotrace/teaser/gameviewteaser");
        var panel = race.Panel;
        race.Expect(panel.optInView);
        panel.optInView!.OnTapOptIn();
        race.Expect(panel.qualifyView);
        // Cancelling while qualifying leads back to the opt-in view, from which the race can be
        // entered a second time.
        panel.qualifyView!.OnTapCancel();
        PlayerWorld.RunUntil(() => panel.optInView.IsActive);
        race.Expect(panel.optInView);
        panel.optInView.OnTapOptIn();
        race.Expect(panel.countdownView);
        race.Expect(panel.finishView, bet: 100);
        // Nothing may take the place of the result.
        Assert.False(panel.raceTrack!.leaderBoardButton!.ActiveSelf);
        panel.finishView!.OnTapContinue();
        // A second tap on the same button must do no harm here; below, a double collect has to pay
        // 5000 once, not 10,000.
        panel.finishView.OnTapContinue();
        race.Ride(() => panel.collectableView!.IsActive);

        // The first step is reached, and the way on opens when it is collected.
        panel.collectableView!.OnTapContinue();
        race.Ride(() => panel.rewardsView!.IsActive && Event.FlagCount == 5);
        long before = race.Chips;
        panel.rewardsView!.lower!.OnTapCollect();
        panel.rewardsView.lower.OnTapCollect();
        race.Ride(() => panel.optInView.IsActive);
        Assert.Equal(before + 5000, race.Chips);
        Assert.True(Event.Instance.Rewards[0].IsCollected);
    }

    [Fact]
    public void WhatWaitsOnTheLadderIsCollectedBeforeTheRaceBegins()
    {
        using var race = new RaceWorld<GameTeaser>(typeof(Event), () => Event.Instance.Service!, "slotrace/teaser/gameviewteaser", world =>
        {
            world.Give(new Reward("slot-race", 120));
            Event.Instance.RequestLevelRewards();
            PlayerWorld.RunUntil(() => Event.Instance.HasNotification);
            world.Refresh();
        });
        for (int step = 1; step <= 6; step++)
        {
            // As long as rewards wait on the ladder there is no socket state, so no race has been
            // entered.
            Assert.Null(Event.Instance.Service!.SocketState);
            race.Panel.rewardsView!.lower!.OnTapCollect();
            // Collected steps count 1, 2, 3, 4, 5 and then 0, since 6 % 6 is 0: taking the sixth
            // resets the ladder.
            PlayerWorld.RunUntil(() => Event.Instance.Rewards.Count(reward => reward.IsCollected) == step % 6);
        }
        // From the top the ladder begins anew.
        race.Ride(() => race.Panel.optInView!.IsActive && Event.FlagCount == 0);
    }

    /// <summary>
    /// The values sit close to the edges: one stretch starts between 0.133 and 0.134 and ends
    /// between 0.162 and 0.163. A second contains 0.95 and is over at 1.
    /// </summary>
    [Theory]
    [InlineData(0.133f, false)]
    [InlineData(0.134f, true)]
    [InlineData(0.162f, true)]
    [InlineData(0.163f, false)]
    [InlineData(0.95f, true)]
    [InlineData(1f, false)]
    public void ThePathCrossesItselfBelowTheBridge(float progress, bool isBelow) => Assert.Equal(isBelow, RaceTrack.IsBelowBridge(progress));
}
