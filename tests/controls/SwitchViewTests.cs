/*
 * Drives switch views, their manager and a button through simulated frames, and checks which view
 * shows, in what order events come and how fades end. Handlers attached in View write each event
 * as a short word into _told; a test acts, lets Wait run frames and compares what Take returns.
 * Take also empties the list, so a comparison covers just what was told since the last one. Each
 * test makes its ClientWorld before its scene objects, because that constructor resets the loop.
 */
using Engine;
using Source.Components.SwitchView;
using Tests.Core;

namespace Tests.Controls;

public class SwitchViewTests
{
    private readonly List<string> _told = [];

    private string Take()
    {
        var told = string.Join(' ', _told);
        _told.Clear();
        return told;
    }

    /// <summary>
    /// Runs frames of 0.05 seconds, so 0.3 gives six. It stops at 0.001 and not at zero, as
    /// repeated subtraction may leave a tiny remainder that would cost an extra frame.
    /// </summary>
    private static void Wait(double seconds)
    {
        for (; seconds > 0.001; seconds -= 0.05) ClientWorld.RunFrame(0.05);
    }

    /// <summary>A view that fades in and out in 0.2 seconds.</summary>
    private SwitchViewController View(SceneObject parent, string name, bool animated = true)
    {
        var thing = new SceneObject(name, parent);
        var view = thing.AddComponent<SwitchViewController>();
        if (animated)
        {
            // The object is off while the fade is added, so the fade has its values before it is
            // switched on.
            thing.SetActive(false);
            var fade = thing.AddComponent<TweenAnimation>();
            (fade.Id, fade.Kind, fade.From, fade.Duration) = ("entryexit", TweenKind.Fade, default(System.Numerics.Vector3), 0.2);
            thing.SetActive(true);
        }
        // An exclamation mark records that the change was instant: "+Login!" against "+Login".
        view.Activated += (_, instant) => _told.Add($"+{name}{(instant ? "!" : "")}");
        view.EntryAnimationFinished += _ => _told.Add($"{name} is in");
        view.ExitAnimationStarted += _ => _told.Add($"{name} leaves");
        view.Deactivated += (_, instant) => _told.Add($"-{name}{(instant ? "!" : "")}");
        return view;
    }

    private (SwitchViewManager Manager, SwitchViewController[] Views) Views()
    {
        var parent = new SceneObject("views");
        SwitchViewController[] views = [View(parent, "Login"), View(parent, "Settings"), View(parent, "Search", animated: false)];
        // The manager comes last, when its three views already hang under the parent.
        return (parent.AddComponent<SwitchViewManager>(), views);
    }

    [Fact]
    public void OneViewShowsAtATimeAndTheWayBackIsKnown()
    {
        using var world = new ClientWorld();
        var (manager, views) = Views();
        Assert.All(views, view => Assert.False(view.SceneObject.ActiveSelf));
        Assert.False(manager.ActivatePreviousView());

        // Names match whatever their case: "settings" and "SEARCH" find Settings and Search.
        manager.ActivateViewByName("settings");
        Wait(0.1);
        Assert.InRange(views[1].CanvasGroup.Alpha, 0.1f, 0.9f);
        Wait(0.2);
        Assert.Equal("+Settings Settings is in", Take());
        manager.ActivateViewByName("SEARCH");
        // The new view is activated before the old one leaves. Search has no fade and is in
        // without a frame, while "-Settings" has to wait for the 0.2 seconds of its exit.
        Assert.Equal("+Search Settings leaves Search is in", Take());
        Assert.Equal((views[2], false), (manager.ActiveView, views[1].CanvasGroup.BlocksInput));
        Wait(0.3);
        Assert.Equal(("-Settings", false), (Take(), views[1].SceneObject.ActiveSelf));

        Assert.True(manager.ActivatePreviousView());
        Wait(0.3);
        Assert.Equal("+Settings Search leaves -Search Settings is in", Take());
        // Going back uses up the history entry and does not record Search as a new one, so there
        // is no second step back.
        Assert.False(manager.ActivatePreviousView());
        manager.ActivateViewByName("Login", instant: true);
        Assert.Equal("+Login! Settings leaves -Settings! Login is in", Take());
        manager.ClearViewHistory();
        Assert.False(manager.ActivatePreviousView());
        // An unknown name tells nothing and leaves Login active.
        manager.ActivateViewByName("nobody");
        Assert.Equal(("", views[0]), (Take(), manager.ActiveView));
    }

    [Fact]
    public void AChangeOfMindCutsAnimationsShort()
    {
        using var world = new ClientWorld();
        var view = View(new SceneObject("views"), "View");
        view.Activate(false);
        // The view is active from the start, so activating it again raises no event.
        Assert.Equal("", Take());
        view.Deactivate(false);
        Wait(0.1);
        Assert.False(view.IsActive);
        // Only half of the exit has run. Activating first ends it with "-View", then begins the
        // entry; the later Deactivate likewise tells "View is in" before "View leaves", so events
        // stay paired.
        view.Activate(false);
        Wait(0.1);
        view.Deactivate(false);
        Assert.Equal("View leaves -View +View View is in View leaves", Take());
        Wait(0.5);
        Assert.Equal(("-View", false, 0f), (Take(), view.SceneObject.ActiveSelf, view.CanvasGroup.Alpha));
        view.Activate(false);
        Wait(0.3);
        Assert.Equal(("+View View is in", 1f), (Take(), view.CanvasGroup.Alpha));
    }

    [Fact]
    public void AViewWaitsForItsParentButNotForEver()
    {
        using var world = new ClientWorld();
        var parent = new SceneObject("parent");
        var view = View(parent, "View");
        view.Deactivate(true);
        parent.SetActive(false);
        Take();
        view.Activate(false);
        Wait(0.3);
        // Under an inactive parent the activation is told, but the entry does not finish, though
        // 0.3 seconds exceed the fade.
        Assert.Equal("+View", Take());
        parent.SetActive(true);
        Wait(0.5);
        Assert.Equal("View is in", Take());

        parent.SetActive(false);
        view.Deactivate(true);
        view.Activate(false);
        view.SceneObject.SetActive(false);
        Wait(0.1);
        // Lines from the first 0.1 seconds are dropped, so the check sees only whether the wait
        // goes on after the view itself was switched off.
        ClientWorld.ForgetLines();
        Wait(0.1);
        Assert.DoesNotContain(world.Lines, line => line.Contains("Wait for activation"));
    }

    [Fact]
    public void WhoSendsThePlayerOnLeavesNothingBehind()
    {
        using var world = new ClientWorld();
        var (manager, views) = Views();
        // Who is signed in needs no log-in view.
        manager.SubViewActivated += view =>
        {
            if (view == views[0]) manager.ActivateViewByName("Search");
        };
        // The handler answers this activation by asking for Search, so one switch leads to another
        // before Login has faded in. Login must still end up inactive.
        manager.ActivateViewByName("Login");
        Wait(0.5);
        Assert.Equal((views[2], false), (manager.ActiveView, views[0].SceneObject.ActiveSelf));
    }

    [Fact]
    public void AButtonOpensItsViewAndMirrorsIt()
    {
        using var world = new ClientWorld();
        var (manager, views) = Views();
        manager.ActivateViewByName("Settings", instant: true);
        var thing = new SceneObject("button");
        thing.SetActive(false);
        var button = thing.AddComponent<SwitchViewButton>();
        (button.defaultSwap, button.activeSwap) = (new SceneObject("rest", thing), new SceneObject("lit", thing));
        (button.SwitchViewToActivate, button.clickSound) = (views[1], false);
        thing.SetActive(true);
        Wait(0.1);
        // Settings was active before the button existed, so the button must take up the present
        // state and not just later changes.
        Assert.True(button.Active);
        manager.ActivateViewByName("Login");
        Assert.False(button.Active);

        void Tap() => button.OnPointerClick(new PointerEvent(0));
        Tap();
        // Without AllowToggle a tap on the active button changes nothing; with it, the same tap
        // closes the view and leaves none active.
        Tap();
        Assert.Equal((true, views[1]), (button.Active, manager.ActiveView));
        button.AllowToggle = true;
        Tap();
        Wait(0.3);
        Assert.Equal((false, null), (button.Active, manager.ActiveView));
    }
}
