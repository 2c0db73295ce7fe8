/*
 * Fills one place on a shelf with the teaser of the best feature that no other slot shows or owns.
 * Each time teasers are added or removed, or the slot is enabled, EvaluateTeaser ranks the
 * candidates from the slot's configuration and takes the first that offers a teaser. AddTeaser
 * then loads its tile, with a loader for slow ones. The teaser's Removed handler clears up what
 * AddTeaser began.
 */
namespace Source.Features.FeatureBar.Components;

/// <summary>A named place on a shelf, which the best of its candidates gets.</summary>
public sealed class TeaserSlot : Component
{
    private const string Timer = "loader";
    private const double Patience = 0.2;

    public SceneObject? loaderPrefab;
    public TeaserType teaserType = TeaserType.Bar;

    /// <summary>The place's entry in <see cref="PriorityConfig.BarTeaser"/>.</summary>
    public string priorityBarTeaserSelect = "";

    private Teaser? _currentTeaser;

    public TeaserType SelectedType => teaserType;
    public string PriorityBarTeaserSelect { get => priorityBarTeaserSelect; set => priorityBarTeaserSelect = value; }

    protected override void OnCreate()
    {
        SceneObject.DestroyChildren();
        App.Instance.Teasers.Added += EvaluateTeaser;
        App.Instance.Teasers.Removed += EvaluateTeaser;
    }

    /// <summary>
    /// Changes that happen while the slot is inactive are skipped by EvaluateTeaser, so it has to
    /// catch up here.
    /// </summary>
    protected override void OnEnable() => EvaluateTeaser(null);

    protected override void OnDestroy()
    {
        _currentTeaser?.LetGo();
        // The application may already be gone at this point, and then there is nothing left to
        // unsubscribe from.
        if (App.Instance is not { } app) return;
        app.Teasers.Added -= EvaluateTeaser;
        app.Teasers.Removed -= EvaluateTeaser;
    }

    public void EvaluateTeaser(BaseTeaserable? _)
    {
        if (!SceneObject.ActiveInHierarchy) return;
        if (Config is not { } slot) return;
        // Inactive slots count too: what they show or own stays reserved for them.
        var others = SceneObject.Parent?.Parent?.GetComponentsInChildren<TeaserSlot>(includeInactive: true).Where(other => other != this).ToList() ?? [];
        // Whoever has a place of his own keeps to it: so a few signs spread over the whole shelf.
        var taken = others.SelectMany(other => (BaseTeaserable?[])[other._currentTeaser?.AssociatedTeaserable, other.Owner]).ToHashSet();
        // The query is lazy: features are asked in ranked order, and the asking stops at the first
        // one that has a teaser.
        var best = Candidates(slot)
            .Where(feature => feature is BaseTeaserable teaserable && !taken.Contains(teaserable))
            .Select(Ask)
            .FirstOrDefault(teaser => teaser != null);
        // This stands before the early return, so that a slot without a teaser gives up its room
        // in the layout.
        if (GetComponent<LayoutElement>() is { } place) place.IgnoreLayout = best == null;
        // The same feature keeps its tile; without this check, news about any other teaser would
        // load it again.
        if (best == null || best.AssociatedTeaserable == _currentTeaser?.AssociatedTeaserable) return;
        _currentTeaser?.Remove();
        AddTeaser(best);
    }

    private PriorityConfig.TeaserSlotConfig? Config => App.Instance.PriorityConfig.BarTeaser.Find(config => config.name == priorityBarTeaserSelect);

    /// <summary>The first of those for whom the place is meant, if one of them wants it.</summary>
    private BaseTeaserable? Owner => Config?.Order.Find(feature => feature != null && Ask(feature) != null) as BaseTeaserable;

    private Teaser? Ask(IFeature feature) => App.Instance.Teasers.GetTeaserFromFeature(teaserType, feature)?.FirstOrDefault();

    private static IEnumerable<IFeature> Candidates(PriorityConfig.TeaserSlotConfig slot)
    {
        // The place is the index in the configured order, taken before disabled features drop out.
        List<(IFeature Feature, int Place)> candidates =
            [.. slot.Order.Select((feature, place) => (feature!, place)).Where(candidate => candidate.Item1 is { IsEnabled: true })];
        void Fill(bool events)
        {
            foreach (var feature in App.Instance.Features.Union(App.Instance.Teasers.Features))
                if (feature.IsEnabled && feature is IEvent == events && !candidates.Exists(candidate => candidate.Feature == feature))
                    candidates.Add((feature, candidates.Count));
        }
        if (slot.fillEvents) Fill(events: true);
        if (slot.fillFeatures) Fill(events: false);
        // A RemotePriority other than -1 replaces the place. If the third feature (place 2) gets
        // priority 0, it ties with a first one at place 0, which stays ahead because OrderBy is
        // stable, but it passes the second at place 1.
        return candidates.OrderBy(candidate => candidate.Feature.RemotePriority is not -1 and var priority ? priority : candidate.Place).Select(candidate => candidate.Feature);
    }

    public void AddTeaser(Teaser teaser)
    {
        SceneObject.DestroyChildren();
        _currentTeaser = teaser;
        var name = TeaserList.NameOf(teaser);
        SceneObject? loader = null, tile = null;
        // A tile that loads within 0.2 seconds cancels this timer, and no loader flashes up.
        this.DelayActionWithId(Timer, () =>
        {
            loader = loaderPrefab?.Copy(SceneObject);
            loader?.Name = "Loader:" + name;
        }, Patience);
        teaser.Removed += () =>
        {
            // By now the slot may hold another teaser, whose timer and entry must not be cleared
            // by the old one.
            if (_currentTeaser == teaser)
            {
                this.ClearDelayedActionWithId(Timer);
                _currentTeaser = null;
            }
            tile?.Destroy();
            loader?.Destroy();
        };
        teaser.Load(loaded =>
        {
            this.ClearDelayedActionWithId(Timer);
            tile = loaded;
            tile.SetParent(SceneObject, keepWorldPlace: false);
            tile.Name = name;
            tile.Box?.StretchToParent();
            if (tile.GetComponent<DefaultTeaser>() == null) Log.Error($"Loaded Teaser Prefab '{name}' has not DefaultTeaser Component!", "eventsystem");
            loader?.Destroy();
        });
    }
}
