namespace Source.Core.Network.Request;

/// <summary>Lets requests run one after the other: an older answer must not take back what a newer one has shown.</summary>
public sealed class RequestQueue
{
    private Task _last = Task.CompletedTask;

    public async Task<T> Run<T>(Func<Task<T>> request)
    {
        var (before, done) = (_last, new TaskCompletionSource());
        _last = done.Task;
        await before;
        try
        {
            return await request();
        }
        finally
        {
            done.SetResult();
        }
    }
}
