/*
 * Checks when the purses show a change of the wallet: rewards that are held back stay out of the
 * number until they fly, their screen goes or their popup is no longer expected. Start gives a
 * world in which the top bar and the app's Purse both show 1000 chips and 10 jokers. A typical
 * test then changes the user's wallet, holds a part back through a ChipsStream or for a named
 * popup, runs frames and reads Shown. The numbers follow one sum: what is shown is what the user
 * has, less what still waits.
 */
using Engine;
using Newtonsoft.Json.Linq;
using Source.Components.Misc;
using Source.Components.TopBar;
using Source.Core;
using Source.Core.Network.Socket;
using Source.Core.SceneManagement;
using Source.Data;
using Source.Utils;
using Tests.Core;
using Tests.Play;

namespace Tests.Lobby;

public class PurseTests
{
    private static Purse Purse => App.Instance.Purse;

    /// <summary>On all purses: chips, then jokers. A third amount means that two purses differ.</summary>
    private static string Shown => string.Join(" ", Scene.Loaded.SelectMany(scene => scene.FindAll<PurseButton>())
        .Where(purse => purse.Kind != Money.Trophies).OrderBy(purse => purse.Kind).Select(purse => purse.amountLabel!.Value).Distinct());

    private static void Run(double seconds)
    {
        // Fifty frames of 0.02 s make a second, so Run(2) takes 100 frames.
        for (int i = 0; i < seconds * 50; i++) ClientWorld.RunFrame(0.02);
    }

    private static PlayWorld Start()
    {
        var world = new PlayWorld();
        // The backend's own: a heartbeat may come at any time.
        world.Client.Backend.Change(App.Instance.UserId, player => player.TryPay(player.Chips - 1_000));
        // The player pays all but 1,000 of his chips on the backend, and the client has to hear of
        // it before anything is measured.
        ClientWorld.RunUntil(() => App.Instance.Data.User is { WalletChips: 1_000, WalletJoker: 10 });
        var bar = SceneFiles.Instantiate("topbar/topbar", App.Instance.Scenes.LobbyScene!.Scene!.Roots[0]);
        // Shown reads the purses of all loaded scenes, so both wallets must be there; the two
        // seconds after it let their numbers settle.
        ClientWorld.RunUntil(() => bar.GetComponentInChildren<Wallet>() != null && Purse.SceneObject.GetComponentInChildren<Wallet>() != null);
        Run(2);
        return world;
    }

    /// <summary>
    /// Opens a popup and puts a ChipsStream on its canvas, which has held nothing back yet.
    /// FrontScreen may only be used after the wait, since the stream has to belong to the popup.
    /// </summary>
    private static ChipsStream OpenPopup(string address = "common/scenes/message")
    {
        App.Instance.Scenes.ShowPopupScene(address);
        ClientWorld.RunUntil(() => App.Instance.Scenes.FrontScreen is { Loader.OrderIndex: 50 });
        var stream = new SceneObject("start", App.Instance.Scenes.FrontScreen!.Canvas!.SceneObject).AddComponent<ChipsStream>();
        stream.time = 1;
        return stream;
    }

    /// <summary>
    /// Both kinds are in the list even when one amount is 0, as in Rewards(500, 0).
    /// </summary>
    private static RewardHelper.Reward[] Rewards(int chips, int jokers) =>
        [new SerializedReward { Type = "chips", Amount = $"{chips}" }.ToReward(), new SerializedReward { Type = "joker", Amount = $"{jokers}" }.ToReward()];

    /// <summary>
    /// One celebration ends in three ways: the chips fly, the screen is closed before they do, or
    /// its scene is destroyed. Only the first two leave time to watch the number grow.
    /// </summary>
    [Theory]
    [InlineData("collect")]
    [InlineData("close")]
    [InlineData("torn away")]
    public void WhatAPopupCelebratesIsShownWhenItHasFlownOrTheScreenIsGone(string end)
    {
        using var world = Start();
        var stream = OpenPopup();
        (App.Instance.Data.User.WalletChips, App.Instance.Data.User.WalletJoker) = (5_000, 15);
        // Of 5,000 chips and 15 jokers, 4,000 and 5 wait, which leaves the 1000 and 10 expected
        // after three seconds.
        stream.HoldBack(Rewards(4_000, 5));
        Run(3);
        Assert.Equal("1000 10", Shown);
        // This group is at alpha 0 while rewards only wait, at 1 while they fly over the open
        // popup, and at 0 again once they have landed.
        var raised = Purse.SceneObject.GetComponentInChildren<CanvasGroup>()!;
        Assert.Equal(0, raised.Alpha);

        if (end == "torn away") App.Instance.Scenes.DestroyScene(stream.SceneObject.Scene!);
        else
        {
            if (end == "collect") stream.MakeItRain();
            else App.Instance.Scenes.FrontScreen!.CloseScene();
            Run(0.3);
            // When the popup goes the lobby's own purse can be seen.
            Assert.Equal(end == "collect" ? 1 : 0, raised.Alpha);
            // Short frames catch the number on its way: the first one that is not 1000 must still
            // be below 5000. The space in "1000 " makes it match the whole amount.
            ClientWorld.RunUntil(() => !Shown.StartsWith("1000 "), 0.02);
            Assert.InRange(int.Parse(Shown.Split(" ")[0]), 1_001, 4_999);
            Run(4);
            Assert.Equal(0, raised.Alpha);
        }
        // A screen that was torn away gets no more than this one frame, so its rewards must be
        // shown at once and without a count.
        ClientWorld.RunFrame();
        Assert.Equal("5000 15", Shown);
    }

    [Fact]
    public void WhatAFullScreenCelebratesFliesWhenThePlayerJustLeaves()
    {
        using var world = Start();
        var stream = OpenPopup("blitzbingo/scenes/help"); // it has no exit, and is gone at once
        App.Instance.Data.User.WalletChips = 5_000;
        stream.HoldBack(4_000);
        Run(0.1);
        // Nobody called MakeItRain, and still the number has to pass through values between 1,000
        // and 5,000 instead of jumping.
        App.Instance.Scenes.FrontScreen!.CloseScene();
        ClientWorld.RunUntil(() => !Shown.StartsWith("1000 "), 0.02);
        Assert.InRange(int.Parse(Shown.Split(" ")[0]), 1_001, 4_999);
    }

    [Fact]
    public void TwoRewardsAtOnceWaitForTheirOwnMoment()
    {
        using var world = Start();
        // These are the 1,000 already shown and the 500 and 300 that wait for the two popups.
        App.Instance.Data.User.WalletChips = 1_800;
        // Both popups wait for their turn.
        bool isWanted = true;
        foreach (var (popup, chips) in new[] { ("one", 500), ("two", 300) })
        {
            Purse.HoldBackForPopup(popup, Rewards(chips, 0));
            // Both suggestions ask the same variable, so setting it to false further down
            // withdraws whatever is still waiting.
            App.Instance.Scenes.Conductor.Suggest(Unasked.Offer, popup, isWanted: () => isWanted);
        }
        Run(1);
        Assert.Equal("1000 10", Shown);
        var first = OpenPopup();
        // These are the 500 that wait already. Taken off a second time, they would leave 1,800 -
        // 800 - 500 = 500 on the purse.
        first.HoldBack(500);
        Run(1);
        Assert.Equal("1000 10", Shown);
        first.MakeItRain();
        // Another source, while the first is still flying.
        App.Instance.Data.User.WalletChips += 200;
        Purse.Fly(Money.Chips, first.Transform);
        Run(4);
        // The first 500 and the 200 from elsewhere have landed on the 1,000; of the 2,000 he owns,
        // 300 still wait for the second popup.
        Assert.Equal("1700 10", Shown);
        App.Instance.Scenes.FrontScreen!.CloseScene();
        // Time alone releases nothing: the 300 stay back for as long as the popup is wanted.
        Run(30);
        Assert.Equal("1700 10", Shown);
        // The second popup never comes.
        isWanted = false;
        Run(2);
        Assert.Equal($"{App.Instance.Data.User.WalletChips.ToChipString()} 10", Shown);
    }

    [Fact]
    public void WhatWasCountedBeforeItsCelebrationDoesNotVanishForIt()
    {
        using var world = Start();
        const string win = "common/scenes/message";
        App.Instance.Data.User.WalletChips = 1_500;
        Purse.HoldBackForPopup(win, Rewards(500, 0));
        App.Instance.Scenes.Conductor.Follow(world, isRunning: true);
        App.Instance.Scenes.Conductor.Suggest(Unasked.Offer, win);
        Run(1);
        Assert.Equal("1000 10", Shown);
        // Who plays on sees all that he has.
        App.Instance.Data.Games.GameBetReceived(100);
        // The bet has ended the waiting. If the 500 were still held back, 1,300 would be shown.
        App.Instance.Data.User.WalletChips = 1_800;
        Run(3);
        Assert.Equal("1800 10", Shown);
        // It was his before anybody told him.
        Purse.HoldBackForPopup(win, Rewards(300, 0), mayBeCounted: true);
        var stream = OpenPopup();
        // The 800 are the 500 and 300 that the purse shows already. It must not sink to 1,000 for
        // them, neither now nor when they fly.
        stream.HoldBack(800);
        Run(1);
        Assert.Equal("1800 10", Shown);
        stream.MakeItRain();
        Run(4);
        Assert.Equal("1800 10", Shown);
    }

    [Fact]
    public void WhatAnotherScreenCelebratesMeanwhileIsNotTakenForWhatWaits()
    {
        using var world = Start();
        App.Instance.Data.User.WalletChips = 1_300;
        Purse.HoldBackForPopup("win", Rewards(300, 0));
        App.Instance.Scenes.Conductor.Suggest(Unasked.Offer, "win");
        var stream = OpenPopup();
        App.Instance.Data.User.WalletChips = 5_300;
        Run(0.1);
        // The 4,000 come on top of the 300 that wait for the other popup: 5,300 - 4,000 - 300 =
        // 1,000.
        stream.HoldBack(4_000);
        Run(1);
        Assert.Equal("1000 10", Shown);
        stream.MakeItRain();
        Run(4);
        // Only this screen's 4,000 have landed; the 300 still wait for theirs.
        Assert.Equal("5000 10", Shown);
    }

    [Fact]
    public void WhatComesWhileAScreenCanLetItFlyWaitsForThat()
    {
        using var world = Start();
        var stream = OpenPopup();
        App.Instance.Data.User.WalletChips = 5_000;
        // Nothing was held back explicitly so far. The open stream is enough to keep the 4,000 off
        // the purse.
        Run(3);
        Assert.Equal("1000 10", Shown);
        // The screen says only now what it was for.
        stream.HoldBack(4_000);
        // A loss is shown although a win waits: 4,900 - 4,000 = 900.
        App.Instance.Data.User.WalletChips -= 100;
        Run(2);
        Assert.Equal("900 10", Shown);
        stream.MakeItRain();
        Run(4);
        Assert.Equal("4900 10", Shown);
    }

    [Fact]
    public void WhatAPopupWillCelebrateIsNotHeldBackOnceMoreForTheScreenThatIsOpen()
    {
        using var world = Start();
        OpenPopup();
        // A heartbeat brings both at once.
        App.Instance.Data.User.WalletChips = 1_500;
        Purse.HoldBackForPopup("win", Rewards(500, 0), mayBeCounted: true);
        App.Instance.Scenes.Conductor.Suggest(Unasked.Win, "win");
        // Held back for the popup and again for the open stream, the 500 would count twice and
        // leave 500 on the purse.
        Run(1);
        Assert.Equal("1000 10", Shown);
    }

    [Fact]
    public void AScreenWithAPurseOfItsOwnShowsNoSecondOneWhileRewardsFly()
    {
        using var world = Start();
        var stream = OpenPopup();
        SceneFiles.Instantiate("topbar/chips", App.Instance.Scenes.FrontScreen!.Canvas!.SceneObject);
        // The rewards are handed over directly, with no HoldBack before. The screen has its own
        // purse for chips, so only the jokers need one of the raised purses.
        stream.MakeItRain(Rewards(4_000, 5));
        Run(0.5);
        Assert.Equal([Money.Jokers], Purse.SceneObject.GetComponentsInChildren<PurseButton>().Where(purse => purse.GetComponent<CanvasGroup>()!.Alpha > 0)
            .Select(purse => purse.Kind));
    }

    [Fact]
    public void TrophiesDoNotStayForChipsThatFlyLater()
    {
        using var world = Start();
        Purse.Fly(Money.Trophies, null, 2);
        var trophies = Purse.SceneObject.GetComponentsInChildren<PurseButton>().Single(purse => purse.Kind == Money.Trophies);
        Run(1.2);
        Assert.True(trophies.SceneObject.ActiveSelf);
        // Three flights of chips, a second apart, keep the Purse busy. The trophies must be gone
        // after these 4.2 seconds all the same.
        for (int i = 0; i < 3; i++)
        {
            Purse.Fly(Money.Chips, null, 500);
            Run(1);
        }
        Assert.False(trophies.SceneObject.ActiveSelf);
    }

    [Fact]
    public void TheChipsOfANewLevelWaitForItsWindow()
    {
        using var world = Start();
        // One message brings the new wallet and the level that explains it: 2,000 of the 3,000
        // chips are its reward, so 1,000 stay on show.
        new PayloadParser().ParseMessage(JObject.Parse("""
            {"payload": {"user": {"wallet": {"chips": 3000}, "levelUp": {"newLevel": 2, "cards": {"newCards": [{"type": "Reward", "slug": "chips", "amount": 2000}]}}}}}
            """));
        Run(0.1);
        Assert.Equal("1000 10", Shown);
    }
}
