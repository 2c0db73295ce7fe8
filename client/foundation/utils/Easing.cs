/*
 * Turns the progress of an animation into eased progress, with one class per curve. Each class
 * only hands its own Ease value to NamedEasing, which asks the engine for the result. Easing.All
 * finds the classes by reflection, so a new curve joins the list by being declared, and the
 * extension method stretches a curve over a range of values.
 */
namespace Source.Utils;

/// <summary>A curve from the progress of an animation (0 to 1) to its eased progress.</summary>
public interface IEasing
{
    float Calculate(float time);
}

/// <summary>All curves, sorted by name.</summary>
public static class Easing
{
    /// <summary>
    /// Built once, when the class is first used. Ordinal order puts LinearEasing between the In and
    /// the Out curves; a new or renamed class shifts the indices of those after it.
    /// </summary>
    public static readonly IEasing[] All = typeof(IEasing).Assembly.GetTypes()
        .Where(type => type.IsAssignableTo(typeof(IEasing)) && !type.IsAbstract)
        .OrderBy(type => type.Name, StringComparer.Ordinal)
        .Select(type => (IEasing)Activator.CreateInstance(type)!)
        .ToArray();
}

public static class EeasingExtensions
{
    /// <summary>
    /// From 10 to 20 with an eased progress of 0.25 this gives 12.5. Nothing is clamped, so a curve
    /// that leaves 0 to 1 also leaves the range.
    /// </summary>
    public static float Calculate(this IEasing easing, float start, float target, float time) =>
        start + (target - start) * easing.Calculate(time);
}

/// <summary>A curve by its own name; the engine knows the formulas.</summary>
public abstract class NamedEasing(Ease ease) : IEasing
{
    public float Calculate(float time) => ease.At(time);
}

/// <summary>
/// The empty parentheses give each curve the public constructor without parameters that
/// Activator.CreateInstance needs.
/// </summary>
public sealed class LinearEasing() : NamedEasing(Ease.Linear);

public sealed class InQuadEasing() : NamedEasing(Ease.InQuad);
public sealed class OutQuadEasing() : NamedEasing(Ease.OutQuad);
public sealed class InOutQuadEasing() : NamedEasing(Ease.InOutQuad);

public sealed class InCubicEasing() : NamedEasing(Ease.InCubic);
public sealed class OutCubicEasing() : NamedEasing(Ease.OutCubic);
public sealed class InOutCubicEasing() : NamedEasing(Ease.InOutCubic);

public sealed class InQuartEasing() : NamedEasing(Ease.InQuart);
public sealed class OutQuartEasing() : NamedEasing(Ease.OutQuart);
public sealed class InOutQuartEasing() : NamedEasing(Ease.InOutQuart);

public sealed class InQuintEasing() : NamedEasing(Ease.InQuint);
public sealed class OutQuintEasing() : NamedEasing(Ease.OutQuint);
public sealed class InOutQuintEasing() : NamedEasing(Ease.InOutQuint);

/// <summary>
/// Sorted under Sin, the class name, not under the engine's Sine.
/// </summary>
public sealed class InSinEasing() : NamedEasing(Ease.InSine);
public sealed class OutSinEasing() : NamedEasing(Ease.OutSine);
public sealed class InOutSinEasing() : NamedEasing(Ease.InOutSine);

public sealed class InExpoEasing() : NamedEasing(Ease.InExpo);
public sealed class OutExpoEasing() : NamedEasing(Ease.OutExpo);
public sealed class InOutExpoEasing() : NamedEasing(Ease.InOutExpo);

public sealed class InCircEasing() : NamedEasing(Ease.InCirc);
public sealed class OutCircEasing() : NamedEasing(Ease.OutCirc);
public sealed class InOutCircEasing() : NamedEasing(Ease.InOutCirc);

public sealed class InElasticEasing() : NamedEasing(Ease.InElastic);
public sealed class OutElasticEasing() : NamedEasing(Ease.OutElastic);
public sealed class InOutElasticEasing() : NamedEasing(Ease.InOutElastic);

/// <summary>
/// Back curves, like elastic ones, overshoot, so interpolated values can pass start or target for a
/// while.
/// </summary>
public sealed class InBackEasing() : NamedEasing(Ease.InBack);
public sealed class OutBackEasing() : NamedEasing(Ease.OutBack);
public sealed class InOutBackEasing() : NamedEasing(Ease.InOutBack);

public sealed class InBounceEasing() : NamedEasing(Ease.InBounce);
public sealed class OutBounceEasing() : NamedEasing(Ease.OutBounce);
public sealed class InOutBounceEasing() : NamedEasing(Ease.InOutBounce);
