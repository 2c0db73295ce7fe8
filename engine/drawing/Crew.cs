namespace Engine;

/// <summary>Threads that share numbered pieces of work with the caller. They stay between frames, so a frame allocates nothing.</summary>
internal sealed class Crew : IDisposable
{
    /// <summary>Beyond every piece there can be: a helper that wakes too late finds nothing to do.</summary>
    private const int Closed = 1 << 30;

    private readonly Action<int, int> _work;
    private readonly SemaphoreSlim _begin = new(0), _end = new(0);
    private readonly int _helpers;
    private int _next = Closed, _count, _done;
    private volatile bool _over;
    private Exception? _failure;

    /// <param name="size">Workers in all, the caller included.</param>
    /// <param name="work">Gets the worker's own number and that of the piece.</param>
    public Crew(int size, Action<int, int> work)
    {
        _work = work;
        _helpers = size - 1;
        for (int i = 1; i < size; i++)
        {
            int number = i;
            new Thread(() => Help(number)) { IsBackground = true, Name = $"Drawing {number}" }.Start();
        }
    }

    /// <summary>Does all pieces and returns when the last one is done, whoever did it.</summary>
    /// <param name="workers">How many are worth waking, the caller included.</param>
    public void Run(int count, int workers = int.MaxValue)
    {
        if (count == 0) return;
        (_count, _done) = (count, 0);
        Volatile.Write(ref _next, -1);
        int asleep = Math.Min(_helpers, Math.Min(workers, count) - 1) - _begin.CurrentCount;
        if (asleep > 0) _begin.Release(asleep);
        Work(0);
        _end.Wait();
        Volatile.Write(ref _next, Closed);
        if (Interlocked.Exchange(ref _failure, null) is { } failure) throw new InvalidOperationException("Drawing failed.", failure);
    }

    private void Help(int worker)
    {
        while (true)
        {
            _begin.Wait();
            if (_over) return;
            Work(worker);
        }
    }

    private void Work(int worker)
    {
        for (int piece; (piece = Interlocked.Increment(ref _next)) < Volatile.Read(ref _count);)
        {
            try
            {
                _work(worker, piece);
            }
            catch (Exception e)
            {
                _failure = e;
            }
            if (Interlocked.Increment(ref _done) == _count) _end.Release();
        }
    }

    public void Dispose()
    {
        _over = true;
        if (_helpers > 0) _begin.Release(_helpers);
    }
}
