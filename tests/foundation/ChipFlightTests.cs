/*
 * Sends pooled chips to a wallet and checks that a pool of three serves a fourth flight and gets
 * its chips back. The pool is loaded from published content; after that, time advances in
 * hundredths of a second.
 */
using System.Numerics;
using Engine;
using Source.AssetManagement.Assets;
using Tests.Assets;
using Effects = Source.Utils.Effects;

namespace Tests.Foundation;

public class ChipFlightTests
{
    [Fact]
    public void ChipsFlyToTheWalletAndReturnToTheirPool()
    {
        using var world = new ContentWorld();
        world.PutText("velvet", "effects/chip", "<template><box name=\"chip\" size=\"40\" /></template>").Publish().Start();
        var holder = new SceneObject("pools");
        // Kept inactive until the pool is described, so that the pooler becomes active with its
        // list complete.
        holder.SetActive(false);
        var pooler = holder.AddComponent<AddressableObjectPooler>();
        pooler.pools.Add(new AddressableObjectPooler.Pool { tag = "chip", address = "effects/chip", size = 3 });
        holder.SetActive(true);
        // Loading takes frames: wait for the pool's one child to hold three chips.
        ContentWorld.RunUntil(() => holder.Children is [{ Children.Count: 3 }]);
        var chips = holder.Children[0].Children;
        int Flying() => chips.Count(chip => chip.ActiveSelf);

        var wallet = new Vector3(400, 300, 0);
        Effects.ChipFly(Vector3.Zero, wallet);
        Effects.ChipFly(Vector3.Zero, wallet);
        Effects.ChipFly(Vector3.Zero, wallet);
        for (int i = 0; i < 55; i++) Loop.RunFrame(0.01);
        // After 0.55 seconds the three are still on their way, so the next flight finds no free
        // chip.
        Assert.Equal(3, Flying());

        // The first chip is taken out of its flight, and the end of that must not hide it.
        Effects.ChipFly(Vector3.Zero, wallet);
        for (int i = 0; i < 15; i++) Loop.RunFrame(0.01);
        // At 0.70 seconds the other two have landed; the reused chip is 0.15 seconds into its new
        // flight.
        Assert.Equal(1, Flying());
        for (int i = 0; i < 60; i++) Loop.RunFrame(0.01);
        Assert.Equal(0, Flying());
        // Hidden chips stay at the wallet, back in full size.
        Assert.All(chips, chip => Assert.Equal((wallet, Vector3.One), (Vector3.Round(chip.Transform.Position), chip.Transform.LocalScale)));
    }
}
