/*
 * Drives a payment box from the purchases that fill it to the scene that pays its rewards.
 * Payments are told to the backend through PlayerWorld, and the client's box is then polled until
 * the news has arrived. Each test disposes of its world, and only one opened there gives the
 * static Feature something to show.
 */
using Backend.Core;
using Newtonsoft.Json.Linq;
using Source.Components.Scenes;
using Source.Core;
using Source.Core.SceneManagement;
using Source.Data;
using Source.Features.PaymentBox;
using Source.Features.PaymentBox.Network;
using Source.Features.PaymentBox.Scenes;
using Tests.Core;
using static Tests.Features.PlayerWorld;

namespace Tests.Features;

public class PaymentBoxTests
{
    private static Feature Boxes => Feature.Instance;

    /// <summary>
    /// The receipt is made from the amount, so 1499 gives receipt-1499; two payments of one amount
    /// in the same world would share a receipt.
    /// </summary>
    private static void Pay(PlayerWorld world, int cents) => world.Let((host, player) => host.TellPayment(new Payment(player, cents, "pile", $"receipt-{cents}")));

    /// <summary>Opens the box and waits until its rewards can be taken.</summary>
    private static OpenPaymentBoxLayer Open(BoxData box)
    {
        Boxes.ShowOpenPaymentBoxLayer(box);
        var scene = Wait<OpenPaymentBoxLayer>();
        RunUntil(() => scene.continueBtn!.ActiveSelf);
        scene.OnTapContinue();
        RunUntil(() => scene.collectBtn!.ActiveSelf);
        return scene;
    }

    [Fact]
    public void PurchasesFillABoxThatPaysOnceAndMakesRoomForTheNext()
    {
        using var world = new PlayerWorld(5, typeof(Feature));
        RunUntil(() => Boxes.HasActiveBox);
        var first = Boxes.ActiveBox!;
        Pay(world, 1499);
        // The numbers fit a box of 2000 cents: 1499 is 75 percent after rounding, and 1499 + 699
        // leaves 198 over, the 10 percent found in the next box below.
        RunUntil(() => first.Progress == 75);
        Boxes.ParseMessage(JObject.Parse("""{ "payload": { "progress": 76 } }"""));
        Assert.Equal((76, BoxStatus.Active), (first.Progress, first.Status));
        Boxes.ShowOpenPaymentBoxLayer(first); // not yet
        Pay(world, 699);
        RunUntil(() => first.Status == BoxStatus.Collectable && Boxes.HasNotification);

        long before = world.Chips;
        var scene = Open(first);
        // The answer is lost after the backend has done its work, so a repeated collect that paid
        // again would break the exact sum below.
        world.Faults.Add(new Fault("payment-box/collect") { Times = 1, Drop = Drop.AfterWork });
        Button(scene, "collect").Ask();
        WaitForEnd<OpenPaymentBoxLayer>();
        Assert.Equal(before + long.Parse(first.Rewards.Single(reward => reward.Type == "chips").Amount!), world.Chips);
        Assert.Equal((BoxStatus.Active, 10, false), (Boxes.ActiveBox!.Status, Boxes.ActiveBox.Progress, Boxes.HasNotification));
        Assert.NotEqual(first.Type, Boxes.ActiveBox.Type);

        // A box can be won, too.
        world.Give(new Reward("paymentbox_3"));
        RunUntil(() => Boxes.HasNotification);
    }

    [Fact]
    public void ABoxWithTwoRewardsOpensToo()
    {
        using var world = new PlayerWorld(5, typeof(Feature));
        var scene = Open(new BoxData
        {
            Type = "paymentbox_6", StatusString = "collectable",
            Rewards = [new SerializedReward { Type = "chips", Amount = "5" }, new SerializedReward { Type = "joker", Amount = "8" }],
        });
        // Two rewards take the outer two of the three places, and the middle one stays hidden.
        Assert.Equal([true, false, true], scene.rewards.Select(reward => reward.SceneObject.ActiveSelf));
        // Nothing is full at the backend: the player hears so and has the button back.
        Button(scene, "collect").Ask();
        RunUntil(() => Button(scene, "collect") is { HasTrouble: true, IsAsking: false });
    }
}
