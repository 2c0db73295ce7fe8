using System.Numerics;

namespace Engine;

/// <summary>A tween of one value, from where it stands or from a set start.</summary>
public abstract class Tween<T> : Tween
{
    private protected T Start = default!, Goal = default!;
    private protected bool HasStart, IsRelative, IsWhole;

    /// <summary>Sets where it starts and puts the target there at once, even before a delay.</summary>
    public Tween<T> From(T start)
    {
        StartAt(start);
        Set(start);
        return this;
    }

    /// <summary>Sets where it starts; the target goes there when it is played.</summary>
    internal Tween<T> StartAt(T start)
    {
        (Start, HasStart) = (start, true);
        return this;
    }

    private protected override void ShowStart()
    {
        if (HasStart) Set(Start);
    }

    /// <summary>The end counts from the start.</summary>
    public Tween<T> Relative()
    {
        IsRelative = true;
        return this;
    }

    /// <summary>Only whole numbers, so that nothing stands between two pixels.</summary>
    public Tween<T> Whole()
    {
        IsWhole = true;
        return this;
    }

    private protected abstract void Set(T value);
}

/// <summary>How values of a type are mixed.</summary>
internal interface IMix<T>
{
    static abstract T Mix(T from, T to, float progress);
    static abstract T Add(T value, T more);
    static abstract T Round(T value);
}

internal readonly struct Mixing : IMix<float>, IMix<double>, IMix<long>, IMix<Vector2>, IMix<Vector3>, IMix<Color>
{
    public static float Mix(float from, float to, float progress) => from + (to - from) * progress;
    public static double Mix(double from, double to, float progress) => from + (to - from) * progress;
    public static long Mix(long from, long to, float progress) => progress == 1 ? to : from + (long)((to - (double)from) * progress);
    public static Vector2 Mix(Vector2 from, Vector2 to, float progress) => from + (to - from) * progress;
    public static Vector3 Mix(Vector3 from, Vector3 to, float progress) => from + (to - from) * progress;
    public static Color Mix(Color from, Color to, float progress) => Color.Lerp(from, to, progress);

    public static float Add(float value, float more) => value + more;
    public static double Add(double value, double more) => value + more;
    public static long Add(long value, long more) => value + more;
    public static Vector2 Add(Vector2 value, Vector2 more) => value + more;
    public static Vector3 Add(Vector3 value, Vector3 more) => value + more;
    public static Color Add(Color value, Color more) => new(value.R + more.R, value.G + more.G, value.B + more.B, value.A + more.A);

    public static float Round(float value) => MathF.Round(value);
    public static double Round(double value) => Math.Round(value);
    public static long Round(long value) => value;
    public static Vector2 Round(Vector2 value) => Vector2.Round(value);
    public static Vector3 Round(Vector3 value) => Vector3.Round(value);
    public static Color Round(Color value) => value;
}

/// <param name="holder">Handed to <paramref name="get"/> and <paramref name="set"/>, so that these need no closure.</param>
internal sealed class ValueTween<T, TMix>(object holder, Func<object, T>? get, Action<object, T> set) : Tween<T>
    where TMix : struct, IMix<T>
{
    /// <summary>To an end, from where the target stands when it begins.</summary>
    public static Tween<T> To(object target, Func<object, T> get, Action<object, T> set, T end, double seconds) =>
        TweenList.Add(new ValueTween<T, TMix>(target, get, set) { Target = target, Goal = end, Duration = seconds });

    /// <summary>Between two numbers that belong to nobody.</summary>
    public static Tween<T> Between(T start, T end, double seconds, Action<T> step) =>
        TweenList.Add(new ValueTween<T, TMix>(step, null, static (step, value) => ((Action<T>)step)(value))
        {
            Start = start, HasStart = true, Goal = end, Duration = seconds,
        });

    private protected override void Set(T value) => set(holder, value);

    private protected override void Capture()
    {
        if (!HasStart) Start = get!(holder);
        if (IsRelative) Goal = TMix.Add(Start, Goal);
    }

    private protected override void Apply(float progress)
    {
        var value = TMix.Mix(Start, Goal, progress);
        set(holder, IsWhole ? TMix.Round(value) : value);
    }
}
