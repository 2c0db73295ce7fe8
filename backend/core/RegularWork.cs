namespace Backend.Core;

/// <summary>
/// What features do again and again. All of it rides on one beat, so that an idle machine is woken once for everybody and not by each
/// of them.
/// </summary>
/// <param name="run">Does one piece of it, and never throws.</param>
internal sealed class RegularWork(TimeProvider clock, Action<Action> run) : IAsyncDisposable
{
    /// <summary>Nobody comes more often.</summary>
    private static readonly TimeSpan Beat = TimeSpan.FromSeconds(0.5);

    /// <summary>The beat and the clock are not the same to the millisecond.</summary>
    private static readonly TimeSpan Tolerance = TimeSpan.FromSeconds(0.05);

    private readonly List<Duty> _duties = [];
    private ITimer? _timer;

    public void Add(TimeSpan interval, Action work) => _duties.Add(new Duty(interval, work) { Due = clock.GetUtcNow() + interval });

    /// <summary>From now on it is done. Everything has been added before.</summary>
    public void Begin() => _timer = clock.CreateTimer(_ => DoWhatIsDue(), null, Beat, Beat);

    private void DoWhatIsDue()
    {
        // On a busy machine the beat before may still be at it.
        if (!Monitor.TryEnter(_duties)) return;
        try
        {
            var now = clock.GetUtcNow();
            foreach (var duty in _duties)
            {
                // A longer wait than its interval means that the clock was set back meanwhile.
                if (duty.Due - now is var wait && wait > Tolerance && wait <= duty.Interval) continue;
                duty.Due = now + duty.Interval;
                run(duty.Work);
            }
        }
        finally
        {
            Monitor.Exit(_duties);
        }
    }

    /// <summary>Waits for what has begun.</summary>
    public ValueTask DisposeAsync() => _timer?.DisposeAsync() ?? default;

    private sealed record Duty(TimeSpan Interval, Action Work)
    {
        public DateTimeOffset Due { get; set; }
    }
}
