using static System.MathF;
using static Source.Utils.Easing;

namespace Source.Utils;

/// <summary>A curve from the progress of an animation (0 to 1) to its eased progress.</summary>
public interface IEasing
{
    float Calculate(float t);
}

/// <summary>All curves, sorted by name.</summary>
public static class Easing
{
    internal const float HalfPi = PI / 2;

    /// <summary>How far the elastic curves swing.</summary>
    internal const float Swing = 13 * HalfPi;

    public static readonly IEasing[] All = typeof(IEasing).Assembly.GetTypes()
        .Where(type => type.IsClass && type.IsAssignableTo(typeof(IEasing)))
        .OrderBy(type => type.Name, StringComparer.Ordinal)
        .Select(type => (IEasing)Activator.CreateInstance(type)!)
        .ToArray();

    internal static float InBack(float t) => t * t * t - t * Sin(t * PI);
}

public static class EeasingExtensions
{
    public static float Calculate(this IEasing easing, float start, float target, float time) => start + (target - start) * easing.Calculate(time);
}

public sealed class LinearEasing : IEasing
{
    public float Calculate(float t) => t;
}

public sealed class InQuadEasing : IEasing
{
    public float Calculate(float t) => t * t;
}

public sealed class OutQuadEasing : IEasing
{
    public float Calculate(float t) => (2 - t) * t;
}

public sealed class InOutQuadEasing : IEasing
{
    public float Calculate(float t) => t < 0.5f ? 2 * t * t : (4 - 2 * t) * t - 1;
}

public sealed class InCubicEasing : IEasing
{
    public float Calculate(float t) => t * t * t;
}

public sealed class OutCubicEasing : IEasing
{
    public float Calculate(float t) => Pow(t - 1, 3) + 1;
}

public sealed class InOutCubicEasing : IEasing
{
    public float Calculate(float t) => t < 0.5f ? 4 * t * t * t : 4 * Pow(t - 1, 3) + 1;
}

public sealed class InQuartEasing : IEasing
{
    public float Calculate(float t) => Pow(t, 4);
}

public sealed class OutQuartEasing : IEasing
{
    public float Calculate(float t) => 1 - Pow(t - 1, 4);
}

public sealed class InOutQuartEasing : IEasing
{
    public float Calculate(float t) => t < 0.5f ? 8 * Pow(t, 4) : 1 - 8 * Pow(t - 1, 4);
}

public sealed class InQuintEasing : IEasing
{
    public float Calculate(float t) => Pow(t, 5);
}

public sealed class OutQuintEasing : IEasing
{
    public float Calculate(float t) => Pow(t - 1, 5) + 1;
}

public sealed class InOutQuintEasing : IEasing
{
    public float Calculate(float t) => t < 0.5f ? 16 * Pow(t, 5) : 16 * Pow(t - 1, 5) + 1;
}

public sealed class InSinEasing : IEasing
{
    public float Calculate(float t) => Sin((t - 1) * HalfPi) + 1;
}

public sealed class OutSinEasing : IEasing
{
    public float Calculate(float t) => Sin(t * HalfPi);
}

public sealed class InOutSinEasing : IEasing
{
    public float Calculate(float t) => (Sin(t * PI - HalfPi) + 1) / 2;
}

public sealed class InExpoEasing : IEasing
{
    public float Calculate(float t) => t == 0 ? 0 : Pow(2, 10 * (t - 1));
}

public sealed class OutExpoEasing : IEasing
{
    public float Calculate(float t) => t == 1 ? 1 : 1 - Pow(2, -10 * t);
}

public sealed class InOutExpoEasing : IEasing
{
    public float Calculate(float t) => t is 0 or 1 ? t : t < 0.5f ? Pow(2, 20 * t - 10) / 2 : 1 - Pow(2, 10 - 20 * t) / 2;
}

public sealed class InCircEasing : IEasing
{
    public float Calculate(float t) => 1 - Sqrt(1 - t * t);
}

public sealed class OutCircEasing : IEasing
{
    public float Calculate(float t) => Sqrt((2 - t) * t);
}

public sealed class InOutCircEasing : IEasing
{
    public float Calculate(float t) => t < 0.5f ? (1 - Sqrt(1 - 4 * t * t)) / 2 : (Sqrt(-(2 * t - 3) * (2 * t - 1)) + 1) / 2;
}

public sealed class InElasticEasing : IEasing
{
    public float Calculate(float t) => Sin(Swing * t) * Pow(2, 10 * (t - 1));
}

public sealed class OutElasticEasing : IEasing
{
    public float Calculate(float t) => Sin(-Swing * (t + 1)) * Pow(2, -10 * t) + 1;
}

public sealed class InOutElasticEasing : IEasing
{
    public float Calculate(float t) => t < 0.5f
        ? Sin(Swing * 2 * t) * Pow(2, 10 * (2 * t - 1)) / 2
        : (Sin(-Swing * 2 * t) * Pow(2, -10 * (2 * t - 1)) + 2) / 2;
}

public sealed class InBackEasing : IEasing
{
    public float Calculate(float t) => InBack(t);
}

public sealed class OutBackEasing : IEasing
{
    public float Calculate(float t) => 1 - InBack(1 - t);
}

public sealed class InOutBackEasing : IEasing
{
    public float Calculate(float t) => t < 0.5f ? InBack(2 * t) / 2 : 1 - InBack(2 - 2 * t) / 2;
}

public sealed class InBounceEasing : IEasing
{
    public float Calculate(float t) => 1 - GetBounce(1 - t);

    /// <summary>Four hops, each lower than the one before.</summary>
    public static float GetBounce(float t) => t switch
    {
        < 4 / 11f => 121 * t * t / 16,
        < 8 / 11f => 363 / 40f * t * t - 99 / 10f * t + 17 / 5f,
        < 9 / 10f => 4356 / 361f * t * t - 35442 / 1805f * t + 16061 / 1805f,
        _ => 54 / 5f * t * t - 513 / 25f * t + 268 / 25f,
    };
}

public sealed class OutBounceEasing : IEasing
{
    public float Calculate(float t) => InBounceEasing.GetBounce(t);
}

public sealed class InOutBounceEasing : IEasing
{
    public float Calculate(float t) => t < 0.5f ? (1 - InBounceEasing.GetBounce(1 - 2 * t)) / 2 : (InBounceEasing.GetBounce(2 * t - 1) + 1) / 2;
}
