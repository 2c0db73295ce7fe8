using Backend.Core;
using Source.Core;
using Source.Core.Teasers;
using Source.Events.SpinCup;
using Source.Events.SpinCup.Views.Components;
using Tests.Play;

namespace Tests.Features;

public class SpinCupTests
{
    [Fact]
    public void TheFirstSpinEntersAndTheBestWinTrophiesOnce()
    {
        using var cup = new RaceWorld<GameTeaser>(typeof(Event), () => Event.Instance.Service!, "spincup/teaser/spincup game teaser");
        var panel = cup.Panel;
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
        Assert.All(panel.gameView!.SceneObject.GetComponentsInChildren<UserEntry>(), row => Assert.Same(Event.Instance.Service!.Players[row.Player.UserId], row.Player));
        cup.Expect(panel.pendingView, bet: 100);
        Assert.Equal(before, Trophies());
        panel.pendingView!.OnTapCollect();
        panel.pendingView.OnTapCollect();
        cup.Expect(panel.qualifyView);
        Assert.Equal(before + 20, Trophies());
    }

    [Fact]
    public void WhoLooksOnWhenTheFireEndsFindsThePanelInItsPlace()
    {
        using var world = new PlayerWorld(9, typeof(Event));
        PlayWorld.Play("midnight-orchard");
        PlayWorld.Scene.ShowGameTeaser(Event.Instance);
        static bool IsReady(string theme) => Event.Instance.Theme == theme
            && PlayWorld.Scene.SceneObject.Scene!.FindAll<GameTeaser>(includeInactive: false).SingleOrDefault() is { qualifyView.IsActive: true };
        PlayerWorld.RunUntil(() => IsReady("spincupextreme"));
        world.Faults.Add(new Fault("heartbeat") { Spoil = answer => answer.Replace("spincupextreme", "spincup") });
        world.Refresh();
        PlayerWorld.RunUntil(() => IsReady("spincup"));
    }
}
