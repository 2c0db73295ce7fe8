/*
 * Plays the three-symbol card through its client scenes in a PlayerWorld, with faults injected
 * into single requests. Each test builds the world first, because Feature.Instance and
 * App.Instance are read statically, then advances and refreshes it so that a card arrives. Taps
 * and scene calls only start work, so RunUntil, Wait and WaitForEnd carry the test on to the point
 * where the state can be checked.
 */
using Backend.Core;
using Source.Core;
using Source.Features.ThreeLuckySymbols;
using Source.Features.ThreeLuckySymbols.Network.Response;
using Source.Features.ThreeLuckySymbols.Scenes;
using Tests.Core;
using static Tests.Features.PlayerWorld;

namespace Tests.Features;

public class ThreeLuckySymbolsTests
{
    private const string FeatureBar = "featurebar/Scenes/FeatureBarScene";

    /// <summary>It comes by itself; the win is lost once on its way, and another card is bought afterwards.</summary>
    [Fact]
    public void ACardPaysItsThreePlacesOnce()
    {
        using var world = new PlayerWorld(level: 2, typeof(Feature), typeof(Source.Features.FeatureBar.Feature));
        world.Advance(11);
        world.Refresh();
        var card = Wait<Scene>();
        Assert.Equal(Common.State.New, Feature.Instance.Data!.State);
        card.tutorial!.Abort();
        // Five quick taps while the first answer gets lost.
        world.Faults.Add(new Fault("match-three/reveal") { Drop = Drop.AfterWork, Times = 1 });
        // Place 4 is tapped twice but counts once, and three places are the limit: 4, 4, 0, 8, 2
        // must leave [4, 0, 8].
        foreach (int place in (int[])[4, 4, 0, 8, 2]) card.OnTileClicked(place);
        RunUntil(() => Feature.Instance.Data!.State == Common.State.Collectable);
        Assert.Equal([4, 0, 8], Feature.Instance.Data!.Revealed);

        long before = world.Chips;
        // Times = 1 spoils one answer, so the first collecting fails and Collect() below succeeds.
        // In between the chips must stand at their old value, and only the collecting may show
        // trouble.
        world.Faults.Add(new Fault("match-three/collect") { Body = """{"status":1}""", Times = 1 });
        RunUntil(() => card.collectTrouble!.ActiveSelf);
        Assert.Equal((false, before), (card.trouble!.ActiveSelf, world.Chips));
        card.Collect();
        RunUntil(() => card.winScreen!.SceneObject.ActiveSelf);
        Assert.Equal(before + Feature.Instance.Data!.Total, world.Chips);

        int jokers = App.Instance.Data.User.WalletJoker;
        // He looks at the cards on sale from another screen, which must not hide the one that he buys.
        App.Instance.Scenes.ShowOverlayScene(FeatureBar);
        // The old card must be gone here, or the last Wait would find it instead of the bought
        // one.
        RunUntil(() => App.Instance.Scenes.IsSceneOpen(FeatureBar) && ClientWorld.FindScreen<Scene>() == null);
        Feature.Instance.OpenCard();
        var shop = Wait<BuyScene>();
        RunUntil(() => shop.options[0].SceneObject.ActiveSelf);

        // An empty wallet turns the purchase into the joker bailout. Giving the same number back
        // afterwards makes jokers the base for the price check below.
        world.Let((_, player) => player.TryPayJokers(jokers));
        world.Refresh();
        shop.OnOptionButtonClicked(0);
        RunUntil(() => App.Instance.Scenes.IsSceneOpen("jokerbailout/scenes/JokerBailout"));
        App.Instance.Scenes.CloseCurrentPopupScene();
        world.Give(Reward.Jokers(jokers));
        RunUntil(() => App.Instance.Data.User.WalletJoker == jokers);

        shop.OnOptionButtonClicked(0);
        shop.OnOptionButtonClicked(0);
        RunUntil(() => Feature.Instance.Data is { State: Common.State.New, Type: "joker" });
        // Two clicks were made, yet the wallet is expected to fall by 2 jokers in all.
        RunUntil(() => App.Instance.Data.User.WalletJoker == jokers - 2);
        Wait<Scene>();
    }

    [Fact]
    public void ACardThatWasLeftAndFinishedLaterMakesRoomForTheNext()
    {
        using var world = new PlayerWorld(level: 2, typeof(Feature));
        world.Advance(11);
        world.Refresh();
        Wait<Scene>().CloseScene();
        WaitForEnd<Scene>();
        Feature.Instance.OpenCard();
        var card = Wait<Scene>();
        card.tutorial!.Abort();
        foreach (int place in (int[])[0, 1, 2]) card.OnTileClicked(place);
        RunUntil(() => card.winScreen!.SceneObject.ActiveSelf);
        // The next card is granted while the win of the last one is still on screen, so it can
        // only be taken up after closing and refreshing.
        world.Give(new Reward(Feature.InventoryItemType, 1));
        card.winScreen!.Close();
        WaitForEnd<Scene>();
        world.Refresh();
        // At once, not after the rest that a card gets which was left.
        ClientWorld.RunUntil(() => Feature.Instance.Data!.State == Common.State.New, 0.001);
    }

    [Fact]
    public void AnIncompleteCardDoesNotComeBackWithEachHeartbeat()
    {
        using var world = new PlayerWorld(level: 2, typeof(Feature));
        world.Faults.Add(new Fault("match-three/get") { Body = """{"status":200,"matchThreeCard":{"status":"NEW","type":"chips","fields":[]}}""" });
        world.Advance(11);
        for (int i = 0; i < 3; i++) world.Refresh();
        RunUntil(() => Feature.Instance.Data != null);
        Assert.Null(ClientWorld.FindScreen<Scene>());
        // The incomplete answer is stored as Data but opens no scene, and three refreshes have led
        // to a single request.
        Assert.Equal(1, world.Client.CountRequests("match-three/get"));
    }
}
