namespace Engine;

/// <summary>Brings work back to the main thread. What is posted while the queue drains runs in the next frame.</summary>
/// <remarks>Each world has one of its own, so that what was begun for a former one never comes back to this.</remarks>
public sealed class MainThread : SynchronizationContext
{
    private static MainThread _present = new();
    private static readonly Lock Gate = new();
    private static List<(SendOrPostCallback Work, object? State)> _posted = [];
    private static List<(SendOrPostCallback Work, object? State)> _draining = [];
    private static readonly ManualResetEventSlim Arrived = new();
    private static int _threadId;

    private MainThread() { }

    // Work that nobody waits for must not fail in silence.
    static MainThread() => TaskScheduler.UnobservedTaskException += static (_, failure) => LogConsole.Error(failure.Exception.InnerException!, "Nobody waited for this");

    public static bool IsCurrent => Environment.CurrentManagedThreadId == _threadId;

    /// <summary>The calling thread becomes the main thread; task continuations started on it come back to it.</summary>
    public static void Claim()
    {
        _threadId = Environment.CurrentManagedThreadId;
        SetSynchronizationContext(_present);
    }

    public static void Post(Action work) => _present.Post(static state => ((Action)state!)(), work);

    public override void Post(SendOrPostCallback d, object? state)
    {
        lock (Gate)
        {
            if (this != _present) return;
            _posted.Add((d, state));
        }
        Arrived.Set();
        WorkCame?.Invoke();
    }

    /// <summary>Something was posted, from any thread. Who sleeps in another way than <see cref="WaitForWork"/> wakes up.</summary>
    internal static event Action? WorkCame;

    /// <summary>Something is posted for the next frame.</summary>
    internal static bool HasWork => Arrived.IsSet;

    /// <summary>Sleeps until there is work for the main thread, but no longer than this.</summary>
    internal static void WaitForWork(TimeSpan longest) => Arrived.Wait(longest);

    public override void Send(SendOrPostCallback d, object? state)
    {
        if (IsCurrent) d(state);
        else
        {
            using var done = new ManualResetEventSlim();
            Post(_ => { try { d(state); } finally { done.Set(); } }, null);
            done.Wait();
        }
    }

    public override SynchronizationContext CreateCopy() => this;

    internal static void Drain()
    {
        lock (Gate)
        {
            Arrived.Reset();
            if (_posted.Count == 0) return;
            (_posted, _draining) = (_draining, _posted);
        }
        foreach (var (work, state) in _draining)
        {
            try
            {
                work(state);
            }
            catch (Exception e)
            {
                LogConsole.Error(e);
            }
        }
        _draining.Clear();
    }

    internal static void Reset()
    {
        lock (Gate)
        {
            _posted.Clear();
            _present = new MainThread();
        }
        if (Current is MainThread) SetSynchronizationContext(_present);
    }
}
