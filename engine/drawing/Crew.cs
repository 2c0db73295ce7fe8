namespace Engine;

/// <summary>Threads that share numbered pieces of work with the caller. They stay between frames, so a frame allocates nothing.</summary>
internal sealed class Crew : IDisposable
{
    /// <summary>Waking a thread takes about as long as drawing so many pixels.</summary>
    private const int PixelsForWorker = 40_000;

    private readonly SemaphoreSlim _begin = new(0), _end = new(0);
    private readonly int _helpers;
    private Action<int, int> _work = static (_, _) => { };

    /// <summary>Pieces that nobody has begun, and that nobody has ended. A helper that wakes too late finds less than nothing to do.</summary>
    private int _waiting, _open;
    private volatile bool _over;
    private Exception? _failure;

    /// <param name="size">Workers in all, the caller included.</param>
    public Crew(int size)
    {
        _helpers = size - 1;
        for (int i = 1; i < size; i++)
        {
            int number = i;
            new Thread(() => Help(number)) { IsBackground = true, Name = $"Drawing {number}" }.Start();
        }
    }

    /// <summary>Workers in all, the caller included.</summary>
    public int Size => _helpers + 1;

    /// <summary>Does all pieces and returns when the last one is done, whoever did it.</summary>
    /// <param name="work">Gets the worker's own number and that of the piece; the highest come first.</param>
    /// <param name="pixels">How many are drawn in all: for few nobody is woken.</param>
    public void Run(Action<int, int> work, int count, long pixels)
    {
        if (count == 0) return;
        int workers = (int)Math.Min(count, 1 + pixels / PixelsForWorker);
        (_work, _open) = (work, count);
        Volatile.Write(ref _waiting, count);
        int asleep = Math.Min(_helpers, workers - 1) - _begin.CurrentCount;
        if (asleep > 0) _begin.Release(asleep);
        Work(0);
        _end.Wait();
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
        for (int piece; (piece = Interlocked.Decrement(ref _waiting)) >= 0;)
        {
            try
            {
                _work(worker, piece);
            }
            catch (Exception e)
            {
                _failure = e;
            }
            if (Interlocked.Decrement(ref _open) == 0) _end.Release();
        }
    }

    public void Dispose()
    {
        _over = true;
        if (_helpers > 0) _begin.Release(_helpers);
    }
}
