namespace Source.Utils;

public static partial class TavoUtils
{
    /// <summary>Counts in whole numbers; the last call brings exactly the target.</summary>
    public static Tween TweenBetween(long start, long target, double seconds, Ease ease, Action<long>? callback) =>
        Tween.Count(start, target, seconds, value => callback?.Invoke(value)).SetEase(ease);

    public static Tween TweenBetween(float start, float target, double seconds, Ease ease, Action<float>? callback) =>
        Tween.Count(start, target, seconds, value => callback?.Invoke(value)).SetEase(ease);

    public static Tween NumberStreamEffect(long start, long target, double seconds, Action<long>? callback) =>
        TweenBetween(start, target, seconds, Ease.InQuad, callback);

    /// <summary>Spreads calls over a time, at most one in a frame: fast stretches of the curve may bring fewer.</summary>
    public static Tween WeightedCallbackSequence(int callbackAmount, double seconds, Ease ease, Action callback)
    {
        int calls = 0;
        return Tween.Count(0f, callbackAmount, seconds, value =>
        {
            if (value < calls + 1) return;
            calls++;
            callback();
        }).SetEase(ease);
    }
}
