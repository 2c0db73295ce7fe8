namespace Source.Features.Play.Components;

/// <summary>The bookmarks at the left edge of a running game.</summary>
public sealed class TabTeaserList : TeaserList
{
    private readonly List<Teaser> _teaserInstances = [];

    /// <summary>Says how many there are: the game's page makes room for them.</summary>
    public event Action<int>? TeasersUpdated;

    public int TeaserCount => _teaserInstances.Count;

    protected override void OnLoaded(Teaser teaser)
    {
        _teaserInstances.Add(teaser);
        TeasersUpdated?.Invoke(TeaserCount);
    }

    protected override void OnRemoved(Teaser teaser)
    {
        if (_teaserInstances.Remove(teaser)) TeasersUpdated?.Invoke(TeaserCount);
    }
}
