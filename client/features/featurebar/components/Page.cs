namespace Source.Features.FeatureBar.Components;

/// <summary>A page with lines of teasers, three in each. It fills when it appears.</summary>
public sealed class Page : Component
{
    private const int PlacesInLine = 3;
    private const double Patience = 0.2;

    /// <summary>Its children are the lines.</summary>
    public SceneObject? content, loaderPrefab;

    private readonly List<Teaser> _teasers = [];

    public int TotalAvailableTeaserSpace => CalculateTeaserSpace() - _teasers.Count;

    private List<SceneObject> Lines => content?.Children.Where(line => line.GetComponent<HorizontalLayoutGroup>() != null).ToList() ?? [];

    public int CalculateTeaserSpace() => PlacesInLine * Lines.Count;

    public void AddTeaser(Teaser teaser) => _teasers.Add(teaser);

    protected override void OnStart()
    {
        var lines = Lines;
        foreach (var line in lines)
        {
            line.SetActive(false);
            line.DestroyChildren();
        }
        if (lines.Count == 0) return;
        // The lower line first: a single teaser lies near the thumb.
        foreach (var (i, teaser) in _teasers.Index()) Place(teaser, lines[i % 2 == 0 ? Math.Min(1, lines.Count - 1) : 0]);
    }

    protected override void OnDestroy()
    {
        foreach (var teaser in _teasers) teaser.LetGo();
    }

    private void Place(Teaser teaser, SceneObject line)
    {
        line.SetActive(true);
        var name = TeaserList.NameOf(teaser);
        SceneObject? tile = null;
        var loader = loaderPrefab!.Copy(line);
        var timer = $"loader-{loader.InstanceId}";
        loader.Name = "Loader:" + name;
        // It keeps the place from the first frame on, and is seen only when the teaser takes its time.
        var group = loader.GetComponent<CanvasGroup>() ?? loader.AddComponent<CanvasGroup>();
        group.Alpha = 0;
        this.DelayActionWithId(timer, () => group.Alpha = 1, Patience);
        void RemoveLoader()
        {
            this.ClearDelayedActionWithId(timer);
            if (loader.IsAlive()) loader.Destroy();
        }
        teaser.Removed += () =>
        {
            RemoveLoader();
            tile?.Destroy();
        };
        teaser.Load(loaded =>
        {
            tile = loaded;
            tile.SetParent(line, keepWorldPlace: false);
            tile.SiblingIndex = loader.SiblingIndex;
            tile.Name = name;
            if (tile.GetComponent<DefaultTeaser>() == null) Log.Error($"Loaded Teaser Prefab '{name}' has not DefaultTeaser Component!", "eventsystem");
            RemoveLoader();
        });
    }
}

/// <summary>Marks what stands between two lines.</summary>
public sealed class Separator : Component;
