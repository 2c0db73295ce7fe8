/*
 * Checks the way of a reward from its serialized form to the card on the screen: adding up with
 * Together, conversion with ToReward, the popups that show it, and the texts and picture of a
 * RewardItem. The conversion tests need no more than a ClientWorld, while the popup tests drive a
 * running client frame by frame. Screens load and close over several frames, so those tests wait
 * with RunUntil before they read cards or click. They reach the client through App.Instance, so
 * the world has to be created first.
 */
using ContentBuild.Art;
using Engine;
using Outdated.BookedRewards;
using Source.AssetManagement.Assets.Skinable;
using Source.Components.Common;
using Source.Core;
using Source.Data;
using Source.Features.JokerBailout;
using Tests.Core;
using Tests.Play;

namespace Tests.Framework;

public class RewardTests
{
    [Fact]
    public void OnlyWhatIsSimplyCountedIsSummedUp()
    {
        using var world = new ClientWorld();
        // Chips are plain amounts and add up, 400 + 400 = 800. The two boosters differ in their
        // multiplier, and 5 of x2 plus 5 of x3 is not 10 of anything, so they stay apart.
        SerializedReward[] won =
        [
            new() { Type = "chips", Amount = "400" }, new() { Type = "xp-booster", Multiplier = "2", Amount = "5" },
            new() { Type = "chips", Amount = "400" }, new() { Type = "xp-booster", Multiplier = "3", Amount = "5" },
        ];
        Assert.Equal(["800", "5", "5"], won.Together().Select(reward => reward.Amount!));
        // Summing must build a new reward: had it added into the first entry, the caller's own
        // list would now say 800.
        Assert.Equal("400", won[0].Amount);
    }

    [Fact]
    public void EveryWayToWriteARewardLeadsToOneKey()
    {
        using var world = new ClientWorld();
        // Each row holds the input, the key, the factor and the amount text. "1-5" is read as 1.5
        // and the ending of "paymentbonus50" as 50 percent on top, also 1.5, while a bonus without
        // any hint gets 2. A SubType joins the key of a paymentbox when it is a number, so "3"
        // gives paymentbox_3 but "gold" plain paymentbox. A ready AmountText wins over Amount, and
        // an unreadable multiplier such as "many" counts as 0.
        foreach (var (reward, key, factor, amount) in new (SerializedReward, string, float, string)[]
        {
            (new() { Type = "InventoryXPBooster", Amount = "1" }, "xp-booster", 2, "1"),
            (new() { Type = "xpSpinBooster", SubType = "x3", Amount = "10" }, "xp-booster", 3, "10 spins"),
            (new() { Type = "paymentbonus", Multiplier = "1-5", Amount = "20000" }, "paymentbonus", 1.5f, "20 000"),
            (new() { Type = "PaymentBonus" }, "paymentbonus", 2, "0"),
            (new() { Type = "paymentbonus50" }, "paymentbonus", 1.5f, "0"),
            (new() { Type = "paymentbox", SubType = "3", Amount = "1" }, "paymentbox_3", 0, "1"),
            (new() { Type = "paymentbox", SubType = "gold", Amount = "1" }, "paymentbox", 0, "1"),
            (new() { Type = "inventory", InventoryItem = "spinbooster-3x", Lifetime = 3600, Meta = new() { AmountText = "an hour" } }, "spinbooster_x3", 0, "an hour"),
            (new() { Type = "currency", Currency = "joker", Amount = "12.50" }, "joker", 0, "12"),
            (new() { Type = "freespins", Amount = "20", Extra = "500000" }, "freespins", 0, "500 000"),
            (new() { Type = "chips", Amount = "5", Meta = new() { AmountText = "a lot" } }, "chips", 0, "a lot"),
            (new() { Type = "chips", Multiplier = "many", Amount = "7" }, "chips", 0, "7"),
            (new(), "", 0, "0"),
        })
        {
            // Kept from before the conversion, so that the comparison also notices if ToReward
            // rewrites the Type of its input.
            var before = reward.Type;
            var shown = reward.ToReward();
            Assert.Equal((key, factor, before), (shown.Key, shown.SerializedReward.Meta!.Multiplier, reward.Type));
            Assert.Equal(amount, shown.AmountText);
        }
    }

    [Fact]
    public void EveryRewardIsShownEvenOneThatNobodyKnowsYet()
    {
        var content = PlayWorld.ReadLayouts();
        // Layouts are added for these two kinds but not for moonstone, whose card therefore has to
        // fall back to rewards/gift.
        foreach (var kind in new[] { "joker", "cosmetic" }) content["rewards/" + kind] = "<template><box /></template>";
        using var world = new ClientWorld(content) { Mode = StartUp.Mode.AutoLoadLobby };
        ClientWorld.Start();
        ClientWorld.RunUntilStarted();
        BookedRewardsScene.Show([new SerializedReward { Type = "joker", Amount = "5" }, new SerializedReward { Type = "cosmetic" },
            new SerializedReward { Type = "moonstone", Amount = "3" }]);
        ClientWorld.RunUntil(() => ClientWorld.FindScreen<BookedRewardsScene>() is { Loader.ActiveSkinablesPreloaded: true });
        var cards = ClientWorld.FindScreen<BookedRewardsScene>()!.rewardsContainer!.GetComponentsInChildren<RewardItem>().ToArray();
        Assert.Equal(["rewards/joker", "rewards/cosmetic", "rewards/gift"], cards.Select(card => card.icon!.Address));
        // A missing amount leaves the text empty; it does not become "0".
        Assert.Equal(["5", "", "3"], cards.Select(card => card.amount!.Value));
    }

    [Fact]
    public void WhatIsWonWhileRewardsAreShownFollowsThem()
    {
        using var world = new PlayWorld();
        // A popup that is closing counts as showing nothing, so a wait for the next reward cannot
        // be satisfied by the card that is just leaving.
        string[] Shown() => ClientWorld.FindScreen<BookedRewardsScene>() is { IsClosing: false } scene
            ? [.. scene.rewardsContainer!.GetComponentsInChildren<RewardItem>().Select(card => card.Reward!.Key)] : [];
        void Win(string reward) => BookedRewardsScene.Show([new SerializedReward { Type = reward, Amount = "5" }]);
        Win("joker");
        Win("cosmetic");
        ClientWorld.RunUntil(() => Shown() is ["joker"], 0.05);
        // Comes while joker is on the screen and cosmetic still waits, so it has to line up behind
        // both.
        Win("moonstone");
        foreach (var next in new[] { "cosmetic", "moonstone" })
        {
            App.Instance.Scenes.CloseCurrentPopupScene();
            // The pattern wants exactly one card, so rewards that were merged into one popup would
            // fail here.
            ClientWorld.RunUntil(() => Shown() is [var shown] && shown == next, 0.05);
        }
        App.Instance.Scenes.CloseCurrentPopupScene();
        ClientWorld.RunUntil(() => !App.Instance.Scenes.IsPopUpVisible(), 0.05);
    }

    [Fact]
    public void WhoHasTooFewJokersIsToldAndTheCallerGoesOn()
    {
        using var world = new PlayWorld();
        int calls = 0, owned = App.Instance.Data.User.WalletJoker;
        // Owning exactly the price is enough: the answer is false and the callback stays
        // untouched. One joker more than owned gives true and opens the popup.
        Assert.False(App.Instance.Data.User.TryJokerBailout(owned, () => calls++));
        Assert.True(App.Instance.Data.User.TryJokerBailout(owned + 1, () => calls++));
        ClientWorld.RunUntil(() => ClientWorld.FindScreen<JokerBailoutScene>() is { Loader.ActiveSkinablesPreloaded: true }, 0);
        var scene = ClientWorld.FindScreen<JokerBailoutScene>()!;
        ClientWorld.RunFrame();
        // The second click hits a popup that is already on its way out; the callback must still
        // run once, which the count at the end proves.
        for (int i = 0; i < 2; i++) ScriptedInput.Click(scene.button!.Box);
        ClientWorld.RunUntil(() => !App.Instance.Scenes.IsPopUpVisible());
        Assert.Equal(1, calls);
    }

    [Fact]
    public void AmountAndNameStandWhereTheDisplayWantsThem()
    {
        using var world = new ClientWorld();
        // Each row is the kind, the amount, the display switches and the expected "amount|name".
        // An amount of 0 is hidden, and so is the 1 of a season pass. Without a name field the
        // name moves into the amount field, so the part after the bar is empty.
        foreach (var (kind, number, set, shown) in new (string, string, Action<RewardItem>, string)[]
        {
            ("joker", "5", _ => { }, "5|NAME"),
            ("joker", "5", item => item.showNameAfterAmount = true, "5 NAME|NAME"),
            ("joker", "5", item => item.swapNameWithAmount = true, "NAME|5"),
            ("joker", "0", _ => { }, "|NAME"),
            ("joker", "0", item => item.showNameInAmountIfZero = true, "NAME|"),
            ("joker", "0", item => item.showNameInAmountIfZero = item.showNameAfterAmount = true, "NAME|"),
            ("joker", "0", item => item.showNameInAmountIfZero = item.swapNameWithAmount = true, "NAME|"),
            ("chips", "500", item => item.addAmountBeforeNameOnlyChips = true, "500|500 NAME"),
            ("joker", "500", item => item.addAmountBeforeNameOnlyChips = true, "500|NAME"),
            ("season-pass", "1", _ => { }, "|NAME"),
            ("season-pass", "1", item => item.itemName = null, "NAME|"),
        })
        {
            var item = new SceneObject("tile").AddComponent<RewardItem>();
            (item.amount, item.itemName) = (new SceneObject("amount").AddComponent<SkinableText>(), new SceneObject("name").AddComponent<SkinableText>());
            set(item);
            // Set after the switches, because the texts are read right after this assignment
            // without another frame.
            item.Reward = new SerializedReward { Type = kind, Amount = number }.ToReward();
            // The real name is replaced by NAME, so the table doesn't depend on the wording of the
            // texts.
            Assert.Equal(shown, $"{item.amount.Value}|{item.itemName?.Value}".Replace(item.Reward!.Name, "NAME"));
        }
    }

    [Fact]
    public void WhateverTheBackendGivesHasAPicture()
    {
        using var world = ClientWorld.WithFeatures([.. AppScene.Features]);
        var pictures = PictureBook.Read(Repository.Content, []).Select(picture => picture.Address).ToHashSet();
        var shown = world.Backend.RewardKinds.Select(kind => "rewards/" + new SerializedReward { Type = kind }.ToReward().Key).ToArray();
        // Assert.All passes on an empty list, so this line makes sure that there were kinds to
        // check.
        Assert.Contains("rewards/chips", shown);
        Assert.All(shown, address => Assert.Contains(address, pictures));
    }
}
