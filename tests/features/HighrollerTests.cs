/*
 * Follows a player who earns loyalty points until the high roller lounge opens, and checks the
 * lobby, the welcome, the gifts and the offers on the way. Points are given at the backend and
 * reach the client with a refresh, so Earn does both. Play and GoHome return when the scene they
 * lead to is active, which lets the tests chain them. Time is moved by hand to let the membership,
 * an offer or the wait for a gift run out.
 */
using Backend.Core;
using Source.Core;
using Source.Core.Payment;
using Source.Core.SceneManagement;
using Source.Features.Highroller;
using Source.Features.Highroller.Components;
using Source.Features.Highroller.Network;
using Source.Features.Highroller.Scenes;
using Source.Utils;
using Tests.Core;

namespace Tests.Features;

public class HighrollerTests
{
    /// <summary>So many points open the lounge.</summary>
    private const int Ticket = global::Backend.Features.Highroller.RequiredPoints;

    private static ScenesManager Scenes => App.Instance.Scenes;

    private static void Earn(PlayerWorld world, int points)
    {
        world.Give(new Reward("loyaltypoints", points));
        world.Refresh();
    }

    private static void Play(string slug)
    {
        Scenes.GoToPlayScene(App.Instance.Data.Games.GetGame(slug)!, 0);
        PlayerWorld.RunUntil(() => Scenes.IsPlaySceneActive);
    }

    private static void GoHome()
    {
        Scenes.GoToLobbyScene();
        PlayerWorld.RunUntil(() => Scenes.IsLobbySceneActive);
    }

    [Fact]
    public void TheLoungeOpensAndClosesWhileTheirGuestPlays()
    {
        using var world = new PlayerWorld(level: 3, typeof(Feature), typeof(Source.Events.HighrollerDuel.Event));
        Assert.Empty(Feature.Instance.HighrollerSlots);
        Play("koi-garden");
        // Earned in the middle of a game. The welcome is awaited back in the lobby, and the app
        // reloads from there before the lounge's games are listed.
        Earn(world, Ticket);
        GoHome();
        var welcome = PlayerWorld.Wait<HighrollerBecameScene>();
        ClientWorld.RunUntilReload(welcome.ReloadApp);
        ClientWorld.RunUntilStarted();
        Assert.Equal(5, Feature.Instance.HighrollerSlots.Count);

        // This object is kept to the end, as the same lobby must change back when the lounge
        // closes.
        var lobby = Assert.IsType<HighrollerLobbyScene>(Scenes.LobbyScene);
        PlayerWorld.RunUntil(() => Feature.Instance.HighrollerOffers.Length == 6 && !lobby.lobbyContent!.SceneObject.ActiveSelf);
        var icons = lobby.SceneObject.GetComponentsInChildren<GameIcon>();
        // The order counts as well, so the first icon belongs to the first slot.
        Assert.Equal(Feature.Instance.HighrollerSlots, icons.Select(icon => icon.Game));
        Play(icons[0].Game!.Slug);
        // The membership runs out while he is inside one of the lounge's games, and he learns of
        // it with the refresh.
        world.Advance(121);
        world.Refresh();
        Assert.False(Feature.Instance.IsPlayerHighroller);
        GoHome();
        Assert.True(lobby.lobbyContent!.SceneObject.ActiveSelf);
        Assert.False(lobby.switchButton!.SceneObject.ActiveSelf);
        // One more trip to an ordinary game and back, to show that the lobby still works after the
        // change.
        Play("koi-garden");
        GoHome();
    }

    /// <summary>The welcome starts the game anew, so it must not come while money is on its way.</summary>
    [Fact]
    public void TheWelcomeWaitsUntilThePurchaseIsOver()
    {
        using var world = new PlayerWorld(level: 3, typeof(Feature));
        Action<StoreAnswer>? answer = null;
        // The store's reply is kept instead of given, which holds the purchase open for as long as
        // the test likes.
        LocalStore.Ask = (_, tell) => answer = tell;
        PlayerWorld.RunUntil(() => App.Instance.Payment.IsInitialized);
        App.Instance.Payment.Purchase(StoreHelper.GetProductIdentifier(199, true), "shop-pile-1", "", false, false);
        PlayerWorld.RunUntil(() => answer != null);
        Earn(world, Ticket);
        // Four seconds in which the welcome could come too early.
        for (int i = 0; i < 40; i++) ClientWorld.RunFrame(0.1);
        Assert.Null(ClientWorld.FindScreen<HighrollerBecameScene>());
        long before = world.Chips;
        answer!(StoreAnswer.Pay);
        PlayerWorld.Wait<HighrollerBecameScene>();
        // When the welcome shows, the purchase is closed and its 220,000 chips have arrived.
        Assert.Equal((false, before + 220_000), (App.Instance.Payment.IsPurchasing, world.Chips));
    }

    [Fact]
    public void EachGiftIsGivenOnce()
    {
        using var world = new PlayerWorld(level: 3, typeof(Feature));
        Earn(world, Ticket);
        PlayerWorld.RunUntil(() => Feature.Instance.Gift != null);
        long before = world.Chips;
        var first = Feature.Instance.Gift!;
        _ = Feature.Instance.CollectGift();
        // The second call does not wait for the first, as with a quick double tap. The sums below
        // allow for one gift.
        _ = Feature.Instance.CollectGift();
        PlayerWorld.Wait<GiftScene>();
        long won = world.Chips - before;
        Assert.InRange(won, 3_000, 7_000);
        Assert.False(Feature.Instance.Gift!.IsCollectable);
        // Asked of the backend directly, past the client's own check: neither the gift already
        // taken nor the one after it is given out.
        foreach (var id in new[] { first.GiftId, first.GiftId + 1 })
            Assert.Null(ClientWorld.Await(new CollectGiftRequest(id).RequestAsync()));
        Assert.Equal(before + won, world.Chips);
        // After eleven minutes the next gift can be collected, and the feature calls attention to
        // itself again.
        world.Advance(11);
        Assert.True(Feature.Instance.HasNotification);
    }

    [Fact]
    public void AnOfferThatHasRunOutIsNotLitAnyMore()
    {
        using var world = new PlayerWorld(level: 3, typeof(Feature));
        Earn(world, Ticket);
        ClientWorld.Start(); // before that, only the welcome shows
        ClientWorld.RunUntilStarted();
        Feature.Instance.RequestOffers();
        PlayerWorld.RunUntil(() => Feature.Instance.HighrollerOffers.Length == 6);
        // After 61 minutes the limited offer has run out, while the chips beside it can still be
        // bought.
        world.Advance(61);
        Feature.Instance.OpenOfferSelection();
        var counter = PlayerWorld.Wait<OfferSelectScene>();
        PlayerWorld.RunUntil(() => !counter.limited!.Interactable);
        Assert.True(counter.chips!.Interactable);
    }

    [Fact]
    public void OnTheWayToTheLoungeThePlayerIsToldWhatItIs()
    {
        using var world = new PlayerWorld(level: 3, typeof(Feature));
        foreach (int points in new[] { 1_200, 1_200 }) Earn(world, points);
        // The points are added up on the device: twice 1,200 are stored as "2400" and make about
        // 60 percent of the way. Rounding keeps the comparison free of floating point remainders.
        Assert.Equal(("2400", 60), (LocalStorage.Settings.Get(Feature.Instance.AccumulatedKey), (int)Math.Round(100 * Feature.Instance.Percentage)));
        Earn(world, 700);
        PlayerWorld.Wait<InfoLayerScene>();
        // At 3,100 points the explanation appears and the stored sum begins again at 0, although
        // the lounge is not open yet.
        Assert.Equal(("0", false), (LocalStorage.Settings.Get(Feature.Instance.AccumulatedKey), Feature.Instance.IsPlayerHighroller));
    }
}
