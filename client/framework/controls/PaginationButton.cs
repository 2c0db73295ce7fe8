namespace Source.Components.Touch;

/// <summary>A page dot: its place among its siblings is the number of its page. It is lit while that page is in front.</summary>
public class PaginationButton : Component, IClickHandler
{
    private PageView? _pages;

    protected override void OnStart()
    {
        _pages = SceneObject.GetComponentInParent<PageView>(includeInactive: true);
        if (_pages == null) return;
        _pages.PageChanged.Add(Show);
        Show(_pages.Page);
    }

    protected override void OnDestroy() => _pages?.PageChanged.Remove(Show);

    private void Show(int page) => GetComponent<SwapButton>()?.Active = SceneObject.SiblingIndex == page;

    public void OnPointerClick(PointerEvent pointer) => _pages?.GoToPage(SceneObject.SiblingIndex);
}
