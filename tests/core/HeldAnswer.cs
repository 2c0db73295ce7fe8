using Backend.Core;

namespace Tests.Core;

/// <summary>An answer that the backend makes, and that comes only when the test lets it: whatever it is late for happens before.</summary>
public sealed class HeldAnswer : IDisposable
{
    private readonly TaskCompletionSource _made = new(), _free = new();

    /// <param name="skip">So many answers pass first.</param>
    public HeldAnswer(LocalBackend backend, string path, int skip = 0) => backend.Faults.Add(new Fault(path)
    {
        Skip = skip,
        Times = 1,
        Spoil = answer =>
        {
            _made.TrySetResult();
            _free.Task.Wait();
            return answer;
        },
    });

    public bool IsMade => _made.Task.IsCompleted;

    /// <summary>Lets it go.</summary>
    public void Dispose() => _free.TrySetResult();
}
