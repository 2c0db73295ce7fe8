using Backend.Core;
using Outdated.BookedRewards;
using Source.Components.Common;
using Source.Components.TopBar;
using Source.Core;
using Source.Data;
using Source.Features.BookedRewards;
using Tests.Core;

namespace Tests.Features;

public class BookedRewardsTests
{
    [Fact]
    public void WhatWasWonElsewhereIsToldOnceAlsoAfterARestart()
    {
        using var world = new PlayerWorld(level: 3, typeof(Feature));
        long chips = App.Instance.Data.User.WalletChips;
        Win(world, Reward.Chips(700));
        Assert.Equal((chips + 700, 700), (App.Instance.Data.User.WalletChips, Held));

        // It was not to be seen yet when the player left.
        ClientWorld.RunUntilReload(() => App.Instance.Reload("test"));
        ClientWorld.RunUntilStarted();
        Assert.Equal(700, Held);
        PlayerWorld.Wait<BookedRewardsScene>().CloseScene();
        PlayerWorld.WaitForEnd<BookedRewardsScene>();
        Assert.Equal(0, Held);
        PlayerWorld.RunUntil(() => !App.Instance.Api.IsBusy);
        world.Refresh();
        Assert.Equal(0, Named);

        // The event's own screen was open and has shown the second of these. The first was counted when he bet.
        App.Instance.Scenes.ShowPopupScene("common/scenes/message");
        Win(world, Reward.Chips(200));
        App.Instance.Data.Games.GameBetReceived(1);
        Win(world, Reward.Chips(300));
        Win(world, Reward.Chips(100));
        Win(world, new Reward("xp-booster", 20));
        Feature.Instance.NoteSeen([new SerializedReward { Type = "chips", Amount = "300" }.ToReward()]);
        Feature.Instance.NoteSeen([new SerializedReward { Type = "raffle", Amount = "1" }.ToReward()]);
        Assert.Equal(100, Held);
        // Another one was quicker than the heartbeat.
        Feature.Instance.NoteSeen([new SerializedReward { Type = "chips", Amount = "400" }.ToReward()]);
        world.Let((host, player) => host.Presents.Gather(() =>
        {
            host.Presents.Gather(() => host.Goods.Book(player, Reward.Chips(400)));
            host.Goods.Book(player, Reward.Chips(50)); // of the same event, and not seen yet
        }));
        world.Refresh();
        App.Instance.Scenes.CloseAllPopupScenes();
        var rest = PlayerWorld.Wait<BookedRewardsScene>();
        Assert.Equal([350, 20], rest.rewardsContainer!.GetComponentsInChildren<RewardItem>().Select(card => card.Reward!.Amount));
    }

    [Fact]
    public void WhatThePlayerHasSeenOnAnotherDeviceIsNotToldHere()
    {
        using var world = new PlayerWorld(level: 3, typeof(Feature));
        App.Instance.Scenes.ShowPopupScene("common/scenes/message");
        Win(world, Reward.Chips(700));
        world.Let((host, player) => host.Presents.NoteSeen(player, "1"));
        world.Refresh();
        App.Instance.Scenes.CloseAllPopupScenes();
        for (int i = 0; i < 50; i++) ClientWorld.RunFrame(0.1);
        Assert.Equal((null, 0), (ClientWorld.FindScreen<BookedRewardsScene>(), Held));
    }

    [Fact]
    public void TheBackendHearsThatAPresentWasSeenAlsoAfterAFailure()
    {
        using var world = new PlayerWorld(level: 3, typeof(Feature));
        world.Faults.Add(Fault.Parse("offers/impression status=503 times=1"));
        Win(world, Reward.Chips(700));
        PlayerWorld.Wait<BookedRewardsScene>().CloseScene();
        world.Refresh();
        world.Refresh();
        Assert.Equal(0, Named);
    }

    private static long Held => App.Instance.Purse.HeldBack(Money.Chips);

    private static int Named => App.Instance.Data.User.Inventory.Available.Count(item => item.Type == "booked-rewards");

    /// <summary>By the backend's clock, so that only the heartbeat tells of it. One that was on its way does not name it yet.</summary>
    private static void Win(PlayerWorld world, Reward reward)
    {
        var (before, news) = (Named, App.Instance.Data.User.News);
        world.Let((host, player) => host.After(TimeSpan.FromSeconds(1), () => host.Presents.Gather(() => host.Goods.Book(host.Players.Find(player.Id)!, reward))));
        // The push about this change, if it came later, would make the purse ignore the balance in the heartbeat.
        PlayerWorld.RunUntil(() => App.Instance.Data.User.News > news);
        world.Advance(0.1);
        for (var patience = new Patience(); Named == before && patience.Wait();) world.Refresh();
    }
}
