/*
 * Plays its parts by moving one clock, _time, over a list sorted by start. The base class drives
 * it through Apply and, for each loop end passed, CrossLoop; both go to RunTo, which seeks the
 * tweens and makes the calls that are due. Adding a part stretches Duration, which is also where
 * the next Append begins.
 */
namespace Engine;

/// <summary>Tweens, pauses and calls on one line of time.</summary>
public sealed class Sequence : Tween
{
    private readonly List<Part> _parts = [];
    private double _time;

    public Sequence()
    {
        // Progress times Duration must be real time here; the parts do their own easing.
        Ease = Ease.Linear;
        TweenList.Add(this);
    }

    private sealed record Part(double At, Tween? Tween, Action? Call)
    {
        public bool WasCalled;
    }

    /// <summary>After everything there is.</summary>
    public Sequence Append(Tween tween) => Insert(Duration, tween);

    /// <summary>Together with the tween that was added last.</summary>
    public Sequence Join(Tween tween) => Insert(_parts.FindLast(p => p.Tween != null)?.At ?? 0, tween);

    public Sequence Insert(double at, Tween tween)
    {
        if (double.IsInfinity(tween.Length)) throw new ArgumentException("An endless tween cannot be part of a sequence.", nameof(tween));
        // Keeps the tween from killing itself at its end, so that RunTo can still wind it back.
        tween.IsDriven = true;
        Duration = Math.Max(Duration, at + tween.Length);
        return Add(new Part(at, tween, null));
    }

    public Sequence AppendPause(double seconds)
    {
        Duration += seconds;
        return this;
    }

    public Sequence AppendCall(Action call) => InsertCall(Duration, call);

    public Sequence InsertCall(double at, Action call)
    {
        Duration = Math.Max(Duration, at);
        return Add(new Part(at, null, call));
    }

    private Sequence Add(Part part)
    {
        // Looks for a strictly later start, so parts with equal times stay in the order they were
        // added.
        int place = _parts.FindIndex(p => p.At > part.At);
        _parts.Insert(place < 0 ? _parts.Count : place, part);
        return this;
    }

    private protected override void CrossLoop(int loop)
    {
        // Odd yoyo loops end at 0. Other kinds run to the end and then back to 0, which readies
        // the calls for the next loop.
        bool endsAtStart = LoopKind == LoopKind.Yoyo && (loop & 1) == 1;
        RunTo(endsAtStart ? 0 : Duration);
        if (LoopKind != LoopKind.Yoyo) RunTo(0);
    }

    private protected override void Apply(float progress) => RunTo(progress * Duration);

    private void RunTo(double time)
    {
        if (time < _time)
        {
            // The last ones first, so that of two tweens of one value the earlier has the last word.
            for (int i = _parts.Count - 1; i >= 0; i--)
            {
                var part = _parts[i];
                // Going back makes no calls, it only readies those at or after the new time.
                if (part.At >= time) part.WasCalled = false;
                // Skips tweens already over by then: one from 1 to 3 is left alone at 3.5, but
                // sought to 1 at time 2.
                if (part.Tween is { } tween && part.At + tween.Length > time) tween.Seek(Math.Max(0, time - part.At), forwards: false);
            }
        }
        else
        {
            bool isTargetLeft = false, hasTargets = false;
            foreach (var part in _parts)
            {
                if (part.Tween is { } tween)
                {
                    bool isGone = TweenList.IsGone(tween.Target);
                    hasTargets = true;
                    isTargetLeft |= !isGone;
                    if (part.At <= time && !isGone) tween.Seek(time - part.At, forwards: true);
                }
                else if (part.At <= time && !part.WasCalled)
                {
                    part.WasCalled = true;
                    part.Call!();
                }
                // A call or a tween's callback may have killed this sequence, and later parts must
                // then stay untouched.
                if (IsKilled) return;
            }
            // Ends silently once every tween has lost its target; a sequence of calls alone runs
            // on.
            if (hasTargets && !isTargetLeft) Drop();
        }
        _time = time;
    }
}
