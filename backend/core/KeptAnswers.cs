namespace Backend.Core;

/// <summary>
/// Clients give each call a number, and send it again with the same one when its answer got lost. What a call has changed is
/// answered once and kept for a while, so nothing is done twice; and since two wanted purchases have two numbers, they stay two.
/// </summary>
internal sealed class KeptAnswers(TimeProvider clock)
{
    private static readonly TimeSpan Lifetime = TimeSpan.FromSeconds(30);

    private readonly Dictionary<string, (Task<byte[]?> Answer, DateTimeOffset Time)> _answers = [];

    /// <param name="number">Calls without one are always done.</param>
    /// <param name="answer">Does what the call wants, and tells whether it has changed anything.</param>
    public async Task<byte[]> Get(string? number, Func<Task<(byte[] Answer, bool HasChanges)>> answer)
    {
        if (string.IsNullOrEmpty(number)) return (await answer()).Answer;
        var own = new TaskCompletionSource<byte[]?>(TaskCreationOptions.RunContinuationsAsynchronously);
        // While the same call is being answered, this one waits; when that fails, it is done anew.
        while (Begin(number, own.Task) is { } before)
            if (await before is { } known) return known;
        byte[]? kept = null;
        try
        {
            var (result, hasChanges) = await answer();
            if (hasChanges) kept = result;
            return result;
        }
        finally
        {
            if (kept == null) lock (_answers) _answers.Remove(number);
            own.SetResult(kept);
        }
    }

    /// <returns>The answer to the same call, if there is or will be one.</returns>
    private Task<byte[]?>? Begin(string number, Task<byte[]?> own)
    {
        lock (_answers)
        {
            var now = clock.GetUtcNow();
            foreach (var (old, (answer, time)) in _answers)
                if (answer.IsCompleted && now - time > Lifetime) _answers.Remove(old);
            if (_answers.TryGetValue(number, out var known)) return known.Answer;
            _answers[number] = (own, now);
            return null;
        }
    }
}
