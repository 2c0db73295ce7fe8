/*
 * Follows the spin cup from the first bet to the collected trophies, and checks what becomes of
 * its panel in a game when the event changes its theme or fails to load. The first test uses a
 * RaceWorld, whose Expect waits for the panel's views in their order. The others open a real game
 * and bend the answers to "heartbeat" and "competitions2/initial" with faults. A fault with Times
 * runs out by itself; the rest last until Faults.Clear.
 */
using Backend.Core;
using Source.Core;
using Source.Core.Teasers;
using Source.Events.SpinCup;
using Source.Events.SpinCup.Views.Components;
using Tests.Core;
using Tests.Play;

namespace Tests.Features;

public class SpinCupTests
{
    [Fact]
    public void TheFirstSpinEntersAndTheBestWinTrophiesOnce()
    {
        using var cup = new RaceWorld<GameTeaser>(typeof(Event), () => Event.Instance.Service!, "spincup/teaser/spincup game teaser");
        var panel = cup.Panel;
        // Asks the backend for the balance, not the client. Let hands nothing back, so the number
        // leaves through a captured variable.
        long Trophies()
        {
            long count = 0;
            cup.World.Let((host, player) => count = host.Goods.Balance(player, Goods.Trophies));
            return count;
        }
        // All events run in tests, also the one that lights the cup.
        Assert.Equal("spincupextreme/teaser/SpinCup Tab", Event.Instance.GetTeaser(TeaserType.Tab)![0].AssetAddress);
        cup.Expect(panel.qualifyView);
        long before = Trophies();
        cup.World.Bet(100);
        cup.Expect(panel.matchingView);
        cup.Expect(panel.countDownView, away: 12); // the start waits
        cup.Expect(panel.gameView);
        cup.Ride(() => Event.Instance.Service!.Players.GetValueOrDefault(App.Instance.UserId) is { Place: 1, Progress: > 200 }, bet: 100);
        // The rows must hold the very Player objects of the service, not equal ones, or they would
        // show old places and progress.
        Assert.All(panel.gameView!.SceneObject.GetComponentsInChildren<UserEntry>(), row => Assert.Same(Event.Instance.Service!.Players[row.Player.UserId], row.Player));
        cup.Expect(panel.pendingView, bet: 100);
        Assert.Equal(before, Trophies());
        panel.pendingView!.OnTapCollect();
        // A second tap before the answer must not pay again: the balance grows by 20, not by 40.
        panel.pendingView.OnTapCollect();
        cup.Expect(panel.qualifyView);
        Assert.Equal(before + 20, Trophies());
    }

    [Fact]
    public void WhoLooksOnWhenTheFireEndsFindsThePanelInItsPlace()
    {
        const string Bar = "featurebar/Scenes/FeatureBarScene";
        using var world = new PlayerWorld(30, typeof(Event), typeof(Source.Events.Derby.Event));
        PlayWorld.Play("midnight-orchard");
        PlayWorld.Scene.ShowGameTeaser(Event.Instance);
        // Ready means the wanted theme and exactly one active panel that shows its first view.
        // SingleOrDefault throws if there are two, so a panel left over from the old theme fails
        // the test.
        static bool IsReady(string theme) => Event.Instance.Theme == theme
            && PlayWorld.Scene.SceneObject.Scene!.FindAll<GameTeaser>(includeInactive: false).SingleOrDefault() is { qualifyView.IsActive: true };
        PlayerWorld.RunUntil(() => IsReady("spincupextreme"));
        App.Instance.Scenes.ShowOverlayScene(Bar);
        PlayerWorld.RunUntil(() => App.Instance.Scenes.IsSceneOpen(Bar));
        world.Faults.Add(new Fault("heartbeat") { Spoil = answer => answer.Replace("spincupextreme", "spincup") });
        // The event's first load under the new theme fails once. The second refresh gives it
        // another chance, and the panel must then return by itself under the open overlay.
        world.Faults.Add(new Fault("competitions2/initial") { Status = 500, Times = 1 });
        world.Refresh();
        world.Refresh();
        PlayerWorld.RunUntil(() => IsReady("spincup"));
        Assert.True(App.Instance.Scenes.IsSceneOpen(Bar));

        // Who has turned to something else meanwhile keeps that.
        world.Faults.Clear();
        static bool IsAtTheDerby() => PlayWorld.Scene.SceneObject.Scene!.FindAll<Source.Events.Derby.GameTeaser>(includeInactive: false).Count == 1;
        // The player turns to the derby while the reload is still waiting for its answer. When the
        // answer comes, the cup must not push the derby's panel aside.
        world.Overtake("competitions2/initial", () => App.Instance.Session.Reload(true), () =>
        {
            PlayWorld.Scene.ShowGameTeaser(Source.Events.Derby.Event.Instance);
            PlayerWorld.RunUntil(IsAtTheDerby);
        });
        PlayerWorld.ComeToRest();
        Assert.True(IsAtTheDerby());
    }

    [Fact]
    public void WhoHasPlayedOnWithoutThePanelForMinutesIsLeftAlone()
    {
        using var world = new PlayerWorld(9, typeof(Event));
        PlayWorld.Play("midnight-orchard");
        PlayerWorld.RunUntil(() => App.Instance.Teasers.Features.Contains(Event.Instance));
        PlayWorld.Scene.ShowGameTeaser(Event.Instance);
        PlayerWorld.ComeToRest();
        world.Faults.Add(new Fault("heartbeat") { Spoil = answer => answer.Replace("spincupextreme", "spincup") });
        // Without Times this fails until the faults are cleared, so the panel stays away for the
        // 150 long frames below.
        world.Faults.Add(new Fault("competitions2/initial") { Status = 500 });
        world.Refresh();
        PlayerWorld.RunUntil(() => PlayWorld.Scene.gameTeaser!.Shown == null);
        for (int i = 0; i < 150; i++) ClientWorld.RunFrame(1);
        world.Faults.Clear();
        world.Refresh();
        // The event is on offer again from here on, so an empty place afterwards means that the
        // panel was deliberately not brought back.
        PlayerWorld.RunUntil(() => App.Instance.Teasers.Features.Contains(Event.Instance));
        Assert.Null(PlayWorld.Scene.gameTeaser!.Shown);
    }
}
