/*
 * Opens the help popups of five running events together, and checks that they stay until a
 * heartbeat arrives that names none of these events.
 */
using Source.Core;
using Tests.Core;

namespace Tests.Features;

public class EventHelpTests
{
    /// <summary>Its button would lead to a game without the event.</summary>
    [Fact]
    public void TheHelpClosesWithItsEvent()
    {
        using var world = new PlayerWorld(level: 20, typeof(Source.Events.PenthouseParty.Event), typeof(Source.Events.BlitzBingo.BlitzBingoEvent), typeof(Source.Events.RichSpoils.Event), typeof(Source.Events.TreasureQuest.Event),
            typeof(Source.Events.Derby.Event));
        PlayerWorld.RunUntil(() => App.Instance.Features.All(feature => feature.IsActive));
        string[] helps = ["penthouseparty/scenes/infolayer", "blitzbingo/scenes/help", "richspoils/scenes/infoscene", "treasurequest/scenes/infolayer", "derby/scenes/helpscene"];
        foreach (var help in helps) App.Instance.Scenes.ShowPopupScene(help);
        // Five entries are not enough, as one may still be null or without a loader; each must
        // have loaded and got its place in the order.
        PlayerWorld.RunUntil(() => App.Instance.Scenes.CurrentPopupScenes is { Count: 5 } open && open.TrueForAll(help => help?.Loader is { OrderIndex: > 0 }));
        // Two seconds in which no popup may close by itself, so that the closing below is owed to
        // the heartbeat.
        for (int i = 0; i < 20; i++) ClientWorld.RunFrame(0.1);
        Assert.Equal(helps.Length, App.Instance.Scenes.CurrentPopupScenes.Count);

        HeartbeatTests.Beat(world.Client, "\"nothing\":0");
        PlayerWorld.RunUntil(() => !App.Instance.Scenes.IsPopUpVisible());
    }
}
