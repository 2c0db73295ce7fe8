using Source.Core;
using Source.Core.Payment;
using Tests.Backend.Samples;
using StoreAnswer = Source.Core.Payment.StoreAnswer;

namespace Tests.Core;

public class PurchaseTests
{
    private const string Bag = "offer_299_windows";

    private static ClientWorld Start(StoreAnswer answer = StoreAnswer.Pay)
    {
        var world = new ClientWorld(null, new CloverStall()) { Mode = StartUp.Mode.AwakeAfterStartup };
        LocalStore.Ask = (_, tell) => tell(answer);
        ClientWorld.Start();
        ClientWorld.RunUntilStarted();
        ClientWorld.RunUntil(() => App.Instance.Payment.IsInitialized);
        return world;
    }

    /// <summary>Buys the bag and waits for the end; gives the chips that it brought.</summary>
    private static long Buy()
    {
        long before = App.Instance.Data.User.WalletChips;
        bool ended = false;
        App.Instance.Payment.Ended += _ => ended = true;
        App.Instance.Payment.Purchase(Bag, "clover-bag", "", true, false);
        ClientWorld.RunUntil(() => ended, 0.05);
        ClientWorld.RunUntil(() => !App.Instance.Api.IsBusy);
        return App.Instance.Data.User.WalletChips - before;
    }

    [Fact]
    public void APurchaseBringsItsGoods()
    {
        using var world = Start();
        Assert.Equal(50_000, Buy());
        Assert.Equal(50_000, Buy());
        Assert.Empty(world.Failures);
    }
}
