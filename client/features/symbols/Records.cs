namespace Source.Features.Symbols;

/// <summary>Records in the order in which they arrived, found by slug or id. Of several with one key the first counts; a key that leads nowhere is an empty place.</summary>
public sealed class Records<T> where T : class
{
    private readonly Dictionary<string, int> _slugs = [];
    private readonly Dictionary<int, int> _ids = [];

    public Records(IEnumerable<T?>? all, Func<T, string?> slug, Func<T, int>? id = null)
    {
        All = [.. (all ?? []).OfType<T>()];
        for (int i = 0; i < All.Length; i++)
        {
            if (slug(All[i]) is { } key) _slugs.TryAdd(key, i);
            if (id != null) _ids.TryAdd(id(All[i]), i);
        }
    }

    public T[] All { get; }

    public T? Get(string? slug) => slug != null && _slugs.TryGetValue(slug, out int at) ? All[at] : null;
    public T? Get(int id) => _ids.TryGetValue(id, out int at) ? All[at] : null;

    /// <summary>Those with one of the slugs, in the order of all records.</summary>
    public T[] Among(IEnumerable<string?>? slugs) => InOrder(_slugs, (slugs ?? []).OfType<string>());

    public T[] Among(IEnumerable<int>? ids) => InOrder(_ids, ids ?? []);

    private T[] InOrder<TKey>(Dictionary<TKey, int> places, IEnumerable<TKey> keys) where TKey : notnull
    {
        var found = new List<int>();
        bool isInOrder = true;
        foreach (var key in keys)
        {
            if (!places.TryGetValue(key, out int at)) continue;
            isInOrder &= found.Count == 0 || at > found[^1];
            found.Add(at);
        }
        // They nearly always come in order, and screens ask for them all the time.
        if (!isInOrder) found = [.. found.Distinct().Order()];
        return [.. found.Select(at => All[at])];
    }
}
