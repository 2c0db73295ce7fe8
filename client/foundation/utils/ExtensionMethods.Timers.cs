using System.Runtime.CompilerServices;

namespace Source.Utils;

public static partial class ExtensionMethods
{
    private sealed record Timer(Routine Routine, Action? Action, string? Id);

    // Kept per owner and only as long as the owner, so that a closed screen leaves nothing behind.
    private static readonly ConditionalWeakTable<Component, List<Timer>> Timers = [];

    /// <summary>Runs the action every <paramref name="delay"/> seconds of game time, as long as the owner's object is active.</summary>
    /// <param name="loops">How often; -1 until it is cleared.</param>
    /// <param name="instant">One more run at once, inside this call.</param>
    public static Routine? DelayAction(this Component me, Action? action, double delay, int loops = 1, bool instant = false)
    {
        if (instant) action?.Invoke();
        return me.Keep(ExecuteAfterTime(action, delay, loops), action, null);
    }

    /// <summary>As <see cref="DelayAction"/>, but replaces the owner's running timer of the same name.</summary>
    /// <param name="instant">Runs at once; with one loop that is all there is.</param>
    public static Routine? DelayActionWithId(
        this Component me, string id, Action? action, double delay, int loops = 1, bool instant = false)
    {
        me.ClearDelayedActionWithId(id);
        if (instant) action?.Invoke();
        return instant && loops == 1 ? null : me.Keep(ExecuteAfterTime(action, delay, loops), null, id);
    }

    /// <summary>Runs the action at the end of this frame, or of a later one.</summary>
    public static Routine? DelayActionByFrame(this Component me, Action? action, int frames = 1) =>
        me.Keep(ExecuteAfterFrames(action, frames), action, null);

    public static Routine? DelayActionNextFixedUpdate(this Component me, Action? action) =>
        me.Keep(ExecuteAfterFixedUpdate(action), action, null);

    public static void ClearDelayedAction(this Component me, Action action) => me.Clear(timer => timer.Action == action, all: false);

    public static void ClearDelayedActionWithId(this Component me, string id) => me.Clear(timer => timer.Id == id, all: false);

    public static void ClearAllDelayedActions(this Component me) => me.Clear(_ => true, all: true);

    private static Routine? Keep(this Component me, IEnumerator<Wait> steps, Action? action, string? id)
    {
        var routine = me.StartRoutine(steps);
        if (routine is not { IsRunning: true }) return routine;
        var timers = Timers.GetOrCreateValue(me);
        timers.RemoveAll(timer => !timer.Routine.IsRunning);
        timers.Add(new Timer(routine, action, id));
        return routine;
    }

    private static void Clear(this Component me, Predicate<Timer> which, bool all)
    {
        if (!Timers.TryGetValue(me, out var timers)) return;
        foreach (var timer in timers.FindAll(timer => timer.Routine.IsRunning && which(timer)))
        {
            timer.Routine.Stop();
            timers.Remove(timer);
            if (!all) return;
        }
    }

    private static IEnumerator<Wait> ExecuteAfterTime(Action? action, double delay, int loops)
    {
        for (; loops != 0; loops--)
        {
            yield return Wait.Seconds(delay);
            action?.Invoke();
        }
    }

    private static IEnumerator<Wait> ExecuteAfterFrames(Action? action, int frames)
    {
        for (int i = 0; i < frames; i++) yield return Wait.EndOfFrame;
        action?.Invoke();
    }

    private static IEnumerator<Wait> ExecuteAfterFixedUpdate(Action? action)
    {
        yield return Wait.FixedStep;
        action?.Invoke();
    }
}
