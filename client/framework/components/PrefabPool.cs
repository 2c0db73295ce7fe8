using System.Collections;
using Engine;

namespace Source.Components.Misc;

/// <summary>Keeps copies of a template under a holder, to be taken and given back. It never destroys one.</summary>
public sealed class PrefabPool<T> : IEnumerable<T> where T : Component
{
    private readonly HashSet<T> _spawnedObjects = [], _buffer = [];
    private readonly SceneObject? _holder;
    private readonly T _prefab;

    /// <summary>Makes more when none is left.</summary>
    private readonly bool _isDynamic;
    private bool _isReset;

    /// <param name="playerPrefab">What is copied.</param>
    /// <param name="holder">Where the copies live.</param>
    /// <param name="poolSize">How many are made in advance.</param>
    /// <param name="isDynamicSize">Whether more are made when none is left.</param>
    /// <param name="usePreGeneratedChildren">Those that are under the holder already count.</param>
    public PrefabPool(T playerPrefab, Transform? holder, int poolSize, bool isDynamicSize, bool usePreGeneratedChildren)
    {
        (_prefab, _holder, _isDynamic) = (playerPrefab, holder?.SceneObject, isDynamicSize);
        if (usePreGeneratedChildren) DisposePreGeneratedPrefabs();
        while (_buffer.Count < poolSize) Dispose(Make("-[Start-Gen]"), includeExternal: true);
    }

    /// <summary>How many wait to be taken.</summary>
    public int Count => _buffer.Count;

    /// <summary>Takes one and shows it; none when the pool is empty and may not grow.</summary>
    public T? Spawn()
    {
        T? taken = null;
        foreach (var waiting in _buffer)
        {
            taken = waiting;
            break;
        }
        if (taken != null) _buffer.Remove(taken);
        else if (_isDynamic) taken = Make("-[Extra-Gen]");
        else return null;
        // Somebody destroyed it while it waited.
        if (!taken.IsAlive()) return Spawn();
        _spawnedObjects.Add(taken);
        taken.SceneObject.SetActive(true);
        return taken;
    }

    /// <summary>Hides one and takes it back.</summary>
    /// <param name="obj">One that was spawned.</param>
    /// <param name="includeExternal">Also one that the pool never handed out.</param>
    /// <returns>Whether it came back now.</returns>
    public bool Dispose(T obj, bool includeExternal = false)
    {
        if (!_spawnedObjects.Remove(obj) && !includeExternal) return false;
        if (!obj.IsAlive()) return false;
        obj.SceneObject.SetActive(false);
        return _buffer.Add(obj);
    }

    public void DisposeAll()
    {
        foreach (var spawned in _spawnedObjects.ToArray()) Dispose(spawned);
    }

    /// <summary>Collects everything under the holder anew and forgets the rest.</summary>
    public void ResetPool()
    {
        _spawnedObjects.Clear();
        _buffer.Clear();
        _isReset = true;
        DisposePreGeneratedPrefabs();
        _isReset = false;
    }

    public void DisposePreGeneratedPrefabs()
    {
        foreach (var child in _holder?.Children.ToArray() ?? [])
        {
            if (child.GetComponent<T>() is not { } found) continue;
            child.Name = PlainName(child) + (_isReset ? "[Recollected]" : "-[Pre-Gen]");
            Dispose(found, includeExternal: true);
        }
    }

    private T Make(string mark)
    {
        var made = _prefab.Copy(_holder);
        made.SceneObject.Name = PlainName(made.SceneObject) + mark;
        return made;
    }

    private static string PlainName(SceneObject thing) => thing.Name.Replace("(Clone)", "");

    public IEnumerator<T> GetEnumerator() => _buffer.GetEnumerator();
    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();
}
