/*
 * Opens the shop in a running client and checks loading, scrolling, buying, subscriptions and
 * daily gifts, mostly with a backend fault in the way. The tests begin with Enter, which waits for
 * the payment system, and most then call Open and look at the cards that are visible. Faults and
 * the store's answer must be set before the request or click they are meant for. The last two
 * tests leave the shop itself aside and look at the collecting of gifts and at the payment dialog.
 */
using Backend.Core;
using Engine;
using Source.Components.Common;
using Source.Core;
using Source.Core.Payment;
using Source.Core.SceneManagement;
using Source.Data;
using Source.Features.Shop;
using Source.Features.Shop.Components;
using Source.Features.Shop.PaymentBar;
using Source.Features.Shop.Scenes;
using Tests.Core;
using Tests.Play;

namespace Tests.Features;

public class ShopTests
{
    private static PlayWorld Enter()
    {
        var world = new PlayWorld(typeof(Feature));
        // Purchases need the payment system, so it is brought up here once for the tests; the
        // caller disposes the world.
        ClientWorld.RunUntil(() => App.Instance.Payment.IsInitialized, 0.05);
        // Some seconds after the start the catalogue comes by itself, and would take the place of what a test looks at.
        world.Client.Listen(() => ClientWorld.RunFrame(10));
        return world;
    }

    /// <summary>
    /// Without a shelf the shop opens with none asked for. The screen may be returned before its
    /// catalogue has come, so callers wait for the cards.
    /// </summary>
    private static ShopScene Open(string? shelf = null)
    {
        App.Instance.Scenes.Helper.ShowShop(shelf);
        ClientWorld.RunUntil(() => ClientWorld.FindScreen<ShopScene>() != null, 0.05);
        return ClientWorld.FindScreen<ShopScene>()!;
    }

    /// <summary>
    /// Searches the scene afresh at each call and leaves out inactive cards, so the count is that
    /// of the cards on show.
    /// </summary>
    private static ShopCard[] Cards(ShopScene shop) => [.. shop.SceneObject.Scene!.FindAll<ShopCard>(includeInactive: false)];

    [Fact]
    public void ACatalogueThatFailsCanBeAskedAgainAndOneCardBringsItsChips()
    {
        using var world = Enter();
        LocalStore.Ask = (_, tell) => tell(StoreAnswer.Pay);
        // Spoils one answer, and must be set before the shop opens because opening it loads the
        // catalogue. The reload below then gets a catalogue with cards.
        world.Client.Backend.Faults.Add(new Fault("shop/initData") { Times = 1, Body = """{"status":1}""" });
        var shop = Open("chips");
        ClientWorld.RunUntil(() => shop.failed!.ActiveSelf, 0.05);

        // A quote in a name costs no card.
        world.Client.Backend.Faults.Add(new Fault("shop/initData") { Times = 1, Spoil = text => text.Replace("\"targetTitle\":\"", "\"targetTitle\":\"\\\"") });
        shop.Load();
        ClientWorld.RunUntil(() => Cards(shop).Length == 10, 0.05);
        Assert.False(shop.failed!.ActiveSelf);

        long before = App.Instance.Data.User.WalletChips;
        // Picked by slug, so the order of the cards doesn't matter; this one has to bring at least
        // 220,000 chips.
        var card = Cards(shop).First(card => card.buyButton!.shopItemSlug == "shop-pile-1");
        card.buyButton!.OnPointerClick(null!);
        ClientWorld.RunUntil(() => App.Instance.Data.User.WalletChips >= before + 220_000, 0.05);
        ClientWorld.RunUntil(() => ClientWorld.FindScreen<PurchasedScene>() != null, 0.05);
        Assert.Empty(world.Client.Failures);
    }

    [Fact]
    public void AButtonThatOnlyTheScrollingHasLitLeadsToItsShelf()
    {
        using var world = Enter();
        var shop = Open();
        var sidebar = shop.sideBar!;
        // Before the shelves stand there a tap is remembered.
        sidebar.Tap(ShopCategory.Joker);
        float start = shop.scrollView!.Content!.AnchoredPosition.X;
        // The content moves to the left as the shop scrolls, so a drop of more than 100 shows that
        // the early tap was carried out.
        ClientWorld.RunUntil(() => shop.scrollView.Content.AnchoredPosition.X < start - 100, 0.05);
        var asked = new List<ShopCategory>();
        sidebar.OnSelectCategory += asked.Add;
        // Lights the button as scrolling does. One entry from this call and the two taps means
        // that a lit button can still be tapped, but a repeated tap asks nothing more.
        sidebar.SelectButtonImmediately(ShopCategory.Chips);
        sidebar.Tap(ShopCategory.Chips);
        sidebar.Tap(ShopCategory.Chips);
        Assert.Equal([ShopCategory.Chips], asked);
    }

    /// <summary>After gifts were collected the same question is on its way already, and a part of the answer may be missing.</summary>
    [Fact]
    public void TheShopOpensWhileSomebodyElseAsksTheSame()
    {
        using var world = Enter();
        // No Times is given, and the fault is set before both requests, so either answer can
        // arrive with null in place of an empty list.
        world.Client.Backend.Faults.Add(new Fault("shop/initData") { Spoil = text => text.Replace("\"rewards\":[]", "\"rewards\":null") });
        // Deliberately not awaited: the request must still be on its way when the shop asks for
        // the same.
        _ = new Source.Features.Shop.Network.ShopInitDataRequest().RequestAsync();
        var shop = Open("chips");
        ClientWorld.RunUntil(() => Cards(shop).Length == 10, 0.05);
    }

    [Fact]
    public void ASubscriptionIsThankedForAndItsCardTellsThatItRuns()
    {
        using var world = Enter();
        LocalStore.Ask = (_, tell) => tell(StoreAnswer.Pay);
        var shop = Open("subscription");
        ClientWorld.RunUntil(() => Cards().Length == 2, 0.05);
        Assert.DoesNotContain(Cards(), Runs);
        Cards()[1].buyButton!.OnPointerClick(null!);
        ClientWorld.RunUntil(() => App.Instance.Scenes.IsSceneOpen("shop/scenes/subscription/jokers dbl purchased"), 0.05);
        // The shelf is filled anew.
        ClientWorld.RunUntil(() => Cards().Select(Runs).SequenceEqual([false, true]), 0.05);

        // Looks the cards up again at each call, since a list kept from before the purchase would
        // hold the cards of the old shelf.
        SubscriptionCard[] Cards() => [.. shop.SceneObject.Scene!.FindAll<SubscriptionCard>(includeInactive: false)];
        // Compares the translation key and not the shown text, so the result doesn't depend on the
        // language.
        static bool Runs(SubscriptionCard card) => card.SceneObject.GetComponentsInChildren<LocalizedText>().Any(text => text.TranslationSlug == "shop.daily_bonus_runs");
    }

    [Fact]
    public void AGiftThatFailsCanBeTakenAgain()
    {
        using var world = Enter();
        var shop = Open();
        ShopBonusCard? card = null;
        // The assignment inside the condition keeps the card that ended the wait.
        ClientWorld.RunUntil(() => (card = shop.SceneObject.Scene!.FindAll<ShopBonusCard>(includeInactive: false).FirstOrDefault()) != null, 0.05);
        long before = App.Instance.Data.User.WalletChips;
        // Kept from before the gift is taken, to be delivered at the end as an answer that arrives
        // too late.
        var late = App.Instance.Data.CurrentHeartbeat!;
        world.Client.Backend.Faults.Add(new Fault("bonuses/triggerDailyShopBonus") { Times = 1, Body = """{"status":1}""" });
        DefaultButton button = card!.collectButton!;
        button.OnPointerClick(null!);
        // The button is locked while the request runs and opens again after the refusal, with the
        // balance unchanged; that makes the second try possible.
        Assert.False(button.Interactable);
        ClientWorld.RunUntil(() => button.Interactable, 0.05);
        Assert.Equal(before, App.Instance.Data.User.WalletChips);
        button.OnPointerClick(null!);
        ClientWorld.RunUntil(() => App.Instance.Data.User.WalletChips > before, 0.05);
        ClientWorld.RunUntil(() => button.Disabled, 0.05);
        App.Instance.Data.OnSessionUpdated(late); // it was asked for before, and offers the gift still
        // The late answer must not bring the gift back, so the waiting time has to stay above
        // zero.
        Assert.True(App.Instance.Data.User.DailyShopBonus.NextBookIn > TimeSpan.Zero);
    }

    [Fact]
    public void GiftsThatWereOnTheirWayHoldUpNoneWhenTheApplicationBeginsAnew()
    {
        using var world = Enter();
        // The request is lost before the backend does anything, which keeps the collecting
        // unfinished when the screen closes.
        world.Client.Backend.Faults.Add(new Fault("payment-bar/reward/collect") { Drop = Drop.BeforeWork });
        App.Instance.Scenes.ShowOverlayScene(BonusCollectScene.Address, new SceneParameter("rewards", new List<RewardHelper.Reward> { new("chips", 50_000, null, null, 0, null) }));
        ClientWorld.RunUntil(() => ClientWorld.FindScreen<BonusCollectScene>() != null, 0.05);
        ClientWorld.FindScreen<BonusCollectScene>()!.CloseScene();
        Assert.True(BonusCollectScene.IsCollecting);
        ClientWorld.RunUntilReload(() => App.Instance.Reload("test"));
        // The flag is read from the class, not from a screen, and was still set after the scene
        // had closed. The reload has to clear it, or collecting would seem to go on in the new
        // start.
        Assert.False(BonusCollectScene.IsCollecting);
    }

    [Fact]
    public void TheSecondOfTwoQuickClicksOnAPricePaysNothing()
    {
        using var world = Enter();
        StoreAnswer? answer = null;
        LocalStore.ShowDialog(new StoreProduct(new("clover", ProductType.Consumable)), said => answer = said);
        ClientWorld.RunUntil(() => ClientWorld.FindScreen<Source.Features.LocalStore.Scenes.PaymentScene>() != null, 0.05);
        // One short frame after the dialog is found, the click below still falls into the time in
        // which the button takes none. After a further second the same click pays.
        ClientWorld.RunFrame(0.05);
        var pay = ClientWorld.FindScreen<Source.Features.LocalStore.Scenes.PaymentScene>()!.SceneObject.GetComponentsInChildren<DefaultButton>()
            .First(button => button.SceneObject.Name == "pay");
        ScriptedInput.Click(pay.Box);
        ClientWorld.RunFrame(0.05);
        Assert.Null(answer);
        ClientWorld.RunFrame(1);
        ScriptedInput.Click(pay.Box);
        ClientWorld.RunFrame(0.05);
        Assert.Equal(StoreAnswer.Pay, answer);
    }
}
