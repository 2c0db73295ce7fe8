/*
 * Fills a piggy bank by rounds played at the backend, then buys and cracks it through the client's
 * scene or directly through the feature. LocalStore.Ask decides how the store answers, so it has
 * to be set before a purchase starts. Buying and paying out are separate steps: a bought pig waits
 * with its reward until it is collected, which also adds the stamp.
 */
using Backend.Core;
using Source.Components.Scenes;
using Source.Core;
using Source.Core.Payment;
using Source.Features.Piggybank;
using Source.Features.Piggybank.Network;
using Tests.Core;
using static Tests.Features.PlayerWorld;
using PigScene = Source.Features.Piggybank.Scenes.Scene;

namespace Tests.Features;

public class PiggyBankTests
{
    /// <summary>
    /// Rounds at a bet of 100 that fill one stage.
    /// </summary>
    private const int Stage = 40;

    /// <summary>
    /// Reads the instance on each use, so no test keeps one from before a restart of the client.
    /// </summary>
    private static Feature Pig => Feature.Instance;

    /// <summary>
    /// The scene exists before its content is shown, so both are awaited before a test taps in it.
    /// </summary>
    private static PigScene Open()
    {
        Pig.OpenMainLayer();
        var scene = Wait<PigScene>();
        RunUntil(() => scene.content!.ActiveSelf);
        return scene;
    }

    private static void Feed(PlayerWorld world, int rounds)
    {
        for (int i = 0; i < rounds; i++) world.Bet(100);
    }

    private static void Tap(PigScene scene) => scene.actionButtons!.buyNowButton!.OnPointerClick(null!);

    [Fact]
    public void APaidPigSurvivesARestartAndIsCrackedOnce()
    {
        using var world = new PlayerWorld(1, typeof(Feature));
        Feed(world, 2 * Stage + 5);
        // 85 rounds fill two stages of 40 and put 5 rounds into the third; the teaser shows the
        // third, while the second is the best one for sale.
        RunUntil(() => Pig.Data.FeatureTeaserStage == 3);
        var scene = Open();
        Assert.Equal((2, 0), (Pig.Data.SelectedStage, Pig.Data.Stamps));

        // Thought better of it: everything is as before. Other goods leave the pig whole, too.
        LocalStore.Ask = (_, tell) => tell(StoreAnswer.Cancel);
        RunUntil(() => App.Instance.Payment.IsInitialized);
        Tap(scene);
        RunUntil(() => !Pig.IsBuying);
        LocalStore.Ask = (_, tell) => tell(StoreAnswer.Pay);
        long before = world.Chips;
        App.Instance.Payment.Purchase(StoreHelper.GetProductIdentifier(199, true), "shop-pile-1", "", false, false);
        // Chips alone are not enough to go on: the purchase and its requests must be over too, or
        // the next tap could meet a busy shop.
        RunUntil(() => world.Chips > before && !App.Instance.Payment.IsPurchasing && !App.Instance.Api.IsBusy);
        RunUntil(() => scene.actionButtons!.buyNowButton!.SceneObject.ActiveInHierarchy);
        Assert.False(scene.rewardScreen!.SceneObject.ActiveSelf);

        // Taken again because the shop purchase has just added chips; from here on only the pig
        // may pay.
        before = world.Chips;
        Tap(scene);
        // The second tap comes while the first purchase is under way and must not buy another pig.
        Tap(scene);
        RunUntil(() => scene.rewardScreen.SceneObject.ActiveSelf);
        scene.CloseScene();
        WaitForEnd<PigScene>();
        // Starts the client anew with the reward still uncollected, so the reward screen can only
        // come from what the backend has kept.
        ClientWorld.Start();
        ClientWorld.RunUntilStarted();
        scene = Open();
        Assert.True(scene.rewardScreen!.SceneObject.ActiveSelf);
        Assert.Equal("800 000", scene.rewardScreen.amount!.Value);

        // The first crack fails with a 503, and the same button must then work again without a new
        // purchase.
        world.Faults.Add(new Fault("piggy-bank/crack") { Times = 1, Status = 503 });
        Button(scene, "collect").Ask();
        RunUntil(() => Button(scene, "collect").HasTrouble);
        Button(scene, "collect").Ask();
        RunUntil(() => scene.getStampScreen!.SceneObject.ActiveSelf);
        WaitForEnd<PigScene>();
        // Not awaited at once, so that the error scene can be closed first; the refused request
        // then ends with null.
        var again = new CollectRequest().RequestAsync();
        Wait<ErrorScene>().CloseScene();
        Assert.Null(ClientWorld.Await(again));
        Assert.Equal((before + 800_000, 1), (world.Chips, Pig.Data.Stamps));
    }

    [Fact]
    public void SixStampsMakeTheNextPigFree()
    {
        using var world = new PlayerWorld(1, typeof(Feature));
        LocalStore.Ask = (_, tell) => tell(StoreAnswer.Pay);
        RunUntil(() => App.Instance.Payment.IsInitialized);
        for (int pig = 1; pig <= 7; pig++)
        {
            // The store throws if it is asked, so the seventh pig gets through only without a
            // payment.
            if (pig == 7) LocalStore.Ask = (_, _) => throw new InvalidOperationException("This one is free.");
            Feed(world, Stage);
            ClientWorld.Await(Pig.RequestInitData());
            Assert.Equal((1, pig == 7), (Pig.Data.MaxAvailableStage, Pig.Data.IsFreeCollectAvailable));
            // ContinueWith gives Await a value and runs however the purchase ends; whether it
            // worked is checked by the collect that follows.
            ClientWorld.Await(Pig.StartBuyProcess().ContinueWith(_ => true));
            Assert.True(ClientWorld.Await(Pig.CollectBoughtReward()));
            // Stamps run from 1 to 6 and fall back to 0 with the free pig (7 % 7), which earns no
            // stamp itself.
            Assert.Equal((pig % 7, pig < 7), (Pig.Data.Stamps, Pig.Data.StampChanged));
        }
    }

    [Fact]
    public void WhatABoosterFeedsBeyondAStageGoesIntoTheNext()
    {
        using var world = new PlayerWorld(1, typeof(Feature));
        world.Give(new Reward("piggy-bank-booster", 20) { Multiplier = "3" });
        world.Let((host, player) => host.Boosters.Start(player, "piggy-bank-booster", "3"));
        Feed(world, 14);
        ClientWorld.Await(Pig.RequestInitData());
        // 14 rounds count three times, 42 in all: 40 fill the first stage and the remaining 2 are
        // 5 percent of the next.
        Assert.Equal((1, 5f), (Pig.Data.MaxAvailableStage, Pig.Data.Progress));
    }

    /// <summary>
    /// The stage is the one being filled, so the one below it is the best for sale: stage 3 at 40
    /// gives 2, and stage 1 gives 0 even at 100. Stage 4 counts itself once it is at 100, but not
    /// at 99.5.
    /// </summary>
    [Theory]
    [InlineData(0, 0, 0)]
    [InlineData(1, 100, 0)]
    [InlineData(3, 40, 2)]
    [InlineData(4, 99.5, 3)]
    [InlineData(4, 100, 4)]
    public void AStageCanBeBoughtWhenItIsFull(int stage, float progress, int most)
    {
        var data = new FeatureData();
        data.UpdateFromInitData(new InitResponse { Data = { Stage = stage, Progress = progress } });
        Assert.Equal((most, most), (data.MaxAvailableStage, data.SelectedStage));
    }
}
