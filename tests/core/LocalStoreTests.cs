using Backend.Core;
using Source.Core;
using Source.Core.Payment;
using Tests.Backend.Samples;

namespace Tests.Core;

public class LocalStoreTests
{
    /// <summary>The store still holds the first purchase; it must not come back in place of the second.</summary>
    [Fact]
    public void AfterALostConfirmationTheSameCanBeBoughtAgain()
    {
        using var world = new ClientWorld(null, new CloverStall()) { Mode = StartUp.Mode.AwakeAfterStartup };
        LocalStore.Ask = static (_, tell) => tell(StoreAnswer.Pay);
        ClientWorld.Start();
        ClientWorld.RunUntilStarted();
        ClientWorld.RunUntil(() => App.Instance.Payment.IsInitialized);
        world.Backend.Faults.Add(Fault.Parse("localstore/confirm status=503 times=1"));
        long Chips() => world.Backend.FindPlayer(App.Instance.UserId)!.Chips;
        long before = Chips();
        for (int i = 1; i <= 2; i++)
        {
            int confirmed = world.CountRequests("localstore/confirm");
            App.Instance.Payment.Purchase("offer_299_windows", "stall-bag", "", true, false);
            ClientWorld.RunUntil(() => !App.Instance.Payment.IsPurchasing && world.CountRequests("localstore/confirm") > confirmed);
            Assert.Equal(before + i * 50_000, Chips());
        }
    }
}
