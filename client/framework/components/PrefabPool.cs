using System.Collections;

namespace Source.Components.Misc;

/// <summary>Keeps instances of one template for the next use instead of making new ones.</summary>
public class PrefabPool<T> : IEnumerable<T> where T : Component
{
    private readonly HashSet<T> _spawnedObjects = [], _buffer = [];
    private readonly SceneObject? _holder;
    private readonly bool _isDynamic;
    private readonly T _prefab;
    private bool _isReset;

    /// <param name="holder">Where the instances live.</param>
    /// <param name="isDynamicSize">An empty pool makes one more.</param>
    /// <param name="usePreGeneratedChildren">What lies in the holder already belongs to the pool.</param>
    public PrefabPool(T playerPrefab, SceneObject? holder, int poolSize, bool isDynamicSize, bool usePreGeneratedChildren)
    {
        (_prefab, _holder, _isDynamic) = (playerPrefab, holder, isDynamicSize);
        if (usePreGeneratedChildren) DisposePreGeneratedPrefabs();
        while (Count < poolSize) Dispose(Create("-[Start-Gen]"), includeExternal: true);
    }

    /// <summary>Those that wait; going through the pool visits the same.</summary>
    public int Count => Waiting.Count;

    /// <summary>Somebody may have destroyed what waits here.</summary>
    private HashSet<T> Waiting
    {
        get
        {
            _buffer.RemoveWhere(static waiting => !waiting.IsAlive());
            return _buffer;
        }
    }

    public IEnumerator<T> GetEnumerator() => Waiting.GetEnumerator();
    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    /// <summary>Nothing when all are in use and the pool does not grow.</summary>
    public T? Spawn()
    {
        T? spawned = null;
        // Bursts take one in every frame, so this must allocate nothing.
        foreach (var waiting in Waiting)
        {
            spawned = waiting;
            break;
        }
        if (_isDynamic) spawned ??= Create("-[Extra-Gen]");
        if (spawned == null) return null;
        _buffer.Remove(spawned);
        _spawnedObjects.Add(spawned);
        spawned.SceneObject.SetActive(true);
        return spawned;
    }

    /// <summary>Takes an instance back; one that the pool did not hand out only when that is said.</summary>
    /// <returns>Whether it is new among those that wait.</returns>
    public bool Dispose(T obj, bool includeExternal = false)
    {
        if (!_spawnedObjects.Remove(obj) && !includeExternal || !obj.IsAlive()) return false;
        obj.SceneObject.SetActive(false);
        return _buffer.Add(obj);
    }

    public void DisposeAll()
    {
        foreach (var spawned in _spawnedObjects.ToArray()) Dispose(spawned);
    }

    /// <summary>Forgets everything and collects what lies in the holder.</summary>
    public void ResetPool()
    {
        _isReset = true;
        _spawnedObjects.Clear();
        _buffer.Clear();
        DisposePreGeneratedPrefabs();
        _isReset = false;
    }

    public void DisposePreGeneratedPrefabs()
    {
        foreach (var child in _holder?.Children.ToArray() ?? [])
            if (child.GetComponent<T>() is { } found)
            {
                Mark(found, _isReset ? "[Recollected]" : "-[Pre-Gen]");
                Dispose(found, includeExternal: true);
            }
    }

    private T Create(string origin)
    {
        var made = _prefab.Copy(_holder);
        Mark(made, origin);
        return made;
    }

    private static void Mark(T instance, string origin)
    {
        var name = instance.SceneObject.Name.Replace("(Clone)", "");
        instance.SceneObject.Name = name.EndsWith(origin, StringComparison.Ordinal) ? name : name + origin;
    }
}
