/*
 * Checks the easing functions and the free curve by sampling them: ends and steadiness for each
 * Ease, known points for some, and order and limits for Curve.
 */
using System.Numerics;
using Engine;

namespace Tests.Tweens;

public class EaseTests
{
    [Fact]
    public void EveryCurveRunsFromZeroToOneWithoutJumps()
    {
        // A new Ease fails here until the number is raised, a reminder to add known points for it.
        Assert.Equal(31, Enum.GetValues<Ease>().Length);
        foreach (var ease in Enum.GetValues<Ease>())
        {
            Assert.Equal(0, ease.At(0), 0.001);
            Assert.Equal(1, ease.At(1), 0.001);
            // The limit leaves room for steep curves: OutCirc climbs about 0.045 in its first
            // thousandth.
            for (float t = 0; t < 0.999f; t += 0.001f)
                Assert.True(Math.Abs(ease.At(t + 0.001f) - ease.At(t)) < 0.08, $"{ease} jumps at {t}");
        }
    }

    /// <summary>
    /// InOutCubic at 0.75, for example, is 1 - 0.5³ / 2 = 0.9375.
    /// </summary>
    [Theory]
    [InlineData(Ease.InOutQuad, 0.5f, 0.5f)]
    [InlineData(Ease.InOutCubic, 0.75f, 0.9375f)]
    [InlineData(Ease.OutQuart, 0.5f, 0.9375f)]
    [InlineData(Ease.InOutQuint, 0.25f, 0.015625f)]
    [InlineData(Ease.InOutSine, 0.25f, 0.146447f)]
    [InlineData(Ease.InExpo, 0.5f, 0.03125f)]
    [InlineData(Ease.OutCirc, 0.5f, 0.866025f)]
    [InlineData(Ease.InOutCirc, 0.75f, 0.933013f)]
    [InlineData(Ease.OutBounce, 4 / 11f, 1f)]
    [InlineData(Ease.OutBounce, 6 / 11f, 0.7f)]
    [InlineData(Ease.InBack, 0.53f, -0.38f)]
    [InlineData(Ease.OutElastic, 0.14f, 1.36f)]
    public void CurvesPassThroughKnownPoints(Ease ease, float t, float expected) => Assert.Equal(expected, ease.At(t), 0.006);

    [Fact]
    public void AFreeCurvePassesItsPointsAndStaysBetweenThem()
    {
        var curve = new Curve(new Vector2(1, 0), new Vector2(0, 0), new Vector2(0.5f, 2));
        // The points are given out of order, and times before the first or after the last get the
        // value at that end.
        Assert.Equal([0, 0, 2, 0, 0], new[] { -1, 0, 0.5f, 1, 9 }.Select(curve.At));
        Assert.All(Enumerable.Range(0, 100), i => Assert.InRange(curve.At(i / 100f), 0, 2));
    }
}
