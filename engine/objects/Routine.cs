namespace Engine;

/// <summary>What a routine waits for before its next step.</summary>
public readonly struct Wait
{
    internal enum Kind : byte { Frame, Seconds, EndOfFrame, FixedStep, Routine }

    internal readonly Kind For;
    internal readonly double Duration;
    internal readonly Routine? Other;

    private Wait(Kind kind, double duration = 0, Routine? other = null) => (For, Duration, Other) = (kind, duration, other);

    public static Wait Frame => default;

    /// <summary>Game time: it stands still while the time scale is 0.</summary>
    public static Wait Seconds(double seconds) => new(Kind.Seconds, seconds);

    /// <summary>After this frame was drawn.</summary>
    public static Wait EndOfFrame => new(Kind.EndOfFrame);
    public static Wait FixedStep => new(Kind.FixedStep);

    /// <summary>Until the other routine ended; one that was refused counts as ended.</summary>
    public static Wait Until(Routine? other) => new(Kind.Routine, 0, other);
}

/// <summary>Work in steps that belongs to a component and ends with it, or when its object is hidden.</summary>
public sealed class Routine
{
    private static readonly List<Routine> Running = [];

    private readonly IEnumerator<Wait> _steps;
    private readonly Component _owner;
    private Wait _wait;
    private double _due;
    private long _steppedAt;
    private bool _stepping;

    private Routine(Component owner, IEnumerator<Wait> steps) => (_owner, _steps) = (owner, steps);

    public bool IsRunning { get; private set; } = true;

    internal static Routine? Start(Component owner, IEnumerator<Wait> steps)
    {
        if (owner.IsDestroyed || !owner.SceneObject.ActiveInHierarchy)
        {
            LogConsole.Warning($"A routine was refused because '{owner}' is not active.", owner);
            return null;
        }
        var routine = new Routine(owner, steps);
        (owner.Routines ??= []).Add(routine);
        routine.Step();
        if (routine.IsRunning) Running.Add(routine);
        return routine;
    }

    public void Stop()
    {
        if (!IsRunning) return;
        End();
        _owner.Routines?.Remove(this);
    }

    internal static void StopAll(Component owner)
    {
        if (owner.Routines is not { Count: > 0 } routines) return;
        foreach (var routine in routines) routine.End();
        routines.Clear();
    }

    private void End()
    {
        IsRunning = false;
        // An iterator cannot be disposed from inside its own step; it is simply never stepped again.
        if (!_stepping) _steps.Dispose();
    }

    private void Step()
    {
        _stepping = true;
        _steppedAt = Time.FrameCount;
        bool goesOn = false;
        try
        {
            goesOn = _steps.MoveNext();
        }
        catch (Exception e)
        {
            LogConsole.Error(e, _owner);
        }
        _stepping = false;
        if (!IsRunning) _steps.Dispose();
        else if (!goesOn) Stop();
        else
        {
            _wait = _steps.Current;
            _due = Time.Now + _wait.Duration;
        }
    }

    private bool IsDue(Wait.Kind phase) => _wait.For switch
    {
        Wait.Kind.Frame => phase == Wait.Kind.Frame && _steppedAt < Time.FrameCount,
        Wait.Kind.Seconds => phase == Wait.Kind.Frame && _steppedAt < Time.FrameCount && Time.Now >= _due,
        Wait.Kind.Routine => phase == Wait.Kind.Frame && _wait.Other is not { IsRunning: true },
        _ => phase == _wait.For,
    };

    /// <summary>Steps all routines that wait for this phase of the frame.</summary>
    internal static void StepAll(Wait.Kind phase)
    {
        int count = Running.Count, kept = 0;
        for (int i = 0; i < count; i++)
        {
            var routine = Running[i];
            if (routine.IsRunning && routine.IsDue(phase)) routine.Step();
            if (routine.IsRunning) Running[kept++] = routine;
        }
        if (kept < count) Running.RemoveRange(kept, count - kept);
    }

    internal static void Reset() => Running.Clear();
}
