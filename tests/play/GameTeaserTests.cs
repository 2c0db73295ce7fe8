using Source.Core;
using Source.Core.Feature;
using Source.Core.Teasers;
using Tests.Core;

namespace Tests.Play;

public class GameTeaserTests
{
    private sealed class Sample() : BaseFeature<Sample>("sample")
    {
        public string Panel { get; set; } = "samples/festival/panel";
        protected override Task InitializeAsync() => Task.CompletedTask;
        public override List<Teaser> GetGameTeaser() => CreateTeaserList(TeaserType.Game, Panel);
    }

    [Fact]
    public void APanelMakesThePageNarrowerAndOneThatFailsLeavesItAlone()
    {
        using var world = new PlayWorld(typeof(Sample));
        PlayWorld.Play("koi-garden");
        float Width() => PlayWorld.View!.PageBox!.Size.X;
        // The bookmarks have come, and the page has made room for them.
        for (int i = 0; i < 3; i++) ClientWorld.RunFrame(1);
        var wide = Width();
        void Show() => PlayWorld.Scene.ShowGameTeaser(Sample.Instance);

        Sample.Instance.Panel = "no/such/panel";
        Show();
        ClientWorld.RunFrame(1);
        Assert.Equal(wide, Width());

        Sample.Instance.Panel = "samples/festival/panel";
        Show();
        // While the panel loads its place is kept free already; it can only be closed once it is there.
        ClientWorld.RunUntil(() => Width() < wide - 250 && PlayWorld.Scene.SceneObject.Scene!.FindAll<DefaultGameTeaser>(includeInactive: false).Any(), 0.05);
        ClientWorld.RunFrame(1);
        PlayWorld.Scene.gameTeaser!.DeactivateCurrent();
        ClientWorld.RunUntil(() => Width() == wide, 0.05);
        Sample.Instance.RemoveTeaser();
    }

    /// <summary>On a slow machine the game may be hidden before its panel is out.</summary>
    [Fact]
    public void NoPanelStaysForTheNextGame()
    {
        using var world = new PlayWorld(typeof(Sample));
        bool IsThere() => PlayWorld.Scene.SceneObject.Scene!.FindAll<DefaultGameTeaser>(includeInactive: false).Count > 0;
        PlayWorld.Play("koi-garden");
        PlayWorld.Scene.ShowGameTeaser(Sample.Instance);
        ClientWorld.RunUntil(IsThere, 0.05);
        App.Instance.Scenes.GoToLobbyScene();
        ClientWorld.RunFrame(0.6);
        PlayWorld.Play("velvet-sevens");
        Assert.False(IsThere());
        PlayWorld.Scene.ShowGameTeaser(Sample.Instance);
        ClientWorld.RunUntil(IsThere, 0.05);
        Sample.Instance.RemoveTeaser();
    }
}
