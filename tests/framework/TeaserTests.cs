/*
 * Checks how a feature's teasers are listed, loaded, removed and let go. Start brings up a client
 * with the small feature Pond and registers its teasers, so every test begins with them in
 * App.Instance.Teasers. The tests then change the configuration, the language or the feature and
 * look at the lists, the events and the tiles in the scene.
 */
using Engine;
using Source.Core;
using Source.Core.Feature;
using Source.Core.Teasers;
using Source.Features.FeatureBar.Components;
using Tests.Core;

namespace Tests.Framework;

public class TeaserTests
{
    private sealed class Pond() : BaseFeature<Pond>("pond")
    {
        public bool HasFish { get; set; } = true;

        protected override Task InitializeAsync() => Task.CompletedTask;

        /// <summary>
        /// The condition belongs to the lobby teaser alone; the bar and big teasers stay whatever
        /// HasFish says.
        /// </summary>
        public override List<Teaser> GetLobbyTeaser() => CreateTeaserList(TeaserType.Lobby, "pond/tile", condition: () => HasFish);
        public override List<Teaser> GetBarTeaser() => CreateTeaserList(TeaserType.Bar, "pond/tile");
        public override List<Teaser> GetBigTeaser() => CreateTeaserList(TeaserType.Big, "pond/tile", priority: 5);
    }

    private static ClientWorld Start(out Pond pond)
    {
        var world = new ClientWorld(new Dictionary<string, string> { ["pond/tile"] = """<template><box name="tile" /></template>""" })
        {
            Features = { typeof(Pond) }, Mode = StartUp.Mode.AwakeAfterStartup,
        };
        ClientWorld.Start();
        ClientWorld.RunUntilStarted();
        pond = Pond.Instance;
        // Comes after the start, when the feature's Instance exists. The caller has to dispose the
        // returned world.
        pond.AddTeaser();
        return world;
    }

    [Fact]
    public void TeasersStandInTheConfiguredOrderWhileTheirConditionsHold()
    {
        using var world = Start(out var pond);
        var teasers = App.Instance.Teasers;
        App.Instance.PriorityConfig.lobbyTeaser = ["pond"];
        // The lobby teaser gets its place in the configured list, 0. The big one keeps the 5 it
        // was made with, and the bar one, with neither, gets 100.
        Assert.Equal([0, 100, 5], new[] { TeaserType.Lobby, TeaserType.Bar, TeaserType.Big }.Select(type => teasers.GetTeaser(type).Single().Priority));
        pond.HasFish = false;
        // GetTeaser leaves out a teaser whose condition fails, but CountTeaser still counts it,
        // hence 0 and 1. Pond has nothing for the tabs.
        Assert.Equal((0, 1, 0), (teasers.GetTeaser(TeaserType.Lobby).Count, teasers.CountTeaser(TeaserType.Lobby), teasers.CountTeaser(TeaserType.Tab)));
    }

    [Fact]
    public void AFeatureThatLeavesTakesItsTilesAlong()
    {
        using var world = Start(out var pond);
        var story = "";
        // Subscribed first, so "left " is only written if one failing listener doesn't keep the
        // next from being told.
        App.Instance.Teasers.Removed += _ => throw new InvalidOperationException("A broken list.");
        App.Instance.Teasers.Removed += _ => story += "left ";
        Teaser shown = pond.GetBarTeaser()[0], late = pond.GetBarTeaser()[0];
        shown.Removed += () => story += "gone ";
        SceneObject? tile = null;
        shown.Load(loaded => tile = loaded);
        ClientWorld.RunUntil(() => tile != null);

        // Known templates are there at once; then the tile is the caller's.
        late.Load(loaded => loaded.Destroy());
        pond.RemoveTeaser();
        // A teaser that has been removed must not deliver a tile any more; the frames after this
        // give a late one time to show up.
        shown.Load(_ => story += "too late ");
        for (int i = 0; i < 20; i++) ClientWorld.RunFrame();
        Assert.Equal("gone left ", story);
        // One tile remains: the one handed to the caller. Removing the teaser doesn't destroy it,
        // and no further one was made.
        Assert.Single(Scene.Loaded.SelectMany(scene => scene.Roots), root => root.Name == tile!.Name);
    }

    /// <summary>They may have put their texts together themselves.</summary>
    [Fact]
    public void TilesAreMadeAnewInAnotherLanguage()
    {
        using var world = Start(out var pond);
        // Pond was added in Start, before this list listens, so it can only get in by being added
        // again.
        var made = new List<BaseTeaserable>();
        App.Instance.Teasers.Added += made.Add;
        Source.Core.Localization.LocalizationManager.ChangeLanguage("de_DE");
        ClientWorld.RunUntil(() => made.Contains(pond));
    }

    [Fact]
    public void AFeatureDoesNotKeepTheClosedScreenThatShowedIt()
    {
        using var world = Start(out _);
        App.Instance.PriorityConfig.barTeaser = [new() { name = "shelf", fillFeatures = true }];
        // The slot lives only inside the local function. A variable in this method could keep it
        // alive through the collection and fail the test for no reason.
        var shelf = ShowAndClose();
        GC.Collect();
        Assert.False(shelf.IsAlive);

        static WeakReference ShowAndClose()
        {
            var shelf = new SceneObject("shelf");
            shelf.AddComponent<TeaserSlot>().PriorityBarTeaserSelect = "shelf";
            // Switched off and on so that the slot becomes active once more, now with the name of
            // its shelf set.
            shelf.SetActive(false);
            shelf.SetActive(true);
            ClientWorld.RunUntil(() => shelf.Children.Count == 1);
            shelf.Destroy();
            ClientWorld.RunFrame();
            return new WeakReference(shelf);
        }
    }
}
