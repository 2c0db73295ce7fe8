/*
 * Rebuilds the scroll view's whole content row after a teaser comes or goes, delayed to the next
 * fixed update; without a scroll rect or content nothing happens.
 */
namespace Source.Features.Lobby.Components;

/// <summary>The tiles of events and features before the games.</summary>
public sealed class LobbyTeaserList : TeaserList
{
    public LobbyScrollRect? scrollRect;

    protected override void OnAdded(Teaser teaser) => ReArrange();
    protected override void OnRemoved(Teaser teaser) => ReArrange();

    private void ReArrange() => this.DelayActionNextFixedUpdate(RefreshLayout);

    private void RefreshLayout()
    {
        if (scrollRect?.Content is { } row) Layout.RebuildNow(row);
    }
}
