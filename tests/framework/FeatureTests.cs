/*
 * Checks how features and events start, stop and show teasers as the player's level, the remote
 * settings and the heartbeat change. Garden and Race are small subclasses that record what the
 * base classes call and throw on purpose, so the tests also show that one failure does not stop
 * the rest. Add places such a component below the app's own object, a faked heartbeat or a new
 * level drives it, and Count reads the teasers that result.
 */
using Engine;
using Newtonsoft.Json.Linq;
using Source.Core;
using Source.Core.Feature;
using Source.Core.Teasers;
using Source.Network.Endpoints.Heartbeat.Response;
using Tests.Core;

namespace Tests.Framework;

public class FeatureTests
{
    /// <summary>
    /// The levels 3 and 5 are only fallbacks: a heartbeat that lists the feature replaces them, and
    /// one without a list brings them back.
    /// </summary>
    private sealed class Garden() : BaseFeature<Garden>("garden", activateLevel: 3, unlockLevel: 5)
    {
        public int Beginnings { get; private set; }
        public bool IsDry { get; set; }

        protected override async Task InitializeAsync()
        {
            Beginnings++;
            AddTeaser();
            // The yield lets the method return its task first, so the exception comes later from a
            // continuation, where no caller is left on the stack to catch it.
            await Task.Yield();
            if (IsDry) throw new InvalidOperationException("No water.");
        }

        /// <summary>
        /// The tab teaser counts only once the feature is unlocked, while the lobby teaser already
        /// counts when it is active.
        /// </summary>
        public override List<Teaser> GetTabTeaser() => CreateTeaserList(TeaserType.Tab, "garden/tab");
        public override List<Teaser> GetLobbyTeaser() => CreateTeaserList(TeaserType.Lobby, "garden/lobby");
    }

    private sealed class Race() : BaseEvent<Race>("race")
    {
        public string Story { get; set; } = "";

        /// <summary>
        /// The slug "odd" stands for an entry that cannot be read; the search must go on to the
        /// entry after it.
        /// </summary>
        protected override bool IsEvent(EventConfigResponseData responseData) =>
            responseData.Slug == "odd" ? throw new FormatException() : responseData.EventType == "race";

        protected override void Activate(bool addTeaserable)
        {
            Story += $"+{EventSlug}";
            base.Activate(addTeaserable);
        }

        protected override void Deactivate()
        {
            // The slug is noted before the base call, so the story names the event that is ending.
            // The exception afterwards must not keep the next event from being activated.
            Story += $"-{EventSlug}";
            base.Deactivate();
            throw new InvalidOperationException();
        }

        public override List<Teaser> GetBarTeaser() => CreateTeaserList(TeaserType.Bar, "race/bar");
        public override List<Teaser> GetGameTeaser() => CreateTeaserList(TeaserType.Game, "race/game");
    }

    private static T Add<T>() where T : Component, new() => new SceneObject("Place", App.Instance.SceneObject).AddComponent<T>();

    private static int Count(TeaserType type) => App.Instance.Teasers.GetTeaser(type).Count;

    [Fact]
    public void AFeatureBeginsOnceAtItsLevelAndIsUnlockedLater()
    {
        using var world = new ClientWorld();
        ClientWorld.SignIn();
        HeartbeatTests.Beat(world, """ "featureList":{"garden":{"unlockLevel":10,"flagLevel":15}} """);
        var user = App.Instance.Data.User;
        var garden = Add<Garden>();
        int updates = 0;
        garden.Updated += _ => updates++;
        user.Level = 9;
        // Level 9 is below the 10 from the heartbeat, so nothing begins, yet one update is still
        // reported.
        _ = garden.InitializeOnStartUpAsync();
        ClientWorld.RunFrame();
        Assert.Equal((10, 15, false, 0, 1), (garden.ActivateLevel, garden.UnlockLevel, garden.IsActive, garden.Beginnings, updates));

        garden.IsDry = true;
        // Two level changes and SetDirty within one frame lead to one further update and one
        // beginning.
        user.Level = 10;
        user.Level = 11;
        garden.SetDirty();
        ClientWorld.RunFrame();
        Assert.Equal((true, false, 1, 2), (garden.IsActive, garden.IsUnlocked, garden.Beginnings, updates));
        Assert.Equal((1, 0), (Count(TeaserType.Lobby), Count(TeaserType.Tab)));
        ClientWorld.RunUntil(() => world.Lines.Exists(line => line.Contains("No water.")));

        // Level 16 passes the unlock level of 15 and adds the tab teaser. The feature does not
        // begin again, although its first beginning failed.
        user.Level = 16;
        Assert.Equal((1, 1, 1), (Count(TeaserType.Lobby), Count(TeaserType.Tab), garden.Beginnings));
        HeartbeatTests.Beat(world, "\"nothing\":0");
        Assert.Equal((3, 5), (garden.ActivateLevel, garden.UnlockLevel));
    }

    /// <summary>
    /// A priority of -1 means that none was set. Version 1.0 is accepted and 1.0.1 refused, so the
    /// client's own version lies between them; a minimum that is no version at all does not switch
    /// the feature off.
    /// </summary>
    [Theory]
    [InlineData("{}", true, -1)]
    [InlineData("""{"deactivated":true}""", false, -1)]
    [InlineData("""{"min-version":"1.0.1"}""", false, -1)]
    [InlineData("""{"min-version":"1.0","priority":7}""", true, 7)]
    [InlineData("""{"min-version":"soon"}""", true, -1)]
    public void TheBackendSwitchesAndOrdersFeatures(string settings, bool isEnabled, int priority)
    {
        using var world = new ClientWorld();
        App.Instance.Data.RemoteConfig.ParseRemoteSettings(new() { ["features"] = new JObject { ["garden"] = JObject.Parse(settings) } });
        var garden = Add<Garden>();
        garden.AddTeaser();
        Assert.Equal((isEnabled, priority, isEnabled ? 1 : 0), (garden.IsEnabled, garden.RemotePriority, Count(TeaserType.Lobby)));

        // A second component of the same feature does not count as alive, and the first one stays
        // the instance.
        Assert.False(Add<Garden>().IsAlive());
        Assert.Same(garden, Garden.Instance);
        garden.SceneObject.SetActive(false);
        Assert.False(garden.IsEnabled);
    }

    [Fact]
    public void AnEventFollowsItsEntryInTheHeartbeat()
    {
        using var world = new ClientWorld();
        ClientWorld.SignIn();
        var race = Add<Race>();
        _ = race.InitializeOnStartUpAsync();
        string Entry(string slug, int end, string teasers = "{}") =>
            $$"""{"slug":"{{slug}}","event_type":"race","sub_type":"","start":1,"end":{{end}},"outputData":{"minVersion":"1.0.0","lap":3},"settings":{},"mobileTeasers":{{teasers}}}""";
        // The rows build on each other, since each heartbeat meets the event left by the one
        // before. Of two fitting entries the first is taken. A new slug with the same end and
        // teasers is still the same event, so the third row ends it as "a". The fourth row keeps
        // slug and end but changes the teasers, which makes the event stop and start again. A
        // teaser setting of false or 0 hides the teaser; an empty object or no setting leaves it
        // visible.
        foreach (var (events, story, bar, game) in new[]
        {
            (Entry("a", 5) + "," + Entry("b", 5), "+a", 1, 1),
            (Entry("renamed", 5), "", 1, 1),
            (Entry("odd", 5) + "," + Entry("c", 6, """{"barteaser":false,"gameteaser":{}}"""), "-a+c", 0, 1),
            (Entry("c", 6, """{"barteaser":true,"gameteaser":0}"""), "-c+c", 1, 0),
            ("", "-c", 0, 0),
        })
        {
            // Emptied for each row, so the story holds only what this heartbeat caused.
            race.Story = "";
            HeartbeatTests.Beat(world, $"\"events\":[{events}]");
            Assert.Equal((story, bar, game), (race.Story, Count(TeaserType.Bar), Count(TeaserType.Game)));
            Assert.Equal(events == "" ? 0 : 3, (int?)race.OutputData["lap"] ?? 0);
        }
        Assert.False(race.IsActive);
    }

    /// <summary>His clock says that it is over: no button waits for the usual heartbeat to say so, too.</summary>
    [Fact]
    public void AnEventIsAskedForAtItsEnd()
    {
        using var world = new ClientWorld();
        ClientWorld.SignIn();
        var race = Add<Race>();
        _ = race.InitializeOnStartUpAsync();
        long end = world.Clock.GetUtcNow().ToUnixTimeSeconds() + 20;
        HeartbeatTests.Beat(world, $$"""
            "events":[{"slug":"a","event_type":"race","sub_type":"","start":1,"end":{{end}},"outputData":{"minVersion":"1.0.0"},"settings":{},"mobileTeasers":{} }]
            """);
        Assert.True(race.IsActive);
        world.Backend.Faults.Clear();
        // Clock and frames advance separately: the clock jumps two seconds past the end, which
        // lies 20 seconds ahead, and then 220 frames of 0.1 seconds let as much frame time pass.
        world.Clock.Advance(TimeSpan.FromSeconds(22));
        for (int i = 0; i < 220; i++) ClientWorld.RunFrame(0.1);
        ClientWorld.RunUntil(() => !race.IsActive, 0);
    }
}
