namespace Engine;

/// <summary>Settings that are written one after the other: box.MoveTo(place, 0.3).SetEase(Ease.OutBack).SetDelay(1).</summary>
public static class TweenSettings
{
    public static T SetEase<T>(this T tween, Ease ease) where T : Tween
    {
        (tween.Ease, tween.Curve) = (ease, null);
        return tween;
    }

    public static T SetEase<T>(this T tween, Curve curve) where T : Tween
    {
        tween.Curve = curve;
        return tween;
    }

    public static T SetDelay<T>(this T tween, double seconds) where T : Tween
    {
        tween.Delay = seconds;
        return tween;
    }

    /// <summary>-1 repeats for ever.</summary>
    public static T SetLoops<T>(this T tween, int loops, LoopKind kind = LoopKind.Restart) where T : Tween
    {
        (tween.Loops, tween.LoopKind) = (loops == 0 ? 1 : loops, kind);
        return tween;
    }

    public static T SetId<T>(this T tween, string id) where T : Tween
    {
        tween.Id = id;
        return tween;
    }

    /// <summary>Gives a number to a component, box or object: it ends with that, and is found by it.</summary>
    public static T SetTarget<T>(this T tween, object target) where T : Tween
    {
        tween.Target = target;
        return tween;
    }

    /// <summary>Runs on while the time scale is 0.</summary>
    public static T SetUnscaled<T>(this T tween, bool unscaled = true) where T : Tween
    {
        tween.IsUnscaled = unscaled;
        return tween;
    }

    /// <summary>Stays usable after its end, to be restarted or played backwards.</summary>
    public static T Keep<T>(this T tween, bool keep = true) where T : Tween
    {
        tween.IsKept = keep;
        return tween;
    }

    /// <summary>After the delay, before its first step.</summary>
    public static T OnStart<T>(this T tween, Action call) where T : Tween
    {
        tween.Started += call;
        return tween;
    }

    public static T OnStep<T>(this T tween, Action call) where T : Tween
    {
        tween.Stepped += call;
        return tween;
    }

    /// <summary>At the end of every loop, the last one included.</summary>
    public static T OnLoop<T>(this T tween, Action call) where T : Tween
    {
        tween.Looped += call;
        return tween;
    }

    public static T OnComplete<T>(this T tween, Action call) where T : Tween
    {
        tween.Completed += call;
        return tween;
    }

    /// <summary>When it ends for good: killed, or complete and not kept. Not when its target was destroyed.</summary>
    public static T OnKill<T>(this T tween, Action call) where T : Tween
    {
        tween.Killed += call;
        return tween;
    }
}
