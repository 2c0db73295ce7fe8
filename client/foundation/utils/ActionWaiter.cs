namespace Source.Utils;

/// <summary>Hands out callbacks and tells when all of them were called.</summary>
public class ActionWaiter
{
    private int _waitCount;

    public event Action? OnFinished;

    /// <summary>A value was refused; carries the number of its callback. That callback still counts as outstanding.</summary>
    public event Action<int>? OnError;

    public Action<T> WaitFor<T>(Func<T, bool>? predicate = null)
    {
        int id = ++_waitCount;
        return value =>
        {
            if (predicate == null || predicate(value)) _waitCount--;
            else OnError?.Invoke(id);
            if (_waitCount == 0) OnFinished?.Invoke();
        };
    }
}
