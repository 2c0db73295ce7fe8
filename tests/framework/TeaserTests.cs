using Engine;
using Newtonsoft.Json.Linq;
using Source.Core;
using Source.Core.Feature;
using Source.Core.Teasers;
using Tests.Core;

namespace Tests.Framework;

public class TeaserTests
{
    private sealed class Kiosk() : BaseFeature<Kiosk>("kiosk")
    {
        public bool IsOpen { get; set; } = true;

        protected override Task InitializeAsync() => Task.CompletedTask;
        public override List<Teaser> GetLobbyTeaser() => CreateTeaserList(TeaserType.Lobby, "tile", condition: () => IsOpen);
        public override List<Teaser> GetBarTeaser() => CreateTeaserList(TeaserType.Bar, "tile");
    }

    private static ScreenWorld Open() => new(more: ("tile", """<template><box name="tile" /></template>"""));

    private static Kiosk AddKiosk() => new SceneObject("Kiosk", App.Instance.SceneObject).AddComponent<Kiosk>();

    [Theory]
    [InlineData(-1, -1, 100, 100)]
    [InlineData(7, -1, 7, 7)]
    [InlineData(7, 0, 0, 0)]
    public void TheBackendsOrderAndAGivenPriorityCountBeforeTheDefault(int remote, int given, int lobby, int bar)
    {
        using var world = new ClientWorld();
        App.Instance.Data.RemoteConfig.ParseRemoteSettings(new() { ["features"] = new JObject { ["kiosk"] = new JObject { ["priority"] = remote } } });
        var kiosk = AddKiosk();
        Assert.Equal((lobby, bar), (kiosk.CreateTeaser(TeaserType.Lobby, "tile", given).Priority, kiosk.CreateTeaser(TeaserType.Bar, "tile", given).Priority));
    }

    [Fact]
    public void AConfiguredOrderHoldsForItsOwnKindOnly()
    {
        using var world = new ClientWorld { Features = { typeof(Kiosk) } };
        ClientWorld.Start();
        App.Instance.PriorityConfig.lobbyTeaser = ["nobody", "kiosk"];
        var kiosk = Kiosk.Instance;
        Assert.Equal((1, 100), (kiosk.GetLobbyTeaser()[0].Priority, kiosk.GetBarTeaser()[0].Priority));
    }

    [Fact]
    public void AFeatureThatLeavesTakesItsTilesAlongEvenThoseOnTheirWay()
    {
        using var world = Open();
        var kiosk = AddKiosk();
        var registry = App.Instance.Teasers;
        int added = 0, shown = 0, removed = 0;
        registry.Added += _ => throw new InvalidOperationException("A broken list.");
        registry.Added += _ => added++;
        kiosk.AddTeaser();
        kiosk.AddTeaser();
        Assert.Equal((1, 1), (added, registry.CountTeaser(TeaserType.Lobby)));
        kiosk.IsOpen = false;
        Assert.Equal((1, 0), (registry.CountTeaser(TeaserType.Lobby), registry.GetTeaser(TeaserType.Lobby).Count));

        var tile = registry.GetTeaser(TeaserType.Bar)[0];
        tile.Removed += () => removed++;
        tile.Load(_ => shown++);
        ClientWorld.RunUntil(() => shown == 1);
        var late = registry.GetTeaser(TeaserType.Bar)[0];
        late.Load(_ => shown++);
        kiosk.RemoveTeaser();
        for (int i = 0; i < 50; i++) ClientWorld.RunFrame();
        Assert.Equal((1, 1, 0), (shown, removed, registry.CountTeaser(TeaserType.Bar)));
        Assert.Single(Scene.Loaded.SelectMany(scene => scene.Roots), root => root.Name.StartsWith("tile"));
    }
}
