namespace Engine;

/// <summary>Loaded things that several users share: made for the first, given up after the last.</summary>
internal sealed class SharedValues<TKey, TValue>(Action<TValue> discard) where TKey : notnull
{
    private readonly Lock _gate = new();
    private readonly Dictionary<TKey, Share> _shares = [];

    /// <summary>One thing and the number of its users. Each of them ends with <see cref="Return"/>, also when making it failed.</summary>
    internal sealed class Share(TKey key, Task<TValue> value)
    {
        internal readonly TKey Key = key;
        internal int Users;
        public Task<TValue> Value { get; } = value;
    }

    public int Count
    {
        get { lock (_gate) return _shares.Count; }
    }

    public Share Take(TKey key, Func<Task<TValue>> make)
    {
        lock (_gate)
        {
            if (!_shares.TryGetValue(key, out var share) || share.Value.IsFaulted) _shares[key] = share = new Share(key, Task.Run(make));
            share.Users++;
            return share;
        }
    }

    public void Return(Share share)
    {
        lock (_gate)
        {
            if (--share.Users > 0) return;
            if (_shares.GetValueOrDefault(share.Key) == share) _shares.Remove(share.Key);
        }
        if (share.Value.IsCompletedSuccessfully) discard(share.Value.Result);
        else _ = DiscardLaterAsync(share.Value);
    }

    private async Task DiscardLaterAsync(Task<TValue> value)
    {
        try
        {
            discard(await value.ConfigureAwait(false));
        }
        catch (Exception)
        {
            // Whoever asked for it was told.
        }
    }
}
