namespace Source.Core.Teasers;

/// <summary>Something that can offer teasers of each kind: every feature is one. It offers the kinds whose getter it overrides.</summary>
public abstract class BaseTeaserable : Component
{
    /// <summary>It entered the registry, or left it: then its teasers go.</summary>
    public event Action? TeaserableAdded, TeaserableRemoved;

    public virtual void AddTeaser() => App.Instance.Teasers.Add(this);

    /// <summary>Fresh records of one kind whose conditions hold; none when it never offers that kind.</summary>
    public virtual List<Teaser>? GetTeaser(TeaserType type) => (type switch
    {
        TeaserType.Game => GetGameTeaser(),
        TeaserType.Rotation => GetRotationTeaser(),
        TeaserType.Feature => GetFeatureTeaser(),
        TeaserType.Tab => GetTabTeaser(),
        TeaserType.Lobby => GetLobbyTeaser(),
        TeaserType.Bar => GetBarTeaser(),
        TeaserType.Big => GetBigTeaser(),
        _ => null,
    })?.FindAll(teaser => teaser.Condition());

    public virtual List<Teaser>? GetLobbyTeaser() => null;
    public virtual List<Teaser>? GetBigTeaser() => null;
    public virtual List<Teaser>? GetBarTeaser() => null;
    public virtual List<Teaser>? GetTabTeaser() => null;
    public virtual List<Teaser>? GetGameTeaser() => null;
    public virtual List<Teaser>? GetRotationTeaser() => null;
    public virtual List<Teaser>? GetFeatureTeaser() => null;

    public void RemoveTeaser() => App.Instance.Teasers.Remove(this);

    /// <summary>All lists make their tiles anew.</summary>
    public void RefreshTeaser()
    {
        RemoveTeaser();
        AddTeaser();
    }

    /// <param name="priority">Lower ones come first; -1 takes the configured one.</param>
    /// <param name="condition">Whether the teaser is offered at all; none means always.</param>
    public Teaser CreateTeaser(TeaserType type, string address, int priority = -1, Func<bool>? condition = null) =>
        new(this, type, address, priority, condition);

    public List<Teaser> CreateTeaserList(TeaserType type, string address, int priority = -1, Func<bool>? condition = null) =>
        [CreateTeaser(type, address, priority, condition)];

    public void Added() => TeaserableAdded?.Invoke();
    public void Removed() => TeaserableRemoved?.Invoke();
}
