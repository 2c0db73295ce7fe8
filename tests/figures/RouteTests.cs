/*
 * Checks that a Route is measured by its length and not by the number of its points, both open and
 * closed.
 */
using System.Numerics;
using Engine;
using Tests.Engine;

namespace Tests.Figures;

public class RouteTests : WorldTest
{
    [Fact]
    public void PartsOfTheLengthAreEvenAlthoughThePointsAreNot()
    {
        var route = new SceneObject("route").AddComponent<Route>();
        route.Points = [new(0, 0), new(50, 0), new(150, 0), new(400, 0)];
        Assert.Equal(400, route.Length, 0.1f);
        // A part of 0.1 is x = 40, still before the second point; 0.5 is 200, between the last
        // two.
        foreach (float part in new[] { 0, 0.1f, 0.5f, 0.9f, 1 })
            Assert.Equal(400 * part, route.PointAt(part).X, 0.5f);
        Assert.Equal(0, route.AngleAt(1));
    }

    [Fact]
    public void AClosedRouteGoesRoundAndRound()
    {
        var route = new SceneObject("route").AddComponent<Route>();
        (route.Points, route.Closed) = ([new(100, 0), new(0, 100), new(-100, 0), new(0, -100)], true);
        route.Transform.LocalPosition = new Vector3(5, 0, 0);
        // Whole rounds drop out: 1.25 and -0.75 both mean a quarter, the second point.
        foreach (float part in new[] { 0.25f, 1.25f, -0.75f })
            Assert.True(Vector2.Distance(new Vector2(0, 100), route.PointAt(part)) < 0.1f);
        // World points include the object's place: -100 + 5.
        Assert.True(Vector2.Distance(new Vector2(-95, 0), route.WorldPointAt(0.5f)) < 0.1f);
        // The end of a round is its start, where the route heads straight up.
        Assert.Equal(90, route.AngleAt(1), 1f);
    }
}
