/*
 * Sweeps the curves of Easing.All for both ends and for sudden steps, then compares single curves
 * with known values of their formulas. The theory creates its curve by reflection, so a type named
 * there needs a parameterless constructor.
 */
using Source.Utils;

namespace Tests.Foundation;

public class EasingTests
{
    [Fact]
    public void EveryCurveLeadsFrom0To1WithoutAJump()
    {
        Assert.Equal(31, Easing.All.Length);
        Assert.IsType<InBackEasing>(Easing.All[0]);
        Assert.IsType<OutSinEasing>(Easing.All[^1]);
        foreach (var curve in Easing.All)
        {
            Assert.Equal(0, curve.Calculate(0), 0.001f);
            Assert.Equal(1, curve.Calculate(1), 0.001f);
            // Each step of 0.001 must move the value by less than 0.05, so a curve may be up to
            // fifty times as steep as a straight line. Abs applies the same limit where a curve
            // swings back.
            for (int i = 1; i <= 1000; i++)
            {
                float step = curve.Calculate(i / 1000f) - curve.Calculate((i - 1) / 1000f);
                Assert.True(MathF.Abs(step) < 0.05f, $"{curve.GetType().Name} jumps at {i}");
            }
        }
    }

    /// <summary>
    /// For example, InOutCubic at 0.75 is 1 - 4 * 0.25^3 = 0.9375.
    /// </summary>
    [Theory]
    [InlineData(typeof(InOutQuadEasing), 0.5f, 0.5f)]
    [InlineData(typeof(InQuintEasing), 0.5f, 0.03125f)]
    [InlineData(typeof(OutQuartEasing), 0.5f, 0.9375f)]
    [InlineData(typeof(InOutCubicEasing), 0.75f, 0.9375f)]
    [InlineData(typeof(InSinEasing), 0.5f, 0.2929f)]
    [InlineData(typeof(InOutExpoEasing), 0.25f, 0.015625f)]
    [InlineData(typeof(InCircEasing), 0.6f, 0.2f)]
    [InlineData(typeof(InBackEasing), 0.53f, -0.379f)]
    [InlineData(typeof(InOutBackEasing), 0.265f, -0.1896f)]
    [InlineData(typeof(OutElasticEasing), 0.14f, 1.367f)]
    [InlineData(typeof(OutBounceEasing), 0.36363637f, 1)]
    [InlineData(typeof(OutBounceEasing), 0.54545456f, 0.7f)]
    public void KnownPoints(Type curve, float time, float expected) =>
        Assert.Equal(expected, ((IEasing)Activator.CreateInstance(curve)!).Calculate(time), 0.005f);
}
