/*
 * Tests the conductor, which keeps suggested windows until a quiet moment and then opens them one
 * at a time. A test suggests a window by kind and address, brings unrest or quiet through Follow,
 * taps, screens and ways between lobby and game, and then runs frames. Expect waits for the named
 * screens to be open, while ExpectCalm shows that nothing is added. Frames drive the short waits;
 * for the long ones the clock of the world is moved on.
 */
using Backend.Core;
using Engine;
using Source.Core;
using Source.Core.Payment;
using Source.Core.SceneManagement;
using Tests.Backend.Samples;
using Tests.Core;
using static Tests.Framework.ScreenWorld;

namespace Tests.Framework;

/// <summary>When windows open that nobody has tapped for.</summary>
public class ConductorTests
{
    private static Conductor Conductor => Manager.Conductor;

    private static void Run(double seconds)
    {
        for (double time = 0; time < seconds; time += 0.1) ClientWorld.RunFrame(0.1);
    }

    /// <summary>Nothing opens within some seconds.</summary>
    private static void ExpectCalm(string open)
    {
        // These four seconds must be longer than the conductor's own wait for quiet, or calm would
        // prove nothing.
        Run(4);
        Assert.Equal(open, Open);
    }

    private static void Play() => GoTo(() => Manager.GoToPlayScene(App.Instance.Data.Games.GetGame("koi-garden")!, 0), () => Manager.IsPlaySceneActive);
    private static void GoHome() => GoTo(() => Manager.GoToLobbyScene(), () => Manager.IsLobbySceneActive);

    /// <summary>
    /// The way takes several frames, and what follows depends on the base scene being active.
    /// </summary>
    private static void GoTo(Action go, Func<bool> isThere)
    {
        go();
        ClientWorld.RunUntil(isThere, 0.1);
    }

    [Fact]
    public void NothingCoversWhatThePlayerDoesOrSees()
    {
        using var world = new ScreenWorld(StartUp.Mode.AutoLoadLobby);
        // Each entry names what is open meanwhile, how the unrest begins and how it ends. Follow
        // with true marks this object as busy until the same object is passed with false.
        var games = App.Instance.Data.Games;
        (string Open, Action Begin, Action End)[] disturbances =
        [
            ("", () => Conductor.Follow(this, true), () => Conductor.Follow(this, false)),
            ("q", () => Manager.ShowPopupScene("q"), Manager.CloseCurrentPopupScene),
            ("b", () => Manager.ShowOverlayScene("b"), () => Manager.CloseCurrentOverlayScene()),
        ];
        Play();
        foreach (var (open, begin, end) in disturbances)
        {
            begin();
            Expect(open);
            // Suggested once, during the unrest; it has to wait and then come by itself. As p
            // appears in each round, a Rise is not held back for having been shown just before,
            // unlike the Gift in a later test.
            Conductor.Suggest(Unasked.Rise, "p");
            ExpectCalm(open);
            end();
            Expect("p");
            Manager.CloseAllPopupScenes();
            Expect("");
        }

        // Whoever taps all the time, or has just won, is busy, too.
        Conductor.Suggest(Unasked.Rise, "p");
        // The taps are 0.8 apart, so each comes before quiet has lasted long enough, although four
        // seconds pass in all. The win then holds p back for at least two more.
        for (int i = 0; i < 5; i++)
        {
            Tap(Middle);
            Run(0.8);
        }
        games.GameWinReceived(500);
        Run(2);
        Assert.False(Manager.IsSceneOpen("p"));
        Expect("p");
    }

    [Fact]
    public void AVisitToTheLobbyBringsOneWindowAndRewardsComeBeforeOffers()
    {
        using var world = new ScreenWorld(StartUp.Mode.AutoLoadLobby);
        Conductor.Suggest(Unasked.Offer, "c");
        Conductor.Suggest(Unasked.News, "q");
        // Suggested last, yet shown first: the kind decides and not the order of the calls.
        Conductor.Suggest(Unasked.Gift, "p");
        Expect("p");
        Manager.CloseCurrentPopupScene();
        ExpectCalm("");
        Play();
        ExpectCalm("");
        GoHome();
        // The news has waited through the game. One window for each visit means that it needs this
        // return to the lobby.
        Expect("q");
        Manager.CloseCurrentPopupScene();
        Play();
        GoHome();
        // Beginners are offered nothing.
        ExpectCalm("");
        App.Instance.Data.User.Level = 3;
        // The offer was kept all the time, and this visit has shown nothing yet. The higher level
        // alone sets it free, without a new suggestion.
        Expect("c");
    }

    /// <summary>Gifts for a purchase in the shop, and then the chips for a new account, in the middle of a race.</summary>
    [Fact]
    public void WhoHasLeftAContestGetsWhatIsHis()
    {
        using var world = new ScreenWorld();
        // Stays on to the end of the test, so all that opens below opens in spite of it.
        Conductor.Follow(this, true);
        Manager.ShowOverlayScene("a");
        Expect("a");
        Conductor.Suggest(Unasked.Win, "q");
        ExpectCalm("a");
        // Naming the open screen lets this window come above it, while q, suggested without one,
        // waits until the screen has closed.
        Conductor.Suggest(Unasked.Win, "p", over: Controller("a"));
        Expect("a p");
        Manager.CloseCurrentPopupScene();
        Manager.CloseCurrentOverlayScene();
        Expect("q");
    }

    [Fact]
    public void WhatHasRunOutOrWasShownAShortTimeAgoStaysAway()
    {
        using var world = new ScreenWorld();
        bool isWanted = true;
        Conductor.Follow(this, true);
        // The question is asked when the window could open: it says yes at the suggestion and no
        // once the quiet comes.
        Conductor.Suggest(Unasked.Gift, "q", isWanted: () => isWanted);
        Run(1);
        isWanted = false;
        Conductor.Follow(this, false);
        ExpectCalm("");

        // What the player has opened himself he has seen, also when a heartbeat names it again.
        Conductor.Follow(this, true);
        Conductor.Suggest(Unasked.Gift, "q");
        // Opening it by hand uses up the waiting suggestion, and also the one made after it was
        // closed.
        Manager.ShowPopupScene("q");
        Expect("q");
        Manager.CloseCurrentPopupScene();
        Conductor.Follow(this, false);
        ExpectCalm("");
        Conductor.Suggest(Unasked.Gift, "q");
        ExpectCalm("");

        // One that can't even tell whether it is wanted holds up no other.
        Conductor.Suggest(Unasked.Win, "q", isWanted: () => throw new FormatException());
        Conductor.Suggest(Unasked.Gift, "p");
        // The first question throws; the conductor has to pass over it and go on to the next
        // window.
        Expect("p");
        // Also after a new start of the program.
        ClientWorld.Start();
        ClientWorld.RunUntilStarted();
        // That p was shown a moment ago is still known after the new start, so this suggestion
        // waits.
        Conductor.Suggest(Unasked.Gift, "p");
        ExpectCalm("");
        // The suggestion was kept and not dropped: once the clock has gone past the time of rest,
        // p opens without another call.
        world.Client.Clock.Advance(TimeSpan.FromHours(1.1));
        Expect("p");
    }

    [Fact]
    public void AWindowThatComesByItselfDoesNotTakeTheTapThatWasMeantForAnotherThing()
    {
        using var world = new ScreenWorld();
        Conductor.Suggest(Unasked.Rise, "p");
        ClientWorld.RunUntil(() => ClientWorld.FindScreen<TestScreen>() != null);
        // This tap falls in the first moments of the window and must not close it. Some 0.7 later
        // the same tap in the same place does.
        Tap(Middle);
        Run(0.3);
        Assert.False(Controller("p").IsClosing);
        Run(0.4);
        Tap(Middle);
        Expect("");
    }

    [Theory]
    [InlineData(ScenesManager.SceneType.Popup, "p")]
    [InlineData(ScenesManager.SceneType.Overlay, "b")]
    public void WhoTapsOnSomethingWhileAWindowLoadsGetsOnlyThat(ScenesManager.SceneType type, string window)
    {
        using var world = new ScreenWorld();
        // On a slow machine it may be there in the frame in which it began to load: then the next one counts.
        for (Load(); ClientWorld.FindScreen<TestScreen>() != null; Load())
        {
            Manager.CloseScene(window);
            ClientWorld.RunUntil(() => !Manager.IsSceneOpen(window));
            // A Gift shown just now would be held back, and the next Load would wait in vain.
            world.Client.Clock.Advance(TimeSpan.FromHours(1.1));
        }
        Input.PressPointer(Middle);
        Input.ReleasePointer(Middle);
        // No frame has run since the tap, so the window is still loading when this screen is asked
        // for.
        Manager.ShowOverlayScene("a");
        Expect("a");
        Manager.CloseCurrentOverlayScene();
        ClientWorld.RunUntil(() => !Manager.IsSceneOpen("a"));
        Assert.False(Manager.IsSceneOpen(window));
        // It had no moment yet, and still gets one.
        Expect(window);

        void Load()
        {
            Conductor.Suggest(Unasked.Gift, window, type: type);
            ClientWorld.RunUntil(() => Manager.IsSceneOpen(window), 0.1);
        }
    }

    [Fact]
    public void WhoTapsWhileHisLevelLoadsHearsOfItAndOfTheNextOne()
    {
        using var world = new ScreenWorld();
        var told = new List<int>();
        void Rise(int level) => Conductor.Suggest(Unasked.Rise, "p", shown: _ => told.Add(level));
        Rise(3);
        ClientWorld.RunUntil(() => Manager.IsSceneOpen("p"), 0.1);
        // The window for 3 is loading already, so this one waits behind it until 5, of the same
        // kind and address, replaces it. The tap puts off the loading window but does not drop it,
        // which leaves two to be shown.
        Rise(4);
        Tap(Middle);
        Rise(5); // in the place of the fourth
        for (int i = 0; i < 2; i++)
        {
            Expect("p");
            Manager.CloseAllPopupScenes();
            Expect("");
        }
        Assert.Equal([3, 5], told);
    }

    [Fact]
    public void AfterAPurchaseComeTheThanksAndOneSurprise()
    {
        const string Screen = """<scene><box name="root"><SceneLoader canvas="#root" /><Canvas /><TestScreen /></box></scene>""", Thanks = "shop/scenes/purchased/purchased";
        using var world = new ClientWorld(new Dictionary<string, string> { [Thanks] = Screen, ["offer"] = Screen, ["stone"] = Screen, ["level"] = Screen }, new CloverStall())
        {
            Mode = StartUp.Mode.AwakeAfterStartup,
        };
        // Answers the store's question at once, so a purchase goes through without anybody at the
        // screen.
        LocalStore.Ask = static (_, tell) => tell(StoreAnswer.Pay);
        ClientWorld.Start();
        ClientWorld.RunUntilStarted();
        ClientWorld.RunUntil(() => App.Instance.Payment.IsInitialized);
        Buy();
        ReadThanks();
        // Features look anew at what they sell now.
        App.Instance.Data.User.Level = 5;
        // At level 5 offers are allowed, so only the purchase just made can be what keeps this one
        // away.
        Conductor.Suggest(Unasked.Offer, "offer");
        ExpectCalm("");
        Buy();
        // Of the three only one may follow the thanks. A Rise goes before the Offer, and stone was
        // suggested before level.
        foreach (var (kind, address) in new[] { (Unasked.Offer, "offer"), (Unasked.Rise, "stone"), (Unasked.Rise, "level") }) Conductor.Suggest(kind, address);
        ReadThanks();
        Expect("stone");
        Manager.CloseCurrentPopupScene();
        ExpectCalm("");
        // He plays on: what he reaches now is news again.
        App.Instance.Data.Games.GameBetReceived(100);
        // The bet shows that he plays on, which frees the second Rise; no new suggestion is
        // needed.
        Expect("level");

        static void Buy() => App.Instance.Payment.Purchase("offer_299_windows", "stall-bag", "", true, false);

        static void ReadThanks()
        {
            ClientWorld.RunUntil(() => Open != "");
            Assert.Equal(Thanks, Open, ignoreCase: true);
            Expect(Open);
            Manager.CloseCurrentPopupScene();
        }
    }

    [Fact]
    public void NewsOfOthersComeRarelyAndNeverOverAScreen()
    {
        using var world = new ClientWorld(new Dictionary<string, string>
        {
            ["banner"] = "<template><box /></template>",
            ["a"] = """<scene><box name="root"><SceneLoader canvas="#root" /><Canvas /><TestScreen /></box></scene>""",
        }) { Mode = StartUp.Mode.AwakeAfterStartup };
        ClientWorld.Start();
        ClientWorld.RunUntilStarted();
        Run(2);
        Manager.ShowOverlayScene("a");
        Expect("a");
        // The refusal uses nothing up: the next call succeeds soon after the screen has closed.
        Assert.False(Conductor.TakeNewsOfOthers());
        Manager.CloseCurrentOverlayScene();
        Run(2);
        // Evaluated from left to right: the first call takes the turn, and the second comes too
        // early.
        Assert.Equal((true, false), (Conductor.TakeNewsOfOthers(), Conductor.TakeNewsOfOthers()));
        // Just over three minutes are enough for the next turn.
        Run(181);
        Assert.True(Conductor.TakeNewsOfOthers());
    }

    /// <summary>He has tapped, and the answer takes its time.</summary>
    [Fact]
    public void ALateAnswerKnowsWhetherThePlayerIsStillThere()
    {
        using var world = new ScreenWorld();
        Manager.ShowOverlayScene("a");
        Expect("a");
        Tap(Middle + new System.Numerics.Vector2(200, 0));
        // Taken after the tap and before the screen closes, so the closing counts as a result of
        // that tap and not as the player leaving.
        var isStillHere = Conductor.Here();
        // By that tap itself the screen closes.
        Manager.CloseCurrentOverlayScene();
        Expect("");
        Assert.True(isStillHere());

        isStillHere = Conductor.Here();
        Tap(Middle);
        Assert.True(isStillHere());
        Manager.ShowOverlayScene("b");
        Expect("b");
        // A tap alone has left the answer at true; another screen opened since Here makes it
        // false.
        Assert.False(isStillHere());
    }
}
