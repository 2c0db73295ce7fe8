/*
 * Plays the daily bonus through the client's own screens against a PlayerWorld whose clock the
 * tests move by hand. A test waits for the layer, collects by closing it, and lets NextDay move
 * the time and wait for the answer that belongs to the new day. Chips, jokers and the feature's
 * data are then compared with sums worked out here. The helpers work on whatever layer and feature
 * data are current, so a day has to be collected before the next one is begun.
 */
using Backend.Core;
using Engine;
using Source.Core;
using Source.Features.DailyLoginBonus;
using Source.Features.DailyLoginBonus.Components.Items;
using Source.Features.DailyLoginBonus.Network;
using Source.Features.DailyLoginBonus.Scenes;
using Tests.Core;
using static Tests.Features.PlayerWorld;

namespace Tests.Features;

public class DailyLoginBonusTests
{
    /// <summary>
    /// Counted in minutes, as world.Advance takes them.
    /// </summary>
    private const double Day = 24 * 60;

    /// <summary>
    /// The pay of day n stands at index n - 1; day 8 begins again at index 0.
    /// </summary>
    private static readonly long[] Chips = [10_000, 15_000, 25_000, 40_000, 60_000, 100_000, 500_000];

    private static Feature Own => Feature.Instance;

    private static BonusDayItem Tile(int day) => ClientWorld.FindScreen<MainLayer>()!.layerBody!.homePage!.items[day - 1];

    private static MainLayer WaitForDays()
    {
        var layer = Wait<MainLayer>();
        RunUntil(() => Tile(1).CGroup.Alpha == 1);
        return layer;
    }

    /// <summary>A client that was left open notices the new day by itself.</summary>
    private static MainLayer NextDay(PlayerWorld world, int days = 1)
    {
        // Read before the clock moves: only a later timestamp proves that the data is new, as the
        // old data would satisfy a plain wait at once.
        int before = Own.Data!.NextLoginTimestamp;
        world.Advance(days * Day);
        world.Refresh();
        RunUntil(() => Own.Data!.NextLoginTimestamp > before);
        return WaitForDays();
    }

    /// <summary>The cross collects, too; the layer goes when the chips have flown.</summary>
    private static void Collect(MainLayer layer)
    {
        layer.OnTapClose();
        WaitForEnd<MainLayer>();
    }

    [Fact]
    public void SevenDaysInARowPayMoreAndMoreInAClientThatStaysOpen()
    {
        using var world = new PlayerWorld(level: 1, typeof(Feature));
        long before = world.Chips;
        Collect(WaitForDays());
        for (int day = 2; day <= 8; day++)
        {
            // Checks the day before: at day 2 it adds Chips[0], at day 8 Chips[6], and only then
            // goes on to the next day.
            Assert.Equal(before += Chips[day - 2], world.Chips);
            var layer = NextDay(world);
            Assert.Equal((day == 8 ? 1 : day, true), (Own.Data!.CurrentDay, Tile(day == 8 ? 1 : day).IsCollectable));
            Collect(layer);
        }
        // Once a day.
        Own.OpenMainLayer(true);
        Assert.False(WaitForDays().layerBody!.homePage!.HasCollectableItem);
        Assert.Equal(before + Chips[0], world.Chips);
    }

    [Fact]
    public void AMissedDayIsBoughtBackOrGivenUp()
    {
        using var world = new PlayerWorld(level: 1, typeof(Feature));
        Collect(WaitForDays());
        Collect(NextDay(world));

        // Day 3 costs six of his ten jokers.
        NextDay(world, days: 2);
        Assert.Equal((3, true, false), (Own.Data!.CurrentDay, Own.Data.DayMissed, Own.HasCollectableReward));
        Tile(3).OnTapMissedState();
        RunUntil(() => Tile(3).missedState!.backState!.ActiveSelf);
        Tile(3).missedState!.OnTapYes();
        RunUntil(() => Tile(3).IsCollectable);
        // Ten jokers less six leave four, which is why the next missed day can't be bought back.
        Assert.Equal(4, world.Client.Backend.FindPlayer(App.Instance.UserId)!.Jokers);
        long before = world.Chips;
        Collect(Wait<MainLayer>());
        Assert.Equal(before + Chips[2], world.Chips);

        // For the next one he has too few; he begins again, and gets the first day's chips at once.
        NextDay(world, days: 2);
        var bringBack = Wait<MainLayer>().layerBody!.homePage!.bringBackBtn!;
        Assert.True(bringBack.SceneObject.ActiveSelf);
        bringBack.OnPointerClick(null!);
        Wait<PopupLayer>().OnTapOk();
        Wait<RefuseUnlockLayer>().OnTapYes();
        // Giving up pays by itself, without a Collect, so the chips are waited for.
        RunUntil(() => world.Chips > before + Chips[2]);
        Assert.Equal((before + Chips[2] + Chips[0], 1), (world.Chips, Own.Data!.CurrentDay));
        WaitForEnd<MainLayer>();

        // After two days nobody asks.
        NextDay(world, days: 3);
        Wait<PopupLayer>().OnTapOk();
        Assert.Equal((1, false, true), (Own.Data!.CurrentDay, Own.Data.DayMissed, Own.HasCollectableReward));
    }

    [Fact]
    public void WithoutTheBackendTheLayerSaysSoAndCloses()
    {
        using var world = new PlayerWorld(level: 1, typeof(Feature));
        var layer = WaitForDays();
        long before = world.Chips;
        world.Faults.Add(new Fault(ApiEndPoints.CollectReward) { Status = 503 });
        Tile(1).CollectItem();
        RunUntil(() => layer.trouble!.ActiveSelf);
        Assert.True(Tile(1).IsCollectable && !Own.IsBusy);
        Collect(layer);
        Assert.Equal(before, world.Chips);

        // What he could not collect is not lost.
        NextDay(world);
        // The fault is still in the list here, and yet the first day's chips have come and the row
        // goes on with day 2.
        Assert.Equal((before + Chips[0], 2), (world.Chips, Own.Data!.CurrentDay));
    }
}
