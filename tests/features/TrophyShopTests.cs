/*
 * Covers the trophy shop through its scene and through its item request. Open and Items give the
 * tests the pieces that are visible at that moment, and each test works in a fresh PlayerWorld
 * that gives the player trophies or other rewards. Since pieces turn and answers arrive over time,
 * the tests wait until a piece is no longer busy before they go on.
 */
using Backend.Core;
using Engine;
using Source.Components.Scenes;
using Source.Core;
using Source.Features.TrophyShop;
using Source.Features.TrophyShop.Components;
using Source.Features.TrophyShop.Network.Request;
using Source.Features.TrophyShop.Scenes;
using Tests.Core;
using static Tests.Features.PlayerWorld;

namespace Tests.Features;

public class TrophyShopTests
{
    private static Feature Shop => Feature.Instance;

    /// <summary>
    /// The scene can be there before its pieces, so this also waits for the first of them; callers
    /// may then index into Items.
    /// </summary>
    private static TrophyShopScene Open()
    {
        Shop.OpenMainLayer();
        var scene = Wait<TrophyShopScene>();
        RunUntil(() => Items(scene).Length > 0);
        return scene;
    }

    /// <summary>
    /// Searches anew on every call and leaves out inactive pieces, so a result should not be kept
    /// across a change of the shop.
    /// </summary>
    private static TrophyShopItem[] Items(TrophyShopScene scene) => [.. scene.SceneObject.Scene!.FindAll<TrophyShopItem>(includeInactive: false)];

    private static bool IsSold(TrophyShopItem item) => item.front!.boughtCheckmark!.ActiveInHierarchy;

    [Fact]
    public void APieceIsTurnedBoughtOnceAndSoldOut()
    {
        using var world = new PlayerWorld(1, typeof(Feature));
        world.Give(Reward.Trophies(1000));
        RunUntil(() => Shop.Wallet == 1000);
        var scene = Open();
        // The best piece hangs in the middle, and there is one of it.
        var (best, other) = (Items(scene)[3], Items(scene)[2]);
        // The click below goes through the input at the place of the piece, so the piece has to
        // reach its full size first.
        RunUntil(() => other.SceneObject.Children[0].Transform.LocalScale.X == 1);
        ScriptedInput.Click(other.front!.Box);
        RunUntil(() => other.BuyConfirmationScreenActive && !other.IsBusy);
        best.OnFrontClicked();
        // Turning one piece turns the other one back, so both have to come to rest before the
        // check.
        RunUntil(() => best.BuyConfirmationScreenActive && !best.IsBusy && !other.IsBusy);
        Assert.False(other.BuyConfirmationScreenActive);

        // The first yes gets lost, and the button is there again; then two quick ones buy one.
        world.Faults.Add(new Fault(BuyItemRequest.PremiumShopBookItem) { Times = 1, Status = 503 });
        best.OnBuyConfirmButtonClicked();
        Wait<ErrorScene>().CloseScene();
        // The failed purchase must bring the confirm button back, otherwise there would be no
        // second try.
        RunUntil(() => !best.IsBusy);
        Assert.True(best.backBuy!.confirm!.SceneObject.ActiveInHierarchy);
        best.OnBuyConfirmButtonClicked();
        best.OnBuyConfirmButtonClicked();
        RunUntil(() => IsSold(best) && !best.IsBusy);
        // One piece costs between 380 and 450 of the 1000 trophies. A second booking would leave
        // 240 at most and fall out of the range.
        Assert.InRange(Shop.Wallet, 550, 620);
        Assert.StartsWith($"{Shop.Wallet} ", scene.userTrophyAmount!.Value);

        best.OnFrontClicked();
        scene.CloseScene();
        RunUntil(() => ClientWorld.FindScreen<TrophyShopScene>() == null);
        scene = Open();
        Assert.True(IsSold(Items(scene)[3]));
        Assert.False(Items(scene)[3].front!.button!.Interactable);

        // When the hour is over other pieces hang there.
        int[] before = [.. Items(scene).Select(item => item.ItemId)];
        world.Advance(60);
        // Seven pieces must hang there again, none of them with an id from the hour before.
        RunUntil(() => Items(scene) is { Length: 7 } items && items.All(item => !before.Contains(item.ItemId)));
        Assert.Empty(world.Client.Failures);
    }

    [Fact]
    public void WhatThePlayerCanNotUseAnyMoreIsSoldOut()
    {
        using var world = new PlayerWorld(1, typeof(Feature));
        string[] wearables = ["crown", "peacock", "jewels"];
        // The player already owns the wearables and a huge personal jackpot, so pieces of these
        // two types must be offered as sold out, and no others.
        world.Give([new Reward("personal-jackpot", 1_000_000_000), .. wearables.Select(slug => new Reward("cosmetic") { SubType = slug })]);
        var useless = 0;
        for (int hour = 0; hour < 8; hour++, world.Advance(60))
            foreach (var item in ClientWorld.Await(new GetItemsRequest(true).RequestAsync())!.Items)
            {
                bool isUseless = item.Rewards[0].Type is "cosmetic" or "personal-jackpot";
                Assert.Equal(isUseless, item.IsSoldOut);
                if (isUseless) useless++;
            }
        // Without this count the test would also pass if hardly any such piece had turned up in
        // the eight hours.
        Assert.True(useless > 6);
    }

    [Fact]
    public void PiecesHangInTwoHalvesAndTheWalletFollowsItsPushes()
    {
        using var world = new PlayerWorld(1, typeof(Feature));
        var prices = new[] { 50, 10, 30, 20, 40, 60 }.Select((price, id) => $$"""{"id":{{id}},"prize":{{price}}}""");
        world.Faults.Add(new Fault(GetItemsRequest.PremiumShopItems)
        {
            Times = 1, Body = $$$"""{"status":200,"payload":{"items":[{{{string.Join(',', prices)}}}],"compositionEnd":0}}""",
        });
        // The answer lists 50, 10, 30, 20, 40, 60. The pieces come out in two halves that each
        // rise in price: 30, 40, 50 and 10, 20, 60.
        Assert.Equal([30, 40, 50, 10, 20, 60], ClientWorld.Await(new GetItemsRequest(true).RequestAsync())!.Items.Select(item => item.Prize));

        // The test calls no refresh here, so the wallet has to reach 12 without one.
        world.Give(new Reward("secondarycurrency", 12));
        RunUntil(() => Shop.Wallet == 12);
    }
}
