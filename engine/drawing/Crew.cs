namespace Engine;

/// <summary>Threads that share numbered pieces of work with the caller. They stay between frames, so a frame allocates nothing.</summary>
internal sealed class Crew : IDisposable
{
    private readonly Action<int, int> _work;
    private readonly SemaphoreSlim _begin = new(0), _end = new(0);
    private readonly int _helpers;
    private int _next, _count;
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

    /// <summary>Does all pieces and returns when the last one is done.</summary>
    public void Run(int count)
    {
        (_next, _count) = (-1, count);
        int helpers = Math.Min(_helpers, count - 1);
        if (helpers > 0) _begin.Release(helpers);
        Work(0);
        for (int i = 0; i < helpers; i++) _end.Wait();
        if (Interlocked.Exchange(ref _failure, null) is { } failure) throw new InvalidOperationException("Drawing failed.", failure);
    }

    private void Help(int worker)
    {
        while (true)
        {
            _begin.Wait();
            if (_over) return;
            Work(worker);
            _end.Release();
        }
    }

    private void Work(int worker)
    {
        try
        {
            for (int piece; (piece = Interlocked.Increment(ref _next)) < _count;) _work(worker, piece);
        }
        catch (Exception e)
        {
            _failure = e;
        }
    }

    public void Dispose()
    {
        _over = true;
        if (_helpers > 0) _begin.Release(_helpers);
    }
}
