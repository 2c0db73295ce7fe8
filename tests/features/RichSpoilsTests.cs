/*
 * Plays the suitcase game from the collecting bets to the payout, with a real client screen
 * against a backend that is made to fail at chosen requests. OpenGame fills the collection and
 * opens the screen, and Tap opens suitcases on its board. The long test goes through locking,
 * picking, offers and claiming, and reloads the program at each offer. Two shorter ones cover a
 * deal cut off by the end of the event and the reading of the offer field. A reload replaces the
 * event instance, the screen and the board, so they have to be fetched again after it.
 */
using Backend.Core;
using Engine;
using Newtonsoft.Json.Linq;
using Source.Core;
using Source.Events.RichSpoils;
using Source.Events.RichSpoils.Network;
using Source.Events.RichSpoils.Scenes;
using Source.Events.RichSpoils.Scenes.GameSceneViews.Collect;
using Tests.Core;

namespace Tests.Features;

public class RichSpoilsTests
{
    /// <summary>
    /// Upper bound on the bets in OpenGame, so a collection that doesn't fill ends the betting
    /// loop.
    /// </summary>
    private const int RoundsForAll = 48;

    /// <summary>On the way answers get lost, requests fail, and the program is killed at every offer.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void ADealLeadsFromTheFirstSuitcaseToThePaidChips(bool takesOffer)
    {
        using var world = new PlayerWorld(level: 3, typeof(Event));
        var screen = OpenGame(world);
        var deal = Event.Instance;
        var board = screen.collectableView!.manager!;

        // The backend does the work but its answer is lost, so the client has to arrive at the
        // locked suitcase in spite of that.
        world.Faults.Add(new Fault("deal-or-no-deal/setLocked") { Drop = Drop.AfterWork, Times = 1 });
        // Taken before the tap, because Closed no longer returns this suitcase once it has been
        // opened.
        var tapped = Closed(board)[0];
        Tap(board);
        Assert.Equal((true, 15, 5), (board.IsUserLockSuitcase, Closed(board).Count, deal.Data!.Needed));
        Assert.Equal((false, deal.Data.Locked), (tapped.SceneObject.ActiveSelf, tapped.TargetIndex)); // whatever the backend has drawn

        world.Faults.Add(new Fault("deal-or-no-deal/setPicked") { Body = """{"status":1}""", Times = 1 });
        Tap(board);
        // A refused pick leaves 15 suitcases and 5 still needed, the same numbers as before it,
        // and shows the trouble sign.
        Assert.Equal((true, 15, 5), (board.trouble!.ActiveSelf, Closed(board).Count, deal.Data.Needed));

        world.Let((host, player) => host.Push.Send(player.Id, "suite", "deal-or-no-deal", new { amount = 16 }));
        // The pushed message must have been taken in before the picking goes on, so the rounds
        // below start from data that came by socket.
        PlayerWorld.RunUntil(() => deal.Data.ModifiedBy == ModifiedBy.Socket);

        double part = 0;
        while (deal.Data.Status != GameStatus.Finished)
        {
            while (deal.Data.Status == GameStatus.Collectable) Tap(board);
            Assert.Equal(GameStatus.Offer, deal.Data.Status);
            // The offer as a share of the average of the rewards not yet picked. With an average
            // of 100,000, an offer of 60,000 gives 0.6, which has to lie from 0.49 to 0.9 and may
            // not be lower than the share of the round before.
            double offered = deal.Data.OfferValue / deal.Data.Rewards!.Where((_, i) => deal.Data.StatusOf(i) != SuitcaseStatus.Picked).Average();
            Assert.InRange(offered, Math.Max(part, 0.49), 0.9);
            part = offered;

            ClientWorld.RunUntilReload(() => App.Instance.Reload("The player starts it again"));
            ClientWorld.RunUntilStarted();
            // The old objects belong to the client before the reload; waiting on them would not
            // show what the new one does.
            deal = Event.Instance;
            screen = OpenGame(world);
            board = screen.collectableView!.manager!;
            PlayerWorld.RunUntil(() => screen.offerView!.IsOpen);
            var before = deal.Data!;
            // Whoever taps both at once gets what he tapped first.
            var offer = screen.offerView!;
            foreach (var button in takesOffer ? new[] { offer.takeOfferBtn!, offer.rejectOfferBtn! } : [offer.rejectOfferBtn!, offer.takeOfferBtn!])
                button.OnPointerClick(new PointerEvent(0));
            // An answer puts a new data object in place of the old one, so comparing references
            // tells that the choice has been handled.
            PlayerWorld.RunUntil(() => deal.Data != before);
            if (deal.Data!.Status == GameStatus.Collectable) PlayerWorld.RunUntil(() => Closed(board).Count > 0);
        }

        long won = deal.Data.Chips, chips = world.Chips;
        // Whoever rejects each offer gets the content of the suitcase locked at the start.
        if (!takesOffer) Assert.Equal(deal.Data.Rewards![deal.Data.Locked!.Value], won);
        screen.CloseScene();
        PlayerWorld.WaitForEnd<GameScene>();
        screen = OpenGame(world);
        PlayerWorld.RunUntil(() => screen.claimView!.IsOpen);
        world.Faults.Add(new Fault("deal-or-no-deal/claim") { Body = """{"status":1}""", Times = 1 });
        var claim = PlayerWorld.Button(screen, "claimBtn");
        PlayerWorld.RunUntil(() => claim.IsActiveAndEnabled);
        claim.Ask();
        PlayerWorld.RunUntil(() => claim.HasTrouble);
        world.Faults.Add(new Fault("deal-or-no-deal/claim") { Drop = Drop.AfterWork, Times = 1 });
        claim.Ask();
        PlayerWorld.WaitForEnd<GameScene>();
        // The claim whose answer was lost has already paid. Asking again must succeed too, yet the
        // balance below may hold the winnings just once.
        Assert.True(ClientWorld.Await(deal.SendClaimRequest()));
        Assert.Equal((chips + won, GameStatus.Running, 0), (world.Chips, deal.Data.Status, deal.Data.Amount));
    }

    /// <summary>Collects what is missing, and opens the screen.</summary>
    private static GameScene OpenGame(PlayerWorld world)
    {
        var deal = Event.Instance;
        PlayerWorld.RunUntil(() => deal.Data != null);
        // After a reload the collection is full already and no bet is made, so the balance isn't
        // changed by reopening.
        for (int i = 0; !deal.Data!.IsFull && i < RoundsForAll; i++) world.Bet(100);
        world.Advance(0.1); // until the reels stand still
        PlayerWorld.RunUntil(() => deal.Data.IsFull);
        deal.OpenGameScene();
        var screen = PlayerWorld.Wait<GameScene>();
        if (deal.Data.Status == GameStatus.Collectable) PlayerWorld.RunUntil(() => Closed(screen.collectableView!.manager!).Count > 0);
        return screen;
    }

    private static List<CollectableSuitcase> Closed(CollectableManager board) => board.board!.GetComponentsInChildren<CollectableSuitcase>();

    private static void Tap(CollectableManager board)
    {
        // The list is read once, so the two taps hit different suitcases. The second comes while
        // the first is still being handled and must not count, which is why one call opens one
        // suitcase. At least two must be closed.
        var closed = Closed(board);
        closed[0].Tap();
        closed[1].Tap();
        PlayerWorld.RunUntil(() => !board.IsBusy);
    }

    /// <summary>The end of the event pays what the banker would offer, and closes the screen with all that belongs to it.</summary>
    [Fact]
    public void AnUnfinishedDealIsPaidAtTheEnd()
    {
        using var world = new PlayerWorld(level: 3, typeof(Event));
        // Sound is switched off here so that the last assertion can show that closing the screen
        // lifts the muting again.
        OpenGame(world).UpdateSoundStatus(false);
        long chips = world.Chips;
        world.Advance(60 * 5);
        world.Refresh();
        PlayerWorld.WaitForEnd<GameScene>();
        Assert.InRange(world.Chips, chips + 1000, chips + 50_000);
        Assert.False(AudioManager.Instance.Muted);
    }

    [Fact]
    public void AnOfferIsOneUnlessItIsFalse()
    {
        static DataResponse Read(string json) => JObject.Parse(json).ToObject<DataResponse>()!;
        Assert.Equal((false, 0), (Read("""{ "offer": false }""").IsOffer, Read("""{ "offer": false }""").OfferValue));
        Assert.Equal((true, 250_000), (Read("""{ "offer": 250000 }""").IsOffer, Read("""{ "offer": 250000 }""").OfferValue));
        // With the offer field missing the answer still counts as an offer, and the word "Offer"
        // in the status field is read as Running.
        Assert.Equal((true, GameStatus.Running), (Read("""{ "status": "Offer" }""").IsOffer, Read("""{ "status": "Offer" }""").Status));
    }
}
