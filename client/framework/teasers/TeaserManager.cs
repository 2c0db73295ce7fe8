namespace Source.Core.Teasers;

/// <summary>Knows everything that offers teasers at present. Lists of teasers follow its events.</summary>
public sealed class TeaserManager : Component
{
    /// <summary>For features that no configured order names.</summary>
    private const int LastPriority = 100;

    private readonly List<BaseTeaserable> _teaserables = [];

    public event Action<BaseTeaserable>? Added, Removed;

    /// <summary>Those that offer teasers at present, also what the backend describes itself.</summary>
    public IEnumerable<IFeature> Features => _teaserables.OfType<IFeature>();

    protected override void OnStart() => App.Instance.Localization.OnLocaleChanged += SpeakAnew;

    /// <summary>Many a tile has put its texts together itself, in the language before.</summary>
    private void SpeakAnew(string locale)
    {
        foreach (var teaserable in _teaserables.ToArray()) Reload(teaserable);
    }

    public void Add(BaseTeaserable teaserable)
    {
        if (_teaserables.Contains(teaserable)) return;
        _teaserables.Add(teaserable);
        teaserable.Added();
        Added.InvokeEach(teaserable);
    }

    public void Remove(BaseTeaserable teaserable)
    {
        if (!_teaserables.Remove(teaserable)) return;
        teaserable.Removed();
        Removed.InvokeEach(teaserable);
    }

    public void Reload(BaseTeaserable teaserable)
    {
        Remove(teaserable);
        Add(teaserable);
    }

    public List<Teaser> GetTeaser(TeaserType type) => [.. Offers(type).SelectMany(teasers => teasers)];

    /// <summary>How many features offer this kind, even when no condition holds at the moment.</summary>
    public int CountTeaser(TeaserType type) => Offers(type).Count();

    public List<Teaser>? GetTeaserFromFeature(TeaserType type, IFeature feature) =>
        feature.IsEnabled ? _teaserables.Find(teaserable => ReferenceEquals(teaserable, feature))?.GetTeaser(type) : null;

    private IEnumerable<List<Teaser>> Offers(TeaserType type) =>
        _teaserables.Where(teaserable => teaserable is not IFeature { IsEnabled: false }).Select(teaserable => teaserable.GetTeaser(type)).OfType<List<Teaser>>();

    /// <summary>What the backend says, else the feature's place in the configured order.</summary>
    public int GetTeaserPriority(Teaser teaser)
    {
        if (teaser.AssociatedTeaserable is not IFeature feature) return LastPriority;
        if (feature.RemotePriority != -1) return feature.RemotePriority;
        var config = App.Instance.PriorityConfig;
        int place = (teaser.Type switch
        {
            TeaserType.Rotation => config.RotationTeaser,
            TeaserType.Feature => config.FeatureTeaser,
            TeaserType.Tab => config.TabTeaser,
            TeaserType.Lobby => config.LobbyTeaser,
            _ => [],
        }).IndexOf(feature);
        return place < 0 ? LastPriority : place;
    }
}
