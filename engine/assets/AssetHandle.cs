namespace Engine;

/// <summary>
/// One piece of work of the asset system and the right to its outcome. Whoever gets it gives it back with
/// <see cref="AssetSystem.Release"/>; until then the asset stays loaded.
/// </summary>
public class AssetHandle
{
    /// <summary>Stands for work that never began.</summary>
    public static readonly AssetHandle None = new("none", null);

    private Action? _release;

    private protected AssetHandle(string name, Action? release) => (DebugName, _release) = (name, release);

    public string DebugName { get; }
    public bool IsValid => _release != null;
    public bool IsDone => Task.IsCompleted;

    /// <summary>Why the work failed; nothing after a success and while it runs.</summary>
    public Exception? Exception { get; private set; }

    /// <summary>Ends with the work, whatever its outcome, and never fails itself.</summary>
    public Task Task { get; private protected set; } = Task.CompletedTask;

    internal void Release()
    {
        var release = _release;
        _release = null;
        release?.Invoke();
    }

    private protected async Task FinishAsync<T>(Task<T> work, Action<T> take)
    {
        try
        {
            take(await work);
        }
        catch (Exception e)
        {
            Exception = e;
        }
    }
}

/// <summary>A handle whose work brings a result.</summary>
public sealed class AssetHandle<T> : AssetHandle where T : class
{
    public static new readonly AssetHandle<T> None = new("none");

    private AssetHandle(string name) : base(name, null) { }

    internal AssetHandle(string name, Task<T> work, Action release) : base(name, release) =>
        Task = FinishAsync(work, result => Result = result);

    /// <summary>Nothing while the work runs, and when it failed.</summary>
    public T? Result { get; private set; }
}

/// <summary>A running or finished download of bundles.</summary>
public sealed class AssetDownload : AssetHandle
{
    private readonly Func<long> _received;

    internal AssetDownload(string name, long totalBytes, Func<long> received, Task<Bundle[]> work) : base(name, static () => { })
    {
        (TotalBytes, _received) = (totalBytes, received);
        Task = FinishAsync(work, static _ => { });
    }

    public long TotalBytes { get; }
    public long DownloadedBytes => IsDone ? TotalBytes : _received();
}

/// <summary>Content that cannot be had; the message is fit for a log.</summary>
public sealed class AssetException(string message, Exception? reason = null) : Exception(message, reason)
{
    internal static AssetException Of(HttpResult answer) => new(answer.State == HttpState.Finished
        ? $"{answer.Address} answered with status {answer.Status}."
        : $"{answer.Address} could not be loaded ({answer.State}: {answer.Exception?.Message})", answer.Exception);
}
