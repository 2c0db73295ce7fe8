/*
 * Keeps one holder for each teaser shown. At the start it takes what the manager offers, then
 * listens for teaserables added later; both ways end in AddTeaser, which makes the holder, sorts,
 * and only then loads the tile. Going away runs through the teaser's own Removed event, not
 * through the manager. Subclasses can change the order through Sort and react through the three
 * empty hooks at the end.
 */
namespace Source.Core.Teasers;

/// <summary>Shows all teasers of one kind, the most important first, and follows their coming and going.</summary>
public class TeaserList : Component
{
    /// <summary>Stands in the place of a tile while that loads; its size is the tile's.</summary>
    public SceneObject? loaderPrefab;
    public TeaserType type;

    /// <summary>Removes what the scene file put there.</summary>
    public bool clearContentOnAwake = true;

    public event Action<BaseTeaserable>? TeaserClicked;

    public List<TeaserHolder> Holders { get; } = [];
    public List<TeaserHolder> SortedHolders { get; protected set; } = [];

    protected override void OnCreate()
    {
        if (clearContentOnAwake) Clear();
    }

    protected override void OnStart()
    {
        foreach (var teaser in App.Instance.Teasers.GetTeaser(type)) AddTeaser(teaser);
        App.Instance.Teasers.Added += OnTeaserableAdded;
    }

    protected override void OnDestroy()
    {
        if (App.Instance is { } app) app.Teasers.Added -= OnTeaserableAdded;
        // LetGo instead of Remove: it drops the Removed handlers, so nothing calls back into this
        // dying list, and a tile still loading is destroyed when it arrives.
        foreach (var holder in Holders) holder.Teaser.LetGo();
    }

    public void OnTeaserableAdded(BaseTeaserable teaserable)
    {
        foreach (var teaser in teaserable.GetTeaser(type) ?? []) AddTeaser(teaser);
    }

    public void AddTeaser(Teaser teaser)
    {
        // A teaser counts as shown when both template and teaserable match; one teaserable may
        // thus have several tiles with different templates. A record dropped here has not yet
        // subscribed to anything, as that happens only in Load.
        if (Holders.Exists(shown => shown.Teaser.AssetAddress == teaser.AssetAddress && shown.Teaser.AssociatedTeaserable == teaser.AssociatedTeaserable)) return;
        var holder = CreateHolder(NameOf(teaser), teaser);
        if (loaderPrefab != null) holder.AddLoader(loaderPrefab.Copy(holder.Holder.SceneObject));
        Log.Print($"{teaser.Type} Teaser added to list. {teaser.AssetAddress}", "teasersystem");
        // Sorting before the load puts the loader in its final place, so the tile does not jump
        // when it comes.
        Sort();
        // Before loading: what is gone by then must take its place along.
        teaser.Removed += () => Remove(holder);
        // Without a failure callback Load tries again once the template arrives, and the loader
        // stays until then.
        teaser.Load(tile => OnTileLoaded(holder, tile));
        OnAdded(teaser);
    }

    public TeaserHolder CreateHolder(string teaserName, Teaser teaser)
    {
        var holder = new TeaserHolder(teaserName, teaser, SceneObject);
        Holders.Add(holder);
        return holder;
    }

    /// <summary>
    /// OrderBy is stable: priorities 5, 0, 100, 100 get the sibling indexes 1, 0, 2, 3, and the two
    /// equal ones keep the order in which they were added.
    /// </summary>
    public virtual void Sort() => Show([.. Holders.OrderBy(holder => holder.Teaser.Priority)]);

    protected void Show(List<TeaserHolder> sorted)
    {
        SortedHolders = sorted;
        for (int i = 0; i < sorted.Count; i++) sorted[i].Holder.SceneObject.SiblingIndex = i;
    }

    public void Clear()
    {
        Holders.Clear();
        SceneObject.DestroyChildren();
    }

    /// <summary>For object names: the feature's room, or "Unnamed".</summary>
    public static string NameOf(Teaser teaser) => teaser.AssociatedTeaserable.GetType().Namespace ?? "Unnamed";

    private void OnTileLoaded(TeaserHolder holder, SceneObject tile)
    {
        if (tile.GetComponent<DefaultTeaser>() is not { } widget)
        {
            Log.Error($"Loaded Teaser Prefab '{tile.Name}' has not DefaultTeaser Component!", "eventsystem");
            tile.Destroy();
            return;
        }
        holder.AddTeaser(widget);
        // Has to follow AddTeaser, or only the inner box would be stretched and not the tile.
        if (type == TeaserType.Big) holder.StretchToParent();
        if (tile.GetComponent<DefaultButton>() is { } button) button.Clicked += () => TeaserClicked?.Invoke(holder.Teaser.AssociatedTeaserable);
        holder.DestroyLoader();
        OnLoaded(holder.Teaser);
    }

    private void Remove(TeaserHolder holder)
    {
        // False when Clear has already emptied the list; then there is no holder left to destroy
        // and no hook to call.
        if (!Holders.Remove(holder)) return;
        SortedHolders.Remove(holder);
        holder.DestroyHolder();
        if (this.IsAlive()) OnRemoved(holder.Teaser);
    }

    protected virtual void OnLoaded(Teaser teaser) { }
    protected virtual void OnRemoved(Teaser teaser) { }
    protected virtual void OnAdded(Teaser teaser) { }
}
