/*
 * Turns progress into eased progress with pure formulas that keep no state. Callers come in
 * through At, which works out the value itself or hands it to Power, Back or Bounce. Apart from
 * Linear, an Out form is its In form mirrored, 1 - In(1 - t), and an InOut form squeezes both into
 * halves that meet at 0.5.
 */
namespace Engine;

/// <summary>The 31 ways to get from a start to an end. Out-quad is the default everywhere.</summary>
public enum Ease
{
    /// <summary>
    /// OutQuad has to stay first: value 0 is what a Tween holds whose Ease was never set.
    /// </summary>
    OutQuad, InQuad, InOutQuad, Linear,
    InCubic, OutCubic, InOutCubic,
    InQuart, OutQuart, InOutQuart,
    InQuint, OutQuint, InOutQuint,
    InSine, OutSine, InOutSine,
    /// <summary>
    /// The bare power gives 1/1024 instead of 0 at the start, so At answers the exact ends itself.
    /// </summary>
    InExpo, OutExpo, InOutExpo,
    /// <summary>
    /// Past 1 InCirc yields NaN: at 1.1 it takes the root of -0.21. Curve.At clamps its input
    /// first.
    /// </summary>
    InCirc, OutCirc, InOutCirc,
    InElastic, OutElastic, InOutElastic,
    InBack, OutBack, InOutBack,
    InBounce, OutBounce, InOutBounce,
}

public static class EaseExtensions
{
    /// <summary>
    /// ElasticTurn is 13 quarter turns, where the sine is 1, so InElastic ends on 1.
    /// </summary>
    private const float HalfPi = MathF.PI / 2, ElasticTurn = 13 * MathF.PI / 2;

    /// <summary>The eased progress at a progress from 0 to 1; values outside go on along the formula.</summary>
    public static float At(this Ease ease, float t) => ease switch
    {
        Ease.Linear => t,
        Ease.InQuad => t * t,
        Ease.OutQuad => (2 - t) * t,
        Ease.InOutQuad => t < 0.5f ? 2 * t * t : (4 - 2 * t) * t - 1,
        Ease.InCubic => t * t * t,
        Ease.OutCubic => Power(t - 1, 3) + 1,
        Ease.InOutCubic => t < 0.5f ? 4 * t * t * t : (t - 1) * (2 * t - 2) * (2 * t - 2) + 1,
        Ease.InQuart => Power(t, 4),
        Ease.OutQuart => 1 - Power(t - 1, 4),
        Ease.InOutQuart => t < 0.5f ? 8 * Power(t, 4) : 1 - 8 * Power(t - 1, 4),
        Ease.InQuint => Power(t, 5),
        Ease.OutQuint => Power(t - 1, 5) + 1,
        Ease.InOutQuint => t < 0.5f ? 16 * Power(t, 5) : 16 * Power(t - 1, 5) + 1,
        Ease.InSine => MathF.Sin((t - 1) * HalfPi) + 1,
        Ease.OutSine => MathF.Sin(t * HalfPi),
        Ease.InOutSine => (MathF.Sin(t * MathF.PI - HalfPi) + 1) / 2,
        Ease.InExpo => t == 0 ? 0 : MathF.Pow(2, 10 * (t - 1)),
        Ease.OutExpo => t == 1 ? 1 : 1 - MathF.Pow(2, -10 * t),
        Ease.InOutExpo => t is 0 or 1 ? t : t < 0.5f ? MathF.Pow(2, 20 * t - 10) / 2 : 1 - MathF.Pow(2, 10 - 20 * t) / 2,
        Ease.InCirc => 1 - MathF.Sqrt(1 - t * t),
        Ease.OutCirc => MathF.Sqrt((2 - t) * t),
        Ease.InOutCirc => t < 0.5f ? (1 - MathF.Sqrt(1 - 4 * t * t)) / 2 : (MathF.Sqrt(-(2 * t - 3) * (2 * t - 1)) + 1) / 2,
        Ease.InElastic => MathF.Sin(ElasticTurn * t) * MathF.Pow(2, 10 * (t - 1)),
        Ease.OutElastic => MathF.Sin(-ElasticTurn * (t + 1)) * MathF.Pow(2, -10 * t) + 1,
        Ease.InOutElastic => t < 0.5f
            ? MathF.Sin(ElasticTurn * 2 * t) * MathF.Pow(2, 10 * (2 * t - 1)) / 2
            : (MathF.Sin(-ElasticTurn * 2 * t) * MathF.Pow(2, -10 * (2 * t - 1)) + 2) / 2,
        Ease.InBack => Back(t),
        Ease.OutBack => 1 - Back(1 - t),
        Ease.InOutBack => t < 0.5f ? Back(2 * t) / 2 : (1 - Back(2 - 2 * t)) / 2 + 0.5f,
        Ease.InBounce => 1 - Bounce(1 - t),
        Ease.OutBounce => Bounce(t),
        Ease.InOutBounce => t < 0.5f ? (1 - Bounce(1 - 2 * t)) / 2 : Bounce(2 * t - 1) / 2 + 0.5f,
        _ => throw new ArgumentOutOfRangeException(nameof(ease), ease, null),
    };

    /// <summary>The height of a ball that falls and bounces three times.</summary>
    public static float Bounce(float t) => t switch
    {
        < 4 / 11f => 121 * t * t / 16,
        < 8 / 11f => 363 / 40f * t * t - 99 / 10f * t + 17 / 5f,
        < 0.9f => 4356 / 361f * t * t - 35442 / 1805f * t + 16061 / 1805f,
        _ => 54 / 5f * t * t - 513 / 25f * t + 268 / 25f,
    };

    /// <summary>
    /// Dips below the start before it rises: 0.5 gives 0.125 - 0.5 = -0.375, which OutBack mirrors
    /// to 1.375.
    /// </summary>
    private static float Back(float t) => t * t * t - t * MathF.Sin(MathF.PI * t);

    /// <summary>
    /// Meant for 3, 4 and 5; any other n also gives the fifth power. Odd powers keep the minus of t
    /// - 1, so OutCubic adds 1 where OutQuart subtracts from 1.
    /// </summary>
    private static float Power(float x, int n)
    {
        float square = x * x;
        return n switch { 3 => square * x, 4 => square * square, _ => square * square * x };
    }
}
