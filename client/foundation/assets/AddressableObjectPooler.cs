/*
 * Hands out ready-made copies by tag and takes them back when they are hidden. Initialize fills
 * one pool after another; each has two lists, index 0 for available objects and 1 for those in
 * use. Spawn moves an object from the first to the second and PooledObject.OnDisable moves it
 * back, so callers return an object by deactivating it, not by destroying it. The pooler and its
 * objects share the same list instances, which must therefore be changed in place, not replaced.
 */
using System.Numerics;

namespace Source.AssetManagement.Assets;

/// <summary>Keeps ready-made copies of templates for effects that show many short-lived objects.</summary>
public class AddressableObjectPooler : Component
{
    private static AddressableObjectPooler? _instance;

    public bool createPoolsOnAwake = true;
    public List<Pool> pools = [];

    private readonly Dictionary<string, List<SceneObject>[]> _advancedPoolDictionary = [];
    private readonly List<AssetHandle> _templates = [];

    /// <summary>A template and how many copies of it are kept.</summary>
    public class Pool
    {
        /// <summary>The name by which callers ask for it.</summary>
        public string tag = "";
        [AssetAddress] public string address = "";
        public int size;

        /// <summary>A larger size adds copies; a smaller one changes nothing.</summary>
        public int Size
        {
            get => size;
            set
            {
                size = value;
                _ = Instance?.ResizePoolAsync(this);
            }
        }
    }

    /// <summary>Gives its object back to the pool when that is hidden.</summary>
    public class PooledObject : Component
    {
        private bool _quitting;

        /// <summary>The pool's available objects, then those in use.</summary>
        internal List<SceneObject>[] pools = [];
        internal AddressableObjectPooler? pooler;

        protected override void OnDisable()
        {
            // Only an object in use is moved, so hiding one that is already available can't list
            // it twice.
            if (pools[1].Remove(SceneObject)) pools[0].Add(SceneObject);
        }

        protected override void OnQuit() => _quitting = true;

        protected override void OnDestroy()
        {
            if (!_quitting && pooler.IsAlive())
                Log.Warning("You are destroying a pooled object! This will break the pooling.\n"
                    + $"Disable it instead! [{SceneObject.Name}]", this, null);
        }
    }

    /// <summary>The one pooler of the running scenes.</summary>
    public static AddressableObjectPooler? Instance
    {
        get
        {
            if (_instance.IsAlive()) return _instance;
            _instance = Scene.FindAnywhere<AddressableObjectPooler>();
            if (_instance == null) LogConsole.Error("There is no AddressableObjectPooler component in your project. Make sure to add one!");
            return _instance;
        }
    }

    protected override void OnCreate()
    {
        if (Instance != this) this.Destroy();
        else if (createPoolsOnAwake) _ = Initialize();
    }

    protected override void OnDestroy()
    {
        _templates.ForEach(AssetManager.Release);
        if (_instance == this) _instance = null;
    }

    public async Task Initialize()
    {
        foreach (var pool in pools)
        {
            try
            {
                // The tag becomes known only when all copies exist; until then Spawn logs an error
                // and gives null. A repeated tag makes Add throw, which is logged, and the first
                // pool stays.
                _advancedPoolDictionary.Add(pool.tag, await CreatePoolAsync(pool));
            }
            catch (Exception e)
            {
                Log.Error($"The pool '{pool.tag}' could not be made: {e.Message}", this, null);
            }
        }
    }

    public async Task<List<SceneObject>[]> CreatePoolAsync(Pool pool)
    {
        // ResizePoolAsync finds this holder again by its name, so it has to keep the tag as its
        // name.
        var holder = new SceneObject(pool.tag, SceneObject);
        List<SceneObject>[] lists = [[], []];
        await AddCopiesAsync(pool, lists, holder, pool.size);
        return lists;
    }

    public async Task ResizePoolAsync(Pool pool)
    {
        if (GetPool(pool.tag) is not { } lists) return;
        // With size 10, 6 available and 2 in use, 2 are added. GetPool has already dropped
        // destroyed objects, so those are replaced too; a negative result adds nothing.
        int missing = pool.size - lists[0].Count - lists[1].Count;
        if (missing > 0) await AddCopiesAsync(pool, lists, SceneObject.Find(pool.tag)!, missing);
    }

    private async Task AddCopiesAsync(Pool pool, List<SceneObject>[] lists, SceneObject holder, int count)
    {
        var (template, handle) = await AssetManager.LoadSkinnedAssetAsync<SceneObject>(pool.address, true, null);
        if (template == null) throw new InvalidOperationException($"The pool '{pool.tag}' has no template.");
        if (!this.IsAlive())
        {
            // The pooler was destroyed during the load, so its OnDestroy has already released the
            // stored handles and would miss this one.
            AssetManager.Release(handle);
            return;
        }
        _templates.Add(handle);
        for (int i = 0; i < count; i++) lists[0].Add(InstantiatePooledObject(template, lists, holder));
    }

    public SceneObject InstantiatePooledObject(SceneObject template, List<SceneObject>[] lists, SceneObject? parent)
    {
        var made = template.Copy(parent);
        made.Name = template.Name + " (Pooled)";
        // Hidden before PooledObject is added: its OnDisable would otherwise run while its pools
        // array is still empty, and pools[1] would throw.
        made.SetActive(false);
        var pooled = made.AddComponent<PooledObject>();
        (pooled.pools, pooled.pooler) = (lists, this);
        return made;
    }

    /// <summary>The object that rests longest, else the one that is in use longest.</summary>
    public SceneObject? Spawn(string tag, Vector3 position, Vector3 rotation)
    {
        if (GetPool(tag) is not { } lists) return null;
        // Hiding it ends what it was doing, and brings it back to the available ones.
        if (lists[0].Count == 0 && lists[1].Count > 0) lists[1][0].SetActive(false);
        // Still nothing to give, for example in a pool of size 0.
        if (lists[0].Count == 0)
        {
            Log.Warning($"The pool '{tag}' is empty.");
            return null;
        }
        var spawned = PopAt(lists[0], 0);
        spawned.SetActive(true);
        spawned.Transform.Position = position;
        spawned.Transform.Rotation = rotation;
        // Appending keeps this list in the order of spawning, so its first entry is the one to
        // reuse. Without the entry OnDisable would not return the object to the available ones.
        lists[1].Add(spawned);
        return spawned;
    }

    private List<SceneObject>[]? GetPool(string tag)
    {
        if (!_advancedPoolDictionary.TryGetValue(tag, out var lists))
        {
            Log.Error($"Pool with tag {tag} doesn't exist.");
            return null;
        }
        // Destroyed objects leave both lists here, before any caller counts or takes from them.
        foreach (var list in lists) list.RemoveAll(static pooled => !pooled.IsAlive());
        return lists;
    }

    public static T PopAt<T>(List<T> list, int index) => ExtensionMethods.PopAt(list, index);
}
