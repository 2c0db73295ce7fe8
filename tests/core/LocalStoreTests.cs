/*
 * Checks two awkward moments of the built-in store: a purchase whose confirmation was lost, and a
 * payment that is settled before its own answer arrives. The first test buys through
 * App.Instance.Payment and counts chips at the backend. The second one drives a LocalStore of its
 * own with Buyer as listener and holds back the payment's answer with HeldAnswer. LocalStore.Ask
 * is static and must be set before a purchase, as it answers in place of the player.
 */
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
        // Only the first confirmation fails, so the store still holds purchase one when purchase
        // two begins.
        world.Backend.Faults.Add(Fault.Parse("localstore/confirm status=503 times=1"));
        long Chips() => world.Backend.FindPlayer(App.Instance.UserId)!.Chips;
        long before = Chips();
        for (int i = 1; i <= 2; i++)
        {
            // Counted before buying, so that the wait below ends on a confirmation belonging to
            // this round and not on an earlier one.
            int confirmed = world.CountRequests("localstore/confirm");
            App.Instance.Payment.Purchase("offer_299_windows", "stall-bag", "", true, false);
            ClientWorld.RunUntil(() => !App.Instance.Payment.IsPurchasing && world.CountRequests("localstore/confirm") > confirmed);
            // After round two the player must have 100,000 more. Had the store handed out the
            // first purchase again, the sum would have stopped at 50,000.
            Assert.Equal(before + i * 50_000, Chips());
        }
    }

    /// <summary>Right after the start the store is asked what is unconfirmed, and may know of a payment before that is answered.</summary>
    [Fact]
    public void APaymentThatIsSettledBeforeItsOwnAnswerComesHasNotFailed()
    {
        using var world = new ClientWorld(null, new CloverStall()) { Mode = StartUp.Mode.AwakeAfterStartup };
        LocalStore.Ask = static (_, tell) => tell(StoreAnswer.Pay);
        ClientWorld.Start();
        ClientWorld.RunUntilStarted();
        var (store, buyer) = (new LocalStore(), new Buyer());
        store.Start([new("offer_299_windows", ProductType.Consumable)], buyer);
        ClientWorld.RunUntil(() => buyer.IsReady);
        // Created once the store is ready and just before the payment. Its disposal at the end of
        // the test also frees the backend's waiting answer if a check fails before.
        using var answer = new HeldAnswer(world.Backend, "localstore/pay");
        store.InitiatePurchase(store.Products[0]);
        // From here on the backend has made its answer while the store has not got it, which is
        // the gap that restoring must bridge.
        ClientWorld.RunUntil(() => answer.IsMade);
        store.RestoreTransactions(static _ => { });
        ClientWorld.RunUntil(() => buyer.Ends.Count == 1);
        // The late answer is let go after the purchase has ended. A second delivery or a failure
        // would add another entry to Ends.
        world.Listen(answer.Dispose);
        Assert.Equal(["bought"], buyer.Ends);
    }

    /// <summary>
    /// Notes every end of a purchase as a word, so that one list shows both how it ended and how
    /// many times.
    /// </summary>
    private sealed class Buyer : IStoreListener
    {
        public bool IsReady { get; private set; }
        public List<string> Ends { get; } = [];

        public void OnInitialized(IStoreController controller, IStoreExtensions extensions) => IsReady = true;
        public void OnInitializeFailed(StoreFailure reason) => Ends.Add("no store");

        public PurchaseProcessingResult ProcessPurchase(PurchaseEventArgs e)
        {
            Ends.Add("bought");
            return PurchaseProcessingResult.Complete;
        }

        public void OnPurchaseFailed(StoreProduct product, StoreFailure reason) => Ends.Add($"{reason}");
    }
}
