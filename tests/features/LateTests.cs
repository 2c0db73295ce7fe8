/*
 * Loads all features of the app at once and runs every jump of the level road and every app
 * command, since these links go by name and a wrong one shows only when it is followed.
 */
using Source.Core;
using Tests.Core;
using Commands = Source.Features.AppCmdActions.Feature;
using Road = Source.Features.LevelRoadmap.Feature;

namespace Tests.Features;

public class LateTests
{
    /// <summary>The compiler does not see them.</summary>
    [Fact]
    public void Every_feature_that_links_and_the_road_of_the_levels_name_is_there()
    {
        using var world = ClientWorld.WithFeatures([.. AppScene.Features]);
        Assert.All(Road.Jumps, jump => Assert.True(Road.CanOpen(jump.Key), jump.Key));
        foreach (var slug in Road.Jumps.Keys) Road.Instance.OpenFeatureBySlug(slug);
        foreach (var command in Commands.Instance.Actions.Values) command("");
        // A line with these words in the log betrays a link that led nowhere.
        Assert.DoesNotContain(world.Lines, line => line.Contains("Would call"));
        Assert.True(Source.Events.PlusCalendar.Event.Instance.IsActive, "Its commands did nothing.");
    }
}
