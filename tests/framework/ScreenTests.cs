/*
 * Plays through what a player can do with overlays and popups: open, replace, queue, close and
 * reload them, also when a screen is late or broken. Each test builds its own ScreenWorld, gives
 * orders to Manager, and lets Expect run frames until the named screens are open and at rest,
 * listed from back to front. Orders given without an Expect between them meet while the earlier
 * ones are still loading, and many tests depend on just that. Adding a wait there would make such
 * a test pass without checking anything.
 */
using Engine;
using Source.Core.SceneManagement;
using Tests.Core;
using static Tests.Framework.ScreenWorld;

namespace Tests.Framework;

/// <summary>Popups and overlays as the player meets them.</summary>
public class ScreenTests
{
    /// <summary>The gravest fault would be a player who cannot leave.</summary>
    [Fact]
    public void AScreenThatCannotOpenLeavesThePlayerWhereHeWas()
    {
        using var world = new ScreenWorld();
        Manager.ShowOverlayScene("a", new SceneParameter("number", 1));
        Expect("a");
        Manager.ShowOverlayScene("b");
        Expect("b");
        // Five ways to fail: an address without content, content that cannot be fetched, an
        // exception in Initialize, a screen that closes itself in Initialize, and a scene without
        // a controller.
        foreach (var broken in new[] { "unknown", ClientWorld.Lost, "throws", "leaves", "no controller" })
        {
            bool wasTold = false;
            Manager.ShowOverlayScene(broken, null, _ => wasTold = true);
            Expect("b");
            Manager.ShowPopupScene(broken, null, _ => wasTold = true);
            Expect("b");
            Manager.QueuePopupScene(broken, null, _ => wasTold = true);
            // Queued behind the broken one, so q appears only if the queue moves on past a
            // failure.
            Manager.QueuePopupScene("q");
            Expect("b q");
            Manager.CloseAllPopupScenes();
            Expect("b");
            // The callback is for screens that did open, so none of the three attempts may have
            // called it.
            Assert.False(wasTold, broken);
        }
        // The failed attempts must not have entered the history: behind b there is still a, and it
        // comes back with the parameter it was first opened with.
        Manager.CloseCurrentOverlayScene();
        Expect("a");
        Assert.Equal(1, Controller("a").Parameter!["number"]);
        Manager.CloseCurrentOverlayScene();
        Expect("");
        Assert.False(Manager.IsOverlayVisible());
    }

    [Fact]
    public void AScreenClosesAlsoWhenTheOneBeforeItCannotComeBackOrItsExitFails()
    {
        using var world = new ScreenWorld();
        Manager.ShowOverlayScene("a");
        Expect("a");
        Manager.ShowOverlayScene("b");
        Expect("b");
        // Keeps a from being opened, so the way back from b is barred. b has to close all the same
        // and leaves nothing behind.
        Manager.BlockSceneForSeconds("a", 60);
        Manager.CloseCurrentOverlayScene();
        Expect("");

        Manager.ShowPopupScene("broken exit");
        Expect("broken exit");
        Manager.CloseCurrentPopupScene();
        Expect("");
    }

    [Fact]
    public void QueuedPopupsShowOneAfterAnother()
    {
        using var world = new ScreenWorld();
        Manager.QueuePopupScene("p");
        Manager.QueuePopupScene("q");
        // Already waiting, so this second request is dropped: after q has been closed once,
        // nothing follows.
        Manager.QueuePopupScene("q");
        Expect("p");
        Manager.CloseCurrentPopupScene();
        Expect("q");
        Manager.CloseCurrentPopupScene();
        Expect("");
        Assert.False(Manager.IsPopUpVisible());
    }

    /// <summary>It took a while to load, and he tapped on something else.</summary>
    [Theory]
    [InlineData(ScenesManager.SceneType.Popup)]
    [InlineData(ScenesManager.SceneType.Overlay)]
    public void OfTwoScreensThatThePlayerHasTappedForTheNewestComes(ScenesManager.SceneType first)
    {
        using var world = new ScreenWorld();
        Manager.ShowOverlayScene("c");
        Expect("c");
        // The tap marks the next request as the player's own wish. The second tap makes q the
        // newer wish, which drops the screen that is still loading.
        Tap(Middle);
        // Its content has to be fetched first.
        if (first == ScenesManager.SceneType.Popup) Manager.ShowPopupScene(ClientWorld.Lost);
        else Manager.ShowOverlayScene(ClientWorld.Lost);
        Tap(Middle);
        // As a banner that waits for its place.
        void ShowToo(string removed) => Manager.ShowPopupScene("q");
        // Runs in the middle of the removal of the dropped screen and asks for q while q is being
        // opened. Only one q may result.
        Manager.SceneRemoved += ShowToo;
        Manager.ShowPopupScene("q");
        // Taken off again before the popups close below, or each removal would bring up q anew.
        Manager.SceneRemoved -= ShowToo;
        // Checked before any further frame runs, so the older screen must be given up within the
        // call that shows q.
        Assert.False(Manager.IsSceneOpen(ClientWorld.Lost));
        Expect("c q");
        Manager.CloseCurrentPopupScene();
        Manager.CloseCurrentOverlayScene();
        Expect("");
    }

    [Fact]
    public void AScreenThatComesWithAPopupStaysThoughThePlayerTapsAtThatMoment()
    {
        using var world = new ScreenWorld();
        Tap(Middle);
        Manager.ShowOverlayScene("opens q");
        // Tap runs one frame, so there is a fresh tap in every frame until q is open. The popup
        // belongs to its screen's opening and must not count as an older wish that a tap
        // overrules.
        for (var patience = new Patience(10); !Manager.IsSceneOpen("q") && patience.Wait();) Tap(Middle);
        Expect("opens q q");
    }

    [Fact]
    public void AScreenThatIsLateShowsThatItComes()
    {
        using var world = new ScreenWorld(more: ("common/waiting", """<template><box name="waiting" /></template>"""));
        // As long as this file exists the request stays open, and deleting it further down lets
        // the request end without a screen.
        File.WriteAllText(world.Client.LostContentIsMade, "");
        Manager.ShowOverlayScene("c");
        Expect("c");
        var canvas = Controller("c").Canvas!.SceneObject;
        bool IsSignSeen() => canvas.Children.Any(child => child.Name == "waiting(Clone)");
        Tap(Middle);
        Manager.ShowPopupScene(ClientWorld.Lost);
        ClientWorld.RunFrame();
        // One frame is too early for the sign; a screen that comes quickly should not make it
        // flash up.
        Assert.False(IsSignSeen());
        ClientWorld.RunUntil(IsSignSeen, 0.1);
        // Also when it doesn't come after all.
        File.Delete(world.Client.LostContentIsMade);
        ClientWorld.RunUntil(() => !IsSignSeen(), 0.1);
        Expect("c");
    }

    [Fact]
    public void QueuedPopupsWaitForAPlayerWhoWrites()
    {
        using var world = new ScreenWorld();
        Manager.ShowOverlayScene("a");
        Expect("a");
        var draft = new SceneObject("field", Controller("a").SceneObject);
        // Built while inactive, so that the field already has its Label when it becomes active.
        draft.SetActive(false);
        var field = draft.AddComponent<TextField>();
        field.Label = new SceneObject("label", draft).AddComponent<Text>();
        draft.SetActive(true);
        field.TakeFocus();
        Manager.QueuePopupScene("p");
        // Expect watches for a run of calm frames, so this shows that p is held back while the
        // field has the focus, and not merely slow.
        Expect("a");
        Focus.Current = null;
        Expect("a p");
    }

    [Fact]
    public void APopupThatIsMeanwhileOpenAsAnOverlayHoldsNobodyUp()
    {
        using var world = new ScreenWorld();
        Manager.QueuePopupScene("p");
        Manager.QueuePopupScene("q");
        Manager.QueuePopupScene("c");
        Expect("p");
        // q is still waiting in the queue when it opens as an overlay. Once p is closed, its turn
        // is skipped and c comes up instead of the queue waiting for q forever.
        Manager.ShowOverlayScene("q");
        Expect("q p");
        Manager.CloseCurrentPopupScene();
        Expect("q c");
    }

    [Fact]
    public void ThePlayersNewestWishDecidesWhichOverlayShows()
    {
        using var world = new ScreenWorld();
        Manager.ShowOverlayScene("a");
        Expect("a");
        // All at once, then each while the one before is still taking over.
        Manager.ShowOverlayScene("b");
        Manager.ShowOverlayScene("c");
        // Waits for the moment in which c is open but has not finished replacing the screen before
        // it, so that d arrives in the middle of a swap.
        ClientWorld.RunUntil(() => Manager.IsSceneOpen("c") && Manager.SceneHandles.Exists(h => h.Controller is { SceneSwapInProgress: true }));
        Manager.ShowOverlayScene("d");
        Expect("d");
        Manager.CloseCurrentOverlayScene();
        // b was overtaken before it could take over, so the way back from d leads to c and not to
        // b.
        Expect("c");
        Manager.CloseCurrentOverlayScene();
        Expect("");
    }

    /// <summary>As when a game starts while a screen is opening.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void NoOverlayComesUpAfterAllWereClosed(bool isTakingOver)
    {
        using var world = new ScreenWorld();
        Manager.ShowOverlayScene("a");
        // With false the history is not followed. Here a is still loading, so the close has to
        // stop a screen that isn't there yet.
        Manager.CloseCurrentOverlayScene(false);
        Expect("");
        Manager.ShowOverlayScene("a");
        Expect("a");
        Manager.ShowOverlayScene("b");
        // In one case b is still loading when everything closes, in the other it is just replacing
        // a. In both, neither of them may remain or return.
        if (isTakingOver) ClientWorld.RunUntil(() => Manager.SceneHandles.Exists(h => h.Controller is { SceneSwapInProgress: true }));
        Manager.CloseCurrentOverlayScene(false);
        Expect("");
        Assert.False(Manager.IsOverlayVisible());
    }

    [Fact]
    public void AnOverlayClosedForGoodForgetsTheOneBeforeIt()
    {
        using var world = new ScreenWorld();
        Manager.ShowOverlayScene("a");
        Expect("a");
        Manager.ShowOverlayScene("b");
        Expect("b");
        // The queued overlay waits while b is open. When b closes without history, c takes the
        // place that a would otherwise get back.
        Manager.QueueOverlayScene("c");
        Controller("b").CloseSceneWithoutHistory();
        Expect("c");
        // Would bring up a again if closing b had only skipped the history and not cleared it.
        Manager.CloseCurrentOverlayScene();
        Expect("");
    }

    /// <summary>He opened its help from the bar, and "to the game" must not lead him back to the bar.</summary>
    [Fact]
    public void WhoGoesToTheGameDoesNotMeetTheFeatureBarAgain()
    {
        const string bar = "featurebar/Scenes/FeatureBarScene";
        // The content is stored under the address in lower case, while the screen is opened and
        // found by the mixed spelling.
        using var world = new ScreenWorld(more: (bar.ToLowerInvariant(), Plain));
        Manager.ShowOverlayScene(bar);
        Expect(bar);
        Manager.ShowOverlayScene("a");
        Expect("a");
        // At this point the bar is not open but only remembered as the screen before a, so this
        // call has to take it out of the history.
        Manager.Helper.CloseFeatureBarScene();
        Manager.CloseCurrentOverlayScene();
        Expect("");
    }

    [Fact]
    public void AnOverlayReloadsInPlaceWithItsParametersAndItsHistory()
    {
        using var world = new ScreenWorld();
        Manager.ShowOverlayScene("b");
        Expect("b");
        Manager.ShowOverlayScene("a", new SceneParameter("number", 1));
        Expect("a");
        var before = Controller("a");
        Manager.ReloadCurrentOverlayScene();
        // A second reload while the first is under way must not add an entry to the history or
        // lose the parameter.
        Manager.ReloadCurrentOverlayScene();
        // Expect cannot tell the new a from the old one, as both have the same address, so the end
        // of the old controller is awaited first.
        ClientWorld.RunUntil(() => !before.IsAlive());
        Expect("a");
        Assert.Equal(1, Controller("a").Parameter!["number"]);
        Manager.ReloadCurrentOverlaySceneWithNoParameter();
        // Without parameters the screen gets an empty set, not null.
        ClientWorld.RunUntil(() => Controller("a").Parameter!.Count == 0);
        Expect("a");
        Manager.CloseCurrentOverlayScene();
        Expect("b");

        Manager.ReloadCurrentOverlayScene();
        // Closing during a reload counts as closing b itself, so the reload must not bring it back
        // afterwards.
        Manager.CloseCurrentOverlayScene();
        Expect("");
    }

    [Fact]
    public void TheFrontScreenTakesTheInputAlone()
    {
        using var world = new ScreenWorld();
        Manager.ShowOverlayScene("a");
        Expect("a");
        Manager.ShowPopupScene("q");
        // Already while it loads.
        Press(Key.Escape);
        // a has a CloseButton that answers to Escape, and q has none. If input got past q, loading
        // or open, a would close here.
        Expect("a q");
        Tap(Middle);
        Press(Key.Escape);
        Expect("a q");
        Manager.CloseCurrentPopupScene();
        Manager.ShowPopupScene("p");
        Expect("a p");
        Press(Key.Escape);
        Expect("a");
        Tap(Middle);
        Expect("");
    }

    /// <summary>Unless he has taken the mouse meanwhile.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void WhoPlaysByKeyboardGoesOnWhereHeWasWhenAPopupHasGone(bool takesMouse)
    {
        using var world = new ScreenWorld(more: ("common/focus-ring", "<template><image /></template>"));
        Manager.ShowOverlayScene("a");
        Expect("a");
        Press(Key.Tab);
        ClientWorld.RunFrame();
        var place = Focus.Current;
        Assert.NotNull(place);
        Manager.ShowPopupScene("p");
        Expect("a p");
        // The focus is taken away while the popup is open, so that keys cannot reach the screen
        // behind it.
        Assert.Null(Focus.Current);
        if (takesMouse) Tap(Middle);
        else Press(Key.Escape);
        // Hammering on presses nothing in the screen that remains.
        for (int i = 0; i < 10 && !takesMouse; i++)
        {
            // Return is pressed while p is leaving and after a has its focus back. A press that
            // got through could set off the CloseButton of a and close it.
            ClientWorld.RunFrame(0.2);
            Press(Key.Return);
        }
        Expect("a");
        // By keyboard the same element has the focus again; after a tap nothing has, since the
        // player has changed to the mouse.
        Assert.Equal(takesMouse ? null : place, Focus.Current);
    }

    /// <summary>As the log-in does before there is a lobby, and the error popup above it.</summary>
    [Fact]
    public void OnlyTheLowestPopupBringsARoom()
    {
        const string Popup = """<scene><box name="root"><SceneLoader canvas="#v" /><TestScreen /><box name="v"><Canvas /><box name="room"><EmptyRoom /></box></box></box></scene>""";
        using var world = new ScreenWorld(more: [("login", Popup), ("error", Popup)]);
        Manager.ShowPopupScene("login");
        Expect("login");
        Manager.ShowPopupScene("error");
        Expect("login error");
        // Both popups carry the same room, but the one further back already fills the background,
        // so the room of the upper one is switched off.
        Assert.Equal([true, false], Manager.CurrentPopupScenes.Select(popup => popup!.SceneObject.Find("v/room")!.ActiveSelf));
    }

    [Fact]
    public void APopupClosesWithItsParent()
    {
        using var world = new ScreenWorld();
        Manager.ShowPopupScene("p");
        Expect("p");
        Manager.ShowPopupChildScene("q", "p");
        Manager.ShowPopupChildScene("c", "p");
        Expect("p q c");
        Assert.Equal(52, Controller("c").Loader!.OrderIndex);
        // No frame runs between this and the end of p, so d is still loading. It must be dropped
        // with its parent and not open later without one.
        Manager.ShowPopupChildScene("d", "p");
        // Its last child is still on the way.
        Controller("p").DestroyScene();
        Expect("");
    }

    [Fact]
    public void NothingHoldsAClosedScreen()
    {
        using var world = new ScreenWorld();
        // The list is static and may hold screens of earlier tests, which would blur the result.
        TestScreen.Known.Clear();
        foreach (var address in new[] { "a", "throws", "b" }) Manager.ShowOverlayScene(address);
        Expect("b");
        Manager.ShowPopupScene("p");
        Expect("b p");
        Tap(Middle);
        Expect("b");
        Manager.CloseCurrentOverlayScene();
        Expect("a");
        Tap(Middle);
        Expect("");
        ClientWorld.RunUntil(() =>
        {
            // Collected anew on each try, because references may be let go only after some more
            // frames.
            GC.Collect();
            return TestScreen.Known.TrueForAll(screen => !screen.IsAlive);
        });
    }
}
