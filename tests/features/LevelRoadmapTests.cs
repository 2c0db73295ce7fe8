using Backend.Core;
using Engine;
using Source.Core;
using Source.Features.LevelRoadmap;
using Source.Features.LevelRoadmap.Components;
using Source.Utils;
using Player = Source.Features.LevelRoadmap.Components.Player;
using Tests.Core;
using static Tests.Features.PlayerWorld;
using LoginBonus = Source.Features.DailyLoginBonus.Feature;

namespace Tests.Features;

public class LevelRoadmapTests
{
    private static Feature Own => Feature.Instance;

    private static RoadmapList Open()
    {
        Own.OpenRoadmap();
        var list = Wait<LevelRoadmapScene>().list!;
        RunUntil(() => Token(list) != null);
        return list;
    }

    private static Player? Token(RoadmapList list) => list.SceneObject.Scene!.FindAll<Player>().FirstOrDefault();
    private static T Stop<T>(RoadmapList list, int level) where T : RoadStop => list.SceneObject.Scene!.FindAll<T>().Single(stop => stop.Level == level);

    private static void Close()
    {
        ClientWorld.FindScreen<LevelRoadmapScene>()!.OnTapClose();
        WaitForEnd<LevelRoadmapScene>();
    }

    [Fact]
    public void TheTokenHopsOverGainedLevelsAndAMilestonePaysOnceAndLeadsToItsFeature()
    {
        using var world = new PlayerWorld(level: 2, typeof(Feature), typeof(LoginBonus), typeof(Source.Features.League.Feature));
        RunUntil(() => Own.DataController!.IsRoadmapActive());
        Assert.True(Own.HasNotification);
        Open();
        Close();

        // Three levels later.
        world.Client.Backend.Change(App.Instance.UserId, player =>
        {
            while (player.Level < 5) player.Advance(Levels.Cost(player.Level));
        });
        world.Refresh();
        var list = Open();
        float start = Token(list)!.Box.LocalPosition.X;
        Assert.False(Stop<DotItem>(list, 4).activeBg!.SceneObject.ActiveSelf);
        RunUntil(() => Stop<DotItem>(list, 4).activeBg!.SceneObject.ActiveSelf && Stop<MilestoneItem>(list, 5).collectBtn!.SceneObject.ActiveSelf);
        Assert.True(Token(list)!.Box.LocalPosition.X > start + 300);
        Assert.Equal(5, LocalStorage.GetPlayerPref("RoadmapLastLevelShown", 0));

        var bonus = Stop<MilestoneItem>(list, 3);
        Assert.False(bonus.toFeatureBtn!.BlocksInput);
        int before = world.Client.Backend.FindPlayer(App.Instance.UserId)!.Jokers;
        world.Faults.Add(new Fault("road-to-rivaz/collect") { Status = 503, Times = 1 });
        bonus.OnCollectClick();
        RunUntil(() => bonus.trouble!.ActiveSelf);
        bonus.OnCollectClick();
        bonus.OnCollectClick();
        RunUntil(() => bonus.toFeatureBtn.Alpha > 0);
        Assert.False(bonus.toFeatureBtn.BlocksInput);
        RunUntil(() => bonus.toFeatureBtn.BlocksInput);
        Own.DataController!.RequestCollect(3);
        RunUntil(() => !App.Instance.Api.IsBusy);
        Assert.Equal(before + 2, world.Client.Backend.FindPlayer(App.Instance.UserId)!.Jokers);
        bonus.OnClick();
        Wait<Source.Features.DailyLoginBonus.Scenes.MainLayer>();
    }

    [Fact]
    public void ALevelAtWhichSomethingWaitsGivesTheRoadABadgeAndAnOldFeatureHasNoButton()
    {
        using var world = new PlayerWorld(level: 4, typeof(Feature));
        RunUntil(() => Own.DataController!.IsRoadmapActive());
        foreach (int level in new[] { 2, 3 })
        {
            Own.DataController!.RequestCollect(level);
            RunUntil(() => !App.Instance.Api.IsBusy);
        }
        RunUntil(() => !Own.HasNotification);
        Assert.Equal((false, false, true), (Feature.CanOpen("idle-slot"), Feature.CanOpen("something-new"), Feature.CanOpen("league2")));
        Own.OpenFeatureBySlug("something-new");

        world.Client.Backend.Change(App.Instance.UserId, player => player.Advance(Levels.Cost(4)));
        world.Refresh();
        Own.OnLevelUpCheck();
        RunUntil(() => Own.HasNotification);
    }

    [Fact]
    public void WithoutTheBackendTheRoadOffersAnotherTryAndCloses()
    {
        using var world = new PlayerWorld(level: 2, typeof(Feature));
        world.Faults.Add(new Fault("road-to-rivaz/get") { Status = 503 });
        Own.OpenRoadmap();
        var list = Wait<LevelRoadmapScene>().list!;
        RunUntil(() => list.failed!.ActiveSelf);
        Close();
    }
}
