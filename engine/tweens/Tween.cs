namespace Engine;

/// <summary>How a tween goes on after its end: from the start again, back and forth, or further and further.</summary>
public enum LoopKind { Restart, Yoyo, Incremental }

/// <summary>A change over time. It runs by itself from the frame after its creation and ends silently with its target.</summary>
public abstract class Tween
{
    /// <summary>Time passed after the delay, over all loops.</summary>
    private double _position;
    private double _delayLeft;
    private long _quietFrame = Time.FrameCount;
    private bool _isStarted, _isBackwards;
    internal Action? Started, Stepped, Looped, Completed, Killed;

    /// <summary>What it changes; it can be found by this.</summary>
    public object? Target { get; internal set; }
    public string Id { get; set; } = "";

    /// <summary>Length of one loop in seconds.</summary>
    public double Duration { get; private protected set; }
    public int Loops { get; internal set; } = 1;
    public LoopKind LoopKind { get; internal set; }
    public int CompletedLoops { get; private set; }
    public bool IsPlaying { get; private set; } = true;

    /// <summary>It stands at its end after all its loops.</summary>
    public bool IsComplete { get; private set; }

    /// <summary>It will never run again.</summary>
    public bool IsKilled { get; private set; }

    /// <summary>Stays usable after its end, to be restarted or played backwards.</summary>
    public bool IsKept { get; internal set; }
    internal bool IsUnscaled { get; set; }

    /// <summary>An endless decoration: it rests while this object is hidden.</summary>
    internal SceneObject? Decorates { get; set; }
    internal Ease Ease { get; set; }
    internal Curve? Curve { get; set; }
    internal double Delay { get; set => field = _delayLeft = value; }

    private double Total => Loops < 0 ? double.PositiveInfinity : Duration * Loops;

    /// <summary>From the beginning of the delay to the end of the last loop.</summary>
    internal double Length => Delay + Total;

    /// <summary>A number that runs from one value to another and tells every step.</summary>
    public static Tween<float> Count(float from, float to, double seconds, Action<float> step) =>
        ValueTween<float, Mixing>.Between(from, to, seconds, step);
    public static Tween<double> Count(double from, double to, double seconds, Action<double> step) =>
        ValueTween<double, Mixing>.Between(from, to, seconds, step);

    /// <summary>In whole numbers, with the exact end as the last.</summary>
    public static Tween<long> Count(long from, long to, double seconds, Action<long> step) =>
        ValueTween<long, Mixing>.Between(from, to, seconds, step);

    // ---- many at once

    /// <summary>The tweens of a component or box, of all on an object, or with an id. Kept ones count, also after their end.</summary>
    public static List<Tween> Find(object targetOrId) => TweenList.Find(targetOrId);

    public static void CompleteAll(object targetOrId) => Find(targetOrId).ForEach(t => t.Complete());

    public static void KillAll(object targetOrId) => Find(targetOrId).ForEach(t => t.Kill());

    public static void KillAll() => TweenList.KillAll();

    // ---- control

    /// <summary>Goes on forwards from where it stands.</summary>
    public void Play() => Run(backwards: false, !IsComplete);

    public void PlayBackwards() => Run(backwards: true, _position > 0);

    public void Pause() => IsPlaying = false;

    /// <summary>Back to the start, and stands there.</summary>
    public void Rewind(bool withDelay = true)
    {
        if (IsKilled) return;
        if (_isStarted) Show(0);
        else ShowStart();
        _position = 0;
        CompletedLoops = 0;
        _delayLeft = withDelay ? Delay : 0;
        IsPlaying = IsComplete = false;
    }

    public void Restart(bool withDelay = true)
    {
        Rewind(withDelay);
        Play();
    }

    /// <summary>Jumps to the end; the last step and the end callback run inside the call. Endless ones go on.</summary>
    public void Complete()
    {
        if (IsKilled || IsComplete || Loops < 0) return;
        (_isBackwards, IsPlaying, _delayLeft) = (false, true, 0);
        MoveTo(Total);
    }

    /// <summary>Ends it where it stands.</summary>
    public void Kill()
    {
        if (IsKilled) return;
        Drop();
        Killed?.Invoke();
    }

    /// <summary>Ends it without a word, as when its target is gone.</summary>
    internal void Drop() => (IsKilled, IsPlaying) = (true, false);

    private void Run(bool backwards, bool canRun)
    {
        if (IsKilled) return;
        (_isBackwards, IsPlaying, _quietFrame) = (backwards, canRun, Time.FrameCount);
        if (backwards) IsComplete = false;
    }

    // ---- running

    /// <summary>Takes the time of one frame. In the frame of its start that time lies before it.</summary>
    internal void Advance(double seconds)
    {
        if (_quietFrame == Time.FrameCount) return;
        if (_isBackwards)
        {
            MoveTo(Math.Max(0, _position - seconds));
            return;
        }
        if (_delayLeft > 0)
        {
            _delayLeft -= seconds;
            if (_delayLeft > 0) return;
            seconds = -_delayLeft;
            _delayLeft = 0;
        }
        // Sixty steps of a sixtieth make a second, whatever is lost in adding them.
        double next = _position + seconds;
        MoveTo(next > Total - 1e-9 ? Total : next);
    }

    /// <summary>Stands at a time counted from the beginning of the delay, as its sequence wants it.</summary>
    internal void Seek(double time, bool forwards)
    {
        if (IsKilled) return;
        if (!forwards || time < Delay)
        {
            if (!_isStarted) return;
            _position = Math.Clamp(time - Delay, 0, Total);
            (IsComplete, CompletedLoops) = (false, Duration > 0 ? (int)(_position / Duration) : 0);
            Show(_position);
        }
        else if (!IsComplete)
        {
            _isBackwards = false;
            MoveTo(Math.Min(time - Delay, Total));
        }
    }

    private void MoveTo(double position)
    {
        Begin();
        int before = CompletedLoops;
        _position = position;
        bool atEnd = !_isBackwards && position >= Total;
        CompletedLoops = atEnd ? Loops : Duration > 0 ? (int)(position / Duration) : 0;
        for (int loop = before; loop < (atEnd ? Loops - 1 : CompletedLoops); loop++) CrossLoop(loop);
        Show(position);
        Stepped?.Invoke();
        if (Looped != null)
            for (; before < CompletedLoops && !IsKilled; before++) Looped();
        if (IsKilled) return;
        if (atEnd)
        {
            (IsComplete, IsPlaying) = (true, false);
            Completed?.Invoke();
            // The callback may have started it anew.
            if (IsComplete && !IsKept && !IsDriven) Kill();
        }
        else if (_isBackwards && position <= 0)
        {
            (IsPlaying, _delayLeft) = (false, 0);
            if (!IsKept && !IsDriven) Kill();
        }
    }

    private protected void Begin()
    {
        if (_isStarted) return;
        _isStarted = true;
        Capture();
        Started?.Invoke();
    }

    private void Show(double position)
    {
        int loop = Duration > 0 ? (int)(position / Duration) : Loops - 1;
        double t = Duration > 0 ? position / Duration - loop : 1;
        if (Loops > 0 && loop >= Loops) (loop, t) = (Loops - 1, 1);
        if (LoopKind == LoopKind.Yoyo && (loop & 1) == 1) t = 1 - t;
        // The ends are exact, whatever the curve's rounding makes of them.
        float eased = Curve != null ? Curve.At((float)t) : t is 0 or 1 ? (float)t : Ease.At((float)t);
        Apply(LoopKind == LoopKind.Incremental && this is not Sequence ? loop + eased : eased);
    }

    /// <summary>Part of a sequence, which then decides over its time and its life.</summary>
    internal bool IsDriven { get; set; }

    /// <summary>Before the first step: remembers where the target stands.</summary>
    private protected virtual void Capture() { }

    /// <summary>Goes to a start that was set, before the first step.</summary>
    private protected virtual void ShowStart() { }

    /// <summary>A loop that is not the last one ended since the last step.</summary>
    private protected virtual void CrossLoop(int loop) { }

    /// <summary>Shows the eased progress: 0 is the start, 1 the end; some curves go beyond.</summary>
    private protected abstract void Apply(float progress);
}
