/*
 * Plays the help for a player without chips, against a backend in the same process. RunDry empties
 * the purse and triggers the offer, then the tests click through the scene that appears: free
 * chips the first two times, a purchase the third. Balances are compared with the backend's own.
 */
using Backend.Core;
using Engine;
using Source.Core;
using Source.Core.Payment;
using Source.Features.Bailout;
using Tests.Core;
using static Tests.Features.PlayerWorld;

namespace Tests.Features;

public class BailoutTests
{
    /// <summary>Spends everything and lets the slot notice it.</summary>
    private static void RunDry(PlayerWorld world) => world.Let((host, player) =>
    {
        player.TryPay(player.Chips);
        host.Feature<global::Backend.Features.Bailout>().TryHelp(player);
    });

    [Fact]
    public void FreeChipsComeAndAFailureSaysSoAndLetsNothingRain()
    {
        using var world = new PlayerWorld(1, typeof(Feature));
        RunDry(world);
        var scene = Wait<BailoutBaseScene>();
        // The 503 comes once, so the first click fails and the second one gets through.
        world.Faults.Add(new Fault("bailout2/collect") { Times = 1, Status = 503 });
        ScriptedInput.Click(scene.collectBtn!.Box);
        RunUntil(() => Button(scene, "collectBtn").HasTrouble);
        // After the failure nothing may look like success: no chips, the button still there, no
        // checkmark, no animation.
        Assert.Equal((0, true, false, false), (world.Chips, scene.collectBtn.SceneObject.ActiveSelf, scene.freeCheckmark!.ActiveSelf, scene.chipsAnimator!.IsPlaying));
        Assert.NotNull(scene.SceneObject.GetComponentInChildren<Source.Components.Touch.CloseButton>()); // nobody is held by what can't be collected
        ScriptedInput.Click(scene.collectBtn.Box);
        WaitForEnd<BailoutBaseScene>();
        Assert.Equal(10_000, world.Chips);
        RunUntil(() => App.Instance.Data.User.WalletChips == 10_000);
    }

    [Fact]
    public void TheThirdTimeTheWholeBarrelIsForSale()
    {
        using var world = new PlayerWorld(1, typeof(Feature));
        // Two free helps come first. The scene is closed without a click and the chips are
        // collected by a direct request, then the clock moves on 5.1 minutes before the next dry
        // spell.
        for (int step = 1; step < 3; step++)
        {
            RunDry(world);
            Wait<BailoutBaseScene>().CloseScene();
            WaitForEnd<BailoutBaseScene>();
            ClientWorld.Await(new CollectBailoutRequest().RequestAsync());
            world.Advance(5.1);
        }
        RunDry(world);
        var scene = Wait<BailoutDoubleScene>();
        Assert.Equal(2, scene.offerView!.rewardSpawner!.SpawnedRewards.Count);
        // The store answers at once that the player pays, so no dialog holds up the test.
        LocalStore.Ask = (_, tell) => tell(StoreAnswer.Pay);
        ScriptedInput.Click(scene.buyBtn!.Box);
        RunUntil(() => scene.purchaseCheckmark!.ActiveSelf);
        Assert.Equal((400_000, 30), (world.Chips, world.Client.Backend.FindPlayer(App.Instance.UserId)!.Jokers));
        Assert.False(scene.IsClosing);
    }

    /// <summary>
    /// One reward keeps full size, four shrink to 0.9 and six to 0.75.
    /// </summary>
    [Theory]
    [InlineData(1, 1)]
    [InlineData(4, 0.9f)]
    [InlineData(6, 0.75f)]
    public void ManyRewardsStandSmaller(int rewards, float scale) => Assert.Equal(scale, OfferView.GetRewardScale(rewards).X);
}
