/*
 * Plays one round of the league, from the goals that bets reach to the prize for the final place.
 * The steps build on each other: bets open a goal, its reward is booked and shown, then many more
 * bets win the round. Chips are compared around each popup, because the goal is paid before its
 * popup and the place after it.
 */
using Backend.Features;
using Source.Components.TopBar;
using Source.Core;
using Source.Events.OrvantaLeague;
using Source.Events.OrvantaLeague.Scenes;
using Tests.Core;
using static Tests.Features.PlayerWorld;

namespace Tests.Features;

public class OrvantaLeagueTests
{
    [Fact]
    public void AGoalAndAPlaceArePaidOnceEachAndShown()
    {
        using var world = new PlayerWorld(level: 10, typeof(Event), typeof(Source.Features.Orvanta.Feature));
        var race = Event.Instance;
        RunUntil(() => race.BookingGoals?.Count == 4 && race.Users?.Count > 10);
        // Before his first round he reads what his bet would bring, as soon as he chooses another one.
        foreach (int bet in (int[])[1000, 2500])
        {
            world.Let((host, player) =>
            {
                host.Feature<Slot>().KeepBet(player, bet);
                host.TellBet(player, bet);
            });
            // The last goal brings a tenth of the bet: "100" for 1000 and "250" for 2500. It has
            // to follow the pushed bet without a round being played.
            RunUntil(() => race.BookingGoals![^1].Rewards[0].Amount == $"{bet / 10}");
        }

        for (int i = 0; i < 20; i++) world.Bet(1000);
        race.Refresh();
        RunUntil(() => race.HasOpenGoalReward);
        long before = world.Chips;
        race.TryBookMilestoneReward();
        // The second booking comes at once and must not be paid as well.
        race.TryBookMilestoneReward();
        RunUntil(() => App.Instance.Scenes.Conductor.IsWaiting("orvantaleague/scenes/Goal Win"));
        // The purse shows it when the popup lets it fly.
        Assert.Equal(world.Chips - before, App.Instance.Purse.HeldBack(Money.Chips));
        RunUntil(() => ClientWorld.FindScreen<WinScene>() != null);
        Assert.True(world.Chips > before);
        ClientWorld.FindScreen<WinScene>()!.CloseScene();
        WaitForEnd<WinScene>();
        RunUntil(() => !race.HasOpenGoalReward || race.BookingGoals!.TrueForAll(goal => goal.State != "collectable"));

        // So many that no companion is before him when the round ends.
        for (int i = 0; i < 2000; i++) world.Bet(1000);
        world.Advance(10);
        before = world.Chips;
        world.Refresh();
        race.Refresh();
        var won = Wait<RoundWinScene>();
        // The place isn't paid while its popup is open; closing it brings the chips.
        Assert.Equal(before, world.Chips);
        won.CloseScene();
        RunUntil(() => world.Chips > before);
        long after = world.Chips;
        // 40 frames of 0.2 leave time for a second payment or popup, and neither may come.
        for (int i = 0; i < 40; i++) ClientWorld.RunFrame(0.2);
        Assert.Equal((after, null), (world.Chips, ClientWorld.FindScreen<RoundWinScene>()));
    }
}
