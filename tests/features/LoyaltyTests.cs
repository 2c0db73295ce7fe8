/*
 * Tests the loyalty programme from the points that bets earn to levels, the monthly gift and
 * offers. Two tests play in a PlayerWorld, with bets, popups, a purchase and faults of the
 * backend, and begin with EarnTheFirstStone, since gift and offer come with the first level. The
 * other two skip play: Tell wraps hand-written JSON in a heartbeat request and gives it to
 * SetLoyaltyData. Results are read from the feature's single instance, Own, which belongs to the
 * world that the test has just started.
 */
using System.Numerics;
using Backend.Core;
using Engine;
using Newtonsoft.Json.Linq;
using Source.Core;
using Source.Core.Payment;
using Source.Features.Loyalty;
using Source.Features.Loyalty.Components;
using Source.Features.Loyalty.Network;
using Source.Features.Loyalty.Scenes;
using Source.Network.Endpoints.Heartbeat;
using Tests.Core;
using static Tests.Features.PlayerWorld;

namespace Tests.Features;

public class LoyaltyTests
{
    private static Feature Own => Feature.Instance;

    /// <summary>Ten minutes of play.</summary>
    private static void EarnTheFirstStone(PlayerWorld world)
    {
        // Stakes 150 times 100, or 15,000 chips, which give the 1500 points that the offer test
        // counts: one point for ten chips.
        for (int i = 0; i < 150; i++) world.Bet(100);
        world.Advance(0.2);
        world.HearAll(); // a heartbeat would bring the gift before the stone
    }

    [Fact]
    public void PlayingBringsTheFirstStoneAndItsGiftIsPulledOpenAndPaidOnce()
    {
        using var world = new PlayerWorld(level: 1, typeof(Feature));
        Assert.Equal((0, "none", 0f), (Own.Level, Own.LevelSlug, Own.ExtraChips));
        EarnTheFirstStone(world);
        var levelUp = Wait<LoyaltyLevelUpScene>();
        Assert.Equal("loyalty.quartz", levelUp.loyaltyName!.TranslationSlug);
        world.Refresh();
        Assert.Equal((1, 0.02f, 0.05f), (Own.Level, Own.ExtraChips, Own.Benefits.PersonalJackpot));

        // One surprise at a time: the gift waits where he finds it.
        RunUntil(() => Own.Gift != null);
        levelUp.Ok();
        WaitForEnd<LoyaltyLevelUpScene>();
        // Gives the gift 20 frames of 0.1 to open by itself, which it must not do.
        for (int i = 0; i < 20; i++) ClientWorld.RunFrame(0.1);
        Assert.Null(ClientWorld.FindScreen<LoyaltyGiftScene>());
        Assert.True(Own.HasNotification);
        Own.OpenGift();
        var scene = Wait<LoyaltyGiftScene>();
        RunUntil(() => scene.giftRays!.ActiveSelf);
        for (int i = 0; i < 12; i++) ClientWorld.RunFrame(0.05);

        // A short pull only lifts the lid.
        var lid = scene.gift!.lid!;
        Pull(lid, 60, 30);
        for (int i = 0; i < 20; i++) ClientWorld.RunFrame(0.05);
        Assert.False(scene.gift.rewardTeaser1!.ActiveSelf);
        // 280 over 8 frames is 35 a frame, against 2 a frame in the short pull before.
        Pull(lid, 280, 8); // one quick move
        RunUntil(() => scene.collectButton!.ActiveSelf);

        long before = world.Chips;
        // The first try is refused before any payment, so the button has to stay and report
        // trouble.
        world.Faults.Add(new Fault(ApiEndpoints.LoyaltyClaimSurprise) { Status = 503, Times = 1 });
        Button(scene, "collect").Ask();
        RunUntil(() => Button(scene, "collect").HasTrouble);
        Assert.True(scene.collectButton!.ActiveSelf);
        // Now the backend does its work but the answer is lost. The scene still has to close, and
        // the chips may grow by 25,000 just once.
        world.Faults.Add(new Fault(ApiEndpoints.LoyaltyClaimSurprise) { Drop = Drop.AfterWork, Times = 1 });
        const string gift = """{ "loyaltyLayers": [{ "type": "monthly-surprise", "data": { "details": { "items": [{ "type": "chips", "amount": 25000 }] } } }] }""";
        // Built before the gift is collected and handed over afterwards, like a heartbeat that was
        // under way meanwhile. The moment of creation counts: a request older than the collection
        // must not bring the gift back.
        var late = HeartbeatWith(gift);
        Button(scene, "collect").Ask();
        WaitForEnd<LoyaltyGiftScene>();
        Own.SetLoyaltyData(late);
        Assert.Null(Own.Gift);
        late = HeartbeatWith(gift); // also when nothing else has been told since
        Own.ForgetGift();
        Own.SetLoyaltyData(late);
        Assert.Null(Own.Gift);
        Assert.Equal(before + 25_000, world.Chips);
        // One more claim, sent past the client's own checks, must leave the chips as they are.
        ClientWorld.Await(new ClaimSurpriseRequest().RequestAsync());
        world.Refresh();
        Assert.Equal((before + 25_000, null), (world.Chips, Own.Gift));
    }

    /// <summary>
    /// Drags the lid upwards from where it is now, then runs 35 frames of 0.03 so that it has come
    /// to rest before the caller looks.
    /// </summary>
    private static void Pull(Box lid, float up, int frames)
    {
        ScriptedInput.Drag(ScriptedInput.PlaceOf(lid), new Vector2(0, up), frames);
        for (int i = 0; i < 35; i++) ClientWorld.RunFrame(0.03);
    }

    [Fact]
    public void TheMonthlyOfferIsBoughtOnceAndItsPointsCount()
    {
        using var world = new PlayerWorld(level: 1, typeof(Feature));
        // Answers the store's question with a payment at once, so that the purchase below goes
        // through without a dialog.
        LocalStore.Ask = static (_, tell) => tell(StoreAnswer.Pay);
        EarnTheFirstStone(world);
        Wait<LoyaltyLevelUpScene>().OpenLoyaltyProgram();
        var overview = Wait<LoyaltyScene>();
        world.Refresh();
        var flag = overview.SceneObject.Scene!.FindAll<OfferFlag>().Single();
        Assert.True(flag.SceneObject.ActiveSelf);
        // It stands beside the monthly gift, and is none.
        RunUntil(() => flag.price!.SceneObject.ActiveSelf);
        Assert.Contains("4.99", flag.price!.Translation!.Replacements!.ReplacementKeys["price"]);
        // The click carries no event data, so these handlers must work without reading it.
        flag.OnPointerClick(null!);
        var offer = Wait<LoyaltyOfferScene>();
        // The shop has to be ready before the buy button is pressed.
        RunUntil(() => App.Instance.Payment.IsInitialized);
        long before = world.Chips;
        offer.buyButton!.OnPointerClick(null!);
        WaitForEnd<LoyaltyOfferScene>();
        Assert.Equal(before + 1_200_000, world.Chips); // as many as in the shop while that doubles them
        world.Refresh();
        // 1500 by playing, 2000 with the offer, 499 for its price.
        Assert.Equal((3999, false), (Own.Points, flag.SceneObject.ActiveSelf));
    }

    /// <summary>
    /// Feeds levels out of the usual range, values of the wrong JSON type and layers with missing
    /// parts. A level is kept as told, even -3, while its slug falls back to none; Progress has to
    /// stay between 0 and 1 whatever the points are.
    /// </summary>
    [Theory]
    [InlineData("""{ "loyalty": { "level": 12, "currentPoints": 7 } }""", 12, "diamond")]
    [InlineData("""{ "loyalty": { "level": -3 } }""", -3, "none")]
    [InlineData("""{ "loyalty": [], "loyaltyLayers": {}, "loyaltyOffer": 5, "loyaltyLevelUp": "x" }""", 0, "none")]
    [InlineData("""{ "loyaltyLayers": [7, { "type": "new" }, { "type": "monthly-surprise" }, { "type": "level-dropped", "data": {} }] }""", 0, "none")]
    public void NewsThatTheClientDoesNotKnowHarmNothing(string heartbeat, int level, string slug)
    {
        using var world = ClientWorld.WithFeatures(typeof(Feature));
        Tell(heartbeat);
        Assert.Equal((level, slug), (Own.Level, Own.LevelSlug));
        Assert.InRange(Own.Progress, 0, 1);
        Assert.Empty(world.Failures);
    }

    [Fact]
    public void OffersComeFromTheirOwnGoodsOrFromTheSpecialOffer()
    {
        using var world = ClientWorld.WithFeatures(typeof(Feature));
        // The first offer has its goods directly in data, the second one inside specialOffer. A
        // slug becomes a whole price tier, so "999.5" gives 999.
        Tell("""
            { "loyaltyLayers": [
                { "type": "regulation-drop", "data": { "slug": "499", "missingPoints": 12500, "currentLevel": 3, "goods": [{ "type": "chips", "amount": 5 }] } },
                { "type": "montly-offer", "data": { "specialOffer": { "slug": "999.5", "goods": [{ "type": "joker", "amount": 2 }] } } } ],
              "loyaltyOffer": null }
            """);
        Assert.Equal([(LoyaltyOfferScene.OfferType.HoldState, 499, "chips"), (LoyaltyOfferScene.OfferType.Default, 999, "joker")],
            Own.LoyaltyLayersOffers.Select(offer => (offer.OfferType, offer.PriceTier, offer.Rewards!.Single().Key)));
        // A loyaltyOffer of null leaves an offer without rewards, not a missing object.
        Assert.Null(Own.Offer.Rewards);
        // Without news all is as before.
        Tell("""{ "loyaltyLayers": [] }""");
        // An empty list does not clear the two offers that were told before.
        Assert.Equal(2, Own.LoyaltyLayersOffers.Count);
    }

    private static void Tell(string heartbeat) => Own.SetLoyaltyData(HeartbeatWith(heartbeat));

    /// <summary>
    /// Makes a request that looks answered without sending it. The text is parsed first, so a slip
    /// in a test's JSON fails here and not inside the feature.
    /// </summary>
    private static HeartbeatRequest HeartbeatWith(string text)
    {
        var request = new HeartbeatRequest();
        request.SetRawJson(JObject.Parse(text).ToString());
        return request;
    }
}
